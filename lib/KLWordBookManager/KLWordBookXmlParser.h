#pragma once

#include "KLWordBookManager/KLSyncAction.h"

#include <QByteArray>

/// Everything that one answer of the wordbook service holds.
struct SyncDocument {
    bool hasOperation = false;
    int errCode = 0;
    SyncTimestamps timestamps;
    SyncActions actions;
};

/// Reads an answer of the wordbook service. Elements count wherever they stand; unknown ones are passed over.
class KLWordBookXmlParser {
public:
    /// Nothing for a document that is not well-formed. The ages in it are counted back from `now`.
    static std::optional<SyncDocument> parseXml(const QByteArray& xml, const QDateTime& now);

private:
    explicit KLWordBookXmlParser(const QDateTime& now) : now_(now) {}

    void startElement(QStringView name, QStringView type);
    void endElement(QStringView name);
    void fillAction(QStringView name);

    QDateTime now_;
    SyncDocument document_;
    bool hasActionList_ = false;
    std::optional<KLSyncAction> action_;
    QString content_;
};
