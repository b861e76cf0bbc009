/*
 * Checks the pure parts of translating, without app or server: reading the reply, turning a link
 * back into its word, choosing the voice and sizing the full-screen letters. Each test walks
 * through a table of inputs with the expected results, so a new case is one more row.
 */
#include "testsupport/Waiting.h"
#include "translate/TransPage.h"
#include "translate/XmlTranslateParser.h"

namespace {

TEST(TranslationReply, IsOneLineForEachTgt)
{
    const std::pair<QByteArray, XmlTranslateParser::Reply> replies[] = {
        {"<r><tgt>Hello</tgt>not this<tgt>  world </tgt></r>", "Hello\nworld\n"},
        {"<r><tgt>A &amp; B <i>and</i> <![CDATA[<C>]]> <tgt>D</tgt>!</tgt></r>", "A & B and <C> D!\n"},
        {"<r><tgt> </tgt><tgt/><TGT>no</TGT><x:tgt>no</x:tgt></r>", "\n"},
        {"<r/>", ""},
        {"<!DOCTYPE r [<!ENTITY e SYSTEM 'file:///etc/passwd'>]><r><tgt>a&e;</tgt></r>", "a\n"},
        {"<r><tgt>cut off</tgt>", std::nullopt},
        {"", std::nullopt},
    };
    for (const auto& [xml, reply] : replies)
        EXPECT_EQ(XmlTranslateParser::parse(xml), reply) << xml.toStdString();
}

TEST(TransPage, ALinkStandsForItsWordWithoutThePunctuationAround)
{
    // The full stop of "U.S." belongs to the word, that of "I." does not. %CC%81 is an accent that
    // combines with the letter before it.
    const std::pair<QString, QString> links[] = {
        {"link:Hello%2C", "Hello"},
        {"link:%27don%27t.%27", "don't"},
        {"link:U.S.%2C", "U.S."},
        {"link:I.", "I"},
        {"link:well-known%3A", "well-known"},
        {"link:caf%C3%A9.", "café"},
        {"link:cafe%CC%81", "café"},
        {"link:...", ""},
        {"https://example.org", ""},
    };
    for (const auto& [link, word] : links)
        EXPECT_EQ(TransPage::wordOfLink(link), word);
}

TEST(Translation, AutomaticDetectionIsSpokenInTheLanguageThatCameOut)
{
    const struct {
        QString source, text, language;
    } cases[] = {
        {"我喜欢饕餮。", "I really like 饕餮.", "eng"},
        {"Use Internet Explorer", "用 Internet Explorer", "chn"},
        {"私はInternetが好きです", "我喜欢 Internet", "chn"},
    };
    for (const auto& [source, text, language] : cases)
        EXPECT_EQ((Translation{source, LanguagePair::at(0), text}.audioLanguage()), language) << text.toStdString();
}

TEST(TransPage, FullScreenLettersShrinkWithTheLength)
{
    int before = std::numeric_limits<int>::max();
    for (const QString& text :
         QStringList{"好", "Hello", "请问洗手间在哪里？", "internationally known", QString(9000, u'好')}) {
        const int size = TransPage::fullScreenFontSize(text);
        // The exchange hands back the previous size while storing this one. Sizes must fall
        // strictly, so only the last text can be as small as 24.
        EXPECT_LT(size, std::exchange(before, size)) << text.left(30).toStdString();
        EXPECT_GE(size, 24);
    }
}

} // namespace
