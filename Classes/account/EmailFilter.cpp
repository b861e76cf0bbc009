/*
 * Completes a typed address by keeping what stands before the first @ and adding the configured
 * domains that begin with what follows it.
 */
#include "account/EmailFilter.h"

#include "core/Setting.h"

namespace {

/// Without case and diacritics.
QString folded(const QString& text)
{
    // Decomposing first splits "é" into "e" and a combining mark, which can then be dropped.
    return text.normalized(QString::NormalizationForm_D).toCaseFolded().removeIf([](QChar unit) {
        return unit.isMark();
    });
}

} // namespace

QStringList EmailFilter::filterEmails(const QString& typed)
{
    if (typed.isEmpty())
        return {};
    const Setting<QStringList> domains("default_key_mail_domains",
                                       {"qq.com", "sina.com", "gmail.com", "outlook.com", "hotmail.com"});
    const QString rest = folded(typed.section('@', 1));
    QStringList addresses;
    for (const QString& domain : domains()) {
        if (folded(domain).startsWith(rest))
            addresses.append(typed.section('@', 0, 0) + '@' + domain);
    }
    return addresses;
}
