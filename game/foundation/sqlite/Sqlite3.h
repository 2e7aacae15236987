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
  int Code;  // SQLite's result code

  explicit Sqlite3Exception(const std::string& text, int code = SQLITE_ERROR) : runtime_error(text), Code(code) {}
};

/// Row of a result. Integers are truncated to 32 bits. Texts and blobs are both std::string.
class Sqlite3Row {
 public:
  using Value = std::variant<std::monostate, int, double, std::string>;
  using Names = std::shared_ptr<const std::vector<std::string>>;

  Sqlite3Row(Names columns, std::vector<Value> data) : _columns(std::move(columns)), _data(std::move(data)) {}

  size_t Count() const { return _data.size(); }
  const std::vector<std::string>& Keys() const { return *_columns; }
  const std::vector<Value>& Values() const { return _data; }
  const Value& operator[](size_t column) const { return _data.at(column); }
  /// Returns the first column with this name. Throws if there is none.
  const Value& operator[](std::string_view name) const;
  /// Returns null if there is no such column.
  const Value* TryGetValue(std::string_view name) const;
  bool ContainsKey(std::string_view name) const { return TryGetValue(name) != nullptr; }

 private:
  Names _columns;
  std::vector<Value> _data;
};

/// Prepared statement. Parameter indices start at 1.
class Sqlite3Statement {
 public:
  explicit Sqlite3Statement(sqlite3_stmt* handle) : _handle(handle) {}

  void Reset();
  void Bind(int index);
  void Bind(int index, int value);
  void Bind(int index, double value);
  void Bind(int index, std::string_view text);
  void BindBlob(int index, std::string_view bytes);

  /// Executes a statement that returns no rows.
  void Step();
  /// Returns the next row, or null after the last one.
  std::optional<Sqlite3Row> StepAsRow();
  /// Throws if the last step has failed. The destructor doesn't.
  void Dispose();

 private:
  struct Finalize {
    void operator()(sqlite3_stmt* handle) const { sqlite3_finalize(handle); }
  };
  std::unique_ptr<sqlite3_stmt, Finalize> _handle;
  Sqlite3Row::Names _columns;
};

/// Connection to a database file. Destroy its statements first.
class Sqlite3Database {
 public:
  /// Creates the file if it doesn't exist.
  static Sqlite3Database Open(const std::string& fileName);

  bool IsConnected() const { return _connection != nullptr; }
  /// Ignores all statements after the first.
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
