/*
 * Keeps a word book per account and brings devices up to date with it through numbered changes.
 * Each change gets the next number of its book, and a device names the last number it knows. An
 * update sends what came after that number; a commit is taken only from a device that has missed
 * nothing. Requests are parsed into a call first, then checked for a login and passed on by their
 * operation.
 */
#include "standin/protocols/WordBookService.h"

#include "core/Clock.h"
#include "standin/protocols/LoginService.h"

#include <QXmlStreamReader>

namespace standin {

namespace {

enum ErrCode { Done = 0, DoneWithoutActions = 1, BadXml = 2, More = 3, Full = 4, Behind = 5, NotLoggedIn = 8 };

QString element(const QString& name, const QString& text)
{
    // Both places are filled in one pass, so a "%1" within the text stays as it is. The name is
    // not escaped and must be a plain element name.
    return QStringLiteral("<%1>%2</%1>").arg(name, text.toHtmlEscaped());
}

QString element(const QString& name, qint64 number)
{
    return element(name, QString::number(number));
}

Reply response(const QString& operation, ErrCode code, const QString& more = {})
{
    return Reply::xml((R"(<?xml version="1.0" encoding="utf-8"?><response>)" + element("operation", operation) +
                       element("errcode", code) + more + "</response>")
                          .toUtf8());
}

QString timestamps(qint64 change)
{
    // Words and progress share one counter, so both numbers are the same.
    return element("maxServerTimestamp", change) + element("maxRemServerTimestamp", change);
}

QString addAction(const QString& word, const WordBookService::Word& details, qint64 change)
{
    QString xml = R"(<action type="add">)" + element("word", word) + element("serverTimestamp", change) +
                  element("phonetic", details.phonetic) + element("trans", details.trans) +
                  element("tags", details.tags) + element("addtime", details.added) +
                  element("remServerTimestamp", change) + element("progress", details.progress);
    // What is sent is the age of the review in seconds, not its time, so the device's clock does
    // not matter. Zero leaves the element out.
    if (details.reviewed)
        xml += element("remModifyTime", qint64(Clock::seconds()) - details.reviewed);
    return xml + "</action>";
}

} // namespace

struct WordBookService::Action {
    bool isAdd = false;
    QHash<QString, QString> fields;
};

struct WordBookService::Call {
    QHash<QString, QString> fields;
    QList<Action> actions;

