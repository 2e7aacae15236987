#pragma once
#include "engine/data/Described.h"
#include "game/foundation/sqlite/Sqlite3.h"

namespace Sandbox {

/// Records by kind and key, in one file. T::KIND names the kind. A damaged file is put aside.
class Store {
 public:
  explicit Store(const std::string& file);

  template <class T> std::optional<T> Find(std::string_view key) {
    const auto text = Read(T::KIND, key);
    if (!text) return std::nullopt;
    try {
      return Engine::FromJson<T>(*text);
    } catch (const Engine::JsonError& e) {
      throw std::runtime_error("a damaged " + std::string(T::KIND) + ": " + e.what());
    }
  }
  template <class T> void Put(std::string_view key, const T& record) { Write(T::KIND, key, Engine::ToJson(record)); }

  /// All that is put in while this lives counts when it is kept, and else not at all.
  class Change {
   public:
    explicit Change(Store& store) : _store(store) { _store.Run("BEGIN IMMEDIATE"); }
    ~Change();
    void Keep();

   private:
    Store& _store;
    bool _kept = false;
  };

 private:
  std::optional<std::string> Read(std::string_view kind, std::string_view key);
  void Write(std::string_view kind, std::string_view key, const std::string& text);
  void Run(std::string_view sql);

  TobuKit::Sqlite3::Sqlite3Database _database;
};

}  // namespace Sandbox
