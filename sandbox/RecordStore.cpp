#include "sandbox/RecordStore.h"

#include "engine/base/DuplicateNameError.h"
#include "engine/base/Files.h"
#include "engine/base/Ownership.h"
#include "engine/data/Json.h"
#include "engine/scene/Node.h"

namespace Sandbox {
namespace {

using TobuKit::Sqlite3::Sqlite3Database;
using TobuKit::Sqlite3::Sqlite3Exception;
using TobuKit::Sqlite3::Sqlite3Row;
namespace Files = Engine::Files;

const std::string& Text(const Sqlite3Row& row, size_t column) { return std::get<std::string>(row[column]); }

std::string GoodCopy(const std::string& file) { return file + ".good"; }
std::string NewCopy(const std::string& file) { return file + ".new"; }
std::string Mended(const std::string& file) { return file + ".mended"; }

bool IsRecord(const std::string& text) {
  const Engine::JsonRef json = Engine::Json::Parse(text);
  return json && json->GetKind() == Engine::Json::Kind::Map;
}

/// Looking at a file may change it, so this is for copies.
bool IsWhole(const std::string& file) {
  if (Files::Size(file).value_or(0) == 0) return false;
  try {
    auto database = Sqlite3Database::Open(file);
    const auto verdict = database.Prepare("PRAGMA quick_check(1)").StepAsRow();
    if (!verdict || Text(*verdict, 0) != "ok") return false;
    auto records = database.Prepare("SELECT data FROM records WHERE kind NOT LIKE 'damaged %'");
    while (const auto row = records.StepAsRow()) {
      if (!IsRecord(Text(*row, 0))) return false;
    }
    return true;
  } catch (const std::exception&) {
    return false;
  }
}

/// With the log, since what was written last is only there.
void ForBoth(const std::string& from, const std::string& to, void (*call)(const std::string&, const std::string&)) {
  for (const char* part : {"", "-wal"}) {
    Files::Remove(to + part);
    if (Files::Exists(from + part)) call(from + part, to + part);
  }
}

/// Also what a sudden end has left half done, else it would be taken back in the next file of that name.
void RemoveDatabase(const std::string& file) {
  for (const char* part : {"", "-wal", "-shm", "-journal"}) Files::Remove(file + part);
}

void CopyFile(const std::string& from, const std::string& to) { Files::Write(to, Files::ReadOrThrow(from).value()); }

/// This is the good copy from now on.
void Adopt(const std::string& copy, const std::string& file) {
  if (!Files::Size(GoodCopy(file))) Files::Remove(GoodCopy(file));  // no file
  Files::Move(copy, GoodCopy(file));
}

/// False if it is damaged. Then its copy is left for what can still be read of it.
bool Check(const std::string& file) {
  const std::string copy = NewCopy(file);
  RemoveDatabase(copy);
  if (!Files::Exists(file) && Files::Exists(Mended(file))) Files::Move(Mended(file), file);
  if (!Files::Exists(file) && !Files::Exists(GoodCopy(file))) return true;  // the first start
  if (!Files::Size(file + "-shm")) Files::Remove(file + "-shm");            // no file
  try {
    ForBoth(file, copy, CopyFile);
  } catch (const Engine::FileError& e) {
    if (e.DiskFull) {
      Engine::Log::Error("the disk is full: there is no room for a copy of the players. Make some");
      RemoveDatabase(copy);
      return true;
    }
    Engine::Log::Error(e.what());
    return false;
  }
  if (!IsWhole(copy)) return false;
  Adopt(copy, file);
  RemoveDatabase(copy);
  return true;
}

/// Writes a new copy and puts it into the old one's place. All that it holds is in the file itself then, not only in
/// the log: whatever happens to that, the file is never older than its copy.
void MakeCopy(const std::string& file) {
  const std::string copy = NewCopy(file);
  try {
    RemoveDatabase(copy);
    auto database = Sqlite3Database::Open(file);
    database.Prepare("PRAGMA busy_timeout = 2000").StepAsRow();
    database.Prepare("PRAGMA wal_checkpoint(TRUNCATE)").StepAsRow();
    auto write = database.Prepare("VACUUM INTO ?");
    write.Bind(1, copy);
    write.Step();
    if (!IsWhole(copy)) throw std::runtime_error("some of them cannot be read");
    Adopt(copy, file);
  } catch (const std::exception& e) {
    Engine::Log::WriteThrottled(Engine::LogLevel::Warning, "the players have no new copy: " + std::string(e.what()));
    Engine::CatchAndLog([&] { RemoveDatabase(copy); });
  }
}

}  // namespace

std::string_view RecordStore::RegisterKind(std::string_view kind, const std::type_info& type) {
  static std::map<std::string_view, const std::type_info*> types;
  const std::type_info& first = *types.try_emplace(kind, &type).first->second;
  if (first != type) throw Engine::DuplicateNameError("records", kind, Engine::TypeName(first), Engine::TypeName(type));
  return kind;
}

RecordStore::RecordStore(std::string file) : _file(std::move(file)) {
  try {
    if (Check(_file)) Open();
    else Restore();
  } catch (const Sqlite3Exception& e) {
    throw std::runtime_error(_file + ": " + e.what());
  }
}

/// The damaged file stays where it is until the new one is complete: this, too, may end at any moment.
void RecordStore::Restore() {
  const std::string mended = Mended(_file), damaged = NewCopy(_file);
  const bool hasCopy = IsWhole(GoodCopy(_file));
  Engine::Log::Error(_file + " is damaged. It stays beside the new one, which gets what can be read of it" +
                     (hasCopy ? ", and all else from the last good copy" : ""));
  RemoveDatabase(mended);
  if (hasCopy) CopyFile(GoodCopy(_file), mended);
  {
    RecordStore store(mended);
    if (Files::Exists(damaged)) store.Rescue(damaged);
    store._isCopied = true;
  }
  Files::Remove(GoodCopy(mended));
  ForBoth(_file, _file + ".damaged", Files::Move);
  RemoveDatabase(_file);
  Files::Move(mended, _file);
  RemoveDatabase(damaged);
  Open();
}

void RecordStore::Open() {
  _database = Sqlite3Database::Open(_file);
  for (const char* sql : {"PRAGMA journal_mode = WAL", "PRAGMA synchronous = NORMAL", "PRAGMA busy_timeout = 2000",
                          "CREATE TABLE IF NOT EXISTS records (kind TEXT, key TEXT, data TEXT NOT NULL, "
                          "PRIMARY KEY (kind, key)) WITHOUT ROWID"}) {
    Run(sql);
  }
  _read = _database->Prepare("SELECT data FROM records WHERE kind = ? AND key = ?");
  _write = _database->Prepare("INSERT OR REPLACE INTO records VALUES (?, ?, ?)");
}

RecordStore::~RecordStore() {
  if (_copying.joinable()) _copying.join();
  if (!_isCopied) MakeCopy(_file);
}

void RecordStore::Backup() {
  if (_isCopied || _isCopying) return;
  _isCopied = _isCopying = true;
  _copying = std::jthread([this] {
    MakeCopy(_file);
    _isCopying = false;
  });
}

/// Reads from both ends towards the damage.
void RecordStore::Rescue(const std::string& damaged) {
  Batch change(*this);
  for (const char* sql : {"SELECT kind, key, data FROM records ORDER BY kind, key",
                          "SELECT kind, key, data FROM records ORDER BY kind DESC, key DESC"}) {
    try {
      auto database = Sqlite3Database::Open(damaged);
      database.Prepare("PRAGMA writable_schema = ON").StepAsRow();  // reads a file whose end is missing as well
      auto rows = database.Prepare(sql);
      while (const auto row = rows.StepAsRow()) {
        if (IsRecord(Text(*row, 2))) Write(Text(*row, 0), Text(*row, 1), Text(*row, 2));
      }
    } catch (const std::exception& e) {
      Engine::Log::Warning(damaged + ": " + e.what());
    }
  }
  change.Commit();
}

void RecordStore::Run(std::string_view sql) {
  auto statement = _database->Prepare(sql);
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
  _isCopied = false;
  _write->Reset();
  _write->Bind(1, kind);
  _write->Bind(2, key);
  _write->Bind(3, text);
  _write->Step();
  _write->Reset();
}

std::vector<std::string> RecordStore::KeysOf(std::string_view kind) {
  auto read = _database->Prepare("SELECT key FROM records WHERE kind = ? ORDER BY key");
  read.Bind(1, kind);
  std::vector<std::string> keys;
  while (const auto row = read.StepAsRow()) keys.push_back(Text(*row, 0));
  return keys;
}

void RecordStore::PutAside(std::string_view kind, std::string_view key, const std::string& why) {
  Engine::Log::Error("a damaged " + std::string(kind) + " is put aside: " + why);
  auto move = _database->Prepare("UPDATE OR REPLACE records SET kind = 'damaged ' || kind WHERE kind = ? AND key = ?");
  move.Bind(1, kind);
  move.Bind(2, key);
  move.Step();
}

void RecordStore::Batch::Commit() {
  _store.Run("COMMIT");
  _kept = true;
}

RecordStore::Batch::~Batch() {
  if (!_kept) Engine::CatchAndLog([&] { _store.Run("ROLLBACK"); });
}

}  // namespace Sandbox
