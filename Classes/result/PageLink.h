#pragma once

#include "core/Lifetime.h"

#include <QString>

class ViewController;

/// Where a link in a dictionary page leads. The links are listed in docs/dictionary-entries.md.
struct PageLink {
    enum class Kind { None, Word, Sentence, Wiki, WikiList, Picture, Web };

    Kind kind = Kind::None;
    /// A word or term, decoded; a sentence's link or a web address, as written; a picture's number, from 1.
    QString value;

    static PageLink parse(const QString& link);

    /// Opens or plays what it leads to, except for a picture, which only its section knows. `active` lasts while
    /// `from` shows; `dictId` is the dictionary in which the link stood.
    void follow(ViewController& from, Owner active, const QString& dictId) const;

    bool operator==(const PageLink&) const = default;
};
