/*
 * Carries out the commands that a page in the web view sends to the app. perform() finds the
 * command's name in a table and passes its arguments, wrapped in a Call, to one method, which acts
 * on the delegate, the wordbook, the dictionary or the database. Results go back as calls of
 * Javascript functions in the page. The Call also sets the pace: `done` runs when its last copy is
 * gone, so a method that captures it in a callback holds the next command back until that callback
 * has been released.
 */
#include "storebridge/BSPageCommands.h"

#include "KLWordBookManager/KLWordBook.h"
#include "core/Http.h"
#include "core/Json.h"
#include "database/BSDatabase.h"
#include "lookup/KLDictQuerier.h"
#include "settings/Servers.h"
#include "stats/DictStatistics.h"
#include "storecore/protocol/BSDeviceInfo.h"
#include "ui/web/WebView.h"

#include <QStringDecoder>

namespace {

/// The app-wide queues may be waiting for a server, and a page's further commands would wait with them.
SerialQueue& storageQueue()
{
    // Never deleted, so no destructor runs at exit while work may still be queued.
    static auto* const queue = new SerialQueue("pageData");
    return *queue;
}

std::optional<QString> fromBase64(const QString& text)
{
    const auto bytes = QByteArray::fromBase64Encoding(text.toLatin1(), QByteArray::AbortOnBase64DecodingErrors);
    // Qt also accepts base64 without its padding, so the length is tested apart: "aGk=" is "hi",
    // while "aGk" is refused.
    if (!bytes || text.size() % 4 != 0)
        return std::nullopt;
    // Stateless makes a character that is cut off at the end count as an error instead of waiting
    // for more bytes.
    QStringDecoder utf8(QStringDecoder::Utf8, QStringDecoder::Flag::Stateless);
    const QString decoded = utf8(*bytes);
    return utf8.hasError() ? std::nullopt : std::optional(decoded);
}

QString textOf(bool flag)
{
    return flag ? "true" : "false";
}

} // namespace

/// One command on its way, with its arguments in the forms that commands take. The page's next command follows when
/// the last copy has gone, so a command that answers later keeps one until then.
class BSPageCommands::Call {
public:
    // A shared_ptr runs its deleter even for a null pointer, so end_ calls `done` exactly once,
    // whichever copy goes last.
    Call(QStringList arguments, Owner page, Done done)
        : arguments(std::move(arguments)), page(page), end_(nullptr, [done = std::move(done)](void*) { done(); })
    {
    }

    // nullopt stands for a missing or malformed argument. lastText() relies on this, as it asks
    // for index -1 when there are no arguments.
    std::optional<QString> text(qsizetype index) const
    {
        return index >= 0 && index < arguments.size() ? fromBase64(arguments[index]) : std::nullopt;
    }
    std::optional<QString> lastText() const { return text(arguments.size() - 1); }
    /// Base64 may hold "/", at which the link was split.
    QString joinedText() const { return fromBase64(arguments.join('/')).value_or(QString()); }
    QJsonObject joinedObject() const { return Json::parse(joinedText().toUtf8()).toObject(); }
    double lastNumber() const
    {
        constexpr double kLargest = std::numeric_limits<int>::max();
        const double number = Json::number(arguments.value(arguments.size() - 1));
        // Keeps the result within an int, because converting a larger double would be undefined:
        // 3e9 becomes 2147483647, and NaN becomes 0.
        return std::isnan(number) ? 0 : std::clamp(number, -kLargest, kLargest);
    }

    QStringList arguments;
    Owner page;

private:
    std::shared_ptr<void> end_;
};

