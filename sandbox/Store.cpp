#include "sandbox/Store.h"

#include "engine/base/Life.h"

namespace Sandbox {

Store::Store(const std::string& file) try : _database(TobuKit::Sqlite3::Sqlite3Database::Open(file)) {
  for (const char* sql : {"PRAGMA journal_mode = WAL", "PRAGMA synchronous = NORMAL", "PRAGMA busy_timeout = 2000",
                          "CREATE TABLE IF NOT EXISTS records (kind TEXT, key TEXT, data TEXT NOT NULL, "
                          "PRIMARY KEY (kind, key)) WITHOUT ROWID"}) {
    Run(sql);
  }
  _read = _database.Prepare("SELECT data FROM records WHERE kind = ? AND key = ?");
  _write = _database.Prepare("INSERT OR REPLACE INTO records VALUES (?, ?, ?)");
} catch (const TobuKit::Sqlite3::Sqlite3Exception& e) {
  throw std::runtime_error(file + ": " + e.what());
}

void Store::Run(std::string_view sql) {
  auto statement = _database.Prepare(sql);
  while (statement.StepAsRow()) {}
}

std::optional<std::string> Store::Read(std::string_view kind, std::string_view key) {
  _read->Bind(1, kind);
  _read->Bind(2, key);
  const auto row = _read->StepAsRow();
  _read->Reset();
  if (!row) return std::nullopt;
  return std::get<std::string>((*row)[0]);
}

void Store::Write(std::string_view kind, std::string_view key, const std::string& text) {
  _write->Bind(1, kind);
  _write->Bind(2, key);
  _write->Bind(3, std::string_view(text));
  _write->Step();
  _write->Reset();
}

void Store::Change::Keep() {
  _store.Run("COMMIT");
  _kept = true;
}

Store::Change::~Change() {
  if (!_kept) Engine::Guarded([&] { _store.Run("ROLLBACK"); });
}

}  // namespace Sandbox
