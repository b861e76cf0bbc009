#pragma once

#include <QString>

#include <future>

namespace Fonts {

/// Reads the system's list of fonts on another thread; a text that needs it sooner waits for the rest. The answer must
/// be destroyed before the application object.
[[nodiscard]] std::future<void> readListAhead();

/// Makes a font file known to views and pages alike, and answers its family; empty when it holds no font. It must be a
/// file on the disk, since pages are drawn by another process. A file is read only the first time.
QString registerFile(const QString& path);
/// False when the file was not registered.
bool unregisterFile(const QString& path);

/// Has letters drawn as in pages while it lives. Qt darkens the stems of small ones, which the web engine doesn't.
/// Where a font asks for it, as Inter 4 does, letters without are also up to a pixel taller.
class PlainStems {
public:
    PlainStems();
    ~PlainStems();
    Q_DISABLE_COPY_MOVE(PlainStems)
};

} // namespace Fonts
