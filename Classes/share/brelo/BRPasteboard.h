#pragma once

#include <QCborMap>

/// The one record through which Brelo and its partners hand each other messages: a CBOR map on the clipboard, beside
/// whatever the person has copied. Any app may have put it there.
struct BRPasteboard {
    static constexpr auto kType = "application/x-pasteBoardDataType";

    /// Application id → its name, id and icon.
    QCborMap apps;
    /// The message in transit.
    std::optional<QCborMap> message;

    /// An empty record when there is none that can be read.
    static BRPasteboard read();
    /// The person's text travels along with a message, so that it comes back even from a peer that keeps nothing but
    /// the record.
    void write() const;

    /// What such a peer has kept of it.
    QString savedText;
};
