#include "readerchrome/overlay/NRBookOperateController.h"

#include "books/BookPaths.h"
#include "core/Clock.h"
#include "core/Files.h"
#include "core/NotificationCenter.h"
#include "kit/Routes.h"
#include "readerchrome/overlay/OverlayFooter.h"
#include "readerchrome/overlay/OverlayHeader.h"
#include "readerchrome/overlay/ProgressPanel.h"
#include "readerchrome/overlay/SettingsPanel.h"
#include "readerchrome/skin/NRSkinManager.h"
#include "readerchrome/util/ViewUtil.h"
#include "ui/controls/Button.h"
#include "ui/screens/Toast.h"
#include "ui/view/Animation.h"
#include "util/Notifications.h"

namespace {

constexpr Timing kPresent{std::chrono::milliseconds(350), Motion::arrive.curve};

NRBookOperateDelegate nobody;

/// A bookmark is known by its time, which a second one within the same second would share, and so replace it.
QString freeBookmarkId(const NRBookInfo& book, PageLayout layout, const QString& time)
{
    const std::vector<Bookmark> bookmarks = book.bookmarksArrayForFontSize(layout);
    QString id = time;
    for (int number = 2; std::ranges::count(bookmarks, id, &Bookmark::indexId) > 0; ++number)
        id = QString("%1 %2").arg(time).arg(number);
    return id;
}

bool addBookmark(const NRBookInfo& book, const Section& section, int pageInside, PageLayout layout)
{
    Bookmark bookmark;
    bookmark.chapterId = section.parentId;
    bookmark.sectionId = section.id;
    bookmark.fontSize = layout.fontSize;
    bookmark.page(layout.orientation) = pageInside;
    bookmark.timeString = Clock::now().toString("yyyy-MM-dd HH:mm:ss");
    bookmark.indexId = freeBookmarkId(book, layout, bookmark.timeString);
    return book.book().setBookmark(bookmark);
}

} // namespace

NRBookOperateController::NRBookOperateController(NRBookControllerInfoSource& infoSource,
                                                 NRBookOperateDelegate* delegate)
    : infoSource_(infoSource), delegate_(delegate ? *delegate : nobody)
{
    NotificationCenter::observe(this, Notifications::kNight, [this] { uiRefreshSkin(false); });
}

// ---- Views

void NRBookOperateController::viewDidLoad()
{
    CommonViewController::viewDidLoad();
    // While the bars leave, touches reach the page already.
    view()->passesTouches = true;
    viewGesture_ = view()->add();
    for (const auto direction : {SwipeGesture::Direction::Left, SwipeGesture::Direction::Right})
        viewGesture_->addGesture<SwipeGesture>(direction, [this, direction] { actionSwipe(direction); });
    viewGesture_->addGesture<TapGesture>([this] { delegate_.operateControllerBackgroundTouched(*this); });

    viewHeader_ = view()->add<OverlayHeader>();
    viewSetting_ = view()->add<SettingsPanel>();
    viewProgress_ = view()->add<ProgressPanel>();
    viewFooter_ = view()->add<OverlayFooter>();
    wireHeader();
    wireFooter();
    wireSettings();
    wireProgress();
    uiRefreshSkin(true);
}

void NRBookOperateController::wireHeader()
{
    viewHeader_->buttonBack->onTap = [this] { delegate_.operateControllerActionButtonBack(*this); };
    viewHeader_->buttonCatalog->onTap = [this] { delegate_.operateControllerActionButtonCatalog(*this); };
    viewHeader_->buttonSearch->onTap = [this] { delegate_.operateControllerActionButtonSearch(*this); };
    viewHeader_->buttonShare->onTap = [this] { delegate_.operateControllerActionButtonShare(*this); };
    viewHeader_->buttonBookmark->onTap = [this] { actionButtonAddBookmark(); };
}

