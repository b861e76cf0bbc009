/*
 * Turns catalogue lines into offers and back, dropping those that cannot be used. toMap() writes
 * the same keys that fromMap() reads, so an offer can be stored and restored.
 */
#include "offline/PackOffer.h"

#include "core/Json.h"

#include <QRegularExpression>

std::optional<PackOffer> PackOffer::fromMap(const QVariantMap& fields)
{
    // \A and \z tie the match to the whole text; a $ would also let a final line break through.
    // Upper-case digits pass because the digest is lowered before the match.
    static const QRegularExpression digest(R"(\A[0-9a-f]{64}\z)");
    const auto record = OfflineDictRecord::fromMap(fields);
    if (!record || record->size <= 0)
        return {};
    PackOffer offer{*record, fields["minVersion"].toInt(), QUrl(fields["url"].toString()),
                    fields["sha256"].toString().toLower()};
    // State and outdated are set here, whatever the line says about them.
    offer.record.state = OfflineDictRecord::State::Enabled;
    offer.record.outdated = false;
    return digest.match(offer.sha256).hasMatch() ? std::optional(offer) : std::nullopt;
}

QVariantMap PackOffer::toMap() const
{
    QVariantMap fields = record.toMap();
    fields.insert({{"minVersion", minVersion}, {"url", url.toString(QUrl::FullyEncoded)}, {"sha256", sha256}});
    return fields;
}

std::optional<std::vector<PackOffer>> PackOffer::parseCatalogue(const QByteArray& json)
{
    // An answer without a list gives nothing, whereas an empty list, or one with only unusable
    // lines, gives an empty catalogue.
    const QJsonValue lines = Json::parseWithin(json)["dicts"];
    if (!lines.isArray())
        return {};
    std::vector<PackOffer> offers;
    for (const QJsonValue& line : lines.toArray()) {
        const auto offer = fromMap(line.toObject().toVariantMap());
        const auto clashes = [&](const PackOffer& other) {
            return other.record.productId == offer->record.productId || other.record.file == offer->record.file;
        };
        // The test of offer must stand first, since clashes dereferences it. Of two lines with the
        // same product or file, the earlier one wins.
        if (offer && std::ranges::none_of(offers, clashes))
            offers.push_back(*offer);
    }
    return offers;
}
