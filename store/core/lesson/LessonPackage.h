#pragma once

#include <QStringList>

/// An unpacked lesson. Its files are named by their paths inside its folder.
struct LessonPackage {
    enum class Problem {
        None,
        /// The folder or its container file has gone.
        Missing,
        NoPackageFile,
        /// Broken XML, no package file named or one outside the folder, or no pages.
        Unreadable,
    };

    /// Blocks.
    static LessonPackage read(const QString& folder);

    /// The file that `relative` means in the file `from`; empty when it lies outside the lesson.
    static QString resolve(const QString& from, const QString& relative);

    QString folder;
    Problem problem = Problem::None;
    /// In the order of reading. A page that has no file, or none inside the folder, keeps its place and is empty.
    QStringList pages;
};
