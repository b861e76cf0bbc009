#include "LibraryTest.h"

#include <QStringEncoder>

namespace {

class Text : public LibraryTest {
protected:
    /// Without the empty ones, and with single blanks.
    QStringList paragraphsOf(const QByteArray& text)
    {
        static const QRegularExpression paragraph("<p[^>]*>([^<]*)</p>");
        const auto book = importFile(download("a.txt", text));
        const QString page =
            QString::fromStdString(pageOf(*book, book->getBookCatalogOriginal().chapters[0].sections[0].id));
        QStringList paragraphs;
        for (const auto& match : paragraph.globalMatch(page))
            paragraphs.append(match.captured(1).simplified());
        paragraphs.removeAll("");
        return paragraphs;
    }
};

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
        EXPECT_THAT(entriesOf(*book), ElementsAre("第1章 开始", "　第十二回 继续"));
        EXPECT_EQ(search(*book, "灯塔𠮷a看守人").count("第1章 开始: [灯塔𠮷a看守人]"), 12'000);
    }
    const Column entry = library->getColumnFromLocal("story.txt").value();
    EXPECT_EQ(entry.title, "story");
    EXPECT_EQ(entry.fileType, BookFileType::Txt);
}

TEST_F(Text, WesternSignsAreNotTakenForChineseNorTheOtherWayRound)
{
    const std::pair<QByteArray, QString> cases[] = {
        {"\x93Let there be light,\x94 he said \x97 na\xefvely.\n", "“Let there be light,” he said — naïvely."},
        {"Le phare, c\x92\xe9tait une \x9cuvre achev\xe9"
         "e \xe0 No\xebl.\n",
         "Le phare, c’était une œuvre achevée à Noël."},
        {"He waited \x96 all night \x96 and paid \xa3"
         "5.\n",
         "He waited – all night – and paid £5."},
        {QStringEncoder("GB18030")(u"He said “灯塔” and “看守人”.\n"), "He said “灯塔” and “看守人”."},
    };
    for (const auto& [file, text] : cases)
        EXPECT_EQ(search(*importFile(download("a.txt", file)), text).size(), 1) << text.toStdString();
}

TEST_F(Text, LinesThatWereBrokenAtAWidthAreJoined)
{
    const QByteArray text = R"(
CHAPTER 1. Loomings.

Call me Ishmael. Some years ago--never mind how long precisely--having
little or no money in my purse, and nothing particular to interest me
on shore, I thought I would sail about a little and see the watery part
of the world. It is a way I have of driving off the spleen and regulat-
ing the circulation.
Whenever I find myself growing grim about the mouth; whenever it is a
damp, drizzly November in my soul; whenever I find myself involuntarily
pausing before coffin warehouses.

    The ribs and terrors in the whale,
    Arched over me a dismal gloom,
    While all God's sun-lit waves rolled by,

   And bringing up the rear of every funeral I meet; and especially
whenever my hypos get such an upper hand of me, that it requires a strong
moral principle to prevent me from deliberately stepping into the street.
)";
    for (const QByteArray& file : {text, QByteArray(text).replace("\n", "\r\n")}) {
        const auto book = importFile(download("a.txt", file));
        const std::string page = pageOf(*book, book->getBookCatalogOriginal().chapters[0].sections[0].id);
        for (const char* part :
             {">CHAPTER 1. Loomings.</p>", "having little or no", "the circulation.</p>", ">Whenever I find myself",
              "before coffin warehouses.</p>", "in the whale,</p>", "a dismal gloom,</p>", ">And bringing up the rear",
              "meet; and especially whenever my"})
            EXPECT_THAT(page, HasSubstr(part));
    }
}

TEST_F(Text, ParagraphsAreFoundWithoutEmptyLinesAndIndents)
{
    const QByteArray text = R"(Call me Ishmael. Some years ago--never mind how long precisely--having
little or no money in my purse, and nothing particular to interest me
on shore, I thought I would sail about a little and see it.
It is a way I have of driving off the spleen and regulating the
circulation. Whenever I find myself growing grim about the mouth, I
account it high time to get to sea as soon as I ever can, if I can.
"With heads to be sure," said he. "Are there not too many heads in the
whole world?"
)";
    const QStringList read = paragraphsOf(text.repeated(9));
    ASSERT_EQ(read.size(), 27);
    EXPECT_TRUE(read[0].startsWith("Call me Ishmael.") && read[0].endsWith("little and see it."));
    EXPECT_TRUE(read[1].startsWith("It is a way") && read[1].endsWith("if I can."));
    EXPECT_TRUE(read[2].startsWith("\"With heads") && read[2].endsWith("whole world?\""));
}

