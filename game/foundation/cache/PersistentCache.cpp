#include "game/foundation/cache/PersistentCache.h"

#include "engine/base/Files.h"
#include "game/foundation/sqlite/Sqlite3.h"

namespace TobuKit::Cache {

using Sqlite3::Sqlite3Database;

static std::string Text(const Sqlite3::Sqlite3Row& row) {
  const std::string* text = std::get_if<std::string>(&row[0]);
  return text ? *text : "";
}

CacheFile::CacheFile(std::string fileName) : _fileName(std::move(fileName)) {
  auto database = Sqlite3Database::Open(_fileName);
  const auto tables = database.Prepare("SELECT count(*) FROM sqlite_master").StepAsRow();
  // New files, and those whose creation was interrupted, have no tables.
  if ((*tables)[0] != Sqlite3::Sqlite3Row::Value(0)) return;
  database.Prepare("PRAGMA auto_vacuum = 1").Step();
  database.Prepare("CREATE TABLE IF NOT EXISTS data(_id TEXT PRIMARY KEY, value BLOB NOT NULL)").Step();
}

std::vector<std::string> CacheFile::Keys() const {
  auto database = Sqlite3Database::Open(_fileName);
  auto statement = database.Prepare("SELECT _id FROM data ORDER BY rowid");
  std::vector<std::string> keys;
  while (const auto row = statement.StepAsRow()) keys.push_back(Text(*row));
  return keys;
}

std::optional<std::string> CacheFile::TryGetValue(const std::string& key) const {
  auto database = Sqlite3Database::Open(_fileName);
  auto statement = database.Prepare("SELECT value FROM data WHERE _id = ?");
  statement.Bind(1, key);
  const auto row = statement.StepAsRow();
  return row ? std::optional(Text(*row)) : std::nullopt;
}

void CacheFile::Set(const std::string& key, const std::string& value) {
  auto database = Sqlite3Database::Open(_fileName);
  auto statement = database.Prepare("REPLACE INTO data VALUES(?, ?)");
  statement.Bind(1, key);
  statement.BindBlob(2, value);
  statement.Step();
}

void CacheFile::Remove(const std::string& key) {
  auto database = Sqlite3Database::Open(_fileName);
  auto statement = database.Prepare("DELETE FROM data WHERE _id = ?");
  statement.Bind(1, key);
  statement.Step();
}

void CacheFile::Clear() {
  Engine::Files::Remove(_fileName);
  *this = CacheFile(_fileName);
}

}  // namespace TobuKit::Cache
