/*
 * Puts together the XML that reports changes to the server: each stored text is restored and
 * wrapped in CDATA, each action gets its type and timestamp, and the joined actions are closed at
 * the end.
 */
#include "wordbooklegacy/LegacyActions.h"

#include "KLWordBookManager/KLWordBookSync.h"
#include "KLWordBookManager/StoredForm.h"

namespace LegacyActions {

namespace {

/// By its removal the server knows that the list is whole.
const QString kSentinel = "k1e0m0l8i4n";

QString element(const QString& name, const QString& stored)
{
    return '<' + name + '>' + KLWordBookSync::cdata(StoredForm::restore(stored)) + "</" + name + '>';
}

QString action(const QString& type, const QString& timestamp, const QString& details = {})
{
    // All three values go in with one call, so a "%1" inside a word is not taken for a
    // placeholder.
    return QString(R"(<action type="%1"><localtimestamp>%2</localtimestamp>%3</action>)")
        .arg(type, timestamp.toHtmlEscaped(), details);
}

} // namespace

QString add(const Addition& addition, const QString& timestamp)
{
    const QDateTime time = StoredForm::dateFromTime(addition.time);
    // Tags "a" and "b" become ";a;b", with the semicolon in front too; no tags give an empty text.
    const QString tags = addition.tags.isEmpty() ? QString() : ';' + addition.tags.join(';');
    return action(
        "add", timestamp,
        element("word", addition.word) + element("phonetic", addition.phonetic) +
            element("trans", addition.translation) + element("tags", tags) +
            QString("<modifytime>%1</modifytime><flag>1</flag>").arg(time.isValid() ? time.toSecsSinceEpoch() : 0));
}

QString remove(const QString& word, const QString& timestamp)
{
    return action("remove", timestamp, element("word", word));
}

QString finished(const QString& actions, const QString& timestamp)
{
    // An empty list becomes a lone "refresh", without the sentinel.
    return actions.isEmpty() ? action("refresh", timestamp) : actions + remove(kSentinel, timestamp);
}

} // namespace LegacyActions