TEST_F(Text, WhatIsNoProseIsNeitherJoinedNorMeasured)
{
    const QByteArray prose = "   Call me Ishmael. Some years ago--never mind how long precisely--having\n"
                             "little or no money in my purse, and nothing particular to interest me on\n"
                             "shore, I thought I would sail about a little.\n\n";
    const QByteArray leader = "Loomings, and what had become of the little money in the purse ";
    struct {
        QByteArray lines;
        QStringList paragraphs;
    } const cases[] = {
        {(leader + QByteArray(50, '.') + " 7\n").repeated(3), QStringList(3, leader + "… 7")},
        {(leader + ". . . . 7\n").repeated(3), QStringList(3, leader + "… 7")},
        {(leader + "      vii\n").repeated(3), QStringList(3, leader + "… vii")},
        {(leader + "   7   8\n").repeated(3), QStringList(3, leader + "7 8")},
        {"A title that is nearly as long as all of the lines below it are\n" + QByteArray(64, '=') + '\n',
         {"A title that is nearly as long as all of the lines below it are", QByteArray(64, '=')}},
        {"白鲸记，或者《莫比·迪克》 Moby-Dick, or the Whale, told in English\nby Herman Melville\n",
         {"白鲸记，或者《莫比·迪克》 Moby-Dick, or the Whale, told in English", "by Herman Melville"}},
        // Prose all the same.
        {"So it went on....  And then, my dear friends, 灯塔 is what they called the\nlighthouse.\n",
         {"So it went on.... And then, my dear friends, 灯塔 is what they called the lighthouse."}},
        {"Yet  was  there  a  sort  of  indefinite,  half-attained,   unimaginable\nsublimity about it.\n",
         {"Yet was there a sort of indefinite, half-attained, unimaginable sublimity about it."}},
        {"  * whenever it is a damp, drizzly November in my soul, and I find myself\n    pausing;\n"
         "  * whenever my hypos get such an upper hand of me that it takes a strong\n    principle.\n",
         {"* whenever it is a damp, drizzly November in my soul, and I find myself pausing;",
          "* whenever my hypos get such an upper hand of me that it takes a strong principle."}},
        // The second lines hang left, so these begin a paragraph each.
        {"   \"With heads to be sure; ain't there too many heads in the whole world?\"\n"
         "   \"I tell you what it is, landlord, you had better stop spinning that yarn\nto me.\"\n",
         {"\"With heads to be sure; ain't there too many heads in the whole world?\"",
          "\"I tell you what it is, landlord, you had better stop spinning that yarn to me.\""}},
    };
    for (const auto& [lines, paragraphs] : cases) {
        const QStringList read = paragraphsOf(lines + '\n' + prose.repeated(9));
        EXPECT_EQ(read.first(read.size() - 9), paragraphs);
        EXPECT_TRUE(read.last().endsWith("having little or no money in my purse, and nothing particular to interest "
                                         "me on shore, I thought I would sail about a little."));
    }
}

TEST_F(Text, AListOfTheChaptersIsNoChapter)
{
    const QByteArray text = "\n\n                              MOBY-DICK\n\nCHAPTER 1. Loomings . . . . . . 1\n"
                            "CHAPTER 2. The Carpet-Bag.       8\n第三章 客店…………………15\n\n"
                            "CHAPTER     12\n\nCall me Ishmael.\n第三章 客店\n";
    EXPECT_THAT(entriesOf(*importFile(download("a.txt", text))),
                ElementsAre("MOBY-DICK", "CHAPTER     12", "第三章 客店"));
}

TEST_F(Text, AChapterBeginsWhereItsTextDoes)
{
    const QString text = "\n灯塔亮了。\n\n";
    const QString chapters = "第一章 归来" + text + "第二章 出发" + text;
    const QString volumes = "第一卷 风\n" + chapters + "第二卷 云\n第一章 山雨" + text;
    const QString alice = "CHAPTER I.\nDown the Rabbit-Hole\n\nAlice was tired.\n\nCHAPTER II.\nThe Pool of Tears\n";
    const struct {
        QString text;
        QStringList entries;
    } cases[] = {
        {"《灯塔》\n第一章 归来\n第二章 出发\n\n" + chapters, {"《灯塔》", "第一章 归来", "第二章 出发"}},
        {"第一章 归来 1\n第二章 出发 9\n内容简介\n\n" + chapters, {"目录", "第一章 归来", "第二章 出发"}},
        {"目录\n第一章\n第二章\n\n" + chapters, {"目录", "第一章 归来", "第二章 出发"}},
        {"目录\n第一卷 风\n第一章 归来\n第二章 出发\n第二卷 云\n第一章 山雨\n" + volumes,
         {"目录", "第一卷 风", "第一章 归来", "第二章 出发", "第二卷 云", "第一章 山雨"}},
        {"目录\n第一卷 风\n第一章 归来\n第二章 出发\n第二卷 云\n第一章 山雨\n内容简介\n\n" + volumes,
         {"目录", "第一卷 风", "第一章 归来", "第二章 出发", "第二卷 云", "第一章 山雨"}},
        {"目录\n第一章 归来\n第二章 出发\n第一章 山雨\n" + volumes,
         {"目录", "第一卷 风", "第一章 归来", "第二章 出发", "第二卷 云", "第一章 山雨"}},
        // Nothing stands in the second chapter of the first volume, and the second volume has one too.
        {"第一章 归来" + text + "第二章 出发\n第三章 夜谈" + text + "第二卷\n第一章 山雨" + text + "第二章 暗流" + text,
         {"第一章 归来", "第二章 出发", "第三章 夜谈", "第二卷", "第一章 山雨", "第二章 暗流"}},
        {"第一卷 风 第一章 归来\n第一章 归来" + text, {"第一卷 风 第一章 归来"}},
        // A site's own headings stand above the author's, whose numbers are written in another way or are others.
        {"第1章 归来\n第002章 出发\n\n第1章 归来\n第一章 归来" + text + "第2章 出发\n第二章 出发" + text,
         {"目录", "第1章 归来", "第2章 出发"}},
        {"第2章 归来\n第1章" + text + "第3章 出发\n第2章" + text, {"第2章 归来", "第1章", "第3章 出发", "第2章"}},
        // In the list, but without a text.
        {"第一章 归来\n第二章 出发\n第三章 夜谈\n\n第一章 归来" + text + "第二章 出发\n第三章 夜谈" + text,
         {"目录", "第一章 归来", "第二章 出发", "第三章 夜谈"}},
        {"第一卷\n第一章" + text + "第二章" + text + "第一卷 完\n第二卷\n第一章" + text + "第二章 完" + text,
         {"第一卷", "第一章", "第二章", "第二卷", "第一章", "第二章 完"}},
        {"Alice\n\nCHAPTER I.     Down the Rabbit-Hole\nCHAPTER II.    The Pool of Tears\n\n\n" + alice,
         {"Alice", "CHAPTER I.", "CHAPTER II."}},
        {"BOOK ONE: 1805\n\nCHAPTER I\n\nWell, Prince.\n", {"BOOK ONE: 1805", "CHAPTER I"}},
    };
    for (const auto& [file, entries] : cases)
        EXPECT_EQ(entriesOf(*importFile(download("a.txt", file.toUtf8()))), entries);
}

