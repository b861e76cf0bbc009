#pragma once

#include "core/UserDefaults.h"

/// One typed user default: `setting()` reads it, `setting.set(value)` writes it. It holds no copy, so it can never
/// write a stale value over what somebody else has stored under the same key.
template <class T>
class Setting {
public:
    explicit Setting(QString key, T absent = {}) : key_(std::move(key)), absent_(std::move(absent)) {}

    T operator()() const
    {
        const QVariant stored = UserDefaults::standard().value(key_);
        return stored.isValid() ? stored.value<T>() : absent_;
    }

    /// Stores the default when the setting is absent, so that it outlasts a change of defaults.
    T pinned() const
    {
        if (!isSet())
            set(absent_);
        return (*this)();
    }

    void set(const T& value) const { UserDefaults::standard().set(key_, value); }
    void clear() const { UserDefaults::standard().remove(key_); }
    bool isSet() const { return UserDefaults::standard().contains(key_); }

private:
    QString key_;
    T absent_;
};

/// A stored choice among the values 0 to `Last` of an enumeration or integer; any other number reads as the first.
template <auto Last>
class ChoiceSetting {
public:
    using Choice = decltype(Last);

    explicit ChoiceSetting(QString key) : number_(std::move(key)) {}

    Choice operator()() const
    {
        const int number = number_();
        return Choice(number >= 0 && number <= int(Last) ? number : 0);
    }

    void set(Choice choice) const { number_.set(int(choice)); }

private:
    Setting<int> number_;
};
