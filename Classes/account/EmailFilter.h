#pragma once

#include <QStringList>

namespace EmailFilter {

/// The mail addresses that a half-typed one may become. The domains are the user default "default_key_mail_domains".
QStringList filterEmails(const QString& typed);

} // namespace EmailFilter
