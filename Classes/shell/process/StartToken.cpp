/*
 * Takes the start token out of the environment, preferring the first variable when both are set,
 * so that later children inherit neither.
 */
#include "process/StartToken.h"

QByteArray StartToken::take()
{
    constexpr auto kWaylandVariable = "XDG_ACTIVATION_TOKEN";
    const QByteArray token = qgetenv(kVariable);
    const QByteArray waylandToken = qgetenv(kWaylandVariable);
    qunsetenv(kVariable);
    qunsetenv(kWaylandVariable);
    return token.isEmpty() ? waylandToken : token;
}
