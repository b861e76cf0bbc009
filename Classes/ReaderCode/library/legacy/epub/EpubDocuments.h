#pragma once

#include "books/model/BookCatalog.h"

#include <optional>

/// The documents of an ePub as they are written: nothing is trimmed, decoded, resolved or checked, so a path from here
/// must go through BookLink before it is opened. The import needs less, and takes it from ROSKePubParser.
///
/// Nothing calls these readers yet: they give EpubConverters.h what it works on.
///
/// Of an element that stands twice where one is expected, the last counts. An element's text is what it begins with.
namespace Epub {

// ---- META-INF/container.xml

struct Rootfile {
    QString fullPath;
    QString mediaType;
};

struct ContainerPackage {
    std::vector<Rootfile> rootfiles;
};

// ---- The package document

struct OpfXMetadataName {
    QString name;
    QString content;
};

struct OpfDcMetadata {
    QString title;
    QString creator;
    QString description;
    QString publisher;
    QString date;
    QString subject;
    QString language;
    QString id;
    std::vector<OpfXMetadataName> metas;
};

struct OpfXMetadata {
    std::vector<OpfXMetadataName> xnames;
};

struct OpfMetadata {
    /// Whether its elements are wrapped in "dc-metadata" or not.
    OpfDcMetadata dcMetadata;
    OpfXMetadata xMetadata;
};

struct OpfManifestItem {
    QString id;
    QString href;
    QString media_type;
    /// The id of the item that reads this one aloud.
    QString media_overlay;
};

struct OpfManifest {
    std::vector<OpfManifestItem> items;
};

struct OpfSpineItem {
    QString idref;
    /// Only when the item says so.
    bool linear = false;
};

struct OpfSpine {
    QString toc;
    std::vector<OpfSpineItem> idrefs;
};

struct OpfGuideItem {
    QString title;
    QString href;
    QString type;
};

struct OpfGuide {
    std::vector<OpfGuideItem> items;
};

struct OpfPackage {
    float version = 0;
    QString id;
    OpfMetadata metadata;
    OpfManifest manifest;
    OpfSpine spine;
    OpfGuide guide;
};

// ---- The table of contents of version 2

struct NcxText {
    QString text;
};
using NcxDocTitle = NcxText;
using NcxDocAuthor = NcxText;
using NcxNavLabel = NcxText;

struct NcxNavContent {
    QString src;
};

struct NcxNavPoint {
    QString id;
    int playOrder = 0;
    NcxNavLabel navLabel;
    NcxNavContent content;
    Link link;
    std::vector<NcxNavPoint> navPoints;
};

struct NcxNavMap {
    std::vector<NcxNavPoint> navPoints;
};

struct NcxPackage {
    NcxDocTitle docTitle;
    NcxDocAuthor docAuthor;
    NcxNavMap navMap;
};

// ---- The navigation document of version 3: its top level only

struct TocA {
    QString href;
    QString title;
};

struct TocLi {
    QString class_;
    QString id;
    /// Nothing without a link that has a text.
    std::optional<TocA> a;
};

struct TocOl {
    std::vector<TocLi> lis;
};

struct TocNav {
    QString type;
    QString id;
    TocOl ol;
};

struct TocHeader {
    QString h1;
};

struct TocSection {
    QString class_;
    QString type;
    TocHeader header;
    TocNav nav;
};

// ---- A media overlay

struct SmilSource {
    QString src;
};
using SmilText = SmilSource;
using SmilImg = SmilSource;

struct SmilClip {
    QString src;
    /// Whole seconds; 0 unless written as "m:s" or "h:m:s".
    int clipBegin = 0;
    int clipEnd = 0;
};
using SmilAudio = SmilClip;
using SmilVideo = SmilClip;

struct SmilMedia {
    enum class Type { Text, Image, Audio, Video, Group };

    Type eType = Type::Text;
    /// Of a group.
    QString id;
    std::optional<SmilText> text;
    std::optional<SmilImg> img;
    std::optional<SmilAudio> audio;
    std::optional<SmilVideo> video;
};

struct SmilSeq {
    QString id;
    QString textref;
    QString type;
    std::vector<SmilMedia> medias;
};

struct SmilHead {};

struct SmilBody {
    SmilSeq seq;
};

struct SmilPackage {
    std::optional<SmilHead> head;
    SmilBody body;
};

// ---- Readers. They answer nothing for a missing or broken file, or for what is not such a document.

std::optional<ContainerPackage> allocParseContainerData(const QByteArray& bytes);
std::optional<OpfPackage> allocParseOpfData(const QByteArray& bytes);
std::optional<NcxPackage> allocParseNcxPackage(const QByteArray& bytes);
std::optional<SmilPackage> allocParseSmilData(const QByteArray& bytes);

std::optional<ContainerPackage> allocParseContainerFile(const QString& path);
std::optional<OpfPackage> allocParseOpfFile(const QString& path);
std::optional<NcxPackage> allocParseNcxFile(const QString& path);
/// The first section of the body.
std::optional<TocSection> allocParseTocFile(const QString& path);
std::optional<SmilPackage> allocParseSmilFile(const QString& path);

} // namespace Epub
