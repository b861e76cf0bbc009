/*
 * Saves notes by way of OAuth requests. A link, or a picture that has an address, is treated as a
 * page: prepareItem() fetches it, decodes it, strips its scripts and only then calls proceed(),
 * and show() sends it without a form. Other texts and pictures are shown for editing first.
 * Everything ends in sendStatus(), for a plain picture after its upload has given an address.
 */
#include "share/sharers/MemvoSharer.h"

#include "share/base/SharePicture.h"
#include "util/KLUtils.h"

#include <QStringDecoder>

namespace {

constexpr auto kBoundary = "7419jla7m5o4p6nd1n58ax9a1ztf8zYZ8YL33AL40TH";
// 16 times 2 to the 20th, or 16,777,216 bytes.
constexpr qint64 kLargestPage = 16 << 20;

/// UTF-8 if it reads as that; otherwise as the answer or the page declares, or else in the usual Chinese encoding.
QString textOf(const Http::Response& page)
{
    if (const QString text = page.text(); !text.isEmpty())
        return text;
    static const QRegularExpression charset(R"(charset=["']?([\w-]+))", QRegularExpression::CaseInsensitiveOption);
    // The header stands before the page, so its charset wins if both name one. Latin-1 turns each
    // byte into one character, which lets the pattern search bytes whose encoding is still
    // unknown; only the first 2048 of the body are looked at.
    const auto declared = charset.match(QString::fromLatin1(page.header("Content-Type") + ' ' + page.body.left(2048)));
    QStringDecoder decoder(qPrintable(declared.hasMatch() ? declared.captured(1) : "GB18030"));
    // A charset name that Qt does not know gives an invalid decoder, and the bytes are then read
    // as UTF-8.
    return decoder.isValid() ? decoder(page.body) : QString::fromUtf8(page.body);
}

QString withoutScripts(QStringView page)
{
    constexpr QStringView kClose = u"</script>";
    QString kept;
    // For "a<script>x</script>b" the first pass keeps "a" and moves the view on to "b"; no script
    // is found there, so "b" is appended and the result is "ab".
    for (qsizetype begin, end; (begin = page.indexOf(u"<script", 0, Qt::CaseInsensitive)) >= 0 &&
                               (end = page.indexOf(kClose, begin, Qt::CaseInsensitive)) >= 0;) {
        kept += page.first(begin);
        page = page.sliced(end + kClose.size());
    }
    return kept.append(page);
}

} // namespace

MemvoSharer::MemvoSharer() : OAuthSharer("Memvo", {"/oauth/request_token", "/oauth/authorize", "/oauth/access_token"})
{
}

Multipart::Body MemvoSharer::dataRFC2045WithDictionary(const Percent::Fields& fields)
{
    QList<Multipart::Part> parts;
    for (const auto& [name, text] : fields)
        parts.append({name, text.toUtf8()});
    Multipart::Body body = Multipart::encode(parts, kBoundary);
    body.bytes.prepend("Content-Type: " + body.contentType() + "\r\n");
    return body;
}

bool MemvoSharer::prepareItem()
{
    if (savesPage())
        fetchPage();
    else
        status = isPicture() ? item.title : item.text;
    return !savesPage();
}

void MemvoSharer::fetchPage()
{
    displayActivity("正在读取网页");
    // Without cookies: a page may name any address, and what is private to the session must not leave this way.
    Http::send(this, {.url = item.url, .cookies = false, .maxBytes = kLargestPage}, [this](const Http::Response& page) {
        if (!page.ok())
            return sendDidFail("无法读取这个网页");
        // Takes the response by value, since the work may run after the callback and its reference
        // are gone.
        const auto read = [page] { return withoutScripts(textOf(page)); };
        SharePicture::queue().run(this, read, [this](const QString& content) {
            hideActivity();
            status = content;
            proceed();
        });
    });
}

void MemvoSharer::show()
{
    if (savesPage())
        tryToSend();
    else
        showForm();
}

void MemvoSharer::send()
{
    sendDidStart();
    // A picture with an address has had its page read into status, so it goes out as text and is
    // not uploaded.
    if (isPicture() && !savesPage())
        sendImage();
    else
        sendStatus(status);
}

void MemvoSharer::sendStatus(const QString& content)
{
    // The type name wins over the title. If both are empty, trimming leaves just the date as the
    // note's title.
    const QString topic = item.typeName.isEmpty() ? item.title : item.typeName;
    SignedRequest request = post("/notes/open/note/create.json");
    request.body = dataRFC2045WithDictionary({{"author", "Kemlin词典"},
                                              {"source", item.url},
                                              {"title", (topic + ' ' + KLUtils::getToday()).trimmed()},
                                              {"content", content}});
    sendAndReport(request.prepare());
}

void MemvoSharer::sendImage()
{
    const auto upload = [this](const QByteArray& jpeg) {
        SignedRequest request = post("/notes/open/resource/upload.json");
        request.body = Multipart::encode({{"file", jpeg, "pic.jpeg", "image/jpeg"}}, kBoundary);
        return request.prepare();
    };
    uploadPicture(upload, "url", "图片没有保存成功", [this](const QString& address) {
        // Escaped because the address lands inside a quoted HTML attribute, where a bare quote or
        // ampersand would change the markup.
        sendStatus(address.isEmpty() ? status : "<img src=\"" + address.toHtmlEscaped() + "\"/> " + status);
    });
}
