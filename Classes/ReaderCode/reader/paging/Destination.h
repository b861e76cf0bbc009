#pragma once

#include "books/model/BookPosition.h"

#include <variant>

/// Places whose page is known only once their section has been measured.
namespace Landmark {

struct LastPage {};
/// As far into an original section as page `page` lies in one of `outOf` pages.
struct Original {
    QString id;
    int page = 0;
    int outOf = 1;
};
/// A place in its stored form.
struct Remembered {
    BookPosition position;
};
/// The `order`th occurrence of the keyword that the section views mark, from 0.
struct Hit {
    int order = 0;
};
/// The words that are at the top of the page on show, which is laid out in another size.
struct SameText {};

} // namespace Landmark

/// Where the reader is going. A page inside a section stays true when the sections before it are measured anew, which
/// a page of the book would not.
struct Destination {
    const Section* section = nullptr;
    /// With a landmark, the best guess until that has been found.
    int page = 0;
    std::variant<std::monostate, Landmark::LastPage, Landmark::Original, Landmark::Remembered, Landmark::Hit,
                 Landmark::SameText>
        landmark;
    /// Pages to turn from there, which may lead into other sections.
    int steps = 0;
    bool slides = false;

    template <class Kind>
    bool isAt() const
    {
        return std::holds_alternative<Kind>(landmark);
    }
};
