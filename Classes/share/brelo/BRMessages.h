#pragma once

#include "share/brelo/BRMediaMessage.h"

#include <QVariant>

/// What requests and responses have in common. A new one is addressed from the registered app to Brelo.
struct BREnvelope {
    /// Tells the receiving side the class.
    int type;
    QString fromAppID;
    QString toAppID;

    QCborMap encodeToNSDict() const;
    void decodeFromNSDict(const QCborMap& dictionary);
    bool isValid() const { return true; }

protected:
    explicit BREnvelope(int type);
};

struct BRBaseReq : BREnvelope {
    explicit BRBaseReq(int type = 0) : BREnvelope(type) {}
};

struct BRBaseResp : BREnvelope {
    explicit BRBaseResp(int type = 0) : BREnvelope(type) {}

    /// 0 for done, -2 when the person went back.
    int code = 0;
    QString errDescription;
};

struct SendMessageToBRReq : BRBaseReq {
    SendMessageToBRReq() : BRBaseReq(1) {}

    bool bText = false;
    /// 0 for a chat, 1 for the friends' timeline.
    int scene = 0;
    QString text;
    std::optional<BRMediaMessage> message;
    /// The sender's own; it does not travel.
    QVariant internalData;

    QCborMap encodeToNSDict() const;
    void decodeFromNSDict(const QCborMap& dictionary);
    /// Settles the kind too: a text request loses its message, and a media request its text.
    bool isValid();
};

struct ShowMessageFromBRReq : BRBaseReq {
    ShowMessageFromBRReq() : BRBaseReq(2) {}

    std::optional<BRMediaMessage> message;

    QCborMap encodeToNSDict() const;
    void decodeFromNSDict(const QCborMap& dictionary);
};

struct SendMessageToBRResp : BRBaseResp {
    SendMessageToBRResp() : BRBaseResp(3) {}

    QCborMap encodeToNSDict() const;
    void decodeFromNSDict(const QCborMap& dictionary);
};

struct ShowMessageFromBRResp : BRBaseResp {
    ShowMessageFromBRResp() : BRBaseResp(4) {}
};

/// Neither of these two travels.
struct BRAuthReq : BRBaseReq {};
struct BRAuthResp : BRBaseResp {
    QString token;
};

/// Whatever can travel; the index is its `type`.
using BRMessage =
    std::variant<std::monostate, SendMessageToBRReq, ShowMessageFromBRReq, SendMessageToBRResp, ShowMessageFromBRResp>;
