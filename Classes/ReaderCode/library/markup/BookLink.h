#pragma once

#include <QString>

#include <optional>

/// A reference from one file of a book to another. Paths and folders are relative to the book's folder.
struct BookLink {
    QString path;
    QString fragment;

    /// What `href`, found in a file in `folder`, refers to. Nothing for another site or a place outside the book.
    static std::optional<BookLink> resolve(const QString& folder, const QString& href);
    /// The folder of a file; empty for the book's own.
    static QString folderOf(const QString& path);

    /// The path as seen from `folder`.
    QString pathFrom(const QString& folder) const;
    /// The same as an address: escaped, and with the fragment.
    QString hrefFrom(const QString& folder) const;
};

/// Rewrites the references of content that moves from one folder of a book to another.
struct LinkMover {
    QString from;
    QString to;

    /// Nothing when it leads out of the book. Fragments and embedded pictures and fonts stay as they are.
    std::optional<QString> operator()(const QString& href) const;
};
