#pragma once

#include "books/model/BookSearchResult.h"
#include "readerchrome/skin/SkinnedCell.h"

/// One hit with the words around it.
class SearchResultCell : public SkinnedCell {
public:
    static constexpr double kHeight = 60;

    SearchResultCell();

    void show(const BookSearchResult& hit);

protected:
    void layoutSubviews() override;

private:
    Label* result_;
};
