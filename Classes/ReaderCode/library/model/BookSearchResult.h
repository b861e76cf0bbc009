#pragma once

#include <QString>

/// One hit of the search inside a book.
struct BookSearchResult {
    /// More than anybody goes through. Lists and marks end there.
    static constexpr int kMostShown = 3000;

    QString beforeString;
    QString keyWord;
    QString afterString;
    QString chapterId;
    /// The combined section.
    QString sectionId;
    /// Its number among the hits of that section, from 0.
    int order = 0;
    /// Of the original section that holds it.
    QString title;
};
