#pragma once

#include <QJsonObject>

namespace standin {

/// The entry with example sentences under its senses. The open data has none, so they are written by hand for a few
/// words; every other word gets one that merely mentions it.
QJsonObject withExamples(QJsonObject entry);

} // namespace standin
