#pragma once
#include <atomic>
#include <thread>

#include "engine/base/Log.h"
#include "engine/data/JsonSerialization.h"
#include "game/foundation/sqlite/Sqlite3.h"

namespace Sandbox {

/// Records by kind and key, in one file. T::KIND names the kind.
///
/// Beside it lies its last good copy. A damaged file is put aside; the copy takes its place, with all that can still be
/// read of the damaged one. A damaged record is put aside too, and counts as missing.
class RecordStore {
 public:
  explicit RecordStore(std::string file);
  ~RecordStore();

  /// Brings the copy up to date, beside all else. If nothing has changed, or one is being made, it stays.
  void Backup();

  template <class T> std::optional<T> Find(std::string_view key) {
    const auto text = Read(KIND_OF<T>, key);
    if (!text) return std::nullopt;
    try {
      return Engine::FromJson<T>(*text);
    } catch (const Engine::JsonError& e) {
      PutAside(KIND_OF<T>, key, e.what());
      return std::nullopt;
    }
  }
  template <class T> bool Has(std::string_view key) { return Read(KIND_OF<T>, key).has_value(); }
  template <class T> void Put(std::string_view key, const T& record) { Write(KIND_OF<T>, key, Engine::ToJson(record)); }
  template <class T> std::vector<std::string> Keys() { return KeysOf(KIND_OF<T>); }

  /// From now on that kind is of this type. Throws a NameClash if it is of another one.
  static std::string_view RegisterKind(std::string_view kind, const std::type_info& type);

  /// All that is put in while this lives counts when it is kept, and else not at all.
  class Batch {
   public:
    explicit Batch(RecordStore& store) : _store(store) { _store.Run("BEGIN IMMEDIATE"); }
    ~Batch();
    void Commit();

   private:
    RecordStore& _store;
    bool _kept = false;
  };

 private:
  /// Claimed before the program begins, for all types that it keeps anywhere.
  template <class T> static inline const std::string_view KIND_OF = RegisterKind(T::KIND, typeid(T));

  std::optional<std::string> Read(std::string_view kind, std::string_view key);
  void Write(std::string_view kind, std::string_view key, std::string_view text);
  std::vector<std::string> KeysOf(std::string_view kind);
  void PutAside(std::string_view kind, std::string_view key, const std::string& why);
  void Rescue(const std::string& damaged);
  void Open();
  void Restore();
  void Run(std::string_view sql);

  const std::string _file;
  std::optional<TobuKit::Sqlite3::Sqlite3Database> _database;
  std::optional<TobuKit::Sqlite3::Sqlite3Statement> _read, _write;
  bool _isCopied = true;
  std::atomic<bool> _isCopying = false;
  std::jthread _copying;
};

}  // namespace Sandbox
