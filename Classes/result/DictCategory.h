#pragma once

#include <QString>

#include <vector>

/// The packaged table of dictionaries: which ones a result may show, in which order, under which title, folded or not.
class DictCategory {
public:
    static const DictCategory& shared();

    /// The ids among `ids` that the table lists, in its order.
    QStringList ordered(const QStringList& ids) const;
    QString getCategoryDisplayNameWithId(const QString& id) const;

    /// The learner's own choice, else the table's.
    bool foldStatus(const QString& id) const;
    /// Holds for all later lookups. The main dictionaries never fold.
    static void saveFoldStatus(const QString& id, bool folded);

    /// Whether `id` is one direction of a language's bilingual dictionary.
    static bool isMainCell(const QString& id);

private:
    struct Category {
        QString id;
        QString name;
        bool expand = true;
    };

    DictCategory();
    const Category* find(const QString& id) const;

    std::vector<Category> categorys_;
};
