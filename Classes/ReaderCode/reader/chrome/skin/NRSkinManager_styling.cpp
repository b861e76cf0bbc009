/*
 * Puts the skin's look on navigation bars, search fields and small images. Titles are not set as
 * text on the bar: each call builds a new title view from labels and swaps it for the former one,
 * which is found by its tag. The view's accessible name holds the title, and
 * currentSkinTitleOfNavigationBar() reads it back from there. Nothing here follows a change of
 * skin, so the setters have to be called again after one.
 */
#include "readerchrome/skin/NRSkinManager.h"

#include "readerchrome/skin/MBarButtonItem.h"
#include "readerchrome/skin/NRFontManager.h"
#include "ui/controls/Control.h"
#include "ui/controls/ImageView.h"
#include "ui/controls/Label.h"
#include "ui/controls/TextField.h"
#include "ui/screens/NavigationBar.h"

namespace {

// Marks the title views made here. One without this tag is neither disposed of nor read back as a
// title.
constexpr int kTitleTag = 20120217;
constexpr QSizeF kTitleSize{236, Metric::navigationBar};

/// An empty title view in the stead of the bar's former one.
View* replaceTitleView(NavigationBar& bar, const QString& title)
{
    // Looked up before the new view goes in, since both bear the same tag.
    View* former = bar.viewWithTag(kTitleTag);
    auto* view = new View;
    view->tag = kTitleTag;
    view->setAccessibleName(title);
    view->resize(kTitleSize);
    bar.setTitleView(view);
    // Disposed of only after the bar has its new title view, so the bar is not left with one that
    // is going away.
    if (former)
        former->dispose();
    return view;
}

void addLine(View& titleView, const QString& text, TextStyle style, QColor color, const QRectF& frame)
{
    auto* label = titleView.add<Label>(text, style, color);
    label->setAlignment(Qt::AlignHCenter);
    label->setFrame(frame);
}

} // namespace

QSizeF NRSkinManager::sizeWithString(const QString& text, TextStyle font, QSizeF limit)
{
    // Wraps at the limit's width, cuts to the limit, then rounds up so that the text is not
    // clipped by a fraction. 63.2 by 17.5 becomes 64 by 18. As rounding comes last, a limit of
    // 100.5 can give 101.
    const QSizeF size = measureText(text, font, limit.width()).boundedTo(limit);
    return {std::ceil(size.width()), std::ceil(size.height())};
}

void NRSkinManager::setCurrentSkinOfSearchBar(TextField& field) const
{
    field.useSearchLook();
    field.setBackgroundColor(colorWithCodeName("colorKdpSearchBarField"));
    field.setPlaceholderColor(colorWithCodeName("colorKdbkCategoryCellDetail"));
    field.setTextColor(colorWithCodeName("colorKdpSearchBarText"));
    field.setStyle(NRFontManager::sharedManager().inCurrentFace(Type::value));
}

ImageView* NRSkinManager::skinDisclosureIndicatorImageView() const
{
    // The picture is taken at this moment; a view made before a change of skin keeps the old one.
    return new ImageView(imageWithCodeName("imageKdpCustomDisclosureIndicator"));
}

ImageView* NRSkinManager::skinCheckMarkImageView() const
{
    return new ImageView(imageWithCodeName("imageKdpCheckmark"));
}

View* NRSkinManager::barButtonItemWithTitle(const QString& title, const Picture& normal, const Picture& highlighted,
                                            std::function<void()> action)
{
    return MBarButtonItem::barButtonItemWithTitle(title, normal, highlighted, std::move(action));
}

void NRSkinManager::setCurrentBackgroundColorOfNavigationBar(NavigationBar& bar, bool forLight) const
{
    bar.setBackgroundColor(colorWithCodeName(forLight ? "colorkdcmNavBackgroundLight" : "colorkdcmNavBackgroundDark"));
}

void NRSkinManager::setDefaultSkinTitle(const QString& title, NavigationBar& bar) const
{
    // Only the text colour is the default skin's; the font is looked up in the overload below as
    // for any other title.
    setCurrentSkinTitle(title, bar, defaultColorWithCodeName("colorKdpNavigationTitle"));
}

void NRSkinManager::setCurrentSkinTitle(const QString& title, NavigationBar& bar) const
{
    setCurrentSkinTitle(title, bar, colorWithCodeName("colorKdpNavigationTitle"),
                        colorWithCodeName("colorKdpNavigationTitleShadow"),
                        sizeWithCodeName("shadowKdpNavigationTitle"));
}

void NRSkinManager::setCurrentSkinTitle(const QString& title, NavigationBar& bar, QColor textColor, QColor shadowColor,
                                        QSizeF shadowOffset) const
{
    View* view = replaceTitleView(bar, title);
    const TextStyle font = fontWithCodeName("fontKdpNavigationTitle");
    // The shadow is a second label with the same text, moved by the offset. It is added first so
    // that the title lies over it; a fully transparent one is left out.
    if (shadowColor.alpha() > 0)
        addLine(*view, title, font, shadowColor,
                view->bounds().translated(shadowOffset.width(), shadowOffset.height()));
    addLine(*view, title, font, textColor, view->bounds());
}

void NRSkinManager::setCurrentSkinTitle(const QString& title, const QString& subTitle, NavigationBar& bar) const
{
    const NRFontManager& fonts = NRFontManager::sharedManager();
    View* view = replaceTitleView(bar, title);
    // The two frames overlap: the title's runs from 3 to 29, the subtitle's from 21 to 43.
    // Changing either height or top shifts the lines against each other. The title is white in
    // every skin, and only the title, not the subtitle, can be read back later.
    addLine(*view, title, fonts.inCurrentFace(Type::input), Color::white, {0, 3, view->width(), 26});
    addLine(*view, subTitle, fonts.inCurrentFace(Type::tab), colorWithCodeName("colorKdpNavigationItemTitleNormal"),
            {0, 21, view->width(), 22});
}

QString NRSkinManager::currentSkinTitleOfNavigationBar(NavigationBar& bar)
{
    const View* view = bar.viewWithTag(kTitleTag);
    return view ? view->accessibleName() : QString();
}
