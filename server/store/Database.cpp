/*
 * Opens one SQLite file under an exclusive lock, runs single statements on it and turns SQLite's
 * error codes into exceptions. A failure in Run ends in Fail, which sorts it by the last error of
 * the handle and notes a lack of room, on which MakeRoom acts later. So nothing else may use the
 * handle between a failed call and Fail.
 */
#include "server/store/Database.h"

#include <sqlite3.h>

#include <memory>

namespace zarn::server {

std::int64_t Database::Row::Number(int column) const { return sqlite3_column_int64(m_statement, column); }

std::string Database::Row::Text(int column) const {
    // The text is asked for before its length, as the first call may convert the value. NULL
    // becomes an empty string.
    const auto* const bytes = reinterpret_cast<const char*>(sqlite3_column_text(m_statement, column));
    return bytes ? std::string(bytes, sqlite3_column_bytes(m_statement, column)) : std::string();
}

Database::Database(const std::filesystem::path& file) : m_path(file) {
    if (file.has_parent_path()) {
        std::error_code failure;
        std::filesystem::create_directories(file.parent_path(), failure);
    }
    if (sqlite3_open(file.c_str(), &m_file) != SQLITE_OK) {
        // A failed open still leaves a handle to close, and its message must be copied before
        // that.
        const std::string reason = sqlite3_errmsg(m_file);
        sqlite3_close(m_file);
        throw IOException(fmt::format("{} cannot be opened: {}", file.string(), reason));
    }
    try {
        // Set before the first access in WAL mode, so that SQLite does without a shared-memory
        // file.
        Run("PRAGMA locking_mode = EXCLUSIVE");
        Run("PRAGMA journal_mode = WAL");
        Run("PRAGMA synchronous = FULL");
    } catch (...) {
        // No destructor runs when a constructor throws, so the handle is closed here, once its
        // error has been read.
        const bool isInUse = sqlite3_errcode(m_file) == SQLITE_BUSY;
        sqlite3_close(m_file);
        if (isInUse) {
            throw IOException(
                fmt::format("{} is in use: another game runs in that folder, or its servers", file.string()));
        }
        throw;
    }
}

Database::~Database() { sqlite3_close(m_file); }

void Database::Fail(std::string_view what) const {
    const int reason = sqlite3_errcode(m_file);
    if (reason == SQLITE_CORRUPT || reason == SQLITE_NOTADB) {
        // Its latest steps stand beside it, and would be written into it at the end.
        sqlite3_db_config(m_file, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr);
        throw DamagedFileException(fmt::format("{} is damaged: {}", m_path.string(), sqlite3_errmsg(m_file)));
    }
    const std::string message = fmt::format("{}: {}: {}", m_path.string(), what, sqlite3_errmsg(m_file));
    if (reason != SQLITE_FULL && reason != SQLITE_IOERR) throw IOException(message);
    m_lacksRoom = true;
    throw UnwritableFileException(message);
}

void Database::MakeRoom() {
    if (std::exchange(m_lacksRoom, false))
        sqlite3_wal_checkpoint_v2(m_file, nullptr, SQLITE_CHECKPOINT_RESTART, nullptr, nullptr);
}

int Database::Run(std::string_view sql, std::initializer_list<Value> parameters,
                  const std::function<void(const Row&)>& onRow) {
    sqlite3_stmt* prepared = nullptr;
    if (sqlite3_prepare_v2(m_file, sql.data(), static_cast<int>(sql.size()), &prepared, nullptr) != SQLITE_OK)
        Fail(sql);
    // Finalizes also when Fail or onRow throws.
    const std::unique_ptr<sqlite3_stmt, decltype(&sqlite3_finalize)> statement(prepared, &sqlite3_finalize);
    for (int place = 1; const Value& value : parameters) {
        if (const auto* text = std::get_if<std::string_view>(&value)) {
            // SQLITE_STATIC makes no copy: the text has to live until the statement is finalized,
            // as the caller's arguments do.
            sqlite3_bind_text(prepared, place, text->data(), static_cast<int>(text->size()), SQLITE_STATIC);
        } else {
            sqlite3_bind_int64(prepared, place, std::get<std::int64_t>(value));
        }
        ++place;
    }
    for (;;) {
        const int result = sqlite3_step(prepared);
        if (result == SQLITE_DONE) return sqlite3_changes(m_file);
        if (result != SQLITE_ROW) Fail(sql);
        // A Row reads from the statement itself, so it is of use only during this call.
        if (onRow) onRow(Row(prepared));
    }
}

}  // namespace zarn::server
