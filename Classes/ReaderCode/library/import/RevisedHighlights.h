#pragma once

#include "books/markup/Markup.h"

#include <QStringList>

/// Finds the highlights of rewritten page files again in the pages of the new edition.
///
/// A highlight goes where its words stand among the most of their former neighbours; or, when they have been corrected
/// themselves, between those neighbours. One whose passage is gone goes nowhere. White space does not count.
class RevisedHighlights {
public:
    /// Takes the highlights of a block of a reader's copy.
    void add(MarkupNode block);

    /// Looks for them in a page as CombinedPage writes it.
    void search(const QString& sectionId, const QString& page);
    /// Whether another page could have a better place for one of them.
    bool isSearching() const;

    /// The sections in which some have been found.
    QStringList sections() const;
    /// Puts them into the page that was searched, and answers the tags of those that it now has.
    QStringList mark(const QString& sectionId, QString& page) const;

private:
    /// A run of a page's letters, and how many letters speak for it.
    struct Place {
        qsizetype from = 0;
        qsizetype to = 0;
        qsizetype evidence = 0;
    };
    struct Highlight {
        QString tag;
        QString style;
        QString before;
        QString passage;
        QString after;
        QString sectionId;
        Place place;

        qsizetype fullEvidence() const { return before.size() + passage.size() + after.size(); }
        Place bestPlaceIn(const QString& letters) const;
    };

    std::vector<Highlight> highlights_;
};
