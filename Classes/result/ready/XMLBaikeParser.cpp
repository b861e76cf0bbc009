/*
 * Fetches an XML answer and turns it into one HTML string. parseXMLFileAtURL hands the body to
 * parse, which lets PageBuilder read it on a work queue and then passes the resulting Page to the
 * callbacks. setDidfind may end the request from within its call, so report tells whether to go on
 * and its answer has to be checked before any member is used. Failures of the network and of the
 * XML both end in parserErrorOccurred, which notes the error and delivers an apology as the page.
 */
#include "resultready/XMLBaikeParser.h"

#include "KLWordBookManager/StoredForm.h"
#include "core/Clock.h"
#include "core/Database.h"
#include "core/Http.h"
#include "core/WorkQueues.h"
#include "settings/Servers.h"

#include <QRegularExpression>
#include <QXmlStreamReader>

namespace {

constexpr auto kViewport =
    "<meta name='viewport' content='width=device-width, initial-scale=1.0, maximum-scale=1.6, user-scalable=no' />";
constexpr auto kApology = "<p>对不起！没有找到这个百科条目</p><p>可能是网络无连接,或者数据错误</p>";

QString linkStart(const QString& address)
{
    // toHtmlEscaped leaves single quotes alone, and one in the address would end the attribute
    // here.
    return "<a href='" + address.toHtmlEscaped().replace('\'', "&#39;") + "'>";
}

QString searchAddress(const QString& term)
{
    return Servers::address(Server::Dictionary) + "/search?q=bk:" + Percent::encode(term);
}

QString searchLink(const QString& term)
{
    return linkStart(searchAddress(term)) + term.toHtmlEscaped() + "</a>";
}

/// An entry's text is HTML. Its links to other entries, its entities and its bare formatting are kept; all else is
/// shown as text.
QString entryHtml(const QString& text)
{
    // The first closing quote counts: trying the later ones too would take the square of the text's length.
    static const QRegularExpression kept(R"(<a\s+href=(["'])app:bk:(?>(?<term>[^<>]*?)\1)[^<>]*>)"
                                         R"(|</?(?:p|br|b|i|em|strong|sub|sup|ul|ol|li)\s*/?>|</a>|&#?\w+;)",
                                         QRegularExpression::CaseInsensitiveOption);
    const auto plain = [](const QString& piece) {
        // An "app:bk:" that is left in plain text becomes the start of a search address. That is
        // escaped as well, since the text around it already is.
        return piece.toHtmlEscaped().replace("app:bk:", searchAddress({}).toHtmlEscaped());
    };
    // Text between matches goes through plain, while matches are kept or rebuilt. From x <a
    // href="app:bk:cat">cat</a> <img> come "x ", a fresh link to the search for cat, "cat", the
    // closing tag as it was, and &lt;img&gt; as text.
    QString html;
    qsizetype done = 0;
    for (const QRegularExpressionMatch& match : kept.globalMatch(text)) {
        const QString term = match.captured("term").replace("&amp;", "&");
        html += plain(text.sliced(done, match.capturedStart() - done));
        // The term is null when another branch of the pattern matched, and such a piece is copied
        // unchanged. A link is built anew, so other attributes of its tag are dropped; a term that
        // cannot be decoded is used as it stands.
        html += term.isNull() ? match.captured() : linkStart(searchAddress(Percent::decode(term).value_or(term)));
        done = match.capturedEnd();
    }
    return html + plain(text.sliced(done));
}

struct Page {
    QString html = kViewport;
    QString input;
    bool found = false;
    std::optional<QString> error;
};

/// Reads one answer.
class PageBuilder : public Page {
public:
    // The constructor reads the whole answer, so the object is a finished Page afterwards.
    PageBuilder(const QByteArray& xml, const QUrl& source) : reader_(xml)
    {
        const QString home = source.toString(QUrl::FullyEncoded);
        // The second closing div ends the one that begin opened for the section.
        credit_ = "<div><font size=-1>百科内容来自于：百科来源 " + linkStart(home) + home.toHtmlEscaped() +
                  "</a></font></div></div><br/><br/>";
        // Without namespace processing, a prefix that was never declared is no error. Names are
        // therefore compared in their qualified form.
        reader_.setNamespaceProcessing(false);
        while (!reader_.atEnd()) {
            if (reader_.readNext() == QXmlStreamReader::StartElement)
                start(reader_.qualifiedName().toString());
            else if (reader_.isEndElement())
                end(reader_.qualifiedName());
            else if (reader_.isCharacters() && inProse_)
                prose_ += reader_.text();
        }
        if (reader_.hasError())
            error = reader_.errorString();
    }

private:
    // The section being read, because a title means a heading in an entry but a link in a list of
    // hits.
    enum class Within { Nothing, Entry, Hits };

