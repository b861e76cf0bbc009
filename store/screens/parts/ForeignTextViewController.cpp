/*
 * Fills a screen with one `ForeignPage` and opens its web links through `StoreVisits`. The text is
 * either given to the constructor or passed to `show` later.
 */
#include "store/parts/ForeignTextViewController.h"

#include "store/parts/ForeignPage.h"
#include "store/parts/StoreVisits.h"

ForeignTextViewController::ForeignTextViewController(const QString& title, QString fragment)
    : fragment_(std::move(fragment))
{
    setTitle(title);
    setHidesTabBar(true);
}

void ForeignTextViewController::viewDidLoad()
{
    BSBaseViewController::viewDidLoad();
    view()->setBackgroundColor(Color::card);
    webView_ = view()->add<ForeignPage>(QMarginsF(Metric::margin, Metric::margin, Metric::margin, Metric::margin));
    webView_->fillSuperview();
    webView_->onWebLink = [this](const QUrl& url) { StoreVisits::openWebPage(*this, url.toEncoded()); };
    // With no text yet, nothing is loaded, and a subclass can call `show` once it has some.
    if (!fragment_.isEmpty())
        show(fragment_);
}

void ForeignTextViewController::show(const QString& fragment)
{
    // `webView_` is null until `viewDidLoad` has run, so this must not be called earlier.
    webView_->show(fragment);
}

void ForeignTextViewController::scrollToTop()
{
    webView_->scrollToTop();
}
