/*
 * Sends opinions, survey scores and update checks over HTTP, and turns each response into a
 * broadcast by announce() and then a call to the asker's callback. Opinions and scores share
 * submit(), which judges by the response's state alone; the update check has a handler of its own,
 * since its answer must also parse. Opinions and update checks are broadcast under the same two
 * names, so a listener has to tell them apart by "sender".
 */
#include "feedback/MobileSite.h"

#include "core/Http.h"
#include "core/NotificationCenter.h"
#include "settings/Servers.h"
#include "stats/StatManager.h"
#include "util/Notifications.h"

using MobileSite::Outcome;

namespace {

constexpr qint64 kLargestAnswer = 64 << 10;

// The strings must outlive the Sender: the callback in submit() copies it, but that copies the
// references and not the text.
struct Sender {
    const char* name;
    const QString& success;
    const QString& failure;
};

const Sender kFeedback{"FeedbackEvent", Notifications::kFeedbackSuccess, Notifications::kFeedbackFailure};
const Sender kUpdateCheck{"AppUpdateInfoEvent", Notifications::kFeedbackSuccess, Notifications::kFeedbackFailure};
const Sender kSurvey{"NPSEvent", Notifications::kNPSSuccess, Notifications::kNPSFailure};

// The path must already hold its question mark, since the common parameters are joined on with
// '&': "/feedback?" turns into "/feedback?&" and the parameters.
QUrl urlOf(const QString& pathAndQuery)
{
    return Servers::url(Server::MobileSite, pathAndQuery + '&' + StatManager::sharedInstance().commonParam());
}

bool wasTaken(const Http::Response& response)
{
    return response.answered() && response.status == 200;
}

void announce(const Sender& sender, bool succeeded, int status, QVariantMap userInfo = {})
{
    userInfo["sender"] = sender.name;
    if (!succeeded)
        userInfo["errorInfo"] = status;
    NotificationCenter::post(succeeded ? sender.success : sender.failure, userInfo);
}

void submit(Owner owner, const Sender& sender, Http::Request request, MobileSite::Done done)
{
    Http::send(owner, std::move(request), [sender, done = owner.guard(done)](const Http::Response& response) mutable {
        const bool taken = wasTaken(response);
        announce(sender, taken, response.status);
        // A status of 200 is Taken. Any other response is Unanswered if the request may have
        // arrived, so that the asker does not treat it as surely lost, and Failed if not.
        done(taken ? Outcome::Taken : response.mayHaveArrived ? Outcome::Unanswered : Outcome::Failed);
    });
}

} // namespace

bool MobileSite::isConfigured()
{
    return Servers::isConfigured(Server::MobileSite);
}

void MobileSite::send(Owner owner, const FeedbackEvent& feedback, Done done)
{
    const QUrl url = urlOf("/feedback?");
    // The score travels as the first line of the comment: 9 with the text "Good" gives "nps=9", a
    // line break and "Good".
    const QString score = feedback.nps == kNoScore ? QString() : QString("nps=%1\n").arg(feedback.nps);
    Percent::Fields fields = {{"email", feedback.email.isEmpty() ? QString() : feedback.email + ' '},
                              {"comment", score + feedback.suggestion},
                              {"refer", url.toString(QUrl::FullyEncoded)},
                              {"prodtype", "dict.client"},
                              {"isSubmited", "true"}};
    // An empty name is left out altogether, while an empty number is still sent as an empty field.
    if (!feedback.contact.isEmpty())
        fields.prepend({"reporter", feedback.contact});
    submit(owner, kFeedback, Http::Request::form(url, fields), std::move(done));
}

void MobileSite::send(Owner owner, NPSEvent survey, Done done)
{
    const QUrl url = urlOf(QString("/requestlog?c=MOBILE_DICT_NPS&nps=%1").arg(survey.score));
    submit(owner, kSurvey, {.url = url, .repeatable = false}, std::move(done));
}

void MobileSite::send(Owner owner, AppUpdateInfoEvent, std::function<void(const std::optional<AppUpdateInfo>&)> done)
{
    // Keeps what follows the first "client=mobile&": "a=1&client=mobile&b=2" gives "b=2". If that
    // text were absent, the query would be empty.
    const QString query = StatManager::sharedInstance().commonParam().section("client=mobile&", 1);
    Http::send(owner, {.url = Servers::url(Server::MobileSite, "/softupdate?" + query), .maxBytes = kLargestAnswer},
               [done = owner.guard(done)](const Http::Response& response) mutable {
                   // A 200 whose body does not parse counts as a failure too: it is broadcast with
                   // 200 under "errorInfo", and the asker gets nothing.
                   const auto info = wasTaken(response) ? AppUpdateInfoParser::parse(response.body) : std::nullopt;
                   announce(kUpdateCheck, info.has_value(), response.status, info.value_or(AppUpdateInfo()).toMap());
                   done(info);
               });
}
