#include "lookup/BuiltInDictionary.h"
#include "core/Files.h"
#include "core/Json.h"
#include "core/Paths.h"
#include "lookup/KLDictQuerier.h"
#include "parser/WordIndex.h"
#include "testsupport/Waiting.h"

#include <future>
#include <random>

using namespace testing;

namespace {

QStringList wordsOf(const std::vector<KLDictWord>& suggestions)
{
    QStringList words;
    for (const KLDictWord& suggestion : suggestions)
        words.append(suggestion.word);
    return words;
}

QStringList suggest(const QString& text)
{
    return wordsOf(KLDictQuerier::sharedInstance().getSuggestByInput(text));
}

KLDictWord wordFor(const QString& text)
{
    return KLDictQuerier::sharedInstance().definitionOfWord(text).value();
}

QJsonArray entriesFor(const QString& text)
{
    const KLDictWord word = wordFor(text);
    return word.toJson()[word.dictionaryId()].toObject()["word"].toArray();
}

QStringList fieldOfEach(const QJsonValue& list, const QString& key)
{
    QStringList values;
    for (const QJsonValue& item : list.toArray())
        values.append(item[key].toString());
    return values;
}

/// Words of few letters, so that they share many prefixes.
std::vector<WordIndex::Source> madeUpWords(int count)
{
    std::mt19937 random(7);
    std::map<QString, WordIndex::Source> words;
    while (int(words.size()) < count) {
        QString word;
        for (auto length = 1 + random() % 9; length > 0; --length)
            word += QString("ab中").at(random() % 3);
        words[word] = {.word = word,
                       .trs = "n. " + word,
                       .rank = std::uint32_t(random() % 500),
                       .json = Json::write(QJsonObject{{"of", word}}).toUtf8()};
    }
    std::vector<WordIndex::Source> sorted;
    for (const auto& [word, source] : words)
        sorted.push_back(source);
    return sorted;
}

} // namespace

