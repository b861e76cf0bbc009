#pragma once

#include "books/model/BookCatalog.h"

/// A place in a book. The reader gives and gets it as a page inside a combined section.
struct BookPosition {
    QString chapterId;
    QString sectionId;
    /// Counted from the start of the section; -1 when not given. With both given, the portrait page counts.
    int portraitPage = -1;
    int landscapePage = -1;
    int fontSize = 0;
    /// The stored form, which outlives a new combination of the sections.
    bool isOriginalSection = false;

    /// The layout in which the place is given.
    PageLayout layout() const { return {fontSize, portraitPage >= 0 ? Orientation::Portrait : Orientation::Landscape}; }
    int& page(Orientation in) { return in == Orientation::Portrait ? portraitPage : landscapePage; }
    int page(Orientation in) const { return in == Orientation::Portrait ? portraitPage : landscapePage; }
    bool operator==(const BookPosition&) const = default;
};

/// Where reading stopped.
struct BookReadInfo : BookPosition {
    /// From 0 to 1.
    float percent = 0;

    static BookReadInfo readInfoWithChapterId(const QString& chapterId, const QString& sectionId, int landscapePage,
                                              int portraitPage, int fontSize)
    {
        return {{chapterId, sectionId, portraitPage, landscapePage, fontSize}};
    }
    bool operator==(const BookReadInfo&) const = default;
};

struct Bookmark : BookPosition {
    /// Unique in the book; chosen by the caller.
    QString indexId;
    QString timeString;
    QString title;
    /// From 0 to 1.
    float percent = 0;

    bool operator==(const Bookmark&) const = default;
};

/// A note on a highlight. The highlight itself lives in the section's saved page.
struct BookMemo : BookPosition {
    /// How the id of every highlight's `a` element begins.
    static constexpr char kHighlightPrefix[] = "rsok:highlight;";

    /// The id of that element.
    QString indexId;
    QString timeString;
    QString memoString;
    /// From 1 to 6.
    int color = 0;

    bool operator==(const BookMemo&) const = default;
};
