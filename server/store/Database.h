#pragma once
#include <filesystem>
#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>
#include <variant>

#include "platform/values/Exception.h"

struct sqlite3;
struct sqlite3_stmt;

namespace zarn::server {

/// The file cannot be read any more. The message names it.
EXCEPTION(DamagedFileException, IOException);
/// Nothing can be written now, as on a full disk. It may succeed later.
EXCEPTION(UnwritableFileException, IOException);

/// One SQLite file, which belongs to this process alone while it is open. Whatever fails throws IOException.
class Database {
 public:
    using Value = std::variant<std::int64_t, std::string_view>;

    class Row {
     public:
        explicit Row(sqlite3_stmt* statement) : m_statement(statement) {}
        std::int64_t Number(int column) const;
        std::string Text(int column) const;

     private:
        sqlite3_stmt* m_statement;
    };

    /// ":memory:" is gone when it is closed.
    explicit Database(const std::filesystem::path& file);
    ~Database();
    Database(const Database&) = delete;

    /// Runs one statement with its parameters, and gives how many rows it has changed.
    int Run(std::string_view sql, std::initializer_list<Value> parameters = {},
            const std::function<void(const Row&)>& onRow = nullptr);
    /// After something could not be written, outside of a transaction: moves the latest steps into the file,
    /// and the next ones take their room. So a full disk does for long.
    void MakeRoom();

 private:
    [[noreturn]] void Fail(std::string_view what) const;

    const std::filesystem::path m_path;
    sqlite3* m_file = nullptr;
    mutable bool m_lacksRoom = false;
};

}  // namespace zarn::server
