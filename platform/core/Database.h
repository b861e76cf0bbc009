#pragma once

#include <QStringList>
#include <QVariant>

#include <functional>
#include <memory>
#include <mutex>
#include <vector>

/// One SQLite file behind one guarded connection, usable on any thread and opened on first use.
///
/// Values reach SQL only through "?" parameters: texts, numbers, bools, QByteArray (a blob) and QVariant() (NULL).
/// A change is on the drive when it is confirmed, unless the schema asks for less.
/// Nothing throws. A file that turns out damaged, at opening or later, is put aside and an empty one takes its place;
/// one that merely cannot be written (a full disk) is left as it is, and can still be read.
class Database {
public:
    /// One row of a result. Columns are found by position, or by name in any case; a missing one is NULL.
    class Row {
    public:
        Row(QStringList columns, QVariantList values) : columns_(std::move(columns)), values_(std::move(values)) {}

        QVariant operator[](int column) const { return values_.value(column); }
        QVariant operator[](QAnyStringView column) const;

        QString text(auto column) const { return (*this)[column].toString(); }
        qint64 integer(auto column) const { return (*this)[column].toLongLong(); }
        double real(auto column) const { return (*this)[column].toDouble(); }
        QByteArray bytes(auto column) const { return (*this)[column].toByteArray(); }
        bool isNull(auto column) const { return !(*this)[column].isValid(); }

        const QStringList& columns() const { return columns_; }

    private:
        QStringList columns_;
        QVariantList values_;
    };

    /// Creates or upgrades the tables, whenever the file is opened.
    using Prepare = std::function<bool(Database&)>;

    /// `title` is what people are told was damaged ("单词本"); empty for a file that they would not miss.
    Database(QString path, QString title, Prepare prepare);
    /// `schema` is a script of "CREATE … IF NOT EXISTS" statements.
    Database(QString path, QString title, const QString& schema);
    ~Database();

    /// Opens the file now if it is not open; false when that is impossible.
    bool open();
    void close();
    const QString& path() const { return path_; }

    bool execute(const QString& sql, const QVariantList& parameters = {});
    /// Several statements without parameters.
    bool executeScript(const QString& sql);
    /// Answers the new row's id.
    std::optional<qint64> insert(const QString& sql, const QVariantList& parameters = {});
    /// Answers the number of rows changed or deleted.
    std::optional<int> update(const QString& sql, const QVariantList& parameters = {});

    /// No rows on failure.
    std::vector<Row> query(const QString& sql, const QVariantList& parameters = {});
    /// For callers that must tell a failure from an empty result.
    std::optional<std::vector<Row>> tryQuery(const QString& sql, const QVariantList& parameters = {});
    /// For long results, which are then never in memory as a whole. `visit` must not use the database.
    bool forEachRow(const QString& sql, const QVariantList& parameters, const std::function<void(Row)>& visit);
    /// The first column of the first row; invalid when there is none.
    QVariant value(const QString& sql, const QVariantList& parameters = {});

    /// Runs `work` with the connection to itself, all or nothing: when it answers false or throws, or any statement in
    /// it fails, the remaining statements are refused and everything is taken back. An inner one joins the outer.
    bool transaction(const std::function<bool()>& work);

    /// Moves what stands only in the write-ahead logs of this process's databases into the files themselves, so that a
    /// file is whole by itself. Passes over a file that somebody is busy with. Whoever writes to one meanwhile waits
    /// for the drive. The end of the application object does it too.
    static void emptyLogs();

private:
    struct Connection;
    enum class Sharing { Shared, Exclusive };

    static void emptyLog(const QString& path);
    bool connect(Sharing sharing);
    bool attempt(const std::function<void()>& step);
    void putAsideIfDamaged();

    const QString path_;
    const QString title_;
    const Prepare prepare_;
    std::recursive_mutex mutex_;
    std::unique_ptr<Connection> connection_;
    int transactionDepth_ = 0;
    bool transactionFailed_ = false;
    bool preparing_ = false;
    bool damaged_ = false;
    bool diskRefused_ = false;
};
