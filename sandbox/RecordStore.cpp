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
using TobuKit::Sqlite3::Sqlite3Statement;
namespace Files = Engine::Files;

const std::string& Text(const Sqlite3Row& row, size_t column) { return std::get<std::string>(row[column]); }

std::string BackupPath(const std::string& file) { return file + ".good"; }
std::string TemporaryPath(const std::string& file) { return file + ".new"; }
std::string RestoredPath(const std::string& file) { return file + ".mended"; }

/// Resets a statement after its use. Reset() repeats the error of a failed step, which must not reach the next use.
class StatementUse {
 public:
  explicit StatementUse(Sqlite3Statement& statement) : _statement(statement) {}
  ~StatementUse() {
    try {
      _statement.Reset();
    } catch (const Sqlite3Exception&) {}
  }

 private:
  Sqlite3Statement& _statement;
};

bool IsRecord(const std::string& text) {
  const Engine::JsonRef json = Engine::Json::Parse(text);
  return json && json->GetKind() == Engine::Json::Kind::Map;
}

/// Returns whether a database is undamaged. Opening a database may change it, so this is only called for copies.
bool IsUndamaged(const std::string& file) {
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

/// Calls `call` for a database file and its write-ahead log, which holds the latest changes.
void ForFileAndLog(const std::string& from, const std::string& to,
                   void (*call)(const std::string&, const std::string&)) {
  for (const char* part : {"", "-wal"}) {
    Files::Remove(to + part);
    if (Files::Exists(from + part)) call(from + part, to + part);
  }
}

/// Removes a database with its journals: SQLite would apply a leftover journal to the next file of that name.
void RemoveDatabase(const std::string& file) {
  for (const char* part : {"", "-wal", "-shm", "-journal"}) Files::Remove(file + part);
}

void CopyFile(const std::string& from, const std::string& to) { Files::Write(to, Files::ReadOrThrow(from).value()); }

/// Replaces the backup by this copy.
void ReplaceBackup(const std::string& copy, const std::string& file) {
  if (!Files::Size(BackupPath(file))) Files::Remove(BackupPath(file));  // removes what isn't a file, such as a folder
  Files::Move(copy, BackupPath(file));
}

/// Returns false if the file is damaged. Then a copy of it is left for Rescue(). Otherwise that copy becomes the new
/// backup.
bool CheckDatabase(const std::string& file) {
  const std::string copy = TemporaryPath(file);
  RemoveDatabase(copy);
  if (!Files::Exists(file) && Files::Exists(RestoredPath(file))) Files::Move(RestoredPath(file), file);
  if (!Files::Exists(file) && !Files::Exists(BackupPath(file))) return true;  // this is the first start
  if (!Files::Size(file + "-shm")) Files::Remove(file + "-shm");  // removes what isn't a file, such as a folder
  try {
    ForFileAndLog(file, copy, CopyFile);
  } catch (const Engine::FileError& e) {
    if (e.DiskFull) {
      Engine::Log::Error("the disk is full: no room for a backup of the players. Free some space");
      RemoveDatabase(copy);
      return true;
    }
    Engine::Log::Error(e.what());
    return false;
  }
  if (!IsUndamaged(copy)) return false;
  ReplaceBackup(copy, file);
  RemoveDatabase(copy);
  return true;
}

/// Replaces the backup by a new one. The checkpoint before moves all changes from the log into the file, so that the
/// file is never older than its backup, even if the log gets lost.
void WriteBackup(const std::string& file) {
  const std::string copy = TemporaryPath(file);
  try {
    RemoveDatabase(copy);
    auto database = Sqlite3Database::Open(file);
    database.Prepare("PRAGMA busy_timeout = 2000").StepAsRow();
    database.Prepare("PRAGMA wal_checkpoint(TRUNCATE)").StepAsRow();
    auto write = database.Prepare("VACUUM INTO ?");
    write.Bind(1, copy);
    write.Step();
    if (!IsUndamaged(copy)) throw std::runtime_error("some records can't be read");
    ReplaceBackup(copy, file);
  } catch (const std::exception& e) {
    Engine::Log::WriteThrottled(Engine::LogLevel::Warning, "the players' backup has failed: " + std::string(e.what()));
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
    if (CheckDatabase(_file)) Open();
    else Restore();
  } catch (const Sqlite3Exception& e) {
    throw std::runtime_error(_file + ": " + e.what());
  }
}

/// Replaces a damaged file. It keeps its place until the new one is complete, since the program may be killed at any
/// moment.
void RecordStore::Restore() {
  const std::string restored = RestoredPath(_file), damaged = TemporaryPath(_file);
  const bool hasCopy = IsUndamaged(BackupPath(_file));
  Engine::Log::Error(_file + " is damaged. It is renamed and replaced by everything that can still be read of it" +
                     (hasCopy ? ", and by the last backup for the rest" : ""));
  RemoveDatabase(restored);
  if (hasCopy) CopyFile(BackupPath(_file), restored);
  {
    RecordStore store(restored);
    if (Files::Exists(damaged)) store.Rescue(damaged);
    store._isBackedUp = true;
  }
  Files::Remove(BackupPath(restored));
  ForFileAndLog(_file, _file + ".damaged", Files::Move);
  RemoveDatabase(_file);
  Files::Move(restored, _file);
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
  if (_backupThread.joinable()) _backupThread.join();
  if (!_isBackedUp) WriteBackup(_file);
}

void RecordStore::Backup() {
  if (_isBackedUp || _isBackupRunning) return;
  _isBackedUp = _isBackupRunning = true;
  _backupThread = std::jthread([this] {
    WriteBackup(_file);
    _isBackupRunning = false;
  });
}

/// Copies all readable records from a damaged file. It is read from both ends, because reading stops at the damage.
void RecordStore::Rescue(const std::string& damaged) {
  Batch change(*this);
  for (const char* sql : {"SELECT kind, key, data FROM records ORDER BY kind, key",
                          "SELECT kind, key, data FROM records ORDER BY kind DESC, key DESC"}) {
    try {
      auto database = Sqlite3Database::Open(damaged);
      database.Prepare("PRAGMA writable_schema = ON").StepAsRow();  // lets SQLite read a file whose end is missing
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
  const StatementUse use(*_read);
  _read->Bind(1, kind);
  _read->Bind(2, key);
  const auto row = _read->StepAsRow();
  if (!row) return std::nullopt;
  return Text(*row, 0);
}

void RecordStore::Write(std::string_view kind, std::string_view key, std::string_view text) {
  _isBackedUp = false;
  const StatementUse use(*_write);
  _write->Bind(1, kind);
  _write->Bind(2, key);
  _write->Bind(3, text);
  _write->Step();
}

std::vector<std::string> RecordStore::KeysOf(std::string_view kind) {
  auto read = _database->Prepare("SELECT key FROM records WHERE kind = ? ORDER BY key");
  read.Bind(1, kind);
  std::vector<std::string> keys;
  while (const auto row = read.StepAsRow()) keys.push_back(Text(*row, 0));
  return keys;
}

void RecordStore::MarkDamaged(std::string_view kind, std::string_view key, const std::string& why) {
  Engine::Log::Error("a damaged " + std::string(kind) + " record is ignored: " + why);
  auto move = _database->Prepare("UPDATE OR REPLACE records SET kind = 'damaged ' || kind WHERE kind = ? AND key = ?");
  move.Bind(1, kind);
  move.Bind(2, key);
  move.Step();
}

void RecordStore::Batch::Commit() {
  _store.Run("COMMIT");
  _isCommitted = true;
}

RecordStore::Batch::~Batch() {
  if (!_isCommitted) Engine::CatchAndLog([&] { _store.Run("ROLLBACK"); });
}

}  // namespace Sandbox
