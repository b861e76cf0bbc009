#pragma once

#include "core/SerialQueue.h"

#include <QImage>

/// Pictures as JPEG within a service's limit. Both ways go from 0.9 down to 0.1 in tenths and stop at the first that
/// fits; the last is taken whatever its size.
namespace SharePicture {

using Done = std::function<void(const QByteArray& jpeg)>;

/// Lowers the quality until the picture fits an upload.
void compress(Owner owner, const QImage& picture, Done done);
/// Lowers size and quality together.
void shrink(Owner owner, const QImage& picture, qsizetype mostBytes, Done done);

/// Empty for a null picture. Usable on any thread.
QByteArray resizeWithImage(const QImage& picture, double scale, double compression);

/// Sharing's own worker: a large picture takes seconds, which no lookup should wait for.
SerialQueue& queue();

} // namespace SharePicture
