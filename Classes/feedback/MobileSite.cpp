#include "feedback/MobileSite.h"

#include "core/Http.h"
#include "settings/Servers.h"
#include "stats/StatManager.h"

namespace {

QUrl urlOf(const QString& pathAndQuery)
{
    return Servers::url(Server::MobileSite, pathAndQuery + '&' + StatManager::sharedInstance().commonParam());
}

void submit(Owner owner, Http::Request request, MobileSite::Done done)
{
    Http::send(owner, std::move(request),
               [done](const Http::Response& response) { done(response.answered() && response.status == 200); });
}

} // namespace

bool MobileSite::isConfigured()
{
    return Servers::isConfigured(Server::MobileSite);
}

void MobileSite::send(Owner owner, const FeedbackEvent& feedback, Done done)
{
    const QUrl url = urlOf("/feedback?");
    const QString score = feedback.nps == kNoScore ? QString() : QString("nps=%1\n").arg(feedback.nps);
    Percent::Fields fields = {{"email", feedback.email.isEmpty() ? QString() : feedback.email + ' '},
                              {"comment", score + feedback.suggestion},
                              {"refer", url.toString(QUrl::FullyEncoded)},
                              {"prodtype", "dict.client"},
                              {"isSubmited", "true"}};
    if (!feedback.contact.isEmpty())
        fields.prepend({"reporter", feedback.contact});
    submit(owner, Http::Request::form(url, fields), std::move(done));
}

void MobileSite::send(Owner owner, NPSEvent survey, Done done)
{
    submit(owner, {.url = urlOf(QString("/requestlog?c=MOBILE_DICT_NPS&nps=%1").arg(survey.score))}, std::move(done));
}
