#pragma once

#include "core/Lifetime.h"

#include <QUrl>

class Database;

/// Fetches an encyclopedia answer in the server's XML form, and makes a piece of HTML of it: the entry, a list of hits,
/// or other spellings to try. Main thread.
///
/// Nothing calls it yet: KLWikiViewController shows the JSON form.
class XMLBaikeParser {
public:
    /// `source` is the home page of the encyclopedia that is credited. Errors are noted in the table ERRORTRACE of
    /// `errorTrace`, if there is one.
    explicit XMLBaikeParser(QUrl source, std::shared_ptr<Database> errorTrace = {});

    /// Takes the place of a request that is still under way.
    void parseXMLFileAtURL(const QUrl& url);
    /// The term that the last answer was for.
    const QString& curInput() const { return curInput_; }

    /// False as an answer is begun, then true if it has an entry or hits.
    std::function<void(bool)> setDidfind;
    /// The page, or an apology. Nothing of the server's in it can run or load anything.
    std::function<void(const QString& html)> didFindBaikeResult;

private:
    void parse(const QByteArray& xml);
    /// False when the listener has ended the request, or this parser.
    bool report(bool found);
    void parserErrorOccurred(const QString& error);

    const QUrl source_;
    const std::shared_ptr<Database> errorTrace_;
    QString curInput_;
    Lifetime request_;
};
