#pragma once

#include "core/Lifetime.h"

#include <QPointF>
#include <QString>

#include <chrono>
#include <optional>

/// A few words in a dark pill that goes away by itself. A newer toast replaces the one that shows.
namespace Toast {

inline constexpr std::chrono::milliseconds kBrief{1000};
inline constexpr std::chrono::milliseconds kLasting{3000};

/// `center` is in the window; without it the toast stands on `bottom()`.
void show(const QString& text, std::chrono::milliseconds stay = kBrief, std::optional<QPointF> center = {});
/// For words that mean nothing elsewhere: they go with `owner`, if not before.
void showWhile(Owner owner, const QString& text, std::chrono::milliseconds stay = kLasting);

/// The lowest line in the window for toasts and badges: 75 above its bottom, and clear of any toolbar.
double bottom();
/// While `owner` lives, that line is not below `top`, which is in the window either: for buttons that must stay free.
void keepFree(Owner owner, std::function<double()> top);

/// The app-wide sign that something is being waited for: the ring and a text, until it is hidden.
void showActivity(const QString& text);
void hideActivity();

} // namespace Toast