    qint64 since() const
    {
        // The smaller number is taken so that nothing is missed: 7 and 5 give 5. A missing field
        // counts as 0, which asks for everything.
        return std::min(fields["maxLocalTimestamp"].toLongLong(), fields["maxRemLocalTimestamp"].toLongLong());
    }
};

WordBookService::WordBookService(StandIn& server)
{
    server.route("/wordbook/api", [this, &server](const Request& request) {
        return answer(request,
                      server.with<LoginService>([&](LoginService& login) { return login.accountOf(request); }));
    });
}

void WordBookService::put(const QString& account, const QString& word, std::optional<Word> details)
{
    Book& book = books_[account];
    if (details)
        book.words.insert(word, *details);
    else
        book.words.remove(word);
    // A removed word keeps its entry here, which is how other devices hear of the removal. A word
    // has one entry, so a new change replaces its former number.
    book.changes.insert(word, ++book.lastChange);
}

std::optional<WordBookService::Call> WordBookService::read(const QString& xml)
{
    Call call;
    QString text;
    QXmlStreamReader reader(xml);
    while (!reader.atEnd()) {
        reader.readNext();
        if (reader.isStartElement()) {
            text.clear();
            // From the first action on, fields belong to the latest action. Those of the call
            // itself must therefore come before the actions.
            if (reader.name() == u"action")
                call.actions.append(Action{.isAdd = reader.attributes().value("type") == u"add"});
        } else if (reader.isCharacters()) {
            // The reader may deliver one text in several pieces.
            text += reader.text();
        } else if (reader.isEndElement()) {
            (call.actions.isEmpty() ? call.fields : call.actions.last().fields).insert(reader.name().toString(), text);
        }
    }
    return reader.hasError() ? std::nullopt : std::optional(call);
}

Reply WordBookService::answer(const Request& request, const QString& account)
{
    const auto call = read(request.form("data"));
    // Without a readable call the operation is empty, so neither branch below touches the missing
    // call and the answer is BadXml.
    const QString operation = call ? call->fields["operation"] : QString();
    if (account.isEmpty())
        return response(operation, NotLoggedIn);
    if (operation == "commit")
        return commit(account, *call);
    // The limit is at least 1, even if the number is missing, because update needs to send one
    // change to have a number to report.
    if (operation == "update")
        return update(books_[account], call->since(), std::max(1, request.query("requestNum").toInt()));
    return response(operation, BadXml);
}

Reply WordBookService::update(const Book& book, qint64 since, qsizetype limit)
{
    // The map sorts the changes by number, oldest first, so that a page can end anywhere and the
    // next one go on from there.
    std::map<qint64, QString> news;
    for (const auto& [word, change] : book.changes.asKeyValueRange()) {
        if (change > since)
            news.emplace(change, word);
    }
    if (news.empty())
        return response("update", DoneWithoutActions, timestamps(book.lastChange));

    QString actions;
    auto next = news.begin();
    for (; next != news.end() && limit-- > 0; ++next) {
        const auto& [change, word] = *next;
        actions += book.words.contains(word) ? addAction(word, book.words[word], change)
                                             : R"(<action type="del">)" + element("word", word) + "</action>";
    }
    // With changes 4, 5 and 6 after 3 and a limit of 2, this sends 4 and 5, reports 5 and says
    // More. The next request then names 5 and gets 6 with Done.
    return response("update", next == news.end() ? Done : More,
                    timestamps(std::prev(next)->first) + "<actionlist>" + actions + "</actionlist>");
}

Reply WordBookService::commit(const QString& account, const Call& call)
{
    const Book& book = books_[account];
    // A device that has not seen the latest change must update before it may commit.
    if (call.since() < book.lastChange)
        return response("commit", Behind);
    qsizetype size = book.words.size();
    // A known word counts -1 if it is removed and 0 if it is changed; a new one counts 1 if it has
    // an "addtime". Ten words with one removed, one changed and one added stay ten. The sum is
    // made before anything is stored, so a refused commit leaves the book as it was.
    for (const auto& [isAdd, fields] : call.actions)
        size += book.words.contains(fields["word"]) ? -!isAdd : fields.contains("addtime");
    if (size > capacity)
        return response("commit", Full);

    for (const auto& [isAdd, fields] : call.actions) {
        const QString word = fields["word"];
        if (!isAdd) {
            put(account, word, std::nullopt);
            continue;
        }
        // An action without "addtime" brings progress alone, which is of no use for a word that
        // the book does not have.
        if (!fields.contains("addtime") && !book.words.contains(word))
            continue;
        // Starting from the stored word keeps whatever the action does not mention.
        Word details = book.words.value(word);
        if (fields.contains("addtime")) {
            details.phonetic = fields["phonetic"];
            details.trans = fields["trans"];
            details.added = fields["addtime"].toLongLong();
            // A device cannot take tags off; one that names none has only not heard of them.
            if (!fields["tags"].isEmpty())
                details.tags = fields["tags"];
        }
        if (fields.contains("progress")) {
            details.progress = fields["progress"];
            // The age is turned back into a time: 60 seconds at 1000 are stored as 940, and a
            // device that asks at 1100 is told 160.
            details.reviewed = qint64(Clock::seconds()) - fields["remModifyTime"].toLongLong();
        }
        put(account, word, details);
    }
    // put has changed this same book, so the number is the one after the commit. A device that
    // keeps it does not get its own changes back.
    return response("commit", DoneWithoutActions, timestamps(book.lastChange));
}

} // namespace standin
