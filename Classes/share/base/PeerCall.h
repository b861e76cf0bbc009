#pragma once

#include "core/Lifetime.h"
#include "core/Percent.h"

#include <QHash>

/// A question to another app, which answers by opening a link of this one.
///
/// The question carries a random "state" that the answer must repeat, so a link that nobody waits for, or that comes
/// twice, does nothing.
namespace PeerCall {

using Answer = QHash<QString, QString>;

/// Opens "scheme://action?fields&return=…&state=…". False when the desktop would not; then no answer comes.
bool start(Owner owner, const QString& scheme, const QString& action, Percent::Fields fields,
           const QString& returnScheme, std::function<void(const Answer&)> done);

/// False when nobody waits for this link.
bool handleOpenURL(const QString& link);

/// The "code" of an answer; -1, a failure, when it has none.
int codeOf(const Answer& answer);
/// Bytes as the value of a field.
QString pack(const QByteArray& bytes);

} // namespace PeerCall
