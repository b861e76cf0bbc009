#include "core/Files.h"
#include "core/Http.h"
#include "lookup/KLDictQuerier.h"
#include "lookup/OfflineDictManager.h"
#include "standin/dictionary/Lexicon.h"
#include "testsupport/FullDisk.h"
#include "testsupport/TestServer.h"

#include <future>

using namespace testing;
using standin::Fault;
using Status = DictAnswer::Status;
using Record = OfflineDictRecord;

namespace {

KLDictQuerier& querier()
{
    return KLDictQuerier::sharedInstance();
}

OfflineDictManager& manager()
{
    return OfflineDictManager::sharedManager();
}

DictAnswer lookUp(const QString& word)
{
    return answerOf<DictAnswer>([&](auto done) { querier().getWebDefinitionOfWord(Owner::app(), word, done); });
}

Record install(Record record)
{
    const QByteArray bytes = Files::read(standin::Lexicon::packPath(record.file)).value();
    record.size = bytes.size();
    EXPECT_TRUE(Files::write(manager().pathOf(record), bytes) && manager().add(record));
    return record;
}

const Record kEnglish{"kldict.pro.ee", "英英释义", "ee.kld"};
const Record kPhrases{"kldict.pro.phrase", "词组短语", "phrs.kld"};
const Record kChinese{"kldict.pro.hanying", "汉英详解", "ce_new.kld", Record::Content::PageModel,
                      Record::Language::ChineseEnglish};
const Record kVoice{"kldict.pro.voiceUK", "英式发音包", "voice_uk.kld", Record::Content::Voice};

} // namespace

TEST(Querier, AsksTheServerInTheChosenLanguage)
{
    TestServer server;
    EXPECT_THAT(lookUp("apple").json.keys(), IsSupersetOf({"ec", "simple", "ee", "phrs", "web_trans", "pic_dict"}));
    EXPECT_THAT(lookUp("美丽").json.keys(), IsSupersetOf({"ce", "simple", "ce_new", "hh"}));
    EXPECT_THAT(lookUp("wandr").json.keys(), ElementsAre("typos"));

    auto whole = std::async(std::launch::async, [] { return querier().getWebJsonForWord("run", "phrs"); });
    EXPECT_GT(whole.get().json["phrs"].toObject()["phrs"].toArray().size(), 5);

    querier().setLanguage(QueryLanguage::French);
    EXPECT_THAT(lookUp("école").json.keys(), Contains("fc"));
    const auto wiki = answerOf<DictAnswer>([](auto done) { querier().getJsonWikiOfWord(Owner::app(), "apple", done); });
    EXPECT_THAT(wiki.json.keys(), ElementsAre("baike_detail", "baike_relative", "input"));
}

TEST(Querier, AWordCannotChangeTheRequest)
{
    TestServer server;
    const QString word = "a&le=fr#<b>'+ 100%😀";
    EXPECT_EQ(lookUp(word).status, Status::Nothing);
    const standin::Request request = server.requests("/jsonapi").last();
    EXPECT_EQ(request.query("q"), word);
    EXPECT_EQ(request.query("le"), "eng");
    EXPECT_FALSE(request.query("keyfrom").isEmpty());

    EXPECT_EQ(lookUp(QString(10'000, u'x')).status, Status::Nothing);
    EXPECT_EQ(querier().getSents("https://example.org/a.mp3"), QUrl("https://example.org/a.mp3"));
    EXPECT_EQ(querier().getSents("file:///etc/passwd").host(), "127.0.0.1");
}

TEST(Querier, TellsAFailureFromAnEmptyAnswer)
{
    EXPECT_EQ(lookUp("apple").status, Status::Failed) << "no server";
    TestServer server;
    for (const Fault fault : {Fault::Broken, Fault::Empty, Fault::Nonsense, Fault::ServerError, Fault::Refusing}) {
        server.fail("/jsonapi", fault);
        EXPECT_EQ(lookUp("apple").status, Status::Failed) << int(fault);
    }
    server.heal();
    EXPECT_EQ(lookUp("qqqzzz").status, Status::Nothing);
}

TEST(Querier, SoundsComeFromAVoicePackBeforeTheServer)
{
    EXPECT_TRUE(std::holds_alternative<std::monostate>(querier().getUkAccentOfWord("hello")));
    TestServer server;
    install(kVoice);
    EXPECT_TRUE(std::holds_alternative<QByteArray>(querier().getUkAccentOfWord("Hello")));

    for (const QUrl& url :
         {std::get<QUrl>(querier().getUkAccentOfWord("R&D")), std::get<QUrl>(querier().getUsAccentOfWord("hello")),
          querier().getAccentOfWord(querier().definitionOfWord("你好")->speech),
          querier().getAccentOfWord("--version", "fr"), querier().getSents("We%20ran.&le=eng")}) {
        const auto response = answerOf<Http::Response>([&](auto done) { Http::get(Owner::app(), url, done); });
        EXPECT_TRUE(response.ok() && response.body.startsWith('\xff')) << qPrintable(url.toString());
    }
    EXPECT_EQ(server.requests("/dictvoice").first().query("audio"), "R&D");
}

TEST(InstalledDictionaries, OnlyThoseInUseAndOfTheWordsScriptAnswer)
{
    for (const Record& record : {kEnglish, kPhrases, kChinese, kVoice})
        install(record);
    EXPECT_THAT(manager().queryWord("Run").keys(), ElementsAre("ee", "phrs"));
    EXPECT_THAT(manager().queryWord("學習").keys(), ElementsAre("ce_new"));

    manager().setState(kEnglish.productId, Record::State::Disabled);
    manager().setOutdated(kPhrases.productId, true);
    EXPECT_TRUE(manager().queryWord("run").isEmpty());
    EXPECT_EQ(OfflineDictManager(manager().folder()).records(), manager().records());
}

TEST(InstalledDictionaries, ADamagedOneIsMarkedAndLeavesTheOthersWorking)
{
    install(kEnglish);
    install(kPhrases);
    QByteArray bytes = Files::read(manager().pathOf(kEnglish)).value();
    std::fill(bytes.begin() + bytes.size() / 2, bytes.end(), 'x');
    ASSERT_TRUE(Files::write(manager().pathOf(kEnglish), bytes));

    EXPECT_THAT(manager().queryWord("walk").keys(), ElementsAre("phrs"));
    EXPECT_EQ(manager().record(kEnglish.productId)->state, Record::State::Damaged);
    EXPECT_THAT(Files::takeDamageReports(), ElementsAre("英英释义"));
}

TEST(InstalledDictionaries, TheListSurvivesAFullDiskAndIsPutAsideWhenDamaged)
{
    install(kEnglish);
    {
        const FullDisk full;
        EXPECT_FALSE(manager().setState(kEnglish.productId, Record::State::Disabled));
    }
    EXPECT_TRUE(manager().record(kEnglish.productId)->isUsing());
    EXPECT_EQ(OfflineDictManager(manager().folder()).records(), manager().records());

    const QString list = manager().folder() + "/offlinedict.xml";
    ASSERT_TRUE(Files::write(list, "<plist><arr"));
    EXPECT_TRUE(OfflineDictManager(manager().folder()).records().empty());
    EXPECT_TRUE(QFile::exists(list + ".damaged"));
}
