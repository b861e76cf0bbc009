#pragma once

#include "core/Setting.h"
#include "settings/QueryLanguage.h"

/// A text that a server chooses and that goes back to it in addresses. One that is too long for that would spoil every
/// request from then on, so it counts as absent.
class EchoedSetting {
public:
    static constexpr qsizetype kLongest = 254;

    explicit EchoedSetting(QString key) : text_(std::move(key)) {}

    QString operator()() const { return usable(text_()); }
    void set(const QString& text) const { text_.set(usable(text)); }
    void clear() const { text_.clear(); }

private:
    static QString usable(const QString& text) { return text.size() <= kLongest ? text : QString(); }

    Setting<QString> text_;
};

/// The settings that more than one folder needs, usable on any thread: `settings.abTest()`, `settings.abTest.set("b")`.
/// A text that is not set reads as empty. Changes reach the disk by themselves.
class DictSettings {
public:
    static DictSettings& sharedInstance();

    /// Waits until every change is on the disk.
    bool saveSettings() const;

    // Looking up and translating
    const ChoiceSetting<QueryLanguage::Korean> queryLanguage{"default_key_query_language"};
    /// The index of the translation's language pair.
    const ChoiceSetting<8> translanguageType{"default_key_trans_type"};
    /// Whether every lookup asks the server too.
    const Setting<bool> isAutoWeb{"enabled_auto_get_webexplain"};
    const Setting<bool> clipboardQuery{"new_enabled_copyquery"};
    /// A share is under way, so what reaches the clipboard is not there to be looked up.
    const Setting<bool> isSharing{"isSharing"};

    // Home
    const Setting<bool> autoUpdateHomepage{"default_key_auto_update_homepage", true};
    const Setting<bool> needBackgroundFetch{"default_key_need_background_fetch", true};
    const EchoedSetting abTest{"default_key_abtest"};
    const Setting<bool> debugMode{"carvele_debug_mode_enable"};

    // Account
    /// The session token: a secret.
    const Setting<QString> authServerPC{"kAuthServerPC"};
    const Setting<QString> authUserId{"kAuthUserId"};
    /// The nickname.
    const EchoedSetting authUserName{"kAuthUserName"};
    const Setting<QString> userImageUrl{"kUserImageUrl"};
    /// Accounts are named by their addresses. Nothing calls it yet.
    QString userEmail() const { return authUserId(); }

    bool isLoggedIn() const { return !authServerPC().isEmpty(); }
    /// Who logged in last; the nickname while that has never been recorded.
    QString lastLoginUser() const;
    void setLastLoginUser(const QString& user) const;

    /// Whose words are on show. The wordbook's library keeps it up to date, too.
    const Setting<QString> currentUser{"default_key_current_user"};

private:
    DictSettings() = default;

    const Setting<QString> lastLoginUser_{"kLastLoginUser"};
};
