#include "core/Database.h"

#include "core/Files.h"

#include <QCoreApplication>
#include <QDebug>
#include <QFileInfo>
#include <QScopeGuard>
#include <QScopedValueRollback>
#include <SQLiteCpp/SQLiteCpp.h>

#include <sqlite3.h>
#include <unordered_map>

namespace {

/// While a log is emptied nobody can write, and a slow drive takes long for that.
constexpr int kBusyMilliseconds = 30'000;
constexpr int kMostIdleLogBytes = 8 << 20;
constexpr std::size_t kMostCachedStatements = 64;

void bind(SQLite::Statement& statement, int index, const QVariant& value)
{
    switch (value.typeId()) {
    case QMetaType::UnknownType:
    case QMetaType::Nullptr: return statement.bind(index);
    case QMetaType::Bool:
    case QMetaType::Int:
    case QMetaType::UInt:
    case QMetaType::Long:
    case QMetaType::ULong:
    case QMetaType::LongLong:
    case QMetaType::ULongLong: return statement.bind(index, std::int64_t(value.toLongLong()));
    case QMetaType::Float:
    case QMetaType::Double: return statement.bind(index, value.toDouble());
    case QMetaType::QByteArray: {
        const QByteArray bytes = value.toByteArray();
        return statement.bind(index, bytes.constData(), int(bytes.size()));
    }
    default: return statement.bind(index, value.toString().toStdString());
    }
}

QVariant valueOf(const SQLite::Column& column)
{
    if (column.isNull())
        return {};
    if (column.isInteger())
        return qint64(column.getInt64());
    if (column.isFloat())
        return column.getDouble();
    const bool isBlob = column.isBlob();
    const auto* bytes = static_cast<const char*>(column.getBlob());
    if (isBlob)
        return QByteArray(bytes, column.getBytes());
    return QString::fromUtf8(bytes, column.getBytes());
}

/// The databases that this process has opened. None of them is put aside while the mutex is held.
struct OpenedFiles {
    std::mutex mutex;
    QSet<QString> paths;
};

OpenedFiles& openedFiles()
{
    static auto* const shared = new OpenedFiles;
    return *shared;
}

void noteOpened(const QString& path)
{
    const std::lock_guard lock(openedFiles().mutex);
    if (openedFiles().paths.isEmpty())
        qAddPostRoutine(Database::emptyLogs);
    openedFiles().paths.insert(path);
}

qint64 logSize(const QString& path)
{
    return QFileInfo(path + "-wal").size();
}

} // namespace

struct Database::Connection {
    Connection(const QString& path, Sharing sharing)
        : database(path.toStdString(), SQLite::OPEN_READWRITE | SQLite::OPEN_CREATE, kBusyMilliseconds)
    {
        // A file with a write-ahead log cannot be read without it, and a full disk may refuse even an empty new file.
        // So closing leaves the log in place, and the size limit makes it leave an empty one.
        int keep = 1;
        sqlite3_file_control(database.getHandle(), "main", SQLITE_FCNTL_PERSIST_WAL, &keep);
        database.exec("PRAGMA journal_size_limit = " + std::to_string(kMostIdleLogBytes));
        if (sharing == Sharing::Exclusive)
            database.exec("PRAGMA locking_mode = EXCLUSIVE");
    }

    void run(const QString& sql, const QVariantList& parameters, const std::function<void(Row)>& visit)
    {
        if (statements.size() > kMostCachedStatements)
            statements.clear();
        auto& statement = statements.try_emplace(sql, database, sql.toStdString()).first->second;
        const auto reset = qScopeGuard([&] { statement.tryReset(); });
        if (parameters.size() != statement.getBindParameterCount())
            throw SQLite::Exception("wrong number of parameters");
        for (int index = 0; index < parameters.size(); ++index)
            bind(statement, index + 1, parameters[index]);

        QStringList columns;
        while (statement.executeStep()) {
            QVariantList values;
            values.reserve(statement.getColumnCount());
            for (int index = 0; index < statement.getColumnCount(); ++index) {
                if (index == columns.size())
                    columns.append(statement.getColumnName(index));
                values.append(valueOf(statement.getColumn(index)));
            }
            visit({columns, std::move(values)});
        }
    }

