/*
 * Converts Brelo messages to CBOR maps and back, and checks a send request. One list of fields
 * serves both directions, so a key has the same name when it is written and when it is read; the
 * encode and decode methods only hand that list their own type.
 */
#include "share/brelo/BRMessages.h"

#include "share/base/PeerApps.h"
#include "share/brelo/BRAPIManager.h"
#include "share/brelo/BRDictionary.h"

namespace {

constexpr qsizetype kLongestText = 10'240;

// The message is const when it is encoded and mutable when it is decoded, so the branches compare
// the type without its const. A type that has no branch gets just the three shared fields.
template <class Message>
void listFields(Message& message, auto& field)
{
    using Type = std::remove_const_t<Message>;
    field("type", message.type);
    field("fromAppID", message.fromAppID);
    field("toAppID", message.toAppID);
    if constexpr (std::is_same_v<Type, SendMessageToBRReq>) {
        field("bText", message.bText);
        field("text", message.text);
        field("scene", message.scene);
        field("message", message.message);
    } else if constexpr (std::is_same_v<Type, ShowMessageFromBRReq>) {
        field("message", message.message);
    } else if constexpr (std::is_same_v<Type, SendMessageToBRResp>) {
        field("code", message.code);
        field("errDescription", message.errDescription);
    }
}

QCborMap encode(const auto& message)
{
    BRDictionary::Writer writer;
    listFields(message, writer);
    return writer.map;
}

void decode(auto& message, const QCborMap& dictionary)
{
    const BRDictionary::Reader reader{dictionary};
    listFields(message, reader);
}

} // namespace

BREnvelope::BREnvelope(int type) : type(type), fromAppID(BRAPIManager::sharedManager().appID())
{
    // In Brelo itself an envelope starts without a recipient, and toAppID stays empty.
    if (!BRAPIManager::sharedManager().isBreloApp())
        toAppID = PeerApps::kBreloApi;
}

QCborMap BREnvelope::encodeToNSDict() const
{
    return encode(*this);
}

void BREnvelope::decodeFromNSDict(const QCborMap& dictionary)
{
    decode(*this, dictionary);
}

QCborMap SendMessageToBRReq::encodeToNSDict() const
{
    return encode(*this);
}

void SendMessageToBRReq::decodeFromNSDict(const QCborMap& dictionary)
{
    decode(*this, dictionary);
}

bool SendMessageToBRReq::isValid()
{
    // For media the text is cleared only when there is a message. Without one the request is
    // invalid and keeps its text.
    if (!bText) {
        if (message)
            text = QString();
        return message && message->isValid();
    }
    // The limit counts UTF-8 bytes, not characters: 3413 Chinese characters of three bytes make
    // 10239 and pass, 3414 make 10242 and fail. The message is gone by then, even if the text
    // fails.
    message.reset();
    const qsizetype bytes = text.toUtf8().size();
    if (bytes > 0 && bytes <= kLongestText)
        return true;
    BRAPIManager::sharedManager().log(QString("text;%1 > %2").arg(bytes).arg(kLongestText));
    return false;
}

QCborMap ShowMessageFromBRReq::encodeToNSDict() const
{
    return encode(*this);
}

void ShowMessageFromBRReq::decodeFromNSDict(const QCborMap& dictionary)
{
    decode(*this, dictionary);
}

QCborMap SendMessageToBRResp::encodeToNSDict() const
{
    return encode(*this);
}

void SendMessageToBRResp::decodeFromNSDict(const QCborMap& dictionary)
{
    decode(*this, dictionary);
}
