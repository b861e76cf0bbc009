#pragma once

#include "core/Database.h"

/// What the two older stores share of the wordbook's file.
namespace LegacyTables {

inline const QString kFileName = QStringLiteral("wordbookPro.db");
/// The word of the row that WordBookDataBaseHelper keeps in the table, and KLWordbookManager takes out.
inline const QString kPlaceholder = QStringLiteral(" ");

bool createWordBook(Database& database);
/// The other four. A password that an old version left in the file is wiped: none is ever stored.
bool createAccountTables(Database& database);

/// The name in USERINFO.
QString userName(Database& database);
/// Who synced last; empty for nobody.
QString lastSyncedUser(Database& database);
std::optional<QString> lastLoginUser(Database& database);
bool recordFirstLogin(Database& database, const QString& user);

} // namespace LegacyTables