    /// A cached statement would keep the columns that a table had before it was changed.
    void forgetColumns() { statements.clear(); }

    SQLite::Database database;
    std::unordered_map<QString, SQLite::Statement> statements;
};

QVariant Database::Row::operator[](QAnyStringView column) const
{
    for (qsizetype index = 0; index < columns_.size(); ++index) {
        if (QAnyStringView::compare(columns_[index], column, Qt::CaseInsensitive) == 0)
            return values_[index];
    }
    return {};
}

Database::Database(QString path, QString title, Prepare prepare)
    : path_(std::move(path)), title_(std::move(title)), prepare_(std::move(prepare))
{
}

Database::Database(QString path, QString title, const QString& schema)
    : Database(std::move(path), std::move(title), [schema](Database& self) { return self.executeScript(schema); })
{
}

Database::~Database() = default;

bool Database::open()
{
    const std::lock_guard lock(mutex_);
    if (connection_)
        return true;
    // SQLite takes an empty or missing file for a new database, and deletes what the log still holds of the old one.
    // Opening makes the missing one, beside which the log is then kept.
    if (QFileInfo(path_).size() == 0 && logSize(path_) > 0 && QFile(path_).open(QFile::Append)) {
        damaged_ = true;
        putAsideIfDamaged();
    }
    diskRefused_ = false;
    if (connect(Sharing::Shared))
        return true;
    // Connections share the index of a write-ahead log through a file, for which a full disk has no room. One that has
    // the database to itself keeps the index in memory.
    if (diskRefused_ && connect(Sharing::Exclusive))
        return true;
    if (!damaged_)
        return false;
    putAsideIfDamaged();
    return connect(Sharing::Shared);
}

void Database::close()
{
    const std::lock_guard lock(mutex_);
    Q_ASSERT(transactionDepth_ == 0);
    connection_.reset();
}

bool Database::connect(Sharing sharing)
{
    Files::makeFolder(QFileInfo(path_).path());
    try {
        connection_ = std::make_unique<Connection>(path_, sharing);
    } catch (const SQLite::Exception& error) {
        qWarning() << "Cannot open" << QFileInfo(path_).fileName() << error.what();
        return false;
    }
    const QScopedValueRollback preparing(preparing_, true);
    // With less, the removal of the journal, which is what commits, may not have reached the drive.
    if (execute("SELECT count(*) FROM sqlite_master") && execute("PRAGMA synchronous = EXTRA") &&
        (!prepare_ || prepare_(*this)) && !damaged_) {
        connection_->forgetColumns();
        noteOpened(path_);
        return true;
    }
    connection_.reset();
    return false;
}

bool Database::attempt(const std::function<void()>& step)
{
    const std::lock_guard lock(mutex_);
    if (transactionFailed_ || !open())
        return false;
    try {
        step();
        return true;
    } catch (const SQLite::Exception& error) {
        qWarning() << QFileInfo(path_).fileName() << error.what();
        const int code = error.getErrorCode() & 0xff;
        damaged_ |= code == SQLITE_CORRUPT || code == SQLITE_NOTADB;
        diskRefused_ = code == SQLITE_IOERR || code == SQLITE_CANTOPEN;
    }
    transactionFailed_ = transactionDepth_ > 0;
    putAsideIfDamaged();
    return false;
}

void Database::putAsideIfDamaged()
{
    if (!damaged_ || preparing_ || transactionDepth_ > 0)
        return;
    damaged_ = false;
    connection_.reset();
    const std::lock_guard lock(openedFiles().mutex);
    if (const auto aside = Files::putAside(path_, title_)) {
        for (const char* companion : {"-journal", "-wal", "-shm"})
            QFile::rename(path_ + companion, *aside + companion);
    }
}

