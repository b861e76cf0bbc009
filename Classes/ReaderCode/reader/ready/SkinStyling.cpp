/*
 * Looks up pictures, colours, fonts and sizes in the skins by code name, and builds the title view
 * of a navigation bar from them. The look-ups read the default skin, the current one or a
 * dictionary passed in. The title setters go through replaceTitleView, which tags the view it
 * makes and keeps the title as its accessible name. currentSkinTitleOfNavigationBar finds the view
 * by that tag and reads the name back, so these two places must agree.
 */
#include "readerready/SkinStyling.h"

#include "readerchrome/skin/NRFontManager.h"
#include "readerchrome/skin/NRSkinManager.h"
#include "readerready/MBarButtonItem.h"
#include "readerready/MoreViewUtil.h"
#include "ui/controls/Control.h"
#include "ui/controls/ImageView.h"
#include "ui/controls/Label.h"
#include "ui/screens/NavigationBar.h"

namespace {

// Marks the title view made here, so that the next title can find and replace it and
// currentSkinTitleOfNavigationBar can read it.
constexpr int kTitleTag = 20120217;
constexpr QSizeF kTitleSize{236, Metric::navigationBar};

bool isTallRetinaScreen()
{
    return Metric::scale() == 2 && Metric::screenHeight == 568;
}

const NRSkinManager::Skin& defaultSkin()
{
    return NRSkinManager::sharedManager().defaultSkin();
}

/// An empty title view in the stead of the bar's former one.
View* replaceTitleView(NavigationBar& bar, const QString& title)
{
    // The former view has to be found before the new one joins the bar, because both carry the
    // same tag. It is disposed of only after the new view has taken its place.
    View* former = bar.viewWithTag(kTitleTag);
    auto* view = new View;
    view->tag = kTitleTag;
    // This is the only record of the title as a whole; the labels are added later and are not read
    // back.
    view->setAccessibleName(title);
    view->resize(kTitleSize);
    bar.setTitleView(view);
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

namespace SkinStyling {

// ---- Look-ups

Picture defaultImageWithCodeName(const QString& code)
{
    return NRSkinManager::imageForName(defaultSkin().images.value(code).toString());
}

QString get568hImageName(QString name)
{
    if (const qsizetype scale = name.indexOf('@'); scale >= 0)
        return name.insert(scale, "-568h");
    if (!isTallRetinaScreen())
        return name;
    return name.insert(name.contains('.') ? name.indexOf('.') : name.size(), "-568h@2x");
}

Picture imageCompatibleWithCodeName(const QString& code)
{
    if (!isTallRetinaScreen())
        return skinImage(code);
    const QString current = NRSkinManager::sharedManager().imageNameWithCodeName(code);
    const QString standard = defaultSkin().images.value(code).toString();
    // The current skin's ordinary picture comes before the default skin's tall one, so a skin
    // without tall pictures still keeps its own look. The default skin's ordinary picture is the
    // last resort, below.
    for (const QString& name : {get568hImageName(current), current, get568hImageName(standard)}) {
        if (const Picture picture = NRSkinManager::imageForName(name); !picture.isNull())
            return picture;
    }
    return defaultImageWithCodeName(code);
}

QColor defaultColorWithCodeName(const QString& code)
{
    return NRSkinManager::colorWithCodeName(code, defaultSkin().colors);
}

std::optional<TextStyle> fontWithCodeName(const QString& code, const QVariantMap& dictionary)
{
    // An entry is either a bare size or a map with size, name and bold. The size is required:
    // without one the result is empty, even if a face is named. A bare number gives an empty map
    // here, and so the regular weight.
    const auto plain = boldFontWithCodeName(code, dictionary);
    const QVariantMap fields = dictionary.value(code).toMap();
    // A named face takes precedence, and bold is then not looked at. {size: 16, bold: true} gives
    // the bold system font at 16 points; with a name added, it gives that face instead.
    if (const QString face = fields.value("name").toString(); plain && !face.isEmpty())
        return NRFontManager::fontWithFace(face, *plain);
    return plain && fields.value("bold").toBool() ? plain->bold() : plain;
}

std::optional<TextStyle> defaultFontWithCodeName(const QString& code)
{
    return fontWithCodeName(code, defaultSkin().fonts);
}

TextStyle fontWithCodeName(const QString&)
{
    return NRFontManager::sharedManager().inCurrentFace(ViewUtil::systemFontOfSize(20));
}

std::optional<TextStyle> boldFontWithCodeName(const QString& code, const QVariantMap& dictionary)
{
    const QVariant value = dictionary.value(code);
    const double size = (value.typeId() == QMetaType::QVariantMap ? value.toMap().value("size") : value).toDouble();
    // A missing or unreadable size converts to 0 and so counts as no font, as does anything else
    // below 1.
    return size >= 1 ? std::optional(ViewUtil::systemFontOfSize(size)) : std::nullopt;
}

std::optional<TextStyle> boldFontWithCodeName(const QString& code)
{
    return boldFontWithCodeName(code, NRSkinManager::sharedManager().holderOf(code, &NRSkinManager::Skin::fonts));
}

QSizeF sizeWithCodeName(const QString& code, const QVariantMap& dictionary)
{
    const QVariantMap fields = dictionary.value(code).toMap();
    // The entry's x becomes the width and its y the height; a missing entry or field gives 0. The
    // title's shadow offset is read this way.
    return {fields.value("x").toDouble(), fields.value("y").toDouble()};
}

QSizeF sizeWithCodeName(const QString& code)
{
    return sizeWithCodeName(code, NRSkinManager::sharedManager().currentSkin().others);
}

// ---- Styling

QSizeF sizeWithString(const QString& text, TextStyle font, QSizeF limit)
{
    const QSizeF size = measureText(text, font, limit.width()).boundedTo(limit);
    // Rounding up comes after the limit is applied, so a fractional limit can be passed by less
    // than a point: 99.5 may give 100.
    return {std::ceil(size.width()), std::ceil(size.height())};
}

ImageView* skinDisclosureIndicatorImageView()
{
    return new ImageView(skinImage("imageKdpCustomDisclosureIndicator"));
}

ImageView* skinCheckMarkImageView()
{
    return new ImageView(skinImage("imageKdpCheckmark"));
}

View* barButtonItemWithTitle(const QString& title, const Picture& normal, const Picture& highlighted,
                             std::function<void()> action)
{
    return MBarButtonItem::barButtonItemWithTitle(title, normal, highlighted, std::move(action));
}

void setCurrentBackgroundColorOfNavigationBar(NavigationBar& bar, bool forLight)
{
    bar.setBackgroundColor(skinColor(forLight ? "colorkdcmNavBackgroundLight" : "colorkdcmNavBackgroundDark"));
}

void setDefaultSkinTitle(const QString& title, NavigationBar& bar)
{
    // No shadow colour is passed, so the default, a clear one, leaves the title without a shadow.
    setCurrentSkinTitle(title, bar, defaultColorWithCodeName("colorKdpNavigationTitle"));
}

void setCurrentSkinTitle(const QString& title, NavigationBar& bar)
{
    setCurrentSkinTitle(title, bar, skinColor("colorKdpNavigationTitle"), skinColor("colorKdpNavigationTitleShadow"),
                        sizeWithCodeName("shadowKdpNavigationTitle"));
}

void setCurrentSkinTitle(const QString& title, NavigationBar& bar, QColor textColor, QColor shadowColor,
                         QSizeF shadowOffset)
{
    View* view = replaceTitleView(bar, title);
    const TextStyle font = fontWithCodeName("fontKdpNavigationTitle");
    // The shadow is a second label with the same text, added first so that the title lies over it.
    // An offset of {0, -1} puts it one point higher than the title.
    if (shadowColor.alpha() > 0)
        addLine(*view, title, font, shadowColor,
                view->bounds().translated(shadowOffset.width(), shadowOffset.height()));
    addLine(*view, title, font, textColor, view->bounds());
}

void setCurrentSkinTitle(const QString& title, const QString& subTitle, NavigationBar& bar)
{
    const NRFontManager& fonts = NRFontManager::sharedManager();
    // Only the title is stored for reading back, not the subtitle.
    View* view = replaceTitleView(bar, title);
    // The frames overlap on purpose of the layout: the title takes 3 to 29 and the subtitle 21 to
    // 43, with each text needing only part of its frame's height.
    addLine(*view, title, fonts.inCurrentFace(Type::input), Color::white, {0, 3, view->width(), 26});
    addLine(*view, subTitle, fonts.inCurrentFace(Type::tab), skinColor("colorKdpNavigationItemTitleNormal"),
            {0, 21, view->width(), 22});
}

QString currentSkinTitleOfNavigationBar(NavigationBar& bar)
{
    const View* view = bar.viewWithTag(kTitleTag);
    // A null string means that the bar has no title view made by these functions.
    return view ? view->accessibleName() : QString();
}

} // namespace SkinStyling
