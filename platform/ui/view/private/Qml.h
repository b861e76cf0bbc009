#pragma once

#include <QByteArray>

#include <functional>

class QObject;
class QQmlEngine;
class QQuickItem;

/// Some of Qt's items have no public C++ class, and are made from a few lines of QML.
namespace Qml {

QQmlEngine& engine();
/// The caller owns the item. Each source is compiled once.
QQuickItem* create(const QByteArray& source);
/// Connects a signal that is known only by name, as `SIGNAL(textChanged())`, while `context` lives.
void onSignal(QObject* sender, const char* signal, QObject* context, std::function<void()> handler);

} // namespace Qml
