#pragma once

#include <QVariant>

/// What tools that work on the library's files have in common. Usable on any thread. Nothing calls it yet: it serves
/// older book libraries, which kept copies of pages for each user.
namespace CommInfo {

/// Whose copies of pages BookFiles names. At first the user of the app's own library.
QString getUsername();
/// A null name changes nothing.
void setUsername(const QString& name);
/// Forgets the user.
void globalUninit();

inline QString getBuildForModel()
{
    return "iPhone";
}

/// For the parts of a book that are on their way.
QString getBookContentTempFileDir(const QString& bookId);
/// Without a section, of the whole book.
QString getBookContentTempFilePath(const QString& bookId, const QString& sectionId = {});

// Settings whose keys are known only at run time.

QVariant getCustomKey(const QString& key);
void setCustomKey(const QString& key, const QVariant& value);
/// Stored as decimal text; 0 when absent.
qint64 getCustomIntKey(const QString& key);
void setCustomIntKey(const QString& key, qint64 value);

} // namespace CommInfo
