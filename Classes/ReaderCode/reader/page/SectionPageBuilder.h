#pragma once

#include "reader/page/PictureBookMarkup.h"

#include <memory>
#include <optional>

class NRBookInfo;
class SectionPages;
class SerialQueue;

/// A section as the web view gets it.
struct SectionHtml {
    QString text;
    QList<FullPageImage> fullPageImages;
};

/// Turns the library's page of a section into the page that is read, and back. A value, made on the main thread for a
/// job on `queue()`.
class SectionPageBuilder {
public:
    /// Pages are read and saved here, in order: a load always finds the highlight that was made before it.
    static SerialQueue& queue();

    explicit SectionPageBuilder(const NRBookInfo& book);

    /// Nothing when the section is missing or damaged.
    std::optional<SectionHtml> createHtmlStringForSectionId(const QString& sectionId, int fontSize) const;
    /// Stores `blocks`, the markup inside the body, under the head that the library gave the page: nothing that was
    /// added for reading is kept.
    bool saveHtmlString(const QString& blocks, const QString& sectionId) const;

private:
    std::shared_ptr<const SectionPages> pages_;
    int bookType_;
    bool isPlainText_;
};
