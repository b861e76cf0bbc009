#pragma once

#include <QImage>

/// The picture of a printed page in grey, without the shadows that lie across it. Light print on dark comes out as dark
/// on light.
QImage underEvenLight(const QImage& picture);
