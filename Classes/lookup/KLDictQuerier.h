#pragma once

#include "core/Lifetime.h"
#include "database/KLDictHistory.h"
#include "lookup/KLDictWord.h"
#include "settings/QueryLanguage.h"

#include <QJsonObject>
#include <QUrl>

#include <atomic>
#include <mutex>
#include <optional>
#include <variant>
#include <vector>

/// What marks an encyclopedia term in the history, in links and in the server's answers.
inline const QString kWikiTermPrefix = QStringLiteral("bk:");

/// What the dictionary server said.
struct DictAnswer {
    enum class Status {
        Found,
        /// The server answered properly and knows nothing.
        Nothing,
        /// No server is set, it cannot be reached, it refused, or its answer is not a JSON object.
        Failed
    };
    Status status = Status::Failed;
    /// From dictionary id to that dictionary's object.
    QJsonObject json;

    bool failed() const { return status == Status::Failed; }
    /// The answer as JSON text, as the history keeps it.
    QString text() const;
};

/// A pronunciation: MP3 data from an installed voice pack, else where to fetch it, else (without a server) nothing.
using Accent = std::variant<std::monostate, QByteArray, QUrl>;

/// Looks words up in the built-in dictionary and on the dictionary server, and knows where their sounds are.
///
/// Callable from any thread. The built-in dictionary answers within microseconds (spelling: milliseconds), so the main
/// thread may ask it.
class KLDictQuerier {
public:
    using Words = std::vector<KLDictWord>;
    using OnAnswer = std::function<void(const DictAnswer&)>;

    static KLDictQuerier& sharedInstance();

    /// The language of the server's lookups.
    QueryLanguage language() const { return language_; }
    void setLanguage(QueryLanguage language) { language_ = language; }

    /// The last text that suggestions or a server lookup were asked for.
    QString input() const;
    void setInput(const QString& input);

    KLDictHistory& history() const { return KLDictHistory::sharedInstance(); }

    /// Up to 15 words that begin with `text`: the exact match, then the others, common ones first. Case, outer blanks
    /// and Traditional characters make no difference.
    Words getSuggestByInput(const QString& text) const;
    /// The same for typed text, which becomes `input()`.
    Words getSuggestionByInput(const QString& text);
    /// The exact match alone. Its `word` is the dictionary's spelling: "學習" finds "学习".
    std::optional<KLDictWord> definitionOfWord(const QString& text) const;
    /// The same for what was typed, copied or selected: “Hello,” finds "hello", and "gave up" finds "give up".
    std::optional<KLDictWord> definitionOfText(const QString& text) const;
    /// The built-in dictionary's spelling candidates, likeliest first; none for a text that is spelt right.
    Words typos(const QString& text) const;

    // Each question to the server comes in two forms. The one with an owner answers on the main thread, never inside
    // the call, and holds up no queue. The other blocks for up to 15 s and is for threads that may wait.

    /// Every dictionary of `language()`; `word` becomes `input()`.
    void getWebDefinitionOfWord(Owner owner, const QString& word, OnAnswer onAnswer);
    DictAnswer getWebDefinitionOfWord(const QString& word);
    /// The full entry of one dictionary.
    void getWebJsonForWord(Owner owner, const QString& word, const QString& dictId, OnAnswer onAnswer) const;
    DictAnswer getWebJsonForWord(const QString& word, const QString& dictId) const;
    /// The encyclopedia's entry, or its list of related entries.
    void getJsonWikiOfWord(Owner owner, const QString& term, OnAnswer onAnswer) const;
    DictAnswer getJsonWikiOfWord(const QString& term) const;
    /// The related entries alone.
    void getJsonWikiListOfWord(Owner owner, const QString& text, OnAnswer onAnswer) const;
    DictAnswer getJsonWikiListOfWord(const QString& text) const;

    /// Whether people have recorded the word. A failure counts as "no".
    void checkHasGlobalPronounce(Owner owner, const QString& word, std::function<void(bool)> onAnswer) const;

    // None of these touches the network. An address is empty when no dictionary server is set.

    Accent getUkAccentOfWord(const QString& word) const;
    Accent getUsAccentOfWord(const QString& word) const;
    /// `speechKey` is a word's `speech`, which is escaped already.
    QUrl getAccentOfWord(const QString& speechKey) const;
    /// Any text in the language "chn", "eng", "jap", "ko" or "fr".
    QUrl getAccentOfWord(const QString& text, const QString& languageCode) const;
    /// `link` is what follows "audio:" in a page's link: an http(s) address, or the percent-escaped sentence, which
    /// may be followed by "&le=" and a language code.
    QUrl getSents(const QString& link) const;

private:
    QUrl definitionsUrl(const QString& word) const;
    QUrl wikiListUrl(const QString& text) const;

    std::atomic<QueryLanguage> language_ = QueryLanguage::English;
    mutable std::mutex mutex_;
    QString input_;
};
