#include "sandbox/RecordStore.h"

#include <filesystem>

#include "engine/base/Files.h"
#include "engine/base/Life.h"
#include "engine/data/Json.h"

namespace Sandbox {
namespace {

using TobuKit::Sqlite3::Sqlite3Database;
using TobuKit::Sqlite3::Sqlite3Exception;
using TobuKit::Sqlite3::Sqlite3Row;
namespace Files = Engine::Files;

const std::string& Text(const Sqlite3Row& row, size_t column) { return std::get<std::string>(row[column]); }

bool IsDamaged(const std::string& file) {
  try {
    auto database = Sqlite3Database::Open(file);
    const auto verdict = database.Prepare("PRAGMA quick_check(1)").StepAsRow();
    return verdict && Text(*verdict, 0) != "ok";
  } catch (const Sqlite3Exception& e) {
    return (e.Code & 0xFF) == SQLITE_NOTADB || (e.Code & 0xFF) == SQLITE_CORRUPT;
  }
}

/// With the log, since what was written last is only there.
void ForBoth(const std::string& from, const std::string& to, void (*call)(const std::string&, const std::string&)) {
  for (const char* part : {"", "-wal"}) {
    Files::Remove(to + part);
    if (Files::Exists(from + part)) call(from + part, to + part);
  }
}

void RemoveDatabase(const std::string& file) {
  for (const char* part : {"", "-wal", "-shm"}) Files::Remove(file + part);
}

std::string CopyOf(const std::string& file) { return file + ".copy"; }

/// Nobody can play with a damaged file, but somebody may mend it. Looking for damage changes a file, so that is done to
/// a copy. It is left for what can still be read of it.
const std::string& PutAsideIfDamaged(const std::string& file) {
  RemoveDatabase(CopyOf(file));
  if (!Files::Exists(file)) return file;
  ForBoth(file, CopyOf(file), [](auto& from, auto& to) { std::filesystem::copy_file(from, to); });
  if (!IsDamaged(CopyOf(file))) {
    RemoveDatabase(CopyOf(file));
    return file;
  }
  Engine::Log::Error(file + " is damaged. It stays beside the new one, which gets what can be read of it.");
  ForBoth(file, file + ".damaged", Files::Move);
  RemoveDatabase(file);
  return file;
}

}  // namespace

RecordStore::RecordStore(const std::string& file) try : _database(Sqlite3Database::Open(PutAsideIfDamaged(file))) {
  for (const char* sql : {"PRAGMA journal_mode = WAL", "PRAGMA synchronous = NORMAL", "PRAGMA busy_timeout = 2000",
                          "CREATE TABLE IF NOT EXISTS records (kind TEXT, key TEXT, data TEXT NOT NULL, "
                          "PRIMARY KEY (kind, key)) WITHOUT ROWID"}) {
    Run(sql);
  }
  _read = _database.Prepare("SELECT data FROM records WHERE kind = ? AND key = ?");
  _write = _database.Prepare("INSERT OR REPLACE INTO records VALUES (?, ?, ?)");
  if (Files::Exists(CopyOf(file))) Rescue(CopyOf(file));
  RemoveDatabase(CopyOf(file));
} catch (const Sqlite3Exception& e) {
  throw std::runtime_error(file + ": " + e.what());
}

/// Reads from both ends towards the damage.
void RecordStore::Rescue(const std::string& damaged) {
  Change change(*this);
  for (const char* sql : {"SELECT kind, key, data FROM records ORDER BY kind, key",
                          "SELECT kind, key, data FROM records ORDER BY kind DESC, key DESC"}) {
    try {
      auto database = Sqlite3Database::Open(damaged);
      database.Prepare("PRAGMA writable_schema = ON").StepAsRow();  // reads a file whose end is missing as well
      auto rows = database.Prepare(sql);
      while (const auto row = rows.StepAsRow()) {
        if (Engine::Json::Parse(Text(*row, 2))) Write(Text(*row, 0), Text(*row, 1), Text(*row, 2));
      }
    } catch (const std::exception& e) {
      Engine::Log::Warning(damaged + ": " + e.what());
    }
  }
  change.Keep();
}

void RecordStore::Run(std::string_view sql) {
  auto statement = _database.Prepare(sql);
  while (statement.StepAsRow()) {}
}

std::optional<std::string> RecordStore::Read(std::string_view kind, std::string_view key) {
  _read->Reset();
  _read->Bind(1, kind);
  _read->Bind(2, key);
  const auto row = _read->StepAsRow();
  _read->Reset();
  if (!row) return std::nullopt;
  return Text(*row, 0);
}

void RecordStore::Write(std::string_view kind, std::string_view key, std::string_view text) {
  _write->Reset();
  _write->Bind(1, kind);
  _write->Bind(2, key);
  _write->Bind(3, text);
  _write->Step();
  _write->Reset();
}

std::vector<std::string> RecordStore::KeysOf(std::string_view kind) {
  auto read = _database.Prepare("SELECT key FROM records WHERE kind = ? ORDER BY key");
  read.Bind(1, kind);
  std::vector<std::string> keys;
  while (const auto row = read.StepAsRow()) keys.push_back(Text(*row, 0));
  return keys;
}

void RecordStore::PutAside(std::string_view kind, std::string_view key, const std::string& why) {
  Engine::Log::Error("a damaged " + std::string(kind) + " is put aside: " + why);
  auto move = _database.Prepare("UPDATE OR REPLACE records SET kind = 'damaged ' || kind WHERE kind = ? AND key = ?");
  move.Bind(1, kind);
  move.Bind(2, key);
  move.Step();
}

void RecordStore::Change::Keep() {
  _store.Run("COMMIT");
  _kept = true;
}

RecordStore::Change::~Change() {
  if (!_kept) Engine::Guarded([&] { _store.Run("ROLLBACK"); });
}

}  // namespace Sandbox
