#include "standin/dictionary/ForeignWords.h"

#include "core/Percent.h"
#include "parser/LookupKey.h"

#include <QJsonArray>

namespace standin {

namespace {

struct Word {
    QString spelling;
    QString phonetics;
};

struct Row {
    QString pos;
    Word chinese, french, japanese, korean;

    const Word& in(const QString& language) const
    {
        return language == "fr" ? french : language == "jap" ? japanese : korean;
    }
};

const Row kVocabulary[] = {
    {"int.", {"你好", "nǐ hǎo"}, {"bonjour", "bɔ̃ʒuʁ"}, {"こんにちは", "konnichiwa"}, {"안녕하세요", "annyeonghaseyo"}},
    {"int.", {"谢谢", "xiè xie"}, {"merci", "mɛʁsi"}, {"ありがとう", "arigatō"}, {"감사합니다", "gamsahamnida"}},
    {"n.", {"苹果", "píng guǒ"}, {"pomme", "pɔm"}, {"りんご", "ringo"}, {"사과", "sagwa"}},
    {"n.", {"书", "shū"}, {"livre", "livʁ"}, {"本", "ほん"}, {"책", "chaek"}},
    {"n.", {"水", "shuǐ"}, {"eau", "o"}, {"水", "みず"}, {"물", "mul"}},
    {"n.", {"猫", "māo"}, {"chat", "ʃa"}, {"猫", "ねこ"}, {"고양이", "goyangi"}},
    {"n.", {"朋友", "péng you"}, {"ami", "ami"}, {"友達", "ともだち"}, {"친구", "chingu"}},
    {"n.", {"学校", "xué xiào"}, {"école", "ekɔl"}, {"学校", "がっこう"}, {"학교", "hakgyo"}},
    {"n.", {"爱", "ài"}, {"amour", "amuʁ"}, {"愛", "あい"}, {"사랑", "sarang"}},
    {"n.", {"词典", "cí diǎn"}, {"dictionnaire", "diksjɔnɛʁ"}, {"辞書", "じしょ"}, {"사전", "sajeon"}},
    {"pron.", {"我", "wǒ"}, {"je", "ʒə"}, {"私", "わたし"}, {"나", "na"}},
    {"conj.", {"和", "hé"}, {"et", "e"}, {"と", "to"}, {"그리고", "geurigo"}},
    {"v.", {"吃", "chī"}, {"manger", "mɑ̃ʒe"}, {"食べる", "たべる"}, {"먹다", "meokda"}},
    {"v.", {"学习", "xué xí"}, {"apprendre", "apʁɑ̃dʁ"}, {"学ぶ", "まなぶ"}, {"배우다", "baeuda"}},
    {"v.", {"跑", "pǎo"}, {"courir", "kuʁiʁ"}, {"走る", "はしる"}, {"달리다", "dallida"}},
    {"adj.", {"美丽", "měi lì"}, {"beau", "bo"}, {"美しい", "うつくしい"}, {"아름답다", "areumdapda"}},
};

QJsonObject answer(const QString& dictId, const QString& language, const QString& pos, const Word& word,
                   const Word& meaning)
{
    QJsonObject entry{{"return-phrase", word.spelling},
                      {"phone", word.phonetics},
                      {"speech", Percent::encode(word.spelling) + "&le=" + language}};
    const QJsonObject simple{{"word", QJsonArray{entry}}};
    const QJsonArray gloss{meaning.spelling};
    entry["trs"] = QJsonArray{QJsonObject{{"pos", pos}, {"senses", QJsonArray{QJsonObject{{"gloss", gloss}}}}}};
    return {{"simple", simple},
            {dictId, QJsonObject{{"word", QJsonArray{entry}}}},
            {"web_trans", QJsonObject{{"translations", gloss}}}};
}

} // namespace

QJsonObject lookUpForeignWord(const QString& language, const QString& word)
{
    const QString initial = language.left(1);
    for (const Row& row : kVocabulary) {
        const Word& foreign = row.in(language);
        if (lookupKey(word) == lookupKey(foreign.spelling))
            return answer(initial + 'c', language, row.pos, foreign, row.chinese);
        if (lookupKey(word) == row.chinese.spelling)
            return answer('c' + initial, "chn", row.pos, row.chinese, foreign);
    }
    return {};
}

QString translateForeignText(const QString& language, const QString& text, bool toChinese)
{
    const bool spaced = language != "jap";
    const QString gap = spaced && !toChinese ? " " : "";
    // Looked up by the lower-case source; backwards, so that a word comes before those that it begins with.
    std::map<QString, QString, std::greater<>> table;
    const auto learn = [&](const QString& chinese, const QString& foreign, const QString& before) {
        table[toChinese ? foreign : chinese] = before + (toChinese ? chinese : foreign) + gap;
    };
    for (const Row& row : kVocabulary)
        learn(row.chinese.spelling, row.in(language).spelling, gap);
    if (spaced) {
        for (const QString mark : {"，,", "。.", "？?", "！!"})
            learn(mark.front(), mark.back(), {});
    }

    QStringList patterns;
    for (const auto& [source, target] : table) {
        const bool latin = source.front().script() == QChar::Script_Latin;
        patterns.append(latin ? "\\b" + source + "\\b" : QRegularExpression::escape(source));
    }
    const QRegularExpression known(" *(" + patterns.join('|') + ") *",
                                   QRegularExpression::CaseInsensitiveOption |
                                       QRegularExpression::UseUnicodePropertiesOption);
    QString translated;
    qsizetype done = 0;
    for (const QRegularExpressionMatch& match : known.globalMatch(text)) {
        translated += text.mid(done, match.capturedStart() - done) + table[match.captured(1).toLower()];
        done = match.capturedEnd();
    }
    static const QRegularExpression gapBeforeMark(" (?=[,.?!])");
    return (translated + text.mid(done)).simplified().remove(gapBeforeMark);
}

} // namespace standin
