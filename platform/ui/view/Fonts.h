#pragma once

#include <QString>

namespace Fonts {

/// Makes a font file known to views and pages alike, and answers its family; empty when it holds no font. It must be a
/// file on the disk, since pages are drawn by another process. A file is read only the first time.
QString registerFile(const QString& path);

} // namespace Fonts
