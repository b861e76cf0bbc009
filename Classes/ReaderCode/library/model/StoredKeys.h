/*
 * Pairs the members of each record with the names under which they are stored, by calling a
 * visitor with one pair after the other. The visitor gets the member by reference, so the same
 * list can serve a writer that reads it and a reader that fills it. Nested records and vectors are
 * handed over whole, and the visitor has to deal with their own keys. A stored name is part of the
 * file format: when it is changed, data stored under the old one is no longer found.
 */
#pragma once

#include "books/model/BookPosition.h"

/// Each `fields` names the stored keys of a record, for writing and reading alike, and answers its class name. The keys
/// that are usually there come first, since reading stops looking once it has found them all.
namespace StoredKeys {

QString fields(auto& key, Link& link)
{
    key("href", link.href);
    key("rel", link.rel);
    key("type", link.type);
    key("hreflang", link.hreflang);
    key("title", link.title);
    key("vendor", link.vendor);
    key("hrefForSelected", link.hrefForSelected);
    key("posthref", link.posthref);
    key("mime", link.mime);
    key("submime", link.submime);
    key("guide", link.guide);
    key("updated", link.updated);
    key("length", link.length);
    key("updatemode", link.updatemode);
    key("width", link.width);
    key("height", link.height);
    key("shadow", link.shadow);
    // This name and needtrim below are all lower case, unlike the members, and have to stay so for
    // stored links to be read in full.
    key("titleshow", link.titleShow);
    key("needtrim", link.needTrim);
    key("isdefaultpic", link.isdefaultpic);
    key("isautodownload", link.isautodownload);
    key("open", link.open);
    return "Link";
}

QString fields(auto& key, Author& author)
{
    key("name", author.name);
    key("uri", author.uri);
    key("email", author.email);
    key("profile", author.profile);
    key("from", author.from);
    key("profileImageLink", author.profileImageLink);
    key("booksLink", author.booksLink);
    key("isSelf", author.isSelf);
    return "Author";
}

QString fields(auto& key, RoskEntryStatus& status)
{
    key("type", status.type);
    key("read", status.read);
    key("extendStyle", status.extendStyle);
    key("baseStyle", status.baseStyle);
    key("multiLayer", status.multiLayer);
    return "RoskEntryStatus";
}

QString fields(auto& key, RoskBook& book)
{
    key("publisher", book.publisher);
    key("type", book.type);
    key("style", book.style);
    key("translator", book.translator);
    key("date", book.date);
    key("binding", book.binding);
    key("isbn", book.isbn);
    key("category", book.category);
    key("authorizer", book.authorizer);
    key("latestSection", book.latestSection);
    key("sharer", book.sharer);
    key("sharerUserId", book.sharerUserId);
    // The link has its own type and updated, which do not clash with the book's, since each record
    // is a dictionary of its own.
    key("hardCopyLink", book.hardCopyLink);
    key("updated", book.updated);
    key("pages", book.pages);
    key("recommend", book.recommend);
    key("integrity", book.integrity);
    key("size", book.size);
    key("newPoints", book.newPoints);
    key("downloadCount", book.downloadCount);
    key("inMySpace", book.inMySpace);
    key("privacy", book.privacy);
    key("isDeleted", book.isDeleted);
    return "RoskBook";
}

QString fields(auto& key, BookReview& review)
{
    key("type", review.type);
    key("comment", review.comment);
    key("link", review.link);
    return "BookReview";
}

QString fields(auto& key, RoskBookReviews& reviews)
{
    key("bookReviews", reviews.bookReviews);
    return "RoskBookReviews";
}

QString fields(auto& key, Rosk::Entry& entry)
{
    key("entryId", entry.entryId);
    key("title", entry.title);
    key("summary", entry.summary);
    key("author", entry.author);
    key("updated", entry.updated);
    key("coverImageLink", entry.coverImageLink);
    key("coverImageThumbnailLink", entry.coverImageThumbnailLink);
    key("roskEntryStatus", entry.roskEntryStatus);
    key("roskBook", entry.roskBook);
    key("subtitle", entry.subtitle);
    key("lastCacheTime", entry.lastCacheTime);
    key("roskBookReviews", entry.roskBookReviews);
    key("links", entry.links);
    key("alternatelink", entry.alternatelink);
    key("coverImageVerticalLink", entry.coverImageVerticalLink);
    key("coverImageHorizontalLink", entry.coverImageHorizontalLink);
    key("catalogLink", entry.catalogLink);
    key("bookDetailLink", entry.bookDetailLink);
    key("bookReviewLink", entry.bookReviewLink);
    key("roskBookExtraLink", entry.roskBookExtraLink);
    key("tocCatalogLink", entry.tocCatalogLink);
    key("bookPreviewLink", entry.bookPreviewLink);
    key("bookContentLink", entry.bookContentLink);
    key("bookOriginalLink", entry.bookOriginalLink);
    return "Entry";
}

QString fields(auto& key, Column& column)
{
    // The cast picks the overload for Entry; without it this function would call itself without
    // end. The name "Entry" that comes back is dropped in favour of "Column". The members that
    // Column adds, such as orderId and bookFileName, get no key, so a decoded Column has their
    // defaults.
    fields(key, static_cast<Rosk::Entry&>(column));
    return "Column";
}

// Flattens both page ranges into one record. The keys without Offset hold the counts: a portrait
// range with offset 8 and count 2 is stored as portraitPageOffset 8 and portraitPage 2.
QString fields(auto& key, PageInfo& info)
{
    key("fontSize", info.fontSize);
    key("portraitPageOffset", info.portrait.offset);
    key("portraitPage", info.portrait.count);
    key("landscapePageOffset", info.landscape.offset);
    key("landscapePage", info.landscape.count);
    return "PageInfo";
}

QString fields(auto& key, Section& section)
{
    key("id", section.id);
    key("title", section.title);
    key("type", section.type);
    key("indexId", section.indexId);
    key("parentId", section.parentId);
    key("sectionLink", section.sectionLink);
    key("pageInfos", section.pageInfos);
    key("localPath", section.localPath);
    key("originalLocalPath", section.originalLocalPath);
    key("pathForExport", section.pathForExport);
    key("md5", section.md5);
    key("anchor", section.anchor);
    key("sameSectionWithLast", section.sameSectionWithLast);
    key("continuesLast", section.continuesLast);
    key("unavailable", section.unavailable);
    // An original section fills this one and a combined section the next; the other stays empty
    // and so takes no room in the archive.
    key("mappingId", section.mappingId);
    key("originalIds", section.originalIds);
    key("updated", section.updated);
    key("size", section.size);
    key("epubUrl", section.epubUrl);
    return "Section";
}

QString fields(auto& key, Chapter& chapter)
{
    key("id", chapter.id);
    key("title", chapter.title);
    key("indexId", chapter.indexId);
    key("sections", chapter.sections);
    key("pageInfos", chapter.pageInfos);
    key("link", chapter.link);
    key("md5", chapter.md5);
    key("size", chapter.size);
    key("epubUrl", chapter.epubUrl);
    return "Chapter";
}

QString fields(auto& key, BookCatalog& catalog)
{
    key("chapters", catalog.chapters);
    key("pageInfos", catalog.pageInfos);
    key("spinearray", catalog.spineArray);
    key("localPath", catalog.localPath);
    key("pathForExport", catalog.pathForExport);
    // The enum is stored by its number, so the values in BookFileType must not be renumbered.
    key("fileType", catalog.fileType);
    key("version", catalog.version);
    key("renderType", catalog.renderType);
    key("reverse", catalog.reverse);
    return "BookCatalog";
}

// Names the keys that the three kinds of place in a book share. It answers no class name, as each
// caller gives its own. Were it called fields too, the calls below would pick the overload for the
// derived record and recurse, unless they were cast as for Column.
void positionFields(auto& key, BookPosition& position)
{
    key("chapterId", position.chapterId);
    key("sectionId", position.sectionId);
    // A page that is not given is -1 and so is written. Page 0 is left out, and a missing key
    // reads as 0, not as the -1 of a new BookPosition.
    key("portraitPage", position.portraitPage);
    key("landscapePage", position.landscapePage);
    key("fontSize", position.fontSize);
    key("isOriginalSection", position.isOriginalSection);
}

QString fields(auto& key, BookReadInfo& info)
{
    positionFields(key, info);
    key("percent", info.percent);
    return "BookReadInfo";
}

QString fields(auto& key, Bookmark& bookmark)
{
    positionFields(key, bookmark);
    key("indexId", bookmark.indexId);
    key("timeString", bookmark.timeString);
    key("title", bookmark.title);
    key("percent", bookmark.percent);
    return "Bookmark";
}

QString fields(auto& key, BookMemo& memo)
{
    positionFields(key, memo);
    key("indexId", memo.indexId);
    key("timeString", memo.timeString);
    key("memoString", memo.memoString);
    // Real colors run from 1 to 6, so the 0 read for a missing key is none of them.
    key("color", memo.color);
    return "BookMemo";
}

} // namespace StoredKeys
