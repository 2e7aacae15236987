#include "sandbox/Store.h"

#include "engine/base/Files.h"
#include "engine/base/Life.h"
#include "engine/base/Log.h"

namespace Sandbox {
namespace {

using TobuKit::Sqlite3::Sqlite3Database;
using TobuKit::Sqlite3::Sqlite3Exception;

bool IsDamaged(const std::string& file) {
  try {
    auto database = Sqlite3Database::Open(file);
    const auto verdict = database.Prepare("PRAGMA quick_check(1)").StepAsRow();
    return verdict && std::get<std::string>((*verdict)[0]) != "ok";
  } catch (const Sqlite3Exception& e) {
    const std::string_view why = e.what();
    return why == sqlite3_errstr(SQLITE_NOTADB) || why == sqlite3_errstr(SQLITE_CORRUPT);
  }
}

/// Nobody can play with a damaged file, but somebody may mend it.
const std::string& PutAsideIfDamaged(const std::string& file) {
  if (!IsDamaged(file)) return file;
  Engine::Log::Error(file + " is damaged. All players start anew, and the old file stays beside it.");
  Engine::Files::Move(file, file + ".damaged");
  for (const char* rest : {"-wal", "-shm"}) Engine::Files::Remove(file + rest);
  return file;
}

}  // namespace

Store::Store(const std::string& file) try : _database(Sqlite3Database::Open(PutAsideIfDamaged(file))) {
  for (const char* sql : {"PRAGMA journal_mode = WAL", "PRAGMA synchronous = NORMAL", "PRAGMA busy_timeout = 2000",
                          "CREATE TABLE IF NOT EXISTS records (kind TEXT, key TEXT, data TEXT NOT NULL, "
                          "PRIMARY KEY (kind, key)) WITHOUT ROWID"}) {
    Run(sql);
  }
} catch (const Sqlite3Exception& e) {
  throw std::runtime_error(file + ": " + e.what());
}

void Store::Run(std::string_view sql) {
  auto statement = _database.Prepare(sql);
  while (statement.StepAsRow()) {}
}

std::optional<std::string> Store::Read(std::string_view kind, std::string_view key) {
  auto read = _database.Prepare("SELECT data FROM records WHERE kind = ? AND key = ?");
  read.Bind(1, kind);
  read.Bind(2, key);
  const auto row = read.StepAsRow();
  if (!row) return std::nullopt;
  return std::get<std::string>((*row)[0]);
}

void Store::Write(std::string_view kind, std::string_view key, const std::string& text) {
  auto write = _database.Prepare("INSERT OR REPLACE INTO records VALUES (?, ?, ?)");
  write.Bind(1, kind);
  write.Bind(2, key);
  write.Bind(3, std::string_view(text));
  write.Step();
}

void Store::Change::Keep() {
  _store.Run("COMMIT");
  _kept = true;
}

Store::Change::~Change() {
  if (!_kept) Engine::Guarded([&] { _store.Run("ROLLBACK"); });
}

}  // namespace Sandbox
