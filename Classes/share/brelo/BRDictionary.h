#pragma once

#include "share/brelo/BRMediaMessage.h"

/// Each class lists its fields once, to a Writer or to a Reader.
namespace BRDictionary {

struct Writer {
    QCborMap map;

    void operator()(const QString& key, int value) { map[key] = value; }
    void operator()(const QString& key, bool value) { map[key] = value; }

    void operator()(const QString& key, const QString& value)
    {
        if (!value.isNull())
            map[key] = value;
    }

    void operator()(const QString& key, const BRData& value)
    {
        if (value)
            map[key] = *value;
    }

    void operator()(const QString& key, const std::optional<BRMediaMessage>& value)
    {
        if (value)
            map[key] = value->encodeToNSDict();
    }
};

struct Reader {
    const QCborMap map;

    void operator()(const QString& key, bool& value) const { value = map[key].toBool(); }
    void operator()(const QString& key, QString& value) const { value = map[key].toString(); }

    /// What is there but no number of this size reads as -1: as a code, 0 would say that all went well.
    void operator()(const QString& key, int& value) const
    {
        const qint64 number = map.contains(key) ? map[key].toInteger(-1) : 0;
        value = std::in_range<int>(number) ? int(number) : -1;
    }

    void operator()(const QString& key, BRData& value) const
    {
        value = map[key].isByteArray() ? BRData(map[key].toByteArray()) : std::nullopt;
    }

    void operator()(const QString& key, std::optional<BRMediaMessage>& value) const
    {
        if (map[key].isMap())
            value.emplace().decodeFromNSDict(map[key].toMap());
    }
};

/// Makes `variant` a new object of its alternative at `index`. False, changing nothing, when there is none but the
/// empty first.
template <std::size_t Next = 1, class Variant>
bool choose(Variant& variant, qint64 index)
{
    if constexpr (Next < std::variant_size_v<Variant>) {
        if (index != Next)
            return choose<Next + 1>(variant, index);
        variant.template emplace<Next>();
        return true;
    } else {
        return false;
    }
}

} // namespace BRDictionary
