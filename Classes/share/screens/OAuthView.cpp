/*
 * Shows a service's login page and watches each address it is about to load. The first one that
 * completionOf() accepts is held back, the view closes and onFinish gets its query. A page that
 * fails or takes too long brings up the error view, from which load() can be run again.
 */
#include "share/screens/OAuthView.h"

#include "core/Percent.h"
#include "kit/widgets/ErrorView.h"
#include "ui/web/WebView.h"

namespace {

/// The engine itself would wait for minutes. A page that comes later still shows.
constexpr std::chrono::seconds kPatience{15};

// Addresses are compared without query, fragment and one closing slash, so "/done/?code=1" and
// "/done" are the same place.
QString placeOf(const QUrl& url)
{
    const QString place = url.toString(QUrl::RemoveQuery | QUrl::RemoveFragment);
    return place.endsWith('/') ? place.chopped(1) : place;
}

} // namespace

// The callback is resolved against the member, as the parameter has been moved from; `page` must
// therefore stay declared before callback_. From a page at "/oauth/authorize", "null" leads to
// "/oauth/null".
OAuthView::OAuthView(Owner owner, const QString& title, QUrl page, const QString& callback)
    : ShareScreen(owner, title), page(std::move(page)), callback_(this->page.resolved(callback))
{
}

void OAuthView::viewDidLoad()
{
    ShareScreen::viewDidLoad();
    web_ = view()->add<WebView>();
    web_->fillSuperview();
    error_ = view()->add<ErrorView>([this] { load(); });
    error_->fillSuperview();

    web_->onLoadFinished = [this] { loadDidEnd(false); };
    // Holding back the last address may be reported as a failed load, which must not bring up the
    // error view.
    web_->onLoadFailed = [this] { loadDidEnd(!finishing_); };
    web_->shouldLoad = [this](const QUrl& url, bool) {
        const auto values = completionOf(url);
        // The flag lets the view finish only once, though further matching addresses are still
        // held back. Closing is posted, so that it does not happen while the web view is waiting
        // for this answer.
        if (values && !std::exchange(finishing_, true)) {
            MainQueue::post(this, owner.guard([this, values] {
                close();
                onFinish(*values);
            }));
        }
        return !values;
    };
    load();
}

void OAuthView::load()
{
    error_->setHidden(true);
    startWaiting();
    patience_.start(kPatience, [this] { loadDidEnd(true); });
    // A retry begins again at the first page, not at the step the person had reached.
    web_->loadUrl(page);
}

void OAuthView::loadDidEnd(bool failed)
{
    // Finished, failed and overdue loads all end here. Stopping the timer keeps it from covering a
    // loaded page with the error.
    patience_.stop();
    stopWaiting();
    error_->setHidden(!failed);
}

std::optional<OAuthView::Values> OAuthView::completionOf(const QUrl& url) const
{
    // The query is split while still encoded, so an escaped "&" inside a value does not break it.
    // If a name is repeated, its last value stays.
    const Percent::Fields fields = Percent::parseQuery(url.query(QUrl::FullyEncoded));
    const Values values(fields.begin(), fields.end());
    // Without a callback the page comes back to itself, as it also does for each of its own steps.
    const bool isOwnStep = placeOf(url) == placeOf(page) && !values.contains("oauth_verifier");
    // When the callback is the page itself, only an address with "oauth_verifier" ends the login;
    // any other is loaded as one more step.
    return placeOf(url) == placeOf(callback_) && !isOwnStep ? std::optional(values) : std::nullopt;
}
