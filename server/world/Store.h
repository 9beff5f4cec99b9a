#pragma once

#include <cstdint>
#include <functional>
#include <initializer_list>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>
#include <vector>

#include "runtime/core/Error.h"

struct sqlite3;
struct sqlite3_stmt;

namespace server {

/// The database cannot be used: full, damaged, or of a newer server.
struct StoreError : rt::Error {
    using rt::Error::Error;
};
/// It never will be again.
struct DamagedStore : StoreError {
    using StoreError::StoreError;
};

/// All that the server keeps: one SQLite file. `World` begins and commits the transactions; topics only read
/// and write. Every call may throw `StoreError`.
///
///     store.Run("UPDATE guilds SET name = ? WHERE id = ?", {name, id});
///     for (const Store::Row& row : store.All("SELECT id, name FROM guilds")) Use(row.Int(0), row.Text(1));
class Store {
public:
    /// Anything that is no text: a message, a file, a digest.
    struct Bytes {
        std::string_view content;
    };
    /// Fills one `?`. Borrowed for the call.
    struct Value {
        template <class Number>
        requires(std::is_integral_v<Number> || std::is_enum_v<Number>) Value(Number number)
            : held(static_cast<int64_t>(number)) {}
        Value(const char* text) : held(std::string_view(text)) {}
        Value(const std::string& text) : held(std::string_view(text)) {}
        Value(std::string_view text) : held(text) {}
        Value(Bytes bytes) : held(bytes) {}

        std::variant<int64_t, std::string_view, Bytes> held;
    };
    using Values = std::initializer_list<Value>;

    /// NULL reads as 0 and as "".
    class Row {
    public:
        int64_t Long(size_t column) const { return cells.at(column).number; }
        int Int(size_t column) const { return static_cast<int>(Long(column)); }
        const std::string& Text(size_t column) const { return cells.at(column).bytes; }   // bytes too

    private:
        friend class Store;
        struct Cell {
            int64_t number = 0;
            std::string bytes;
        };
        std::vector<Cell> cells;
    };

    /// No path: in memory. A file that is damaged, foreign or newer is left as it is. Only the user who runs
    /// the server may read it: players' copies lie in it. One that is full already gets half as much again.
    explicit Store(const std::string& path = {}, int64_t mostBytes = int64_t(1) << 30);
    ~Store();
    Store(const Store&) = delete;
    Store& operator=(const Store&) = delete;

    /// For the steps of `Define`: a function of one text, known to SQL by this name.
    void AddFunction(const char* name, std::function<std::string(std::string_view)> function);
    /// The tables of one topic, as the steps that made them; runs those that this file lacks. A step that has
    /// shipped is never changed: append another.
    void Define(std::string_view topic, std::initializer_list<const char*> steps);

    /// Gives the number of changed rows.
    int Run(std::string_view sql, Values values = {});
    std::vector<Row> All(std::string_view sql, Values values = {});
    std::optional<Row> One(std::string_view sql, Values values = {});
    /// Of the row that was inserted last.
    int64_t LastId() const;

    void Begin();
    void Commit();   // on the disk when it returns
    void RollBack() noexcept;

private:
    void Check();
    void Execute(const std::string& script);
    void Close() noexcept;
    [[noreturn]] void Fail() const;

    sqlite3* database = nullptr;
    std::map<std::string, sqlite3_stmt*, std::less<>> prepared;
};

}   // namespace server
