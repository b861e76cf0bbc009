#pragma once

#include <QString>

#include <functional>

class MainDB;

/// A folder of its own beside the books, in which a book is made ready or taken apart, and which goes with this object.
///
/// It lets a book's folder and its rows change together although the process may die between the two: a note names
/// the book while its folder is exchanged, the rows name the workshop, and recover() undoes an exchange that the
/// database does not know of.
class Workshop {
public:
    explicit Workshop(MainDB& db);
    ~Workshop();

    /// Clears up after processes that died. Workshops in use, by whichever process, are left alone.
    static void recover(MainDB& db);

    bool isValid() const { return lock_ >= 0; }
    /// Where to put the new content. It does not exist at first.
    QString incoming() const { return path_ + "/new"; }

    /// Makes incoming() the folder of the full book and runs `writeRows` as one transaction; or does neither.
    /// Its files must be on the drive by now.
    bool install(const QString& bookId, const std::function<bool()>& writeRows);

    /// Takes a folder out of the library in one step, if there is room for a workshop, and removes it.
    bool discard(const QString& folder);

private:
    Workshop(MainDB& db, QString path);

    QString name() const;
    QString former() const { return path_ + "/old"; }
    QString note() const { return path_ + "/book"; }
    bool settle();
    bool undoExchange(const QString& bookFolder);

    MainDB& db_;
    const QString path_;
    /// The folder's descriptor, locked for as long as this process lives and uses it.
    int lock_ = -1;
    int discarded_ = 0;
};
