/*
 * Sorts a failed login into a LoginError and words it in Chinese. Transport errors are settled
 * first; the body is read only when there was none.
 */
#include "auth/LoginError.h"

#include "core/Json.h"
#include "core/Reachability.h"

LoginError loginErrorOf(const Http::Response& response)
{
    switch (response.error) {
    case Http::Error::None: break;
    case Http::Error::NoServer: return LoginError::NoServer;
    case Http::Error::Certificate: return LoginError::Certificate;
    // Whatever transport error is left is told apart by the state of the network now, not when the
    // request was sent.
    default: return Reachability::isConnected() ? LoginError::NoAnswer : LoginError::Offline;
    }

    // A body that is no JSON object turns into an empty one and ends as BadReply. With {"tpcode":
    // 460} the result is WrongPassword.
    const QJsonObject reply = Json::parse(response.body).toObject();
    if (!reply.contains("tpcode"))
        return reply.contains("ecode") ? LoginError::Refused : LoginError::BadReply;
    switch (Json::integer(reply["tpcode"])) {
    case 412: return LoginError::TooManyAttempts;
    case 420: return LoginError::UnknownUser;
    case 422: return LoginError::AccountLocked;
    case 460: return LoginError::WrongPassword;
    case 500:
    case 503: return LoginError::ServerTrouble;
    default: return LoginError::Refused;
    }
}

QString describe(LoginError error)
{
    // There is no default, so a compiler can point out a value without a sentence. At run time
    // such a value would get the text for NoServer.
    switch (error) {
    case LoginError::TooManyAttempts: return "尝试次数过多，请稍后再试";
    case LoginError::UnknownUser: return "这个账号不存在，请检查用户名";
    case LoginError::AccountLocked: return "这个账号已被锁定";
    case LoginError::WrongPassword: return "密码不正确，请重新输入";
    case LoginError::ServerTrouble: return "服务器暂时不可用，请稍后再试";
    case LoginError::Refused: return "服务器拒绝了这次登录";
    case LoginError::SessionExpired: return "身份验证失败，请重新登录";
    case LoginError::BadReply: return "无法识别服务器的回应，请稍后再试";
    case LoginError::NoAnswer: return "服务器没有回应，请稍后再试";
    case LoginError::Certificate: return "服务器的证书不可信，已停止登录";
    case LoginError::Offline: return "网络未连接，请检查网络设置";
    case LoginError::NoServer: break;
    }
    return "还没有设置服务器，暂时无法登录";
}