TEST_F(Text, ChaptersAreFoundAmongLinesThatAreJoined)
{
    const QByteArray prose = "In a village of La Mancha, the name of which I have no desire to call to\n"
                             "mind, there lived not long since one of those gentlemen that keep a lance.\n";
    const QByteArray title = "CHAPTER I. WHICH TREATS OF THE CHARACTER AND PURSUITS OF THE FAMOUS\n"
                             "GENTLEMAN DON QUIXOTE OF LA MANCHA, AND OF ALL THAT HE HAD READ BY THEN\n";
    const QByteArray note = "BOOK I. (Folio), CHAPTER I. (Sperm Whale).-- This whale, among the many\n";
    const QByteArray text =
        title + '\n' + prose.repeated(9) + "CHAPTER II. The Carpet-Bag.\n" + prose + '\n' + note + prose.repeated(9);
    EXPECT_THAT(entriesOf(*importFile(download("a.txt", text))),
                ElementsAre(title.split('\n')[0], "CHAPTER II. The Carpet-Bag."));
}

TEST_F(Text, EmptyLinesMakeNoPage)
{
    EXPECT_THAT(entriesOf(*importFile(download("a.txt", "\n \n第1章\n灯塔\n"))), ElementsAre("第1章"));
    EXPECT_EQ(entriesOf(*importFile(download("empty.txt", "\n\n"))).size(), 1);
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

TEST_F(Text, ChineseHeadingsAreFoundButNotSentences)
{
    const QStringList headings{
        "第一章 他走了。",         "正文 第二章", "第三章他来了，又走了", "第四节夜谈", "第五回：怒鞭督邮，谋诛宦竖",
        "第六回怒鞭督邮，谋诛宦竖"};
    const QString prose =
        "\n　　第一节课是数学，老师姓王。\n第二回合，他倒下了\n第一章写的是他。\n第一章、第二章都好看。\n";
    EXPECT_EQ(entriesOf(*importFile(download("a.txt", (headings.join(prose) + prose).toUtf8()))), headings);
}

TEST_F(Text, EnglishHeadingsAreFoundButNotSentencesOrAListOfThem)
{
    const QStringList headings{"CHAPTER 1. Loomings.", "Chapter XIV",
                               "Chapter Twenty-One: The Pequod Meets the Delight", "BOOK II—Cosette", "Epilogue"};
    const QString prose = "\n\nChapter 3, which is short.\nPart one of the plan\nchapter 4\nBook It\n";
    const QString list = "CHAPTER 1\n\nCHAPTER 2\nCHAPTER 3";
    const auto book = importFile(download("a.txt", (list + prose + headings.join(prose)).toUtf8()));
    EXPECT_EQ(entriesOf(*book), QStringList{"目录"} + headings);
}

TEST_F(Text, LongTextsAreCutWithoutLosingAnything)
{
    const QByteArray line = QByteArray(99, 'x') + "y\n";
    for (const QByteArray& text : {line.repeated(5000), line.trimmed().repeated(5000)}) {
        const auto book = importFile(download("long.txt", text));
        EXPECT_THAT(entriesOf(*book).size(), testing::AllOf(testing::Ge(2), testing::Le(3)));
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