void NRBookOperateController::wireFooter()
{
    viewFooter_->buttonSetting->onTap = [this] { showPanel(viewSetting_); };
    viewFooter_->buttonProgress->onTap = [this] { showPanel(viewProgress_); };
    viewFooter_->buttonMode->onTap = [this] { actionButtonMode(); };
    viewFooter_->buttonBookDetail->onTap = [this] { delegate_.operateControllerActionButtonBookDetail(*this); };
    viewFooter_->buttonFeedback->onTap = [this] { actionButtonFeedback(); };
}

void NRBookOperateController::wireSettings()
{
    viewSetting_->onBrightness = &ViewUtil::setScreenBrightness;
    viewSetting_->onFontSize = [this](int level) {
        const int former = MSSettings::valueForBookFontSize();
        delegate_.operateControllerWillChangeFontSize(*this, former, level);
        MSSettings::setValueForBookFontSize(level);
        delegate_.operateControllerDidChangeFontSize(*this, former, level);
    };
    viewSetting_->onPageMode = [this](MSSettings::PageMode mode) {
        const MSSettings::PageMode former = MSSettings::valueForBookPageMode();
        delegate_.operateControllerWillChangePageMode(*this, former, mode);
        MSSettings::setValueForBookPageMode(mode);
        delegate_.operateControllerDidChangePageMode(*this, former, mode);
    };
    viewSetting_->onTheme = [this](MSSettings::Theme theme) {
        const QString former = NRBookInfo::currentThemeName();
        MSSettings::setValueForBookTheme(theme);
        if (!MSSettings::valueForNight())
            delegate_.operateControllerActionThemeChanged(*this, NRBookInfo::currentThemeName(), former);
    };
}

void NRBookOperateController::wireProgress()
{
    viewProgress_->pageCount = [this] { return pageCount(); };
    viewProgress_->titleOfPage = [this](int page) {
        const NRBookInfo* book = infoSource_.infoSourceForBookInfo();
        const Section* section = book ? book->originalSectionWithPageIndex(page, NRBookInfo::currentLayout()) : nullptr;
        return section ? section->title : QString();
    };
    viewProgress_->onJump = [this](int page) { delegate_.operateControllerJumpToPageIndex(*this, page); };
    viewProgress_->onJumpBack = [this] { delegate_.operateControllerJumpBack(*this); };
}

void NRBookOperateController::uiRefreshSkin(bool showMenu)
{
    if (!isViewLoaded())
        return;
    viewHeader_->refreshSkin();
    viewFooter_->refreshSkin();
    viewSetting_->refreshSkin();
    viewProgress_->refreshSkin();
    showPanel(showMenu ? viewSetting_ : nullptr);
}

void NRBookOperateController::showPanel(View* panel)
{
    panel_ = panel;
    viewSetting_->setHidden(panel != viewSetting_);
    viewProgress_->setHidden(panel != viewProgress_);
    viewFooter_->buttonSetting->setSelected(panel == viewSetting_);
    viewFooter_->buttonProgress->setSelected(panel == viewProgress_);
    viewFooter_->buttonMode->setSelected(MSSettings::valueForNight());
    viewSetting_->showSettings();
    uiRefreshReadProgressWithForcePageIndex(-1);
    placeBars(isPresented());
}

void NRBookOperateController::placeBars(bool inSight)
{
    const double panelHeight = panel_ ? panel_->height() : 0;
    const double footerTop = inSight ? view()->height() - viewFooter_->height() : view()->height() + panelHeight;
    viewHeader_->setOrigin({0, inSight ? 0 : -Metric::statusBar - viewHeader_->height()});
    viewFooter_->setOrigin({0, footerTop});
    if (panel_)
        panel_->setOrigin({0, footerTop - panelHeight});
    // The bars in front of it keep their own touches.
    viewGesture_->setFrame(view()->bounds());
    for (View* part : view()->subviews())
        part->userInteractionEnabled = inSight;
}

// ---- Coming and going

