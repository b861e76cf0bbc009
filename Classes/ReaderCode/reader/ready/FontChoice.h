#pragma once

#include <QHash>
#include <QList>

#include <optional>

/// The typefaces that a reader can choose from. NRFontManager knows the chosen one. Main thread only.
///
/// Nothing calls it yet: the reader has no list of fonts.
class FontChoice {
public:
    struct Entry {
        /// What people see.
        QString name;
        /// The face: what is stored, and what `NRFontManager::fontWithFace` takes.
        QString desc;
        qint64 size = 0;
        /// Empty for the system's font; nothing when no file is known.
        std::optional<QString> path;
        QString previewHref;
    };

    static FontChoice& shared();

    /// Back to the two built-in fonts. A stored face that is neither gives way to the system's.
    void initFontArray();
    const QList<Entry>& fontArray() const { return fontArray_; }
    void setFontArray(QList<Entry> fonts) { fontArray_ = std::move(fonts); }
    int getfontCount() const { return int(fontArray_.size()); }
    const Entry& fontAtIndex(int index) const { return fontArray_.at(index); }

    QString currentFontName() const;
    /// A name that is not in the list chooses the system's font.
    void setCurrentFontByName(const QString& name);
    void setCurrentFontByIndex(int index) { setCurrentFontByName(fontAtIndex(index).name); }

    static bool isSystemFont(const QString& name);
    /// These two answer the system's font for what is not in the list.
    QString getNameFromDesc(const QString& desc) const;
    QString getFontDescFromName(const QString& name) const;
    /// Nothing for the system's face too.
    std::optional<QString> getFontNamehByFontDesc(const QString& desc) const;
    std::optional<QString> getFontPathByFontDesc(const QString& desc) const;
    void setFontDesc(const QString& desc, const QString& fontName);

    /// Makes an entry's file known to views and pages, and takes its face from it. Built-in fonts need neither call.
    void registerFontWithFontName(const QString& name);
    void unRigisterFontWithFontName(const QString& name);

    /// The choice that waits while its file is fetched.
    QString toSetFontName;

private:
    FontChoice() { initFontArray(); }

    const Entry* find(QString Entry::* field, const QString& value) const;

    QList<Entry> fontArray_;
    /// The files, by name.
    QHash<QString, QString> registered_;
};
