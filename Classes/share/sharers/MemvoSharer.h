#pragma once

#include "share/base/OAuthSharer.h"

/// Saves a page, a text or a picture as a note in the maker's note service.
class MemvoSharer : public OAuthSharer {
public:
    MemvoSharer();

    /// A multipart body as the service wants it: with its own type as the first line.
    static Multipart::Body dataRFC2045WithDictionary(const Percent::Fields& fields);

    QString name() const override { return "MemvoSharer"; }
    QString title() const override { return "Memvo"; }

protected:
    bool prepareItem() override;
    void show() override;
    TextLimit textLimit() const override { return {999'999, TextLimit::Count::HalvesTruncated}; }
    void send() override;

private:
    bool savesPage() const { return isLink() || (isPicture() && !item.url.isEmpty()); }
    void fetchPage();
    void sendStatus(const QString& content);
    void sendImage();
};
