#pragma once

#include <QPointF>
#include <QString>

#include <chrono>
#include <optional>

/// A few words in a dark pill that goes away by itself. A newer toast replaces the one that shows.
namespace Toast {

inline constexpr std::chrono::milliseconds kBrief{1000};
inline constexpr std::chrono::milliseconds kLasting{3000};

/// `center` is in the window; without it the toast stands 75 above the bottom, and clear of any toolbar.
void show(const QString& text, std::chrono::milliseconds stay = kBrief, std::optional<QPointF> center = {});

/// The app-wide sign that something is being waited for: the ring and a text, until it is hidden.
void showActivity(const QString& text);
void hideActivity();

} // namespace Toast
