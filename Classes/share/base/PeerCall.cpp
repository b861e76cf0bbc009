/*
 * Pairs each link sent to another app with the callback that waits for its answer. start files the
 * callback under a random state once the link has been launched; handleOpenURL finds it by the
 * state that comes back, checks the return scheme and calls it once.
 */
#include "share/base/PeerCall.h"

#include "share/base/PeerApps.h"

#include <QUuid>

namespace {

struct Waiter {
    Owner owner;
    QString returnScheme;
    std::function<void(const PeerCall::Answer&)> done;
};

std::map<QString, Waiter>& waiters()
{
    static auto* const byState = new std::map<QString, Waiter>;
    // Waiters whose owner is gone are dropped at each access, before a lookup could find one and
    // call into it.
    std::erase_if(*byState, [](const auto& entry) { return !entry.second.owner.alive(); });
    return *byState;
}

} // namespace

bool PeerCall::start(Owner owner, const QString& scheme, const QString& action, Percent::Fields fields,
                     const QString& returnScheme, std::function<void(const Answer&)> done)
{
    const QString state = QUuid::createUuid().toString(QUuid::Id128);
    fields += Percent::Fields{{"return", returnScheme}, {"state", state}};
    if (!PeerApps::openURL(scheme + "://" + action + '?' + Percent::query(fields)))
        return false;
    waiters().emplace(state, Waiter{owner, returnScheme, std::move(done)});
    return true;
}

bool PeerCall::handleOpenURL(const QString& link)
{
    const Percent::Fields fields = Percent::parseQuery(link.section('?', 1));
    const Answer answer(fields.begin(), fields.end());
    auto& waiting = waiters();
    const auto waiter = waiting.find(answer["state"]);
    if (waiter == waiting.end() || !link.startsWith(waiter->second.returnScheme, Qt::CaseInsensitive))
        return false;
    // Taken out of the map before the call, so the same link finds nothing the second time and the
    // callback may itself start another question.
    waiting.extract(waiter).mapped().done(answer);
    return true;
}

int PeerCall::codeOf(const Answer& answer)
{
    bool readable = false;
    const int code = answer["code"].toInt(&readable);
    return readable ? code : -1;
}

QString PeerCall::pack(const QByteArray& bytes)
{
    // The bytes FB FF become "-_8" and not "+/8=", which would need escaping in a query.
    return bytes.toBase64(QByteArray::Base64UrlEncoding | QByteArray::OmitTrailingEquals);
}