void NRBookOperateController::uiPresentAndAddToSuperView(View* host, bool animated)
{
    sliding_.renewLifetime();
    const bool wasInSight = isPresented();
    beginAppearance(true, animated);
    host->addSubview(view());
    view()->fillSuperview();
    uiRefreshBookmarkStateAnimated();
    showPanel(viewSetting_);
    placeBars(wasInSight);
    Animation::runIf(
        animated, sliding_, kPresent, [this] { placeBars(true); }, [this, animated](bool) { endAppearance(animated); });
}

void NRBookOperateController::uiDismissAndRemoveFromSuperViewAnimated(bool animated)
{
    if (!isViewLoaded())
        return;
    sliding_.renewLifetime();
    beginAppearance(false, animated);
    Animation::runIf(
        animated, sliding_, Motion::leave, [this] { placeBars(false); },
        [this, animated](bool) {
            view()->removeFromSuperview();
            endAppearance(animated);
        });
}

bool NRBookOperateController::goBack()
{
    delegate_.operateControllerBackgroundTouched(*this);
    return true;
}

void NRBookOperateController::actionSwipe(SwipeGesture::Direction direction)
{
    uiDismissAndRemoveFromSuperViewAnimated(false);
    delegate_.operateControllerActionSwipe(*this, direction);
}

// ---- Buttons

void NRBookOperateController::uiRefreshBookmarkStateAnimated(bool)
{
    if (!isPresented() || infoSource_.infoSourceForIsVisiableLoading())
        return;
    const NRBookInfo* book = infoSource_.infoSourceForBookInfo();
    viewHeader_->buttonBookmark->setSelected(
        book &&
        book->isBookmarkEnableInPageIndex(infoSource_.infoSourceForCurrentPageIndex(), NRBookInfo::currentLayout()));
}

void NRBookOperateController::actionButtonAddBookmark()
{
    const NRBookInfo* book = infoSource_.infoSourceForBookInfo();
    const Section* section = infoSource_.infoSourceForCurrentSection();
    if (!book || !section || infoSource_.infoSourceForIsLoading())
        return;
    const PageLayout layout = NRBookInfo::currentLayout();
    const int pageInside = infoSource_.infoSourceForCurrentPageIndex() - section->pages(layout).offset;
    const bool removes = viewHeader_->buttonBookmark->isSelected();
    const bool stored = removes ? book->book().deleteBookmark(section->id, pageInside, layout)
                                : addBookmark(*book, *section, pageInside, layout);
    if (!stored)
        return Toast::show(removes ? "书签未能删除" : "书签未能保存");
    uiRefreshBookmarkStateAnimated();
    delegate_.operateControllerBookmarkOperated(*this);
}

void NRBookOperateController::actionButtonMode()
{
    const bool night = !MSSettings::valueForNight();
    MSSettings::setValueForNight(night);
    NRSkinManager::sharedManager().changeSkin(night ? NRSkinManager::kNight : NRSkinManager::kDefault);
    showPanel(nullptr);
    MainQueue::post(Owner::app(), [night] { NotificationCenter::post(Notifications::kNight, {{"night", night}}); });
}

void NRBookOperateController::actionButtonFeedback()
{
    if (routes().presentFeedback)
        routes().presentFeedback(*this);
}

qint64 NRBookOperateController::getBookSize() const
{
    const Column& entry = infoSource_.infoSourceForBookColumn();
    const auto folder = BookPaths::getBookUncompressedPath(entry.entryId);
    const auto file = folder ? Files::inside(*folder, entry.bookFileName) : std::nullopt;
    return file ? QFileInfo(*file).size() : 0;
}

// ---- Progress

int NRBookOperateController::pageCount() const
{
    const NRBookInfo* book = infoSource_.infoSourceForBookInfo();
    return book ? book->pageCountForFontSize(NRBookInfo::currentLayout()) : 0;
}

void NRBookOperateController::uiRefreshReadProgressWithForcePageIndex(int page)
{
    if (panel_ && panel_ == viewProgress_)
        viewProgress_->showPage(page >= 0 ? page : infoSource_.infoSourceForCurrentPageIndex(),
                                infoSource_.infoSourceCanJumpBack());
}
