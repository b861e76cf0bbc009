// render-scenes FROM TO: turns every SVG of one folder into a PNG of twice its size in the other.

#include <QDir>
#include <QGuiApplication>
#include <QImage>
#include <QPainter>
#include <QSvgRenderer>

int main(int argc, char** argv)
{
    if (argc != 3 || !QDir().mkpath(QFile::decodeName(argv[2])))
        return 2;
    // Fonts need an application, and the build has no display.
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const QGuiApplication application(argc, argv);
    const QDir target(QFile::decodeName(argv[2]));
    for (const QFileInfo& file : QDir(QFile::decodeName(argv[1])).entryInfoList({"*.svg"})) {
        QSvgRenderer drawing(file.filePath());
        QImage image(drawing.defaultSize() * 2, QImage::Format_RGB32);
        image.fill(Qt::white);
        {
            QPainter painter(&image);
            drawing.render(&painter);
        }
        if (!drawing.isValid() || !image.save(target.filePath(file.baseName() + ".png"))) {
            qCritical() << "Cannot draw" << file.filePath();
            return 1;
        }
    }
}
