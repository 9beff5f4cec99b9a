/*
 * Opens and checks one SQLite database, brings its tables up to date and runs statements on it.
 * One and Run go through All, which prepares a statement once, binds its values and copies out the
 * rows; scripts of several statements go through Execute. Where SQLite reports an error to these,
 * Fail turns it into an exception. The first commit also decides whether closing may write to the
 * file.
 */
#include "server/world/Store.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <memory>

#include "runtime/core/Format.h"

namespace server {

namespace {

constexpr int fileMark = 0x476f616c;   // "Goal"
constexpr int fileVersion = 1;         // of the file as a whole; each topic has its own

// SQLITE_STATIC means that SQLite makes no copy, so the bytes must live until All has stepped
// through its rows. A reset keeps the bindings, which then point at memory that may be gone: every
// place has to be bound anew before the next step.
int Bind(sqlite3_stmt* statement, int place, const Store::Value& value) {
    if (const auto* number = std::get_if<int64_t>(&value.held))
        return sqlite3_bind_int64(statement, place, *number);
    const auto* text = std::get_if<std::string_view>(&value.held);
    const std::string_view bytes = text ? *text : std::get<Store::Bytes>(value.held).content;
    const char* data = bytes.empty() ? "" : bytes.data();   // none would be NULL
    return text ? sqlite3_bind_text64(statement, place, data, bytes.size(), SQLITE_STATIC, SQLITE_UTF8)
                : sqlite3_bind_blob64(statement, place, data, bytes.size(), SQLITE_STATIC);
}

/// SQLite gives the files that it puts beside the database the same mode.
void KeepFromOthers(const std::string& path) {
    // The file is made with its narrow mode before SQLite opens it, so a new one is never open to
    // others. The chmod is for files from an earlier run; where one does not exist it fails, which
    // does no harm.
    const int made = open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (made >= 0) close(made);
    for (const char* ending : {"", "-wal", "-shm"}) chmod((path + ending).c_str(), 0600);
}

}   // namespace

Store::Store(const std::string& path, int64_t mostBytes) {
    if (!path.empty()) KeepFromOthers(path);
    try {
        if (sqlite3_open(path.empty() ? ":memory:" : path.c_str(), &database) != SQLITE_OK) Fail();
        // Closing the last connection would write the log back into the database. With this a file
        // that Check refuses is not changed by the closing either.
        sqlite3_db_config(database, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr);   // until the first commit
        Check();
        const auto pragma = [this](const char* name) { return One(name)->Long(0); };
        const int64_t usual = mostBytes / pragma("PRAGMA page_size");
        const int64_t used = pragma("PRAGMA page_count") - pragma("PRAGMA freelist_count");
        // With 1 GiB and pages of 4096 bytes `usual` is 262144. A file that uses 200000 pages may
        // grow to 200000 + 131072 = 331072; one that uses 1000 gets the usual 262144.
        const int64_t pages = std::max(usual, used + usual / 2);
        Execute(
            rt::Format("PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL; PRAGMA foreign_keys = ON;"
                       "PRAGMA max_page_count = {0}",
                       pages));
    } catch (...) {
        // No destructor runs when a constructor throws, and sqlite3_open may leave a handle even
        // when it fails.
        Close();
        throw;
    }
}

Store::~Store() {
    Close();
}

void Store::Close() noexcept {
    // Statements go first: sqlite3_close refuses to close while one is left.
    for (const auto& [sql, statement] : prepared) sqlite3_finalize(statement);
    sqlite3_close(database);
}

void Store::Check() {
    // A database without a schema counts as new and gets its marks from Define. The file mark is
    // asked before the version, because in a foreign file that number would mean nothing.
    const bool isNew = !One("SELECT 1 FROM sqlite_schema");
    if (isNew) return;
    if (One("PRAGMA application_id")->Int(0) != fileMark)
        throw DamagedStore("the database is not the server's");
    if (One("PRAGMA user_version")->Int(0) > fileVersion)
        throw StoreError("the database is a newer server's");
    if (One("PRAGMA quick_check(1)")->Text(0) != "ok") throw DamagedStore("the database is damaged");
}

void Store::AddFunction(const char* name, std::function<std::string(std::string_view)> function) {
    using Function = decltype(function);
    // SQLite takes a plain function pointer, so this captures nothing and finds its function
    // through the user data. That copy belongs to SQLite, which deletes it through `forget`, also
    // when the registration fails. The result is copied too, as it dies on return.
    const auto call = [](sqlite3_context* context, int, sqlite3_value** values) {
        const auto* text = reinterpret_cast<const char*>(sqlite3_value_text(values[0]));
        const std::string result = (*static_cast<Function*>(sqlite3_user_data(context)))(text ? text : "");
        sqlite3_result_text64(context, result.data(), result.size(), SQLITE_TRANSIENT, SQLITE_UTF8);
    };
    const auto forget = [](void* gone) { delete static_cast<Function*>(gone); };
    if (sqlite3_create_function_v2(database, name, 1, SQLITE_UTF8, new Function(std::move(function)), call,
                                   nullptr, nullptr, forget) != SQLITE_OK)
        Fail();
}

// Steps are known by their count: with 2 recorded and 3 given, the third runs and 3 is recorded.
// More recorded than given means a newer server. Steps and count belong in one transaction, which
// the caller opens, or a failure between them would run a step twice.
void Store::Define(std::string_view topic, std::initializer_list<const char*> steps) {
    if (!One("SELECT 1 FROM sqlite_schema WHERE name = 'topics'"))
        Execute(
            rt::Format("PRAGMA application_id = {0}; PRAGMA user_version = {1};"
                       "CREATE TABLE topics (name TEXT PRIMARY KEY, steps INTEGER NOT NULL)",
                       fileMark, fileVersion));
    const auto known = One("SELECT steps FROM topics WHERE name = ?", {topic});
    const size_t done = known ? static_cast<size_t>(known->Long(0)) : 0;
    if (done > steps.size()) throw StoreError("the database is a newer server's");
    if (done == steps.size()) return;
    for (auto step = steps.begin() + done; step != steps.end(); ++step) Execute(*step);
    Run("REPLACE INTO topics VALUES (?, ?)", {topic, steps.size()});
}

std::vector<Store::Row> Store::All(std::string_view sql, Values values) {
    // Statements are kept by their text until the store closes. Values therefore belong in `?`:
    // written into the text, each would add another statement.
    auto known = prepared.find(sql);
    if (known == prepared.end()) {
        sqlite3_stmt* made = nullptr;
        if (sqlite3_prepare_v2(database, sql.data(), int(sql.size()), &made, nullptr) != SQLITE_OK) Fail();
        known = prepared.emplace(sql, made).first;
    }
    sqlite3_stmt* statement = known->second;
    // Resets on every way out, exceptions too. A statement left in the middle could not be bound
    // again and would keep its read open.
    const std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> resetting(statement, sqlite3_reset);
    RT_ASSERT(sqlite3_bind_parameter_count(statement) == int(values.size()));
    int place = 0;
    for (const Value& value : values)
        if (Bind(statement, ++place, value) != SQLITE_OK) Fail();

    std::vector<Row> rows;
    for (int result; (result = sqlite3_step(statement)) != SQLITE_DONE;) {
        if (result != SQLITE_ROW) Fail();
        auto& cells = rows.emplace_back().cells;
        for (int column = 0; column < sqlite3_column_count(statement); ++column) {
            Row::Cell& cell = cells.emplace_back();
            // Only integers fill `number`. Anything else goes into `bytes`, a real number as its
            // text, so Int gives 0 for it.
            if (sqlite3_column_type(statement, column) == SQLITE_INTEGER)
                cell.number = sqlite3_column_int64(statement, column);
            else if (const void* bytes = sqlite3_column_blob(statement, column))
                cell.bytes.assign(static_cast<const char*>(bytes),
                                  size_t(sqlite3_column_bytes(statement, column)));
        }
    }
    return rows;
}

std::optional<Store::Row> Store::One(std::string_view sql, Values values) {
    std::vector<Row> rows = All(sql, values);
    if (rows.empty()) return std::nullopt;
    return std::move(rows.front());
}

// SQLite counts the rows of the last INSERT, UPDATE or DELETE. After any other statement this is
// still the earlier number.
int Store::Run(std::string_view sql, Values values) {
    All(sql, values);
    return sqlite3_changes(database);
}

int64_t Store::LastId() const {
    return sqlite3_last_insert_rowid(database);
}

void Store::Begin() {
    Run("BEGIN");
}

void Store::Commit() {
    Run("COMMIT");
    sqlite3_db_config(database, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 0, nullptr);
}

void Store::RollBack() noexcept {
    // Autocommit is on when no transaction is open: BEGIN has failed, or SQLite has rolled back by
    // itself, as it may on a full disk.
    if (!sqlite3_get_autocommit(database)) sqlite3_exec(database, "ROLLBACK", nullptr, nullptr, nullptr);
}

void Store::Execute(const std::string& script) {
    if (sqlite3_exec(database, script.c_str(), nullptr, nullptr, nullptr) != SQLITE_OK) Fail();
}

void Store::Fail() const {
    const std::string why = rt::Format("database: {0}", sqlite3_errmsg(database));
    // The low byte of an extended code is the primary one.
    const int code = sqlite3_errcode(database) & 0xff;
    if (code == SQLITE_NOTADB || code == SQLITE_CORRUPT) throw DamagedStore(why);
    throw StoreError(why);
}

}   // namespace server
