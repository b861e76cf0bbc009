#include "result/KLWikiViewController.h"

#include "kit/widgets/ErrorView.h"
#include "lookup/KLDictQuerier.h"
#include "result/DictCategory.h"
#include "result/DictResultWebView.h"
#include "result/PageLink.h"
#include "result/WaitingLine.h"
#include "settings/Servers.h"
#include "ui/screens/Toast.h"

namespace {

constexpr int kLongestTitle = 60;

QString wikiTitle(const QString& term)
{
    return term.isEmpty() ? "百科" : "百科:" + term.left(kLongestTitle);
}

QString titleOf(const KLWikiViewController::Request& request)
{
    if (request.kind != KLWikiViewController::Request::Kind::FullEntry)
        return wikiTitle(request.query);
    const QString word = request.query.left(kLongestTitle);
    if (request.model.isNull())
        return word;
    return DictCategory::shared().getCategoryDisplayNameWithId(request.dictId) + ' ' + word;
}

} // namespace

void KLWikiViewController::open(ViewController& from, Request request)
{
    NavigationController* stack = from.navigationController();
    if (stack && stack->top() == &from)
        stack->push(makeScreen<KLWikiViewController>(std::move(request)));
}

KLWikiViewController::KLWikiViewController(Request request) : request_(std::move(request))
{
    request_.query = request_.query.trimmed();
    setHidesTabBar(true);
}

void KLWikiViewController::viewDidLoad()
{
    BSBaseViewController::viewDidLoad();
    view()->setBackgroundColor(Color::page);
    setTitle(titleOf(request_));

    webView_ = view()->add<DictResultWebView>(DictResultWebView::Form::Full);
    webView_->setAccessibleName("全文");
    webView_->fillSuperview();
    webView_->onLink = [this](const QString& link) { followLink(PageLink::parse(link)); };
    webView_->loadHTMLView();

    loading_ = view()->add<WaitingLine>("正在从云端加载解释...");
    loading_->setFrame(0, 100, view()->width(), 40);
    emptyView_ = view()->add<StateView>();
    emptyView_->fillSuperview();
    errorView_ = view()->add<ErrorView>([this] { load(); });
    errorView_->fillSuperview();
    load();
}

void KLWikiViewController::scrollToTop()
{
    webView_->scrollToTop();
}

void KLWikiViewController::followLink(const PageLink& link)
{
    if (link.kind == PageLink::Kind::Sentence)
        Toast::show("例句发音");
    link.follow(*this, whileActive(), request_.dictId);
}

void KLWikiViewController::load()
{
    if (!request_.model.isNull())
        return renderFullResult(request_.dictId, request_.model);
    if (request_.query.isEmpty())
        return showNoResult();
    if (!Servers::isConfigured()) {
        emptyView_->showEmpty("book_circle", "在线百科需要词典服务器，可在设置中填写");
        return showOnly(emptyView_);
    }

    showOnly(loading_);
    const KLDictQuerier& querier = KLDictQuerier::sharedInstance();
    const auto onAnswer = [this](const DictAnswer& answer) { receive(answer); };
    switch (request_.kind) {
    case Request::Kind::FullEntry: return querier.getWebJsonForWord(this, request_.query, request_.dictId, onAnswer);
    case Request::Kind::Wiki: return querier.getJsonWikiOfWord(this, request_.query, onAnswer);
    case Request::Kind::WikiList: return querier.getJsonWikiListOfWord(this, request_.query, onAnswer);
    }
}

void KLWikiViewController::receive(const DictAnswer& answer)
{
    if (answer.failed())
        showOnly(errorView_);
    else if (request_.kind == Request::Kind::FullEntry)
        renderFullResult(request_.dictId, answer.json[request_.dictId]);
    else
        renderResult(answer);
}

void KLWikiViewController::renderResult(const DictAnswer& answer)
{
    if (const QString input = answer.json["input"].toString(); input.startsWith(kWikiTermPrefix))
        setTitle(wikiTitle(input.mid(kWikiTermPrefix.size())));
    if (request_.kind == Request::Kind::Wiki && answer.status == DictAnswer::Status::Found) {
        workQueue().post([word = kWikiTermPrefix + request_.query, json = answer.text()] {
            KLDictHistory::sharedInstance().addWordWithJsonDefinition(word, json);
        });
    }
    const QString id = answer.json.contains("baike_detail") ? "baike_detail" : "baike_relative";
    renderFullResult(id, answer.json[id]);
}

void KLWikiViewController::renderFullResult(const QString& id, const QJsonValue& model)
{
    if (model.isUndefined() || model.isNull())
        return showNoResult();
    webView_->render(id, model);
    showOnly(webView_);
}

void KLWikiViewController::showOnly(View* shown)
{
    // The page goes on loading while it is transparent, but not while it is hidden.
    webView_->setAlpha(shown == webView_ ? 1 : 0);
    for (View* state : std::initializer_list<View*>{loading_, emptyView_, errorView_})
        state->setHidden(state != shown);
}

void KLWikiViewController::showNoResult()
{
    const bool isWiki = request_.kind != Request::Kind::FullEntry;
    emptyView_->showEmpty("doc_text_search", isWiki ? "没有百科结果" : "未找到相应释义");
    showOnly(emptyView_);
}
