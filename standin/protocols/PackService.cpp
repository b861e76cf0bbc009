#include "standin/protocols/PackService.h"

#include "core/Files.h"
#include "standin/dictionary/Lexicon.h"

#include <QCryptographicHash>

namespace standin {

namespace {

/// Raise a version whenever its recipe changes: only that makes the app offer the update.
const PackService::Pack kOffered[] = {
    {"kldict.pro.ee", "英英释义", "ee.kld", 2, 2},
    {.productId = "kldict.pro.trans.ce", .name = "中英离线翻译包", .file = "ce.zip", .content = 3, .version = 5},
    {"kldict.pro.21dict", "英汉详解", "ec21.kld", 2, 0},
    {"kldict.pro.hanying", "汉英详解", "ce_new.kld", 2, 1},
    {"kldict.pro.phrase", "词组短语", "phrs.kld", 2, 0},
    {"kldict.pro.syno", "同近义词", "syno.kld", 2, 0},
    {"kldict.pro.wordform", "词形变化", "wordform.kld", 2, 0},
    {"kldict.pro.hh", "汉语释义", "hh.kld", 2, 3},
    {"kldict.pro.voiceUK", "英式发音包", "voice_uk.kld", 1},
    {"kldict.pro.voiceUS", "美式发音包", "voice_us.kld", 1},
};

} // namespace

PackService::PackService(StandIn& server)
{
    server.route("/appapi/dblist", [this](const Request& request) { return catalogue(request); });
    server.route("/packs/", [this](const Request& request) { return download(request); });
    server.route("/appapi/dbrec", [](const Request& request) {
        return request.query("id").isEmpty() ? Reply{.status = 400} : Reply{.body = "OK"};
    });
    server.route("/appapi/userconfig", [](const Request& request) {
        return Reply::json(QJsonObject{{"abtest", qHash(request.query("imei"), 0) % 2 ? "1" : "2"}});
    });
}

PackService::Pack& PackService::pack(const QString& productId)
{
    return packs().at(std::ranges::find(packs(), productId, &Pack::productId) - packs().begin());
}

std::vector<PackService::Pack>& PackService::packs()
{
    if (packs_)
        return *packs_;
    packs_.emplace();
    for (Pack pack : kOffered) {
        const QString path = Lexicon::packPath(pack.file);
        if (const auto bytes = Files::read(path)) {
            pack.bytes = *bytes;
            pack.entries = path.endsWith(".kld") ? qint64(DictPack(path).size()) : 0;
            packs_->push_back(pack);
        }
    }
    return *packs_;
}

Reply PackService::catalogue(const Request& request)
{
    QJsonArray list;
    for (const Pack& pack : packs()) {
        const QByteArray digest = QCryptographicHash::hash(pack.bytes, QCryptographicHash::Sha256).toHex();
        list.append(QJsonObject{{"productId", pack.productId},
                                {"name", pack.name},
                                {"file", pack.file},
                                {"content", pack.content},
                                {"language", pack.language},
                                {"version", pack.version},
                                {"minVersion", pack.minVersion},
                                {"entries", pack.entries},
                                {"size", pack.bytes.size()},
                                {"sha256", QString(digest)},
                                {"url", request.origin + "/packs/" + Percent::encode(pack.file)}});
    }
    return Reply::json(QJsonObject{{"dicts", list}});
}

Reply PackService::download(const Request& request)
{
    const auto found = std::ranges::find(packs(), request.path.section('/', 2), &Pack::file);
    return found == packs().end() ? Reply::notFound() : Reply::file(request, found->bytes);
}

} // namespace standin
