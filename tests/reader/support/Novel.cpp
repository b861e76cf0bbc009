/*
 * Generates novels whose text can be predicted from chapter and paragraph numbers, as an EPUB or
 * as plain text, and imports files into the app's library. Both formats build on the same titles
 * and paragraphs, so a test can work out what a page should say without reading the book back.
 */
#include "testreader/Novel.h"

#include "books/DataEngine.h"
#include "core/Files.h"
#include "core/Paths.h"

// The closing x keeps one sign from being the start of another: without it c1p1 would also be
// found in c1p10.
QString novel::signOf(int chapter, int paragraph)
{
    return QString("c%1p%2x").arg(chapter).arg(paragraph);
}

QString novel::titleOf(int chapter)
{
    return QString("第%1章　上岛").arg(chapter);
}

// The sentences repeat in turn, so paragraph 5 takes the third one (5 % 3 = 2) and only the sign
// in front makes it unique.
QString novel::paragraph(int chapter, int number)
{
    static const QStringList sentences{
        "船在雾里走了很久，马达声像一根线，把我们和岸连着。等那根线也断了，我才看见灯塔。它比信里写的要矮一些。",
        "老看守人站在石阶上没有挥手。他接过箱子掂了掂，说书太多，岛上风大，夜里用不着这么多字。",
        "我跟着他往上走。一百零七级台阶，每一级中间都凹下去一点，像被同一只脚问候过很多年。“头一夜最长。”他说。灯还没点"
        "，海先"
        "黑了。"};
    return signOf(chapter, number) + sentences[number % sentences.size()];
}

SampleEpub novel::epub(int chapters, int paragraphs)
{
    SampleEpub book{.metadata = "<dc:title>灯塔看守人</dc:title>"};
    for (int chapter = 1; chapter <= chapters; ++chapter) {
        QString body = "<h1>" + titleOf(chapter) + "</h1>";
        for (int number = 0; number < paragraphs; ++number)
            body += "<p>" + paragraph(chapter, number) + "</p>\n";
        const QByteArray id = "chapter" + QByteArray::number(chapter);
        book.page(id, id + ".xhtml", body.toUtf8());
        book.navPoints += SampleEpub::navPoint(id, titleOf(chapter).toUtf8(), id + ".xhtml");
    }
    return book;
}

QByteArray novel::text(int chapters, int paragraphs)
{
    QString text;
    // Zero chapters still make one pass, which writes the paragraphs of chapter 1 without a
    // heading.
    for (int chapter = 1; chapter <= std::max(chapters, 1); ++chapter) {
        if (chapters > 0)
            text += titleOf(chapter) + '\n';
        for (int number = 0; number < paragraphs; ++number)
            text += "　　" + paragraph(chapter, number) + '\n';
    }
    return text.toUtf8();
}

// The importer reads from disk, so the content is written to the download cache first. A refused
// import throws with its reason, which ends the test there instead of handing on an unusable id.
QString novel::shelve(const QString& fileName, const QByteArray& content, const ImportOptions& options)
{
    const QString path = Paths::caches("download/" + fileName);
    Files::write(path, content);
    const ImportResult result = DataEngine::sharedInstance().importLocalBook(path, options);
    if (!result)
        throw std::runtime_error(result.reason().toStdString());
    return result.column().entryId;
}
