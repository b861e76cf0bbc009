#pragma once

#include <QList>
#include <QString>

/// A paragraph that stands for a page filled by one picture.
struct FullPageImage {
    QString tagId;
    /// Its address, as the page has it.
    QString name;

    bool operator==(const FullPageImage&) const = default;
};

/// What books of types 1 and 2 need before they can be cut into pages.
namespace PictureBookMarkup {

/// Ends the page: its margin is higher than any.
inline const QString kSpacer = QStringLiteral(R"(<p style="margin-top:0px;margin-bottom:1500px"></p>)");

/// Scales the fixed font sizes to the reader's level, gives each whole-page picture an empty page of its own, and turns
/// page breaks into spacers. Answers the pictures. A page that was saved after this can be put through it again.
QList<FullPageImage> formatHtmlAttr(QString& html, int fontSize);

/// Without the first opening and the first closing tag of a division.
QString filterDivTag(QString text);

} // namespace PictureBookMarkup
