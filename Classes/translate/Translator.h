#pragma once

#include "translate/OfflineTranslator.h"
#include "translate/XmlTranslateParser.h"

#include <QElapsedTimer>

/// Takes a text to the server and, when that has no answer, to the offline engine. Every text ends in the history and
/// in the usage statistics, but only the latest one is reported.
class Translator {
public:
    /// Of the offline engine.
    OfflineTranslator::Progress onProgress;
    std::function<void(const Translation&)> onFinished;

    void translate(const QString& text, const LanguagePair& pair);
    /// Has the offline engine finish with what it has.
    void stop() { offline_.stop(); }
    /// Nothing more is reported of the text at hand, and the engine leaves it.
    void abandon() { wanted_.renewLifetime(); }

private:
    struct Request {
        QString text;
        LanguagePair pair;
        QElapsedTimer started;
        /// Ends when another text takes its place.
        Owner wanted;
    };

    void didFindTranslateResult(const Request& request, const XmlTranslateParser::Reply& reply);
    void finish(const Request& request, const Translation& translation, const XmlTranslateParser::Reply& reply);

    OfflineTranslator offline_;
    Lifetime wanted_;
    Lifetime lifetime_;
};
