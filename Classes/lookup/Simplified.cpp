/*
 * Turns Traditional characters into Simplified ones with OpenCC, by general or by Taiwanese rules.
 * Text without ideographs comes back at once, so a converter is loaded when it is first needed and
 * then kept.
 */
#include "lookup/Simplified.h"

#include <QDebug>

#include <SimpleConverter.hpp>

#include <algorithm>
#include <memory>

namespace {

using Converter = std::unique_ptr<opencc::SimpleConverter>;

Converter makeConverter(const char* rules)
{
    try {
        return std::make_unique<opencc::SimpleConverter>(rules);
    } catch (const std::exception& error) {
        qWarning() << "Traditional characters cannot be converted:" << error.what();
        // Without a converter convert() returns the text unchanged, so lookups still work.
        return nullptr;
    }
}

bool hasIdeographs(const QString& text)
{
    constexpr char16_t kFirstIdeograph = 0x3400;
    // Kana such as あ (0x3042) lie below the limit; the surrogates of rare ideographs lie above it
    // and count.
    return std::ranges::any_of(text, [](QChar c) { return c.unicode() >= kFirstIdeograph; });
}

QString convert(const Converter& converter, const QString& text)
{
    // The converter would stop at a null character.
    return converter && !text.contains(QChar()) ? QString::fromStdString(converter->Convert(text.toStdString())) : text;
}

} // namespace

QString toSimplified(const QString& text)
{
    if (!hasIdeographs(text))
        return text;
    // Initialised once even if several threads arrive together; a failed load is not tried again.
    static const Converter converter = makeConverter("t2s.json");
    return convert(converter, text);
}

QString toSimplifiedFromTaiwan(const QString& text)
{
    if (!hasIdeographs(text))
        return text;
    static const Converter converter = makeConverter("tw2s.json");
    return convert(converter, text);
}
