/*
 * Fills each line with as many whole meanings as fit the width, and keeps the line breaks that the
 * definition already has.
 */
#include "kit/widgets/MeaningLines.h"

QString brokenBetweenMeanings(const QString& definition, TextStyle style, double width)
{
    // An ASCII comma or semicolon ends a meaning only before a space, so "1,000" stays whole.
    static const QRegularExpression ends("(?<=[，；])|(?<=[,;])(?= )");
    QStringList lines;
    for (const QString& paragraph : definition.split('\n')) {
        QString line;
        for (const QString& meaning : paragraph.split(ends)) {
            if (!line.isEmpty() && measureText((line + meaning).trimmed(), style).width() > width)
                lines.append(std::exchange(line, {}).trimmed());
            line += meaning;
        }
        lines.append(line.trimmed());
    }
    return lines.join('\n');
}
