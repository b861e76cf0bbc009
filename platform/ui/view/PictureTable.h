#pragma once

#include "ui/view/Picture.h"

#include <QHash>

/// The named pictures of resources/pictures.tsv. The head of that file explains its rows.
class PictureTable {
public:
    static const PictureTable& shared();

    /// Told of a name that stands for no picture or icon: where it was to show, nothing does.
    static inline std::function<void(const QString& name)> onMissing = [](const QString& name) {
        qWarning() << "There is no picture named" << name;
    };

    /// Null for a name that the table lacks.
    Picture picture(const QString& name) const;
    bool has(const QString& name) const { return !find(name).isNull(); }
    QStringList names() const;

private:
    PictureTable();

    Picture find(const QString& name) const;

    QHash<QString, Picture> pictures_;
};
