/*
 * Answers dictionary look-ups by collecting one JSON object for each dictionary a request names.
 * The word is looked up once in the lexicon, and its entries then feed the separate builders for
 * senses, pictures, phrases and encyclopedia articles. A builder with nothing to say returns an
 * empty object, and lookUp leaves that dictionary out of the answer. Foreign words take a path of
 * their own, and sentences without an entry go to the translation service. Pictures are drawn on
 * request from the word and a number.
 */
#include "standin/protocols/DictionaryService.h"

#include "standin/dictionary/Examples.h"
#include "standin/dictionary/ForeignWords.h"
#include "standin/dictionary/Lexicon.h"
#include "standin/protocols/TranslationService.h"

#include <QBuffer>
#include <QPainter>

#include <random>

namespace standin {

namespace {

constexpr qsizetype kPhrasesInShortList = 5;
constexpr qsizetype kLongestPhrase = 4;

QString headWord(const QJsonValue& entry)
{
    return entry["return-phrase"].toString();
}

// Entries carry no language, so it is told by their shape: a single "phone" string marks a Chinese
// head word.
bool isChinese(const QJsonValue& entry)
{
    return entry["phone"].isString();
}

// The word is encoded before the parameters are added, so their '&' still separates: "apple" gives
// "apple&type=1" and "apple&type=2".
QJsonObject withSpeech(QJsonObject entry)
{
    const QString key = Percent::encode(headWord(entry));
    if (isChinese(entry)) {
        entry["speech"] = key + "&le=chn";
    } else {
        entry["ukspeech"] = key + "&type=1";
        entry["usspeech"] = key + "&type=2";
    }
    return entry;
}

// Needs at least one entry, and only the first gets speech and examples. The array is taken by
// value, so the caller's entries stay as they are.
QJsonObject mainDictionary(QJsonArray entries)
{
    entries[0] = withExamples(withSpeech(entries[0].toObject()));
    return {{"word", entries}};
}

QJsonObject simple(QJsonObject entry)
{
    // keys() returns a copy, which makes it possible to remove from the entry inside the loop. The
    // phonetics must stay, since withSpeech tells the language by them.
    for (const QString& key : entry.keys()) {
        if (key != "return-phrase" && !key.endsWith("phone"))
            entry.remove(key);
    }
    return {{"word", QJsonArray{withSpeech(entry)}}};
}

QString pictureAddress(const QString& origin, const QString& word, int number)
{
    return origin + "/dictpic?word=" + Percent::encode(word) + "&n=" + QString::number(number);
}

QJsonObject pictures(const QJsonValue& entry, const QString& origin)
{
    // Pictures are for common words whose first sense is a noun.
    if (entry["common"].toInt() < 1 || entry["trs"][0]["pos"] != "n.")
        return {};
    QJsonArray list;
    for (const int number : {1, 2})
        list.append(QJsonObject{{"image", pictureAddress(origin, headWord(entry), number)}});
    return {{"pic", list}};
}

/// Hills under a sun, in colours that depend on the seed alone.
QByteArray drawPicture(const QString& seed)
{
    // Hash and generator both start from fixed values, so the same word and number give the same
    // picture each time. The order of the upTo calls is part of that: another call in between
    // changes all that follow.
    std::minstd_rand random(uint(qHash(seed, 0)));
    const auto upTo = [&](int limit) { return int(random() % limit); };
    const int hue = upTo(360);
    QImage image(480, 360, QImage::Format_RGB32);
    image.fill(QColor::fromHsv(hue, 40, 245));
    {
        // The block ends the painter before the image is saved.
        QPainter painter(&image);
        painter.setRenderHint(QPainter::Antialiasing);
        painter.setPen(Qt::NoPen);
        painter.setBrush(QColor::fromHsv((hue + 180) % 360, 90, 250));
        painter.drawEllipse(QPoint(80 + upTo(320), 90), 42, 42);
        // Each hill is drawn over the one before, lower and darker: the tops lie at 170, 205, 240
        // and 275 of 360 pixels, while the brightness falls from 220 to 130.
        for (int hill = 0; hill < 4; ++hill) {
            painter.setBrush(QColor::fromHsv((hue + 12 * hill) % 360, 70 + 20 * hill, 220 - 30 * hill));
            painter.drawEllipse(QPoint(upTo(480), 400 + 35 * hill), 320, 230);
        }
    }
    QBuffer png;
    image.save(&png, "PNG");
    return png.data();
}

// Six phrases become five plus a "more" flag; five or fewer are returned unchanged and without the
// flag.
QJsonObject shortened(QJsonObject phrases)
{
    const QVariantList all = phrases.value("phrs").toArray().toVariantList();
    if (all.size() <= kPhrasesInShortList)
        return phrases;
    return {{"phrs", QJsonArray::fromVariantList(all.first(kPhrasesInShortList))}, {"more", true}};
}

} // namespace

DictionaryService::DictionaryService(StandIn& server) : server_(server)
{
    server.route("/jsonapi", [this](const Request& request) { return Reply::json(lookUp(request)); });
    server.route("/jsonresult", [this](const Request& request) {
        return Reply::json(phraseAt(request.query("q"), request.query("pos").toInt()));
    });
    server.route("/dictpic", [](const Request& request) {
        return Reply{.type = "image/png", .body = drawPicture(request.query("word") + request.query("n"))};
    });
}

// Defined here, where Lexicon is a complete type, as its owning pointer needs for deleting it.
DictionaryService::~DictionaryService() = default;

// Built at the first look-up and kept from then on.
Lexicon& DictionaryService::lexicon()
{
    if (!lexicon_)
        lexicon_ = std::make_unique<Lexicon>();
    return *lexicon_;
}

QJsonObject DictionaryService::lookUp(const Request& request)
{
    const QString word = request.query("q").trimmed();
    const QString language = request.query("le");
    const QStringList ids = request.query("dicts").split(',');
    const bool encyclopedia = std::ranges::all_of(ids, [](const QString& id) { return id.startsWith("baike"); });
    // Any language but "eng", even a missing one, counts as foreign, unless all the dictionaries
    // asked for are encyclopedias.
    const bool foreign = language != "eng" && !encyclopedia;
    const QJsonArray entries = foreign ? QJsonArray() : lexicon().entries(word);

    QJsonObject answer;
    for (const QString& id : ids) {
        QJsonObject found;
        // The first branch that fits wins, so translations and spelling suggestions are reached
        // only if the lexicon has no entry. A sentence is translated for its main dictionary
        // alone: "ec" if it holds a Latin letter, "ce" otherwise. Related entries may be found for
        // a term without an entry of its own, if only encyclopedias were asked for.
        if (foreign)
            found = lookUpForeignWord(language, word).value(id).toObject();
        else if (id == "baike_relative" && (encyclopedia || !entries.isEmpty()))
            found = relatedEntries(word);
        else if (!entries.isEmpty())
            found = dictionary(id, entries, request.origin);
        else if (id == (word.contains(QRegularExpression("[A-Za-z]")) ? "ec" : "ce") && lexicon().isSentence(word))
            found = translation(word);
        else if (const QJsonArray typos = id == "typos" ? lexicon().lookAlikes(word) : QJsonArray(); !typos.isEmpty())
            found = {{"typo", typos}};

        // Among other dictionaries the phrases are cut to a short list; asked for alone, they come
        // in full.
        if (!found.isEmpty())
            answer[id] = id == "phrs" && ids.size() > 1 ? shortened(found) : found;
    }
    if (encyclopedia && !answer.isEmpty())
        answer["input"] = "bk:" + word;
    return answer;
}

/// The longest phrase of the dictionary that stands in the sentence around that character.
QJsonObject DictionaryService::phraseAt(const QString& sentence, qsizetype position)
{
    static const QRegularExpression word(R"([A-Za-z'-]+)");
    QList<QRegularExpressionMatch> words;
    for (const QRegularExpressionMatch& match : word.globalMatch(sentence))
        words.append(match);
    for (qsizetype length = kLongestPhrase; length > 1; --length) {
        for (qsizetype first = 0; first + length <= words.size(); ++first) {
            const qsizetype start = words[first].capturedStart();
            const qsizetype end = words[first + length - 1].capturedEnd();
            // A position on a space between two words of the phrase counts as inside, one just
            // behind the last letter does not.
            if (position < start || position >= end)
                continue;
            // The text is cut from the sentence as it stands, so punctuation between the words is
            // part of what is looked up.
            if (const QJsonArray found = lexicon().entries(sentence.sliced(start, end - start)); !found.isEmpty())
                return {{"phrase", headWord(found[0])}, {"translation", glossesOf(found[0]).mid(0, 3).join("，")}};
        }
    }
    return {};
}

// Wraps the translation in the shape of a main dictionary entry. Extra blanks are dropped for
// translating, but the answer repeats the sentence as it was asked.
QJsonObject DictionaryService::translation(const QString& sentence)
{
    const std::optional<QString> text = server_.with<TranslationService>(
        [&](TranslationService& service) { return service.translate(sentence.simplified()); });
    if (!text)
        return {};
    const QJsonObject part{{"field", "翻译"}, {"senses", QJsonArray{QJsonObject{{"gloss", QJsonArray{*text}}}}}};
    return {{"word", QJsonArray{QJsonObject{{"return-phrase", sentence}, {"trs", QJsonArray{part}}}}}};
}

QJsonObject DictionaryService::dictionary(const QString& id, const QJsonArray& entries, const QString& origin)
{
    static const QStringList packed = {"ee", "ec21", "phrs", "syno", "wordform", "ce_new", "hh"};
    const QJsonObject entry = entries.first().toObject();
    const QString word = headWord(entry);
    // An English entry answers to "ec" and a Chinese one to "ce"; the opposite id falls through to
    // the empty object at the end.
    if (id == (isChinese(entry) ? "ce" : "ec"))
        return mainDictionary(entries);
    if (id == "simple")
        return simple(entry);
    if (id == "pic_dict")
        return pictures(entry, origin);
    if (id == "baike_detail")
        return encyclopediaEntry(entry, origin);
    // English words get a space appended, so that "look" asks for phrases such as "look up" and
    // not for "looking". Chinese is written without spaces and goes in as it is.
    if (id == "web_trans") {
        return {{"translations", QJsonArray::fromStringList(glossesOf(entry).mid(0, 4))},
                {"phrases", lexicon().continuations(isChinese(entry) ? word : word + ' ', 3)}};
    }
    // Only ids on the list are passed to the pack. Phrases of Chinese words are kept there under a
    // name of their own.
    if (packed.contains(id))
        return lexicon().fromPack(id == "phrs" && isChinese(entry) ? "phrs_zh" : id, word);
    return {};
}

QJsonObject DictionaryService::encyclopediaEntry(const QJsonObject& entry, const QString& origin)
{
    const QString word = headWord(entry);
    const QStringList glosses = glossesOf(entry);
    const bool chinese = isChinese(entry);
    const auto fact = [](const QString& name, const QString& value) {
        return QJsonObject{{"name", name}, {"value", value}};
    };
    const auto section = [](const QString& title, const QStringList& paragraphs) {
        return QJsonObject{{"title", title}, {"paragraphs", QJsonArray::fromStringList(paragraphs)}};
    };

    // The punctuation follows the glosses, not the word: a Chinese word has English ones, joined
    // by semicolons and closed with a full stop.
    QJsonArray sections{section("含义", {glosses.join(chinese ? "; " : "，") + (chinese ? "." : "。")})};
    if (const QStringList more = glossesOf(lexicon().fromPack("ee", word).value("word")[0]); !more.isEmpty())
        sections.append(section("英文解释", more));
    QJsonArray related;
    for (const QJsonValue& item : relatedEntries(word).value("items").toArray())
        related.append(item["title"]);
    const QString summary = "%1 是一个%2词语，通常指“%3”，共有 %4 种常见的解释。";
    // The two name facts mirror each other: the word itself stands under the name in its own
    // language, its first gloss under the other. Without glosses, value(0) gives an empty string
    // where first() would fail.
    return {
        {"title", word},
        {"summary", summary.arg(word, chinese ? "汉语" : "英语", glosses.value(0), QString::number(glosses.size()))},
        {"image", pictureAddress(origin, word, 1)},
        {"facts", QJsonArray{fact("中文名", chinese ? word : glosses.value(0)),
                             fact("外文名", chinese ? glosses.value(0) : word)}},
        {"sections", sections},
        {"related", related}};
}

QJsonObject DictionaryService::relatedEntries(const QString& term)
{
    // A complete Latin word is continued after a space, while a mere beginning such as "appl" is
    // continued letter by letter. The test for an empty term comes first, because back() needs a
    // character.
    const bool whole =
        !term.isEmpty() && term.back().script() == QChar::Script_Latin && !lexicon().entries(term).isEmpty();
    QJsonArray items;
    for (const QJsonValue& pair : lexicon().continuations(whole ? term + ' ' : term, 4))
        items.append(QJsonObject{{"title", pair["word"]}, {"summary", pair["trans"]}});
    return items.isEmpty() ? QJsonObject() : QJsonObject{{"term", term}, {"items", items}};
}

} // namespace standin
