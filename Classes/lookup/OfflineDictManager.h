#pragma once

#include "lookup/OfflineDictRecord.h"

#include <QJsonObject>

#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <vector>

class DictPack;

/// The registry of installed packs, and the way into their entries. Callable from any thread; every change is
/// announced by kOfflineDictsChanged.
class OfflineDictManager {
public:
    static OfflineDictManager& sharedManager();

    /// What the installed dictionaries say about `word`, by result-page dictionary id. Those that are switched off,
    /// outdated, damaged or of the other script are left out. Quick enough for the main thread.
    QJsonObject queryWord(const QString& word);

    /// The records of the installed translation packs.
    std::vector<OfflineDictRecord> transDataInfo();
};
