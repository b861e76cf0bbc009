#pragma once

#include <QString>

/// Where files live. Everything that is written stands in one container, open to its owner only.
///
/// Each function answers its folder, which it creates, or the path of `name` inside it.
namespace Paths {

/// A folder named after the application under $XDG_DATA_HOME, unless it has been moved.
QString container();
/// Must come before anything is read or written.
void setContainer(const QString& folder);

QString documents(const QString& name = {});
QString library(const QString& name = {});
QString caches(const QString& name = {});
QString applicationSupport(const QString& name = {});
QString preferences(const QString& name = {});
QString temporary(const QString& name = {});

/// The packaged, read-only files.
QString resources(const QString& name = {});
/// Like the container, before anything is read.
void setResources(const QString& folder);

} // namespace Paths
