#include "lookup/Simplified.h"

#include <QDebug>

#include <SimpleConverter.hpp>

#include <algorithm>
#include <memory>

namespace {

std::unique_ptr<opencc::SimpleConverter> makeConverter()
{
    try {
        return std::make_unique<opencc::SimpleConverter>("t2s.json");
    } catch (const std::exception& error) {
        qWarning() << "Traditional characters cannot be converted:" << error.what();
        return nullptr;
    }
}

} // namespace

QString toSimplified(const QString& text)
{
    constexpr char16_t kFirstIdeograph = 0x3400;
    if (std::ranges::all_of(text, [](QChar c) { return c.unicode() < kFirstIdeograph; }))
        return text;
    static const auto converter = makeConverter();
    // The converter would stop at a null character.
    if (!converter || text.contains(QChar()))
        return text;
    return QString::fromStdString(converter->Convert(text.toStdString()));
}