bool BSPageCommands::perform(const InvokedUrlCommand& command, Done done)
{
    using Host = KemlinCommandDelegate;
    using Self = BSPageCommands;
    static constexpr std::pair<const char*, void (Self::*)(const Call&)> kCommands[] = {
        {"showAudioPlayer", &Self::tell<&Host::showMp3Player>},
        {"dismissAudioPlayer", &Self::tell<&Host::dismissMp3Player>},
        {"playAudio", &Self::playAudio},
        {"pauseAudioPlayer", &Self::tell<&Host::pauseMp3>},
        {"playAudioAtTime", &Self::playAudioAtTime},
        {"getAudioState", &Self::tell<&Host::updateAudioState>},
        {"setAudioPlayerCaption", &Self::handOver<&Host::setCaption>},
        {"setAudioPath", &Self::setAudioPath},
        {"setAudioPathInBase64", &Self::handOver<&Host::setAudioPath>},
        {"openBook", &Self::handOver<&Host::openBook>},
        {"wordInWordBook", &Self::wordInWordBook},
        {"addWordToWordBook", &Self::addWordToWordBook},
        {"deleteWordInWordBook", &Self::deleteWordInWordBook},
        {"queryWord", &Self::queryWord},
        {"queryWordsWithPosition", &Self::queryWordsWithPosition},
        {"log", &Self::drop},
        {"logForCloudbookInnerAction", &Self::logForCloudbookInnerAction},
        {"storeCloudBookData", &Self::storeCloudBookData},
        {"getCloudBookValueWithKey", &Self::getCloudBookValueWithKey},
        {"getDeviceInfo", &Self::getDeviceInfo},
    };
    // The Call is a temporary: unless the method copies it, `done` has run before this returns
    // true. When this returns false, `done` has not been called.
    for (const auto& [name, operation] : kCommands) {
        // A command with options matches nothing, and names are compared without regard to case.
        if (command.options.isEmpty() && command.methodName.compare(QLatin1String(name), Qt::CaseInsensitive) == 0) {
            (this->*operation)(Call(command.arguments, webView.currentPage(), done));
            return true;
        }
    }
    return false;
}

void BSPageCommands::answer(const Call& call, const QString& function, const QJsonArray& arguments)
{
    // A late answer is dropped once its page has gone, so that it cannot reach the page that
    // followed.
    if (call.page.alive())
        writeJavascript(function, arguments);
}

// ---- The screen and its sound

template <void (KemlinCommandDelegate::*Operation)()>
void BSPageCommands::tell(const Call&)
{
    (delegate.*Operation)();
}

template <void (KemlinCommandDelegate::*Operation)(const QString&)>
void BSPageCommands::handOver(const Call& call)
{
    const auto text = call.lastText();
    // An empty text is still handed on; a missing or malformed one is refused.
    text ? (delegate.*Operation)(*text) : refuse();
}

void BSPageCommands::playAudio(const Call& call)
{
    delegate.playAtTimeId(int(call.lastNumber()));
}

void BSPageCommands::playAudioAtTime(const Call& call)
{
    // The page counts in thousandths of the delegate's unit: 1500 becomes 1.5.
    delegate.playAudioAtTime(call.lastNumber() / 1000);
}

void BSPageCommands::setAudioPath(const Call& call)
{
    // This argument is plain text, not base64, and joining restores the "/" at which it was split.
    // An empty path is ignored without a refusal.
    if (const QString path = call.arguments.join('/'); !path.isEmpty())
        delegate.setAudioPath("..//" + path);
}

// ---- Words

void BSPageCommands::wordInWordBook(const Call& call)
{
    const QString word = call.joinedText();
    if (word.isEmpty())
        return refuse();
    answer(call, "isWordInNote", {word, textOf(KLWordBook::sharedInstance().hasWord(word))});
}

void BSPageCommands::addWordToWordBook(const Call& call)
{
    const QJsonObject entry = call.joinedObject();
    const QString word = Json::text(entry["word"]);
    if (word.trimmed().isEmpty())
        return refuse();
    // Capturing `call` by value keeps the page's next command waiting until the word is saved or
    // has failed.
    const auto added = [this, call](bool saved) {
        saved ? delegate.addToWordBookSucess() : delegate.commandFailed("添加到单词本失败");
        // The page gets back the whole JSON that it sent, not only the word.
        answer(call, "finishAddNote", {call.joinedText(), textOf(saved)});
    };
    const QString definition = Json::text(entry["translation"]).split('\n').join(WordEntry::kSeparator);
    KLWordBook::sharedInstance().addWord(this, word, Json::text(entry["phonetic"]), definition, added);
}

