#include "backend/database.h"

#include <fmt/format.h>

#include <stdexcept>

namespace {

constexpr int VERSION = 1;  ///< of the tables
constexpr const char* TABLES = R"(
    CREATE TABLE IF NOT EXISTS accounts(
        id TEXT PRIMARY KEY, name TEXT UNIQUE NOT NULL, email TEXT UNIQUE NOT NULL, password TEXT NOT NULL,
        display_name TEXT NOT NULL DEFAULT '') WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS sessions(
        id TEXT PRIMARY KEY, account TEXT NOT NULL, refresh TEXT UNIQUE NOT NULL, ends INTEGER NOT NULL)
        WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS sessions_of ON sessions(account);
    CREATE INDEX IF NOT EXISTS sessions_end ON sessions(ends);

    CREATE TABLE IF NOT EXISTS groups(
        id TEXT PRIMARY KEY, name TEXT NOT NULL, search TEXT UNIQUE NOT NULL, tag TEXT NOT NULL,
        tag_search TEXT UNIQUE NOT NULL, members INTEGER NOT NULL) WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS members(
        number INTEGER PRIMARY KEY, account TEXT UNIQUE NOT NULL, "group" TEXT NOT NULL,
        state INTEGER NOT NULL);
    CREATE INDEX IF NOT EXISTS members_of ON members("group");

    CREATE TABLE IF NOT EXISTS lines(
        number INTEGER PRIMARY KEY, channel TEXT NOT NULL, message TEXT NOT NULL);
    CREATE INDEX IF NOT EXISTS lines_of ON lines(channel, number);
    CREATE TABLE IF NOT EXISTS notices(
        number INTEGER PRIMARY KEY, account TEXT NOT NULL, notice TEXT NOT NULL);
    CREATE INDEX IF NOT EXISTS notices_of ON notices(account, number);

    CREATE TABLE IF NOT EXISTS players(
        number INTEGER PRIMARY KEY, uid TEXT UNIQUE NOT NULL, state TEXT NOT NULL,
        salt TEXT NOT NULL DEFAULT '');
    CREATE TABLE IF NOT EXISTS world(key TEXT PRIMARY KEY, value TEXT NOT NULL);
    CREATE TABLE IF NOT EXISTS backups(
        coll TEXT, key TEXT, uid TEXT, value TEXT NOT NULL, PRIMARY KEY(coll, key, uid));
)";

[[noreturn]] void fail(sqlite3* file) {
    throw std::runtime_error(std::string("the database: ") + sqlite3_errmsg(file));
}

}  // namespace

bool Rows::next() {
    const int result = sqlite3_step(query_);
    if (result == SQLITE_ROW) return true;
    if (result != SQLITE_DONE) fail(sqlite3_db_handle(query_));
    return false;
}

std::string Rows::text(int column) const {
    const auto* const data = static_cast<const char*>(sqlite3_column_blob(query_, column));
    return {data ? data : "", static_cast<std::size_t>(sqlite3_column_bytes(query_, column))};
}

Database::Database(const std::string& path) : lock_(path) {
    if (!lock_) throw std::runtime_error(path + " belongs to a backend that runs");
    try {
        if (sqlite3_open(path.c_str(), &file_) != SQLITE_OK) fail(file_);
        run_all("PRAGMA journal_mode=WAL; PRAGMA synchronous=FULL;");
        if (version() > VERSION)
            throw std::runtime_error(path + " was written by a newer version of this program");
        run_all(fmt::format("BEGIN IMMEDIATE; {} PRAGMA user_version={}; COMMIT;", TABLES, VERSION));
    } catch (...) {
        close();
        throw;
    }
}

Database::~Database() { close(); }

void Database::close() {
    for (const auto& [sql, query] : prepared_) sqlite3_finalize(query);
    sqlite3_close(file_);
}

std::int64_t Database::version() {
    Rows version = ask("PRAGMA user_version");
    return version.next() ? version.whole(0) : 0;
}

void Database::run_all(const std::string& sql) {
    if (sqlite3_exec(file_, sql.c_str(), nullptr, nullptr, nullptr) != SQLITE_OK) fail(file_);
}

// Queries are literals, so that their address tells them apart.
sqlite3_stmt* Database::prepared(const char* sql) {
    sqlite3_stmt*& query = prepared_[sql];
    if (!query && sqlite3_prepare_v3(file_, sql, -1, SQLITE_PREPARE_PERSISTENT, &query, nullptr) != SQLITE_OK)
        fail(file_);
    return query;
}

void Database::set_safety(Safety safety) {
    if (safety_ == safety) return;
    // Not prepared: this pragma acts when it is compiled, not when it runs.
    run_all(safety == Safety::now ? "PRAGMA synchronous=FULL" : "PRAGMA synchronous=NORMAL");
    safety_ = safety;
}

Transaction::Transaction(Database& database, Database::Safety safety) : database_(database) {
    database.set_safety(safety);
    database.run("BEGIN IMMEDIATE");
}

Transaction::~Transaction() {
    // SQLite may have rolled back by itself, when the disk is full for example.
    if (open_ && !sqlite3_get_autocommit(database_.file_))
        sqlite3_exec(database_.file_, "ROLLBACK", nullptr, nullptr, nullptr);
}

void Transaction::commit() {
    database_.run("COMMIT");
    open_ = false;
}
