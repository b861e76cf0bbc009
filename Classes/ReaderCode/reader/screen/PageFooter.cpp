/*
 * Shows a shortened title on the left and the page number on the right. Each new text leads to
 * arrange, while colours are set only by refreshSkin, which therefore has to be called at least
 * once and after a change of skin, theme or night mode.
 */
#include "reader/screen/PageFooter.h"

#include "readerchrome/skin/NRSkinManager.h"
#include "readermodel/NRBookInfo.h"
#include "ui/controls/Label.h"

namespace {

constexpr qsizetype kLongestTitle = 12;
constexpr double kMargin = 20;
constexpr double kGap = 16;
constexpr double kTop = 538;
const QString kColor = QStringLiteral("colorKdbkPageNumberText");

} // namespace

QString PageFooter::shortTitle(QString title)
{
    for (const QChar sign : QStringView(u"(（:：")) {
        // The length is checked again for each sign, so cutting stops once the title is short
        // enough: "Abcdefgh: Ijkl (Mno)" loses its bracket, is still 15 long, and ends as
        // "Abcdefgh". A sign in first place is passed over, as cutting there would leave nothing.
        if (const qsizetype at = title.indexOf(sign); title.size() > kLongestTitle && at > 0)
            title.truncate(at);
    }
    return title;
}

PageFooter::PageFooter()
    : labelBottomTitle_(add<Label>(QString(), Type::tag)), labelBottomPageIndex_(add<Label>(QString(), Type::tag))
{
    userInteractionEnabled = false;
    setFrame(kMargin, kTop, Metric::screenWidth - 2 * kMargin, Type::tag.lineHeight);
    labelBottomPageIndex_->setAlignment(Qt::AlignRight);
}

void PageFooter::setTitle(const QString& title)
{
    labelBottomTitle_->setText(shortTitle(title));
    arrange();
}

void PageFooter::setPage(int page, int count)
{
    labelBottomPageIndex_->setText(QStringLiteral("%1/%2").arg(page + 1).arg(count));
    arrange();
}

void PageFooter::refreshSkin()
{
    // By day, a paper may have a colour of its own for them.
    const QColor onPaper = skinColor(kColor + '_' + NRBookInfo::currentThemeName());
    for (Label* label : {labelBottomTitle_, labelBottomPageIndex_})
        label->setTextColor(onPaper.isValid() && !MSSettings::valueForNight() ? onPaper : skinColor(kColor));
}

void PageFooter::arrange()
{
    // The number gets the width it needs and the title what remains, so going from 9/10 to 10/10
    // narrows the title.
    const double number = std::ceil(labelBottomPageIndex_->sizeThatFits(size()).width());
    labelBottomPageIndex_->setFrame(width() - number, 0, number, height());
    labelBottomTitle_->setFrame(0, 0, width() - number - kGap, height());
}
