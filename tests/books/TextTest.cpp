#include "LibraryTest.h"

#include <QStringEncoder>

namespace {

using Text = LibraryTest;

TEST_F(Text, EveryEncodingGivesTheSameBook)
{
    // Several blocks long, so that characters and lines straddle their ends.
    const QString text =
        "第1章 开始\n" + QString("灯塔𠮷a看守人\n").repeated(12'000) + "　第十二回 继续\n第十回" + QString(61, u'长');
    constexpr auto kBom = QStringEncoder::Flag::WriteBom;
    const QByteArray files[] = {text.toUtf8(),
                                QStringEncoder(QStringEncoder::Utf8, kBom)(text),
                                QStringEncoder(QStringEncoder::Utf16LE, kBom)(text),
                                QStringEncoder(QStringEncoder::Utf16BE, kBom)(text),
                                QStringEncoder(QStringEncoder::Utf16LE)(text),
                                QStringEncoder(QStringEncoder::Utf16BE)(text),
                                QStringEncoder("GB18030")(text),
                                QString(text).replace('\n', "\r\n").toUtf8() + "\n\xff"};
    for (const QByteArray& file : files) {
        SCOPED_TRACE(&file - files);
        const auto book = importFile(download("story.txt", file));
        EXPECT_THAT(contentsOf(*book), ElementsAre("第1章 开始|2.html", "　第十二回 继续|3.html"));
        EXPECT_EQ(search(*book, "灯塔𠮷a看守人").count("第1章 开始: [灯塔𠮷a看守人]"), 12'000);
    }
    const Column entry = library->getColumnFromLocal("story.txt").value();
    EXPECT_EQ(entry.title, "story");
    EXPECT_EQ(entry.fileType, BookFileType::Txt);
}

TEST_F(Text, ChaptersAreFoundHoweverHighTheyCount)
{
    const QStringList headings{"第九百九十九章", "第一千章 灯", "第两千零一章", "第二〇一回", "第壹佰卷", "第１２节"};
    QStringList titles;
    const auto book = importFile(download("a.txt", headings.join("\n第一千个人\n").toUtf8()));
    for (const Section& section : book->getBookCatalogOriginal().sections())
        titles.append(section.title);
    EXPECT_EQ(titles, headings);
}

TEST_F(Text, LongTextsAreCutWithoutLosingAnything)
{
    const QByteArray line = QByteArray(99, 'x') + "y\n";
    for (const QByteArray& text : {line.repeated(5000), line.trimmed().repeated(5000)}) {
        const auto book = importFile(download("long.txt", text));
        EXPECT_THAT(contentsOf(*book).size(), testing::AllOf(testing::Ge(2), testing::Le(3)));
        EXPECT_EQ(search(*book, "y").size(), 5000);
    }
}

TEST_F(Text, TextIsNeverMarkupAndCanWrapAtItsBlanks)
{
    const auto book = importFile(download("a.txt", "  if a<b &amp;  <script>x()</script>"));
    const QString id = book->getBookCatalogOriginal().chapters[0].sections[0].id;
    EXPECT_THAT(pageOf(*book, id),
                HasSubstr("<p>\u00a0\u00a0if a&lt;b &amp;amp; \u00a0&lt;script&gt;x()&lt;/script&gt;</p>"));
    EXPECT_EQ(search(*book, "if a<b").size(), 1);
}

} // namespace
