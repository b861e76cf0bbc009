#include "result/PageLink.h"

#include "core/Http.h"
#include "core/Percent.h"
#include "kit/browser/Links.h"
#include "lookup/KLDictQuerier.h"
#include "pronounce/KLSoundView.h"
#include "result/DictResultViewController.h"
#include "result/KLWikiViewController.h"
#include "stats/DictStatistics.h"

namespace {

PageLink linkTo(PageLink::Kind kind, const QString& value)
{
    return value.trimmed().isEmpty() ? PageLink() : PageLink{kind, value};
}

PageLink wikiLink(QString term)
{
    const QString listSuffix = "&wikisearch";
    const bool isList = term.endsWith(listSuffix);
    if (isList)
        term.chop(listSuffix.size());
    return linkTo(isList ? PageLink::Kind::WikiList : PageLink::Kind::Wiki, Percent::decodeForm(term).value_or(term));
}

} // namespace

PageLink PageLink::parse(const QString& link)
{
    const QString scheme = link.section(':', 0, 0);
    const QString rest = link.section(':', 1);
    if (scheme == "link")
        return linkTo(Kind::Word, Percent::decode(rest).value_or(rest));
    if (scheme == "audio")
        return linkTo(Kind::Sentence, rest);
    if (scheme == "app" && rest.startsWith(kWikiTermPrefix))
        return wikiLink(rest.mid(kWikiTermPrefix.size()));
    if (scheme == "file")
        return linkTo(Kind::Picture, rest.section("index=", 1));
    if (Http::isWebAddress(QUrl(link)))
        return {Kind::Web, link};
    return {};
}

void PageLink::follow(ViewController& from, Owner active, const QString& dictId) const
{
    using Request = KLWikiViewController::Request;
    switch (kind) {
    case Kind::Word: DictResultViewController::openWord(from, value); break;
    case Kind::Sentence:
        DictStatistics::logBasicEventWithType(EventType::Action, "dict_sentence_voice", dictId);
        KLSoundView::pronounce(active, KLDictQuerier::sharedInstance().getSents(value));
        break;
    case Kind::Wiki: KLWikiViewController::search(from, value); break;
    case Kind::WikiList: KLWikiViewController::open(from, {Request::Kind::WikiList, value}); break;
    case Kind::Web: Links::openInSafari(value); break;
    case Kind::Picture:
    case Kind::None: break;
    }
}
