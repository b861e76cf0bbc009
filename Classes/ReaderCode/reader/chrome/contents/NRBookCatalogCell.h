#pragma once

#include "books/model/BookPosition.h"
#include "readerchrome/skin/SkinnedCell.h"

/// An entry of the table of contents, indented by its depth, with its first page.
class NRBookCatalogCell : public SkinnedCell {
public:
    static constexpr double kHeight = 50;

    NRBookCatalogCell();

    /// `page` counts from 0.
    void show(const Section& section, int page, bool isBeingRead);
    Label* titleLabel() const { return title_; }

protected:
    void layoutSubviews() override;

private:
    Label* title_;
    Label* page_;
    double indent_ = 0;
};

/// A bookmark: its section's title, its page, and when it was set.
class NRBookmarkCell : public SkinnedCell {
public:
    static constexpr double kHeight = 72;

    NRBookmarkCell();

    /// `page` counts through the book from 0.
    void show(const Bookmark& bookmark, int page);

protected:
    void layoutSubviews() override;

private:
    Label* title_;
    Label* page_;
    Label* time_;
    ImageView* icon_;
};
