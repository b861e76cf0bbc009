#include "translate/KemlinTransViewController.h"

#include "kit/Routes.h"
#include "kit/widgets/KLDropDown.h"
#include "lookup/KLDictQuerier.h"
#include "pronounce/KLSoundView.h"
#include "settings/DictSettings.h"
#include "stats/DictStatistics.h"
#include "translate/TransFullScreenView.h"
#include "translate/TransGuideBar.h"
#include "translate/TransHistoryView.h"
#include "translate/TransInputView.h"
#include "translate/TransResultView.h"
#include "ui/controls/Button.h"
#include "ui/controls/TextInput.h"
#include "ui/screens/Toast.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QKeyEvent>

namespace {

/// The input's share of the screen's height.
constexpr double kInputShare = 0.4;
constexpr double kPairListMargin = 55;
/// Half a row shows that there are more.
constexpr double kPairListHeight = 5.5 * Metric::row;

void logAction(const QString& name)
{
    DictStatistics::logBasicEventWithType(EventType::Action, name);
}

QString getShareText(const Translation& translation)
{
    return QStringLiteral("原文:%1 译文:%2 来自@Kemlin词典").arg(translation.source, translation.text);
}

} // namespace

// ---- The screen

void KemlinTransViewController::viewDidLoad()
{
    BSBaseViewController::viewDidLoad();
    view()->setBackgroundColor(Color::card);
    initControls();
    initNaviBar();
    translator_.onProgress = [this](int done, int count) { output_->showProgress(done, count); };
    translator_.onFinished = [this](const Translation& translation) { showTranslation(translation); };
    setShowsOutput(false);
    guide_->showOfflineTransGuide();
}

void KemlinTransViewController::initControls()
{
    input_ = view()->add<TransInputView>();
    input_->onTranslate = [this](const QString& text) { beginTranslate(text); };
    input_->onCleared = [this] { clearInput(); };
    input_->onEditingChanged = [this] { view()->setNeedsLayout(); };

    history_ = view()->add<TransHistoryView>();
    history_->onSelect = [this](const TransHistoryItem& item) { didSelectHistory(item); };
    history_->onBeginDragging = [this] { view()->endEditing(); };

    output_ = view()->add<TransResultView>(static_cast<TransControllerViewDelegate&>(*this));
    output_->onWord = [this](const QString& word) { openWord(word); };
    output_->onStop = [this] { translator_.stop(); };

    guide_ = view()->add<TransGuideBar>();
    QObject::connect(guide_, &View::visibleChanged, view(), [root = view()] { root->setNeedsLayout(); });
}

void KemlinTransViewController::viewWillAppear(bool animated)
{
    BSBaseViewController::viewWillAppear(animated);
    DictStatistics::logBasicEventWithType(EventType::Show, "tab_trans");
    history_->refresh();
    Toast::keepFree(whileActive(), [this] { return output_->buttonsTop(); });
}

void KemlinTransViewController::viewWillDisappear(bool animated)
{
    BSBaseViewController::viewWillDisappear(animated);
    pairList_->hide();
    removeFullScreen();
}

void KemlinTransViewController::viewDidLayoutSubviews()
{
    const double width = view()->width();
    const double top = std::ceil(view()->height() * kInputShare) + 1;
    const double bottom = view()->height() - (input_->isEditing() ? Metric::inputBar : 0);
    input_->setFrame(0, 0, width, top);
    output_->setFrame(0, top, width, bottom - top);
    history_->setFrame(output_->frame());
    history_->setContentInset({0, 0, 0, guide_->isHidden() ? 0 : guide_->height()});
    guide_->setOrigin({0, bottom - guide_->height()});
}

bool KemlinTransViewController::keyPressed(const QKeyEvent& key)
{
    if (TextInput::entersText(key)) {
        // A text that has been translated is in the history, and gives way to the next.
        input_->takeKey(key, input_->text() == output_->translation().source && !output_->translation().text.isEmpty());
        return true;
    }
    if (key.key() != Qt::Key_Escape || !input_->isEditing())
        return false;
    view()->endEditing();
    return true;
}

void KemlinTransViewController::scrollToTop()
{
    if (output_->isHidden())
        history_->scrollToTop();
    else
        output_->scrollToTop();
}

// ---- The language pair

