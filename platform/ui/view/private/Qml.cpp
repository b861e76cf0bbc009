#include "ui/view/private/Qml.h"

#include <QCoreApplication>
#include <QQmlComponent>
#include <QQmlEngine>
#include <QQuickItem>
#include <QSignalMapper>

QQmlEngine& Qml::engine()
{
    static auto* const shared = new QQmlEngine(QCoreApplication::instance());
    return *shared;
}

QQuickItem* Qml::create(const QByteArray& source)
{
    static QHash<QByteArray, QQmlComponent*> components;
    QQmlComponent*& component = components[source];
    if (!component) {
        component = new QQmlComponent(&engine(), &engine());
        component->setData(source, {});
    }
    auto* item = qobject_cast<QQuickItem*>(component->create());
    if (!item)
        qFatal("A part of Qt Quick is not installed: %s", qPrintable(component->errorString()));
    return item;
}

void Qml::onSignal(QObject* sender, const char* signal, QObject* context, std::function<void()> handler)
{
    // A signal given by name can only reach a slot given by name; the mapper lends one.
    auto* relay = new QSignalMapper(context);
    relay->setMapping(sender, 0);
    QObject::connect(sender, signal, relay, SLOT(map()));
    QObject::connect(relay, &QSignalMapper::mappedInt, context, std::move(handler));
}
