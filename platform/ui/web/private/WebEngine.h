#pragma once

#include <QStringList>

class QObject;
class QQuickItem;
class WebFiles;

/// What all pages share. The engine starts at the first use of anything but `prepare`.
namespace WebEngine {

void prepare(const QStringList& linkSchemes);

/// The engine's view has no public C++ class: it is made from QML, which calls `page` back.
QQuickItem* makeView(QObject* page, bool runsPageScripts);

WebFiles& files();

/// Sees to it that `object` goes before the engine does.
void adopt(QObject* object);

} // namespace WebEngine
