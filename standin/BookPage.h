#pragma once

#include <QByteArray>

namespace standin {

/// A printed page, as SVG, for the camera lookup to read where there is no camera.
QByteArray drawBookPage();

} // namespace standin