void KemlinTransViewController::initNaviBar()
{
    QStringList labels;
    for (const LanguagePair& pair : LanguagePair::all())
        labels.append(pair.label);
    pairList_ = view()->add<KLDropDown>(
        QRectF(kPairListMargin, 0, view()->width() - 2 * kPairListMargin, kPairListHeight), labels);
    pairList_->setLastSelectdIndex(LanguagePair::chosen().index);
    pairList_->onSelect = [this](int index) { didChoosePair(index); };
    pairList_->onHide = [this] { fixNaviBarView(); };

    title_ = own<Button>(QString(), Button::Kind::Plain, [this] { changeLanguage(); });
    title_->setStyle(Type::title);
    title_->setTitleColor(Color::text);
    title_->setPicturePlace(Button::PicturePlace::After);
    title_->resize({Metric::screenWidth, Metric::navigationBar});
    navigationBar()->setTitleView(title_);
    fixNaviBarView();
}

void KemlinTransViewController::fixNaviBarView()
{
    title_->setTitle(LanguagePair::chosen().label);
    title_->setPicture(
        Picture::icon(pairList_->isOpen() ? "chevron_up" : "chevron_down", Metric::chevron, Color::secondary));
}

void KemlinTransViewController::changeLanguage()
{
    view()->endEditing();
    pairList_->toggle();
    fixNaviBarView();
}

void KemlinTransViewController::didChoosePair(int index)
{
    logAction("translate_change_language");
    DictSettings::sharedInstance().translanguageType.set(index);
    fixNaviBarView();
}

// ---- Translating

void KemlinTransViewController::beginTranslate(const QString& text)
{
    setShowsOutput(true);
    output_->beginWaiting();
    translator_.translate(text, LanguagePair::chosen());
}

void KemlinTransViewController::showTranslation(const Translation& translation)
{
    setShowsOutput(true);
    output_->setTextToView(translation);
}

void KemlinTransViewController::didSelectHistory(const TransHistoryItem& item)
{
    view()->endEditing();
    if (!input_->setText(item.sentense))
        return;
    logAction("translate_history_click");
    if (item.translation.isEmpty())
        beginTranslate(item.sentense);
    else
        showTranslation({item.sentense, LanguagePair::at(item.language), item.translation});
}

void KemlinTransViewController::clearInput()
{
    translator_.abandon();
    output_->clear();
    setShowsOutput(false);
    guide_->showOfflineTransGuide();
    history_->refresh();
    logAction("translate_clear");
}

void KemlinTransViewController::setShowsOutput(bool shows)
{
    output_->setHidden(!shows);
    history_->setHidden(shows);
    if (shows)
        guide_->setHidden(true);
}

// ---- What can be done with a translation

void KemlinTransViewController::openWord(const QString& word)
{
    // A second tap may arrive while the first word's page slides in.
    if (isActive() && routes().openWord)
        routes().openWord(*this, word);
}

void KemlinTransViewController::pronounce()
{
    logAction("translate_speak");
    const Translation& translation = output_->translation();
    const QUrl sound = KLDictQuerier::sharedInstance().getAccentOfWord(translation.text, translation.audioLanguage());
    if (sound.isEmpty())
        return Toast::show("还没有设置服务器，暂时无法发音");
    if (!connected())
        return Toast::show("网络不给力，无法为您发音");
    if (KLSoundView::pronounce(whileActive(), sound))
        logAction("tts");
}

void KemlinTransViewController::doCopy()
{
    QGuiApplication::clipboard()->setText(output_->translation().text);
    Toast::show("翻译结果复制成功");
    logAction("translate_copy");
}

void KemlinTransViewController::enterFullScreen()
{
    logAction("translate_show");
    if (fullScreen_)
        return;
    setStatusBarStyle(StatusBarStyle::Hidden);
    fullScreen_ = own<TransFullScreenView>(output_->translation().text, [this] { removeFullScreen(); });
}

void KemlinTransViewController::removeFullScreen()
{
    if (View* leaving = std::exchange(fullScreen_, nullptr))
        leaving->dispose();
    setStatusBarStyle(StatusBarStyle::Dark);
}

void KemlinTransViewController::shareTranslation()
{
    logAction("translate_share");
    const Translation& translation = output_->translation();
    shareOrCopy(*this, {.text = getShareText(translation), .typeName = "Kemlin翻译", .statisName = "translate_share"});
}
