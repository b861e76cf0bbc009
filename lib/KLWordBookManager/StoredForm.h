#pragma once

#include <QDateTime>
#include <QString>

/// How texts and moments stand in the wordbook's file.
namespace StoredForm {

/// A word, explanation or tag as it is stored: two double quotes for each single one.
QString text(QString text);
QString restore(QString stored);

/// "2014-06-01 08:30:00 +0000". Such texts sort as their moments do.
QString moment(const QDateTime& moment);
/// Invalid when the text cannot be read.
QDateTime dateFromTime(const QString& stored);

/// The local calendar day, "2014-06-01".
QString day(const QDateTime& moment);

} // namespace StoredForm
