#pragma once
#include <atomic>
#include <thread>

#include "engine/base/Log.h"
#include "engine/data/JsonSerialization.h"
#include "game/foundation/sqlite/Sqlite3.h"

namespace Sandbox {

/// Saves records by kind and key, as JSON in an SQLite file. T::KIND names the kind of type T.
///
/// A backup lies beside the file. If the file is damaged, it is renamed, and a new one is made from the backup and
/// everything that can still be read of the damaged file. A damaged record is renamed, too, and counts as missing.
class RecordStore {
 public:
  explicit RecordStore(std::string file);
  ~RecordStore();

  /// Updates the backup on another thread, unless nothing has changed or a backup is already running.
  void Backup();

  template <class T> std::optional<T> Find(std::string_view key) {
    const auto text = Read(KIND_OF<T>, key);
    if (!text) return std::nullopt;
    try {
      return Engine::FromJson<T>(*text);
    } catch (const Engine::JsonError& e) {
      MarkDamaged(KIND_OF<T>, key, e.what());
      return std::nullopt;
    }
  }
  template <class T> bool Has(std::string_view key) { return Read(KIND_OF<T>, key).has_value(); }
  template <class T> void Put(std::string_view key, const T& record) { Write(KIND_OF<T>, key, Engine::ToJson(record)); }
  template <class T> std::vector<std::string> Keys() { return KeysOf(KIND_OF<T>); }

  /// Binds a kind to a type. Throws a DuplicateNameError if it is already bound to another type.
  static std::string_view RegisterKind(std::string_view kind, const std::type_info& type);

  /// Database transaction: everything that is written while it exists is saved by Commit(), or rolled back by the
  /// destructor.
  class Batch {
   public:
    explicit Batch(RecordStore& store) : _store(store) { _store.Run("BEGIN IMMEDIATE"); }
    ~Batch();
    void Commit();

   private:
    RecordStore& _store;
    bool _isCommitted = false;
  };

 private:
  /// Registered before main() begins, for all types that are used with a store.
  template <class T> static inline const std::string_view KIND_OF = RegisterKind(T::KIND, typeid(T));

  std::optional<std::string> Read(std::string_view kind, std::string_view key);
  void Write(std::string_view kind, std::string_view key, std::string_view text);
  std::vector<std::string> KeysOf(std::string_view kind);
  void MarkDamaged(std::string_view kind, std::string_view key, const std::string& why);
  void Rescue(const std::string& damaged);
  void Open();
  void Restore();
  void Run(std::string_view sql);

  const std::string _file;
  std::optional<TobuKit::Sqlite3::Sqlite3Database> _database;
  std::optional<TobuKit::Sqlite3::Sqlite3Statement> _read, _write;
  bool _isBackedUp = true;
  std::atomic<bool> _isBackupRunning = false;
  std::jthread _backupThread;
};

}  // namespace Sandbox
