/*
 * Registers a small QML object as Qt's URL handler for a few schemes, so that an opened address is
 * appended to a string property. The destructor gives the schemes back to Qt.
 */
#include "testui/SystemOpener.h"

#include "ui/view/private/Qml.h"

#include <QDesktopServices>
#include <QQuickItem>

namespace {

constexpr const char* kSchemes[] = {"http", "https", "smb", "file"};

} // namespace

SystemOpener::SystemOpener()
    : handler_(Qml::create("import QtQuick; Item { property string opened; "
                           "function open(address: url) { opened += address + '\\n' } }"))
{
    qputenv("BROWSER", "this one");
    for (const char* scheme : kSchemes)
        QDesktopServices::setUrlHandler(scheme, handler_.get(), "open");
}

SystemOpener::~SystemOpener()
{
    for (const char* scheme : kSchemes)
        QDesktopServices::unsetUrlHandler(scheme);
    qunsetenv("BROWSER");
}

QStringList SystemOpener::opened() const
{
    // Each address ends with a newline, so the part after the last one is empty and is skipped.
    return handler_->property("opened").toString().split('\n', Qt::SkipEmptyParts);
}