bool Database::execute(const QString& sql, const QVariantList& parameters)
{
    return tryQuery(sql, parameters).has_value();
}

bool Database::executeScript(const QString& sql)
{
    return attempt([&] {
        connection_->forgetColumns();
        connection_->database.exec(sql.toStdString());
    });
}

std::optional<qint64> Database::insert(const QString& sql, const QVariantList& parameters)
{
    const std::lock_guard lock(mutex_);
    if (!execute(sql, parameters))
        return std::nullopt;
    return connection_->database.getLastInsertRowid();
}

std::optional<int> Database::update(const QString& sql, const QVariantList& parameters)
{
    const std::lock_guard lock(mutex_);
    if (!execute(sql, parameters))
        return std::nullopt;
    return connection_->database.getChanges();
}

std::vector<Database::Row> Database::query(const QString& sql, const QVariantList& parameters)
{
    return tryQuery(sql, parameters).value_or(std::vector<Row>());
}

std::optional<std::vector<Database::Row>> Database::tryQuery(const QString& sql, const QVariantList& parameters)
{
    std::vector<Row> rows;
    if (!forEachRow(sql, parameters, [&](Row row) { rows.push_back(std::move(row)); }))
        return std::nullopt;
    return rows;
}

bool Database::forEachRow(const QString& sql, const QVariantList& parameters, const std::function<void(Row)>& visit)
{
    return attempt([&] {
        connection_->run(sql, parameters, visit);
        if (sql.startsWith(u"alter ", Qt::CaseInsensitive) || sql.startsWith(u"drop ", Qt::CaseInsensitive))
            connection_->forgetColumns();
    });
}

QVariant Database::value(const QString& sql, const QVariantList& parameters)
{
    const auto rows = query(sql, parameters);
    return rows.empty() ? QVariant() : rows.front()[0];
}

bool Database::transaction(const std::function<bool()>& work)
{
    const std::lock_guard lock(mutex_);
    const bool outermost = transactionDepth_ == 0;
    if (outermost && !execute("BEGIN IMMEDIATE"))
        return false;

    bool done = false;
    ++transactionDepth_;
    const auto leave = qScopeGuard([&] {
        --transactionDepth_;
        transactionFailed_ = !outermost && !done;
        if (outermost && !done) {
            connection_->database.tryExec("ROLLBACK");
            putAsideIfDamaged();
        }
    });
    done = work() && !transactionFailed_ && (!outermost || execute("COMMIT"));
    return done;
}

void Database::emptyLogs()
{
    std::unique_lock lock(openedFiles().mutex);
    const auto paths = openedFiles().paths;
    lock.unlock();
    for (const QString& path : paths) {
        if (logSize(path) > 0)
            emptyLog(path);
    }
}

/// Before 3.51.3, SQLite can damage a file whose log is copied into it by somebody without the writer's lock. Only a
/// checkpoint of this kind asks for that lock, and when it is refused goes on without. So a refusal interrupts it.
void Database::emptyLog(const QString& path)
{
    const auto interrupt = [](void* database, int) {
        sqlite3_interrupt(static_cast<sqlite3*>(database));
        return 0;
    };
    try {
        std::unique_lock untilConnected(openedFiles().mutex);
        Connection connection(path, Sharing::Shared);
        sqlite3* const handle = connection.database.getHandle();
        sqlite3_busy_handler(handle, interrupt, handle);
        connection.database.exec("SELECT count(*) FROM sqlite_master");
        untilConnected.unlock();
        connection.database.exec("PRAGMA wal_checkpoint(TRUNCATE)");
    } catch (const SQLite::Exception& error) {
        // Whoever is busy with the file goes first; there will be another time.
        const int code = error.getErrorCode() & 0xff;
        if (code != SQLITE_INTERRUPT && code != SQLITE_BUSY)
            qWarning() << QFileInfo(path).fileName() << error.what();
    }
}
