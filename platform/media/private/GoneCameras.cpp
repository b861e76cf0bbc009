#include "media/private/GoneCameras.h"

void GoneCameras::update(const QMap<QByteArray, QString>& listed)
{
    for (auto camera = former_.cbegin(); camera != former_.cend(); ++camera) {
        if (!listed.contains(camera.key())) {
            for (const QByteArray& twin : former_.keys(camera.value()))
                gone_.insert(twin);
        }
    }
    former_ = listed;
}
