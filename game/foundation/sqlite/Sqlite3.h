#pragma once
#include <sqlite3.h>

#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace TobuKit::Sqlite3 {

struct Sqlite3Exception : std::runtime_error {
  int Code;  // SQLite's own

  explicit Sqlite3Exception(const std::string& text, int code = SQLITE_ERROR) : runtime_error(text), Code(code) {}
};

/// One row of a result. Integers are cut to 32 bits; texts and blobs both are strings of bytes.
class Sqlite3Row {
 public:
  using Value = std::variant<std::monostate, int, double, std::string>;
  using Names = std::shared_ptr<const std::vector<std::string>>;

  Sqlite3Row(Names columns, std::vector<Value> data) : _columns(std::move(columns)), _data(std::move(data)) {}

  size_t Count() const { return _data.size(); }
  const std::vector<std::string>& Keys() const { return *_columns; }
  const std::vector<Value>& Values() const { return _data; }
  const Value& operator[](size_t column) const { return _data.at(column); }
  /// Of the first column with that name; throws if there is none.
  const Value& operator[](std::string_view name) const;
  /// Null if there is no such column.
  const Value* TryGetValue(std::string_view name) const;
  bool ContainsKey(std::string_view name) const { return TryGetValue(name) != nullptr; }

 private:
  Names _columns;
  std::vector<Value> _data;
};

/// One prepared statement. Its parameters count from 1.
class Sqlite3Statement {
 public:
  explicit Sqlite3Statement(sqlite3_stmt* handle) : _handle(handle) {}

  void Reset();
  void Bind(int index);
  void Bind(int index, int value);
  void Bind(int index, double value);
  void Bind(int index, std::string_view text);
  void BindBlob(int index, std::string_view bytes);

  /// Runs a statement that gives no rows.
  void Step();
  /// The next row, or none after the last.
  std::optional<Sqlite3Row> StepAsRow();
  /// Also tells of a step that had failed. A statement that just goes out of scope is silent.
  void Dispose();

 private:
  struct Finalize {
    void operator()(sqlite3_stmt* handle) const { sqlite3_finalize(handle); }
  };
  std::unique_ptr<sqlite3_stmt, Finalize> _handle;
  Sqlite3Row::Names _columns;
};

/// One connection to a database file. Statements must go before it.
class Sqlite3Database {
 public:
  /// Makes the file if it is missing.
  static Sqlite3Database Open(const std::string& fileName);

  bool IsConnected() const { return _connection != nullptr; }
  /// Only the first statement of the text counts.
  Sqlite3Statement Prepare(std::string_view sql);
  void Dispose() { _connection.reset(); }

 private:
  struct Close {
    void operator()(sqlite3* connection) const { sqlite3_close(connection); }
  };
  explicit Sqlite3Database(sqlite3* connection) : _connection(connection) {}
  std::unique_ptr<sqlite3, Close> _connection;
};

}  // namespace TobuKit::Sqlite3
