#pragma once

#include <sqlite3.h>

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>

#include "base/file_lock.h"

/// A query with its values filled in, run row by row.
class Rows {
  public:
    explicit Rows(sqlite3_stmt* query) : query_(query) {}
    ~Rows() { sqlite3_reset(query_); }
    Rows(const Rows&) = delete;
    Rows& operator=(const Rows&) = delete;

    /// Goes on to the next row; false after the last.
    bool next();

    std::int64_t whole(int column) const { return sqlite3_column_int64(query_, column); }
    std::string text(int column) const;

  private:
    sqlite3_stmt* query_;
};

/// The one file in which everything is kept. What can't be done throws `std::runtime_error`.
class Database {
  public:
    /// Opens the file, new or not. No other backend has it meanwhile, but who makes a backup can read it.
    explicit Database(const std::string& path);
    ~Database();
    Database(const Database&) = delete;
    Database& operator=(const Database&) = delete;

    /// Asks for rows. The values fill the question marks; texts must outlive the rows.
    template <class... Values>
    Rows ask(const char* sql, const Values&... values) {
        sqlite3_stmt* const query = prepared(sql);
        int place = 0;
        (bind(query, ++place, values), ...);
        return Rows(query);
    }

    /// Changes something, alone or within an open transaction. Answers how many rows changed.
    template <class... Values>
    int change(const char* sql, const Values&... values) {
        if (sqlite3_get_autocommit(file_)) set_safety(Safety::soon);
        ask(sql, values...).next();
        return sqlite3_changes(file_);
    }

    /// What a change promises: the disk has it, with all that came before, or the system will write it soon.
    /// After a crash of the program alone nothing is lost either way. While the disk is waited for, all
    /// others wait as well: what a player can do without pause is not worth that.
    enum class Safety { soon, now };

  private:
    friend class Transaction;

    sqlite3_stmt* prepared(const char* sql);
    void run(const char* sql) { ask(sql).next(); }
    void run_all(const std::string& sql);
    std::int64_t version();
    void close();
    void set_safety(Safety safety);

    static void bind(sqlite3_stmt* query, int place, std::string_view text) {
        sqlite3_bind_text64(query, place, text.data() ? text.data() : "", text.size(), SQLITE_STATIC,
                            SQLITE_UTF8);
    }
    template <class Whole>
    requires std::is_integral_v<Whole>
    static void bind(sqlite3_stmt* query, int place, Whole number) {
        sqlite3_bind_int64(query, place, static_cast<std::int64_t>(number));
    }

    files::Lock lock_;
    sqlite3* file_ = nullptr;
    std::map<const char*, sqlite3_stmt*> prepared_;
    Safety safety_ = Safety::now;
};

/// Several changes that happen together or, without `commit`, not at all.
class Transaction {
  public:
    explicit Transaction(Database& database, Database::Safety safety = Database::Safety::soon);
    ~Transaction();
    Transaction(const Transaction&) = delete;
    Transaction& operator=(const Transaction&) = delete;

    void commit();

  private:
    Database& database_;
    bool open_ = true;
};