TEST(BuiltInDictionary, SuggestsTheExactMatchThenCommonWords)
{
    EXPECT_GT(BuiltInDictionary::shared().size(), 800'000);
    const QStringList app = suggest("app");
    ASSERT_EQ(app.size(), 15);
    EXPECT_EQ(app.first(), "app");
    EXPECT_THAT(app, AllOf(Contains("appear"), Contains("apple"), Not(Contains("appanage"))));
    EXPECT_THAT(suggest("take o").first(4), Contains("take off"));
    EXPECT_THAT(suggest("ani").first(5), Not(Contains("ani-mals"))) << "a slip of the source";
    EXPECT_THAT(suggest("你").first(3), ElementsAre("你", "你们", "你好"));
    EXPECT_THAT(suggest("學").first(4), Contains("学习"));

    for (const QString& nothing : {QString(), QString(" \n"), QString("qqqqzz"), QString(10'000, u'a'), QString("😀"),
                                   QString("a") + QChar(), QString("学") + QChar(0xd800)})
        EXPECT_THAT(suggest(nothing), IsEmpty()) << qPrintable(nothing.left(10));
}

TEST(BuiltInDictionary, SuggestsWhatIsMeantBeforeARareTerm)
{
    const std::tuple<QString, QString, QString> cases[] = {
        // On the way to a common word
        {"soun", "sound", "soun"},
        {"ques", "question", "ques"},
        {"Happ", "happen", "happ"},
        {"friends", "friends", "friendship"},
        {"wan", "wan", "want"},
        {"korea", "Korea", "Korean"},
        {"atm", "ATM", "atmosphere"},
        // Misspelt
        {"realy", "really", "realy"},
        {"occured", "occurred", "occured"},
        {"calender", "calendar", "calender"},
        {"wich", "which", "wich"},
        {"kang", "kangaroo", "kang"},
        {"treehouse", "treehouse", "tree house"},
    };
    for (const auto& [typed, first, second] : cases)
        EXPECT_THAT(suggest(typed).first(2), ElementsAre(first, second)) << qPrintable(typed);

    EXPECT_THAT(suggest("format"), Not(Contains("formating")));
    // On no list of frequencies, but met every day
    EXPECT_EQ(suggest("tik").value(1), "TikTok");
    EXPECT_EQ(suggest("vl").value(1), "vlog");
    EXPECT_THAT(suggest("好").first(4), Contains("好的"));
    const WordIndex index(BuiltInDictionary::shared().folder());
    EXPECT_LT(index.rank(*index.find(u"mins")), index.rank(*index.find(u"occured"))) << "rare, but right";
}

TEST(BuiltInDictionary, OffersNothingRudeThatWasNotTyped)
{
    for (const auto& [typed, rude] : {std::pair("fuc", "fuck"), {"shi", "shit"}, {"傻", "傻逼"}, {"你", "你妈"}}) {
        EXPECT_THAT(suggest(typed).first(10), Not(Contains(rude)));
        EXPECT_EQ(suggest(rude).first(), rude);
    }
    EXPECT_THAT(wordsOf(KLDictQuerier::sharedInstance().typos("fuc")), Not(Contains("fuck")));
}

TEST(BuiltInDictionary, FindsAWordHoweverItIsTyped)
{
    const std::pair<QString, QString> cases[] = {
        {" RUN ", "run"},  {"china", "China"}, {"take   off", "take off"}, {"don’t", "don't"}, {"Café", "cafe"},
        {"ｒｕｎ", "run"}, {"學習", "学习"},   {"乾淨", "干净"},           {"乾隆", "乾隆"},   {"卡拉ok", "卡拉OK"}};
    for (const auto& [typed, word] : cases) {
        EXPECT_EQ(wordFor(typed).word, word);
        EXPECT_EQ(suggest(typed).value(0), word);
    }
    EXPECT_FALSE(KLDictQuerier::sharedInstance().definitionOfWord("wande"));
}

TEST(BuiltInDictionary, FindsAWordHoweverItIsPasted)
{
    const std::pair<QString, QString> cases[] = {{"ﬁnd", "find"},
                                                 {"soft\u00adware", "software"},
                                                 {"\ufefftake\u00a0off\u200b", "take off"},
                                                 {"cafe\u0301", "cafe"},
                                                 {"well\u2011known", "well-known"}};
    for (const auto& [pasted, word] : cases) {
        EXPECT_EQ(wordFor(pasted).word, word);
        EXPECT_EQ(suggest(pasted).value(0), word);
    }
}

TEST(BuiltInDictionary, FindsAPhraseWhoeverItIsAbout)
{
    const std::tuple<QString, QString, QString> cases[] = {
        {"lose your temper", "lose one's temper", "lose one's temper"},
        {"take your t", "", "take one's temperature"},
        {"make yourself at home", "make oneself at home", "make oneself at home"},
        {"Enjoyed themselves!", "enjoy oneself", ""},
        {"made up my mind", "make up one's mind", ""},
        {"broke my heart", "break sb's heart", ""},
        {"be my guest", "be my guest", "be my guest"},
        {"is added to", "be added to...", ""},
        {"It is assumed that", "it is assumed that...", "it is assumed that..."}};
    for (const auto& [text, word, suggestion] : cases) {
        EXPECT_EQ(KLDictQuerier::sharedInstance().definitionOfText(text).value_or(KLDictWord()).word, word);
        EXPECT_EQ(suggest(text).value(0), suggestion);
    }
    EXPECT_FALSE(KLDictQuerier::sharedInstance().definitionOfText("take to her")) << "she owns nothing here";
    EXPECT_FALSE(KLDictQuerier::sharedInstance().definitionOfText("It is assumed that prices rise.")) << "a sentence";
}

TEST(BuiltInDictionary, TraditionalWordsMayBeWrittenAsInTaiwan)
{
    const std::pair<QString, QString> cases[] = {{"著急", "着急"}, {"隨著", "随着"}, {"著名", "著名"}, {"著", "著"}};
    for (const auto& [typed, word] : cases) {
        EXPECT_EQ(wordFor(typed).word, word);
        EXPECT_EQ(suggest(typed).value(0), word);
    }
    EXPECT_THAT(suggest("看著"), Contains("看着办"));
}

TEST(BuiltInDictionary, FindsAWordAsItStandsInASentence)
{
    const std::pair<QString, QString> cases[] = {{"Hello,", "hello"},
                                                 {"“hello”", "hello"},
                                                 {"(U.S.)", "U.S."},
                                                 {"《學習》。", "学习"},
                                                 {"teacher’s", "teacher"},
                                                 {"gave up", "give up"},
                                                 {"Looked forward to!", "look forward to"},
                                                 {"went", "went"},
                                                 {"?!", ""},
                                                 {"gave qqq", ""}};
    for (const auto& [text, word] : cases)
        EXPECT_EQ(KLDictQuerier::sharedInstance().definitionOfText(text).value_or(KLDictWord()).word, word);
}

TEST(BuiltInDictionary, OffersTheWordThatWasMeantFirst)
{
    const auto typos = [](const QString& text) { return wordsOf(KLDictQuerier::sharedInstance().typos(text)); };
    const std::pair<QString, QString> cases[] = {{"recieve", "receive"},
                                                 {"Wrod,", "word"},
                                                 {"tommorow", "tomorrow"},
                                                 {"definately", "definitely"},
                                                 {"compter", "computer"},
                                                 {"fonetik", "phonetic"},
                                                 {"sykology", "psychology"},
                                                 {"nolij", "knowledge"},
                                                 {"look foward to", "look forward to"},
                                                 {"gave upp", "give up"},
                                                 // These have entries of their own.
                                                 {"teh", "the"},
                                                 {"untill", "until"},
                                                 {"dont", "don't"},
                                                 {"alot", "a lot"},
                                                 {"calender", "calendar"}};
    for (const auto& [typed, meant] : cases)
        EXPECT_EQ(typos(typed).value(0), meant) << qPrintable(typed);
    // Rare terms that begin with a mistake don't hide the word while it is typed.
    EXPECT_THAT(suggest("enviroment"), ElementsAre("environment", "enviromental"));
    EXPECT_THAT(suggest("seperate"), ElementsAre("separate", "seperately excited generator"));
    EXPECT_EQ(suggest("acetylsal").value(0), "acetylsalol");
    EXPECT_EQ(suggest("every da").value(0), "every day");
    for (const QString& text : QStringList{"form", "colour", "nave", "US", "hello!", "gave up", "I like cats", "学习",
                                           "", "12", "x", QString(200, u'a')})
        EXPECT_THAT(typos(text), IsEmpty()) << qPrintable(text);
}

TEST(BuiltInDictionary, CapitalsTellWordsApartAndAreKept)
{
    const std::pair<QString, QString> cases[] = {{"US", "US"},           {"us", "us"},     {"Us", "us"},
                                                 {"AIDS", "AIDS"},       {"aims", "aims"}, {"iphone", "iPhone"},
                                                 {"serbian", "Serbian"}, {"FAX", "fax"},   {"r&d", "R&D"},
                                                 {"sat", "sat"},         {"SAT", "SAT"},   {"Sat", "Sat"}};
    for (const auto& [typed, word] : cases) {
        EXPECT_EQ(wordFor(typed).word, word);
        EXPECT_EQ(suggest(typed).value(0), word);
    }
    EXPECT_TRUE(wordFor("US").trs.contains("美国"));
    EXPECT_EQ(entriesFor("us").first()["alike"][0]["word"], "US");
}

TEST(BuiltInDictionary, EachPartOfSpeechHasItsOwnStressAndNoCrypticLabel)
{
    EXPECT_EQ(wordFor("record").ukphone, "ˈrekɔːd");
    const QJsonValue parts = entriesFor("record").first()["trs"];
    EXPECT_THAT(fieldOfEach(parts, "pos").first(3), ElementsAre("n.", "adj.", "vt."));
    EXPECT_THAT(fieldOfEach(parts, "usphone").first(3), ElementsAre("ˈrekərd", "", "rɪˈkɔːrd"));
    EXPECT_EQ(fieldOfEach(parts, "field").last(), "计算机");
    EXPECT_EQ(wordFor("illegally").trs.left(3), "非法地");
}

TEST(BuiltInDictionary, EnglishEntriesAreCleanAndNameTheirForms)
{
    const QJsonValue wander = entriesFor("wander").first();
    EXPECT_EQ(wander["ukphone"], "ˈwɒndə");
    EXPECT_EQ(wander["usphone"], "ˈwɑːndər");
    EXPECT_EQ(wander["common"], 2);
    EXPECT_EQ(Json::write(wander["tags"]), R"(["高考","CET4","CET6","考研","TOEFL","IELTS"])");
    EXPECT_THAT(fieldOfEach(wander["forms"], "word"), ElementsAre("wandered", "wandered", "wandering", "wanders"));
    EXPECT_EQ(wordFor("wander").trs, "vi. 游荡，漫步，徘徊，迷路，离题，蜿蜒\\nvt. 在…漫游");
    // The source has page markup in one and line art in the other.
    EXPECT_EQ(wordFor("alacarte").trs, "adj. 照菜单点\\nadv. 照菜单点");
    EXPECT_EQ(wordFor("quince").trs, "n. 榅桲");

    const std::pair<QString, QString> forms[] = {{"went", "go"}, {"apples", "apple"}, {"was", "be"},
                                                 {"does", "do"}, {"better", "good"},  {"mice", "mouse"}};
    for (const auto& [form, lemma] : forms) {
        const QJsonValue entry = entriesFor(form).first();
        EXPECT_EQ(entry["lemmas"][0]["word"], lemma) << qPrintable(form);
        EXPECT_FALSE(entry["trs"].toArray().isEmpty()) << qPrintable(form);
    }
    EXPECT_TRUE(entriesFor("number").first()["lemmas"].isUndefined());
    EXPECT_TRUE(entriesFor("children").first()["forms"].isUndefined());
    EXPECT_TRUE(entriesFor("homework").first()["forms"].isUndefined()) << "nobody has two";
    EXPECT_TRUE(entriesFor("GPS").first()["lemmas"].isUndefined()) << "no plural of GP";
    EXPECT_THAT(fieldOfEach(entriesFor("Monday").first()["forms"], "word"), ElementsAre("Mondays"));
    EXPECT_EQ(wordFor("suvs").word, "SUVs");
    EXPECT_THAT(fieldOfEach(entriesFor("felt").first()["forms"], "word"), ElementsAre("felts", "felted", "felted"));
    EXPECT_EQ(entriesFor("give").first()["trs"][0]["pos"], "vt.");
    EXPECT_THAT(fieldOfEach(entriesFor("yellow ochre").first()["trs"], "field"), ElementsAre("", "网络"));
}

/// The suggestion row has room for little else.
TEST(BuiltInDictionary, OpensWithTheMeaningThatTheWordMostlyHas)
{
    const std::pair<QString, QString> cases[] = {
        // The usual part of speech, and its usual meaning
        {"despite", "prep. 尽管"},
        {"natural", "adj. 自然的"},
        {"specific", "adj. 具体的"},
        {"handle", "vt. 处理"},
        {"kid", "n. 小孩"},
        // A form, unless it is a word of its own
        {"said", "say的过去式、过去分词\\nvt. 说"},
        {"felt", "feel的过去式、过去分词\\nvt. 感觉"},
        {"cars", "car的复数\\nn. 汽车"},
        {"weeks", "week的复数\\nn. 星期"},
        {"means", "n. 方法"},
        {"evening", "n. 晚上"},
        {"interesting", "adj. 有趣的"},
        // To the source "evidence" is only a noun, and "sampling" a subject's term
        {"evidenced", "vt. 使明显"},
        {"samplings", "[计算机] 抽样"},
        // Abbreviations, names, letters and numbers
        {"pm", "abbr. 下午"},
        {"Dr.", "abbr. 博士"},
        {"Wed", "abbr. 星期三"},
        {"alice", "n. 艾丽斯"},
        {"D", "n. 英语字母表的第4个字母"},
        {"10th", "num. 第十"},
    };
    for (const auto& [word, opening] : cases)
        EXPECT_THAT(wordFor(word).trs.toStdString(), StartsWith(opening.toStdString())) << qPrintable(word);
    EXPECT_EQ(wordFor("dr.").word, "Dr.");
    // What a form also means follows.
    EXPECT_TRUE(wordFor("felt").trs.contains("毡"));
}

TEST(BuiltInDictionary, ChineseEntriesPutTheUsualReadingFirst)
{
    EXPECT_THAT(fieldOfEach(entriesFor("行"), "phone"), ElementsAre("xíng", "háng", "héng"));
    EXPECT_EQ(wordFor("你好").phone, "nǐ hǎo");
    EXPECT_EQ(wordFor("绿").phone, "lǜ");
    EXPECT_EQ(wordFor("苹果").trs.left(6), "apple;");
    EXPECT_EQ(entriesFor("学习").first()["traditional"], "學習");
}

TEST(BuiltInDictionary, ChineseEntriesOpenWithWhatTheWordMeansToday)
{
    struct {
        QString word, phone, meaning, whatTheSourceBeginsWith;
    } const cases[] = {{"告诉", "gào su", "to tell", "to press charges, in another reading"},
                       {"女人", "nǚ rén", "woman", "wife, in the neutral tone"},
                       {"脏", "zāng", "dirty", "viscera, as in most words"},
                       {"产品", "chǎn pǐn", "product", "goods"},
                       {"质量", "zhì liàng", "quality", "mass"},
                       {"深圳", "Shēn zhèn", "Shenzhen, sub-provincial city in Guangdong", "a reference"},
                       {"吴", "Wú", "surname Wu", "an old state"},
                       {"画蛇添足", "huà shé tiān zú", "to ruin the effect", "the literal sense"},
                       {"法律", "fǎ lǜ", "law", "measure words behind it"},
                       {"上", "shàng", "up", "a label"},
                       {"咖啡", "kā fēi", "coffee", "a note on its origin"},
                       {"到了", "dào le", "to have arrived", "a rarer word that is spelt alike"},
                       {"卡拉OK", "kǎ lā OK", "karaoke", "letters one by one"},
                       {"共享单车", "gòng xiǎng dān chē", "shared bike", "nothing"}};
    for (const auto& [word, phone, meaning, otherwise] : cases) {
        EXPECT_EQ(wordFor(word).phone, phone);
        EXPECT_EQ(wordFor(word).trs.left(meaning.size()), meaning) << qPrintable(otherwise);
    }
    EXPECT_EQ(wordFor("法律").trs, "law");
    EXPECT_FALSE(wordFor("教科书式").trs.contains("neologism"));
    EXPECT_EQ(entriesFor("共享单车").first()["traditional"], "共享單車");
    // The source lists "also pr. [zhīdao]" as a meaning of its own.
    EXPECT_EQ(entriesFor("知道").first()["trs"][0]["senses"].toArray().size(), 1);
    EXPECT_FALSE(wordFor("香烟").trs.contains("variant")) << "of itself";
}

TEST(BuiltInDictionary, PhoneticsAreOneAlphabetThroughout)
{
    const WordIndex index(BuiltInDictionary::shared().folder());
    const QRegularExpression signs("^[a-fh-zæðŋɑɒɔəɜɡɪʃʊʌʒθˈˌː() -]*$");
    int withPhonetics = 0;
    for (WordIndex::Id id = 0; id < index.size(); ++id) {
        const WordIndex::Summary word = index.summary(id);
        ASSERT_FALSE(word.trs.isEmpty()) << qPrintable(word.word.toString());
        if (word.ukphone.isEmpty() && word.usphone.isEmpty())
            continue;
        ++withPhonetics;
        ASSERT_TRUE(signs.match(word.ukphone.toString() + word.usphone.toString()).hasMatch())
            << qPrintable(word.word.toString());
    }
    EXPECT_GT(withPhonetics, 200'000);
}

TEST(BuiltInDictionary, WordsAreSpokenAsTodaysDictionariesSay)
{
    struct Case {
        QString word, british, american;
    };
    const Case cases[] = {
        // Slips of the source, in a consonant, a vowel and with two variants run together
        {"shut", "ʃʌt", "ʃʌt"},
        {"consider", "kənˈsɪdə", "kənˈsɪdər"},
        {"rich", "rɪtʃ", "rɪtʃ"},
        {"chance", "tʃɑːns", "tʃæns"},
        // One way to write
        {"what", "wɒt", "wʌt"},
        {"situation", "ˌsɪtʃuˈeɪʃn", "ˌsɪtʃuˈeɪʃn"},
        {"student", "ˈstjuːdnt", "ˈstuːdnt"},
        {"baseball", "ˈbeɪsbɔːl", "ˈbeɪsbɔːl"},
        {"news", "njuːz", "nuːz"},
        {"countryside", "ˈkʌntrisaɪd", "ˈkʌntrisaɪd"},
        // Regular forms, and those that only look so
        {"comes", "kʌmz", "kʌmz"},
        {"windows", "ˈwɪndəʊz", "ˈwɪndoʊz"},
        {"wanted", "ˈwɒntɪd", "ˈwɑːntɪd"},
        {"dressed", "drest", "drest"},
        {"hearing", "ˈhɪərɪŋ", "ˈhɪrɪŋ"},
        {"younger", "ˈjʌŋɡə", "ˈjʌŋɡər"},
        {"recorded", "rɪˈkɔːdɪd", "rɪˈkɔːrdɪd"},
        {"says", "sez", "sez"},
        {"houses", "ˈhaʊzɪz", "ˈhaʊzɪz"},
        {"used to", "ˈjuːst tə", "ˈjuːst tə"},
        // Words that the source leaves out
        {"girlfriend", "ˈɡɜːlfrend", "ˈɡɜːrlfrend"},
        {"DNA", "ˌdiː en ˈeɪ", "ˌdiː en ˈeɪ"},
        {"thirty-four", "ˌθɜːtiˈfɔː", "ˌθɜːrtiˈfɔːr"},
        {"Dr.", "ˈdɒktə", "ˈdɑːktər"},
        {"SUVs", "ˌes juː ˈviːz", "ˌes juː ˈviːz"},
        {"e.g.", "ˌiː ˈdʒiː", "ˌiː ˈdʒiː"},
        // Phrases, unless the source has only one of their words
        {"breeding ground", "ˈbriːdɪŋ ɡraʊnd", "ˈbriːdɪŋ ɡraʊnd"},
        {"paper wasp", "ˈpeɪpə wɒsp", "ˈpeɪpər wɑːsp"},
        {"sleeping bag", "", ""},
    };
    for (const auto& [word, british, american] : cases) {
        EXPECT_EQ(wordFor(word).ukphone, british) << qPrintable(word);
        EXPECT_EQ(wordFor(word).usphone, american) << qPrintable(word);
    }
}

TEST(BuiltInDictionary, AgreesWithASearchByHandFromSeveralThreads)
{
    const auto words = madeUpWords(1500);
    ASSERT_TRUE(WordIndex::write(Paths::temporary("index"), words));
    const BuiltInDictionary dictionary(Paths::temporary("index"));

    const auto check = [&](std::size_t start) {
        for (std::size_t i = start; i < words.size(); i += 4) {
            const QString prefix = words[i].word.chopped(i % 3 == 0 && words[i].word.size() > 1);
            std::vector<const WordIndex::Source*> matches;
            for (const WordIndex::Source& word : words) {
                if (word.word.startsWith(prefix))
                    matches.push_back(&word);
            }
            std::ranges::stable_sort(matches, {},
                                     [&](auto word) { return std::pair(word->word != prefix, word->rank); });
            QStringList expected;
            for (std::size_t n = 0; n < std::min<std::size_t>(15, matches.size()); ++n)
                expected.append(matches[n]->word);
            ASSERT_EQ(wordsOf(dictionary.suggestions(prefix)), expected);
            ASSERT_EQ(dictionary.find(words[i].word)->jsonTrs().toUtf8(), words[i].json);
        }
    };
    std::vector<std::future<void>> threads;
    for (std::size_t start = 0; start < 4; ++start)
        threads.push_back(std::async(std::launch::async, check, start));
}

TEST(BuiltInDictionary, NeverAnswersFromADamagedFile)
{
    const auto words = madeUpWords(400);
    const QString folder = Paths::temporary("index");
    const auto flip = [](double where) {
        return [where](QByteArray bytes) {
            bytes[qsizetype(where * double(bytes.size() - 1))] ^= 0x10;
            return bytes;
        };
    };
    const std::function<QByteArray(QByteArray)> harms[] = {flip(0),
                                                           flip(0.003),
                                                           flip(0.2),
                                                           flip(0.6),
                                                           flip(0.97),
                                                           [](QByteArray bytes) { return bytes.chopped(9); },
                                                           [](QByteArray) { return QByteArray(); }};
    for (const QString& path : {folder + "/kldict.idx", folder + "/0.kld"}) {
        for (const auto& harm : harms) {
            ASSERT_TRUE(Files::remove(folder) && WordIndex::write(folder, words));
            ASSERT_TRUE(Files::write(path, harm(Files::read(path).value())));
            const BuiltInDictionary dictionary(folder);
            for (const WordIndex::Source& source : words) {
                dictionary.suggestions(source.word.left(2));
                if (const auto word = dictionary.find(source.word)) {
                    ASSERT_EQ(word->trs, source.trs);
                    ASSERT_THAT(word->jsonTrs().toUtf8(), AnyOf(source.json, QByteArray()));
                }
            }
            EXPECT_FALSE(QFile::exists(path));
            EXPECT_TRUE(QFile::exists(path + ".damaged"));
        }
    }
    EXPECT_THAT(Files::takeDamageReports(), ElementsAre("内置词典"));
}