void BSPageCommands::deleteWordInWordBook(const Call& call)
{
    const QString word = call.joinedText();
    if (word.isEmpty())
        return refuse();
    KLWordBook::sharedInstance().delWord(this, word, [this, call, word](bool saved) {
        saved ? delegate.removeFromWordBookSucess() : delegate.commandFailed("从单词本删除失败");
        answer(call, "finishDeleteNote", {word, textOf(saved)});
    });
}

void BSPageCommands::queryWord(const Call& call)
{
    const QString word = call.joinedText();
    if (word.isEmpty())
        return refuse();
    DictStatistics::logBasicQueryEvent(word, "query_local_dict_use", "carvile");
    // A word that is not found still gets an answer, with "word" as its only key.
    const KLDictWord found = KLDictQuerier::sharedInstance().definitionOfWord(word).value_or(KLDictWord());
    QJsonObject result{{"word", word}};
    if (!found.trs.isEmpty())
        result["translation"] = found.definitionLines().join('\n');
    if (!found.ukphone.isEmpty())
        result["phonetic"] = found.ukphone;
    answer(call, "finishQueryWord", {Json::write(result)});
}

// The page's other commands do not wait for the server.
void BSPageCommands::queryWordsWithPosition(const Call& call)
{
    const QJsonObject question = call.joinedObject();
    const QString query = Percent::query({{"type", "1"},
                                          {"q", Json::text(question["words"])},
                                          {"pos", QString::number(Json::integer(question["pos"]))}});
    // This lambda holds no Call, so `done` runs as soon as the request is on its way.
    const auto answered = [this](const Http::Response& response) {
        // A failed request, a status other than 200 and a reply that is a bare value all reach the
        // page as {}.
        const QJsonValue reply = response.ok() && response.status == 200 ? Json::parse(response.body) : QJsonValue();
        writeJavascript("queryWordsWithPositionFinished",
                        {reply.isObject() || reply.isArray() ? reply : QJsonObject()});
    };
    Http::get(call.page, Servers::url(Server::Dictionary, "/jsonresult?" + query), Owner(this).guard(answered));
}

// ---- What a page keeps and is told

void BSPageCommands::logForCloudbookInnerAction(const Call& call)
{
    const QJsonObject action = call.joinedObject();
    if (action.isEmpty())
        return refuse();
    DictStatistics::logBasicCarvileBookInnerWithType(EventType::BookInner, Json::text(action["bookId"]),
                                                     Json::text(action["actionName"]),
                                                     Json::text(action["actionValue"]));
}

void BSPageCommands::storeCloudBookData(const Call& call)
{
    const auto key = call.text(0);
    const auto value = call.text(1);
    // An empty value may be stored: the test is for arguments that are missing or malformed.
    if (!key || !value)
        return refuse();
    // The key and value are copied into the job, which may outlive this method. The callback's
    // copy of `call` makes a following read wait for the write.
    storageQueue().run(
        this, [=] { return BSDatabase::sharedInstance().storeBookDataWithKey(*key, *value); },
        [this, call](bool stored) {
            if (!stored)
                delegate.commandFailed("学习记录保存失败");
        });
}

void BSPageCommands::getCloudBookValueWithKey(const Call& call)
{
    const auto key = call.text(0);
    if (!key)
        return refuse();
    // `[=]` copies the Call although it came by reference, which delays `done` until the value has
    // arrived.
    storageQueue().run(
        this, [=] { return BSDatabase::sharedInstance().getBookValueWithKey(*key); },
        [=, this](const QString& value) { answer(call, "finishGetBookValueWithKey", {value, *key}); });
}

void BSPageCommands::getDeviceInfo(const Call& call)
{
    const BSDeviceInfo& device = BSDeviceInfo::sharedInstance();
    const QJsonObject facts{{"netstate", device.netstate},
                            {"userID", device.deviceID},
                            {"username", device.username},
                            {"isLoginUser", textOf(device.isLoginUser)},
                            {"model", device.model},
                            {"keyfrom", device.keyFrom},
                            {"vendor", device.vendor},
                            {"screen", device.screen},
                            {"ip", device.ip}};
    // The facts travel as one string of JSON, which the page has to parse itself.
    answer(call, "finishGetDeviceInfo", {Json::write(facts)});
}
