#pragma once

#include "core/Lifetime.h"
#include "result/DictResult.h"

#include <QElapsedTimer>

struct DictAnswer;

/// The road of one word after another: the local dictionaries at once, the history, then the server. Starting a word
/// cancels whatever was still asked about the one before, so no late answer lands in another word's result.
class DictLookup {
public:
    /// How far the question to the server has come.
    enum class WebState {
        /// It has answered, or there is none and the local dictionaries have had their say.
        Done,
        /// It is asked only on request.
        Offered,
        Loading,
        Failed,
        /// The language has no local dictionary, and no server is set.
        NoServer,
    };

    /// The result, or `hasGlobalPronounce`, has changed.
    std::function<void()> onResultChanged;
    std::function<void()> onWebStateChanged;

    /// In the query language of the settings. `word` is trimmed and not empty.
    void start(const QString& word);
    void invokeWebQuery();
    void clear();

    const DictResult& result() const { return result_; }
    WebState webState() const { return webState_; }
    /// People have recorded the word, and the app has a screen to hear them.
    bool hasGlobalPronounce() const { return hasGlobalPronounce_; }

private:
    void lookUpLocally(const QString& word);
    void receive(const DictAnswer& answer, const QElapsedTimer& asked);
    void checkHasGlobalPronounce();
    void setWebState(WebState state);

    DictResult result_;
    QueryLanguage language_ = QueryLanguage::English;
    WebState webState_ = WebState::Done;
    bool hasGlobalPronounce_ = false;
    Lifetime pronunciationCheck_;
    Lifetime webQuery_;
};
