#pragma once

#include <QRegularExpression>

/// Copies `text`, putting what `change` answers in place of each match, or of what the match holds from `group` on.
QString replaced(const QString& text, const QRegularExpression& pattern, const auto& change, int group = 0)
{
    QString result;
    qsizetype done = 0;
    for (const QRegularExpressionMatch& match : pattern.globalMatch(text)) {
        result += QStringView(text).sliced(done, match.capturedStart(group) - done);
        result += change(match);
        done = match.capturedEnd();
    }
    return result += QStringView(text).sliced(done);
}