    void start(const QString& name)
    {
        if (name == "input") {
            input = text();
            // Everything up to and including the first "bk:" goes, so "bk:cat" becomes "cat".
            if (const qsizetype prefix = input.indexOf("bk:"); prefix >= 0)
                input.remove(0, prefix + 3);
        } else if (name == "BAIKE-DETAILS") {
            begin(Within::Entry, "<div>");
        } else if (name == "BAIKE-SEARCH") {
            begin(Within::Hits, "<div style='margin: 0px 0px 0px -20px;'><ol>");
        } else if (name == "typos") {
            html += "<div>";
            typosHeading_ = "<p>您要找的是不是";
        } else if (name == "typo") {
            // The heading goes out with the first suggestion and is empty from then on, so it
            // appears once, and not at all without suggestions.
            html += std::exchange(typosHeading_, {}) + "&nbsp;" + searchLink(text().trimmed()) + "&nbsp;";
        } else if (within_ == Within::Entry && (name == "title" || name == "subtitle")) {
            // Text gathered so far has to go out before the heading that interrupts it. inProse_
            // stays set, so the text after the heading is gathered again.
            writeProse();
            html += "<div><b>" + text().trimmed().toHtmlEscaped() + "</b></div>";
        } else if (within_ == Within::Entry && (name == "headSection" || name == "content")) {
            inProse_ = true;
        } else if (within_ == Within::Hits && name == "title") {
            html += "<li><b>" + searchLink(text().trimmed()) + "</b></li>";
        } else if (within_ == Within::Hits && name == "summary") {
            html += "<p>" + text().toHtmlEscaped() + "⋯⋯</p>";
        }
    }

    void end(QStringView name)
    {
        if (name == u"BAIKE-DETAILS" || name == u"BAIKE-SEARCH") {
            within_ = Within::Nothing;
            html += credit_;
        } else if (name == u"typos") {
            html += "</div>";
        } else if (name == u"headSection" || name == u"content") {
            writeProse();
            inProse_ = false;
        }
    }

    // Taking the text empties the buffer, so nothing is written twice.
    void writeProse() { html += entryHtml(std::exchange(prose_, {}).trimmed()); }

    void begin(Within section, const char* opening)
    {
        within_ = section;
        found = true;
        html += opening;
    }

    /// Up to the end of the element. Qt's own call for this recurses as deep as the server likes.
    QString text()
    {
        QString text;
        // Reads past the matching end tag, so end is not called for this element. For
        // <title>a<i>b</i></title> the depth runs 1, 2, 1, 0 and the text is "ab". Broken XML ends
        // the loop too, as atEnd turns true on an error.
        for (int depth = 1; depth > 0 && !reader_.atEnd();) {
            reader_.readNext();
            depth += reader_.isStartElement() - reader_.isEndElement();
            if (reader_.isCharacters())
                text += reader_.text();
        }
        return text;
    }

    QXmlStreamReader reader_;
    QString credit_;
    QString typosHeading_;
    Within within_ = Within::Nothing;
    /// The entry's running text, which subtitles may interrupt.
    QString prose_;
    bool inProse_ = false;
};

} // namespace

XMLBaikeParser::XMLBaikeParser(QUrl source, std::shared_ptr<Database> errorTrace)
    : source_(std::move(source)), errorTrace_(std::move(errorTrace))
{
}

void XMLBaikeParser::parseXMLFileAtURL(const QUrl& url)
{
    request_.renewLifetime();
    Http::get(request_, url, [this](const Http::Response& response) {
        if (!report(false))
            return;
        if (response.ok())
            parse(response.body);
        else
            parserErrorOccurred(
                QString("No answer (error %1, status %2)").arg(int(response.error)).arg(response.status));
    });
}

void XMLBaikeParser::parse(const QByteArray& xml)
{
    // The work gets its own copies of the bytes and the address and does not capture this, so it
    // does not depend on the parser staying alive.
    const auto build = [xml, source = source_]() -> Page { return PageBuilder(xml, source); };
    workQueue().run(request_, build, [this](const Page& page) {
        curInput_ = page.input;
        if (page.error)
            return parserErrorOccurred(*page.error);
        // A page without an entry or hits, such as one of other spellings, is delivered without a
        // second report. Otherwise the listener hears true first, and gets no page if it ends the
        // request on that.
        if ((!page.found || report(true)) && didFindBaikeResult)
            didFindBaikeResult(page.html);
    });
}

bool XMLBaikeParser::report(bool found)
{
    // The listener may destroy this parser during the call. The request and the function are
    // therefore copied first, and only these locals are used afterwards.
    const Owner request = request_;
    if (const auto tell = setDidfind)
        tell(found);
    return request.alive();
}

void XMLBaikeParser::parserErrorOccurred(const QString& error)
{
    if (errorTrace_) {
        // The task shares ownership of the database, which thus outlives the parser if need be.
        // The time is taken now, so it is that of the error and not of the later write.
        lowPriorityQueue().post([trace = errorTrace_, error, time = StoredForm::moment(Clock::now())] {
            trace->execute("CREATE TABLE IF NOT EXISTS ERRORTRACE (ERR TEXT, TYPE TEXT, TIME TEXT)");
            trace->execute("INSERT INTO ERRORTRACE VALUES (?, 'BaikeParser', ?)", {error, time});
        });
    }
    if (didFindBaikeResult)
        didFindBaikeResult(kApology);
}
