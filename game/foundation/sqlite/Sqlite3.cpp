#include "game/foundation/sqlite/Sqlite3.h"

#include <algorithm>

namespace TobuKit::Sqlite3 {

static void Check(int result, const char* text, int expected = SQLITE_OK) {
  if (result != expected) throw Sqlite3Exception(text, result);
}

const Sqlite3Row::Value* Sqlite3Row::TryGetValue(std::string_view name) const {
  const auto column = std::ranges::find(*_columns, name);
  return column == _columns->end() ? nullptr : &_data[column - _columns->begin()];
}

const Sqlite3Row::Value& Sqlite3Row::operator[](std::string_view name) const {
  if (const Value* value = TryGetValue(name)) return *value;
  throw std::out_of_range("key");
}

void Sqlite3Statement::Reset() { Check(sqlite3_reset(_handle.get()), "Could not reset SQL statement"); }

static constexpr const char* BIND = "Could not bind SQL statement";

void Sqlite3Statement::Bind(int index) { Check(sqlite3_bind_null(_handle.get(), index), BIND); }
void Sqlite3Statement::Bind(int index, int value) { Check(sqlite3_bind_int(_handle.get(), index, value), BIND); }
void Sqlite3Statement::Bind(int index, double value) { Check(sqlite3_bind_double(_handle.get(), index, value), BIND); }
void Sqlite3Statement::Bind(int index, std::string_view text) {
  const char* const start = text.empty() ? "" : text.data();  // a null pointer would bind NULL
  Check(sqlite3_bind_text(_handle.get(), index, start, int(text.size()), SQLITE_TRANSIENT), BIND);
}
void Sqlite3Statement::BindBlob(int index, std::string_view bytes) {
  const char* const start = bytes.empty() ? "" : bytes.data();
  Check(sqlite3_bind_blob(_handle.get(), index, start, int(bytes.size()), SQLITE_TRANSIENT), BIND);
}

static constexpr const char* STEP = "Could not step SQL statement";

void Sqlite3Statement::Step() { Check(sqlite3_step(_handle.get()), STEP, SQLITE_DONE); }

std::optional<Sqlite3Row> Sqlite3Statement::StepAsRow() {
  sqlite3_stmt* const handle = _handle.get();
  const int result = sqlite3_step(handle);
  if (result == SQLITE_DONE) return std::nullopt;
  Check(result, STEP, SQLITE_ROW);

  const int count = sqlite3_column_count(handle);
  if (!_columns) {
    std::vector<std::string> names;
    for (int i = 0; i < count; ++i) names.push_back(sqlite3_column_name(handle, i));
    _columns = std::make_shared<const std::vector<std::string>>(std::move(names));
  }
  std::vector<Sqlite3Row::Value> data(count);
  for (int i = 0; i < count; ++i) {
    const auto bytes = [&](const void* start) {
      return std::string(static_cast<const char*>(start), sqlite3_column_bytes(handle, i));
    };
    switch (sqlite3_column_type(handle, i)) {
      case SQLITE_INTEGER: data[i] = sqlite3_column_int(handle, i); break;
      case SQLITE_FLOAT: data[i] = sqlite3_column_double(handle, i); break;
      case SQLITE_TEXT: data[i] = bytes(sqlite3_column_text(handle, i)); break;
      case SQLITE_BLOB: data[i] = bytes(sqlite3_column_blob(handle, i)); break;
    }
  }
  return Sqlite3Row(_columns, std::move(data));
}

void Sqlite3Statement::Dispose() { Check(sqlite3_finalize(_handle.release()), "Could not finalize SQL statement"); }

Sqlite3Database Sqlite3Database::Open(const std::string& fileName) {
  sqlite3* connection = nullptr;
  const int result = sqlite3_open(fileName.c_str(), &connection);
  Sqlite3Database database(connection);  // SQLite returns a connection even on failure, which must be closed
  if (result != SQLITE_OK) throw Sqlite3Exception("Could not open database file: " + fileName, result);
  sqlite3_busy_timeout(connection, 100);  // milliseconds to wait for another connection's lock
  return database;
}

Sqlite3Statement Sqlite3Database::Prepare(std::string_view sql) {
  if (!IsConnected()) throw Sqlite3Exception("SQLite3 database is not open");
  sqlite3_stmt* handle = nullptr;
  const int result = sqlite3_prepare_v2(_connection.get(), sql.data(), int(sql.size()), &handle, nullptr);
  if (result != SQLITE_OK) throw Sqlite3Exception(sqlite3_errmsg(_connection.get()), result);
  return Sqlite3Statement(handle);
}

}  // namespace TobuKit::Sqlite3
