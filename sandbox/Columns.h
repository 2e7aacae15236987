#pragma once
// Which columns the world's tables may have: those that the rows describe.
#include <map>

#include "engine/data/JsonSerialization.h"

namespace Sandbox {

/// What a map in the tables may hold, by name. Without any names it may hold anything.
struct Columns {
  std::map<std::string, Columns, std::less<>> Inner;

  template <class T> void Add(const T&) {}
  template <class T> void Add(const std::vector<T>&) { Add(T()); }
  template <Engine::Described T> void Add(const T&) {
    const auto add = [this](std::string_view name, auto& field, const auto&...) {
      Inner[std::string(name)].Add(field);
    };
    T().Describe(add);
  }

  /// Of all records that are read from the tables.
  static Columns& Known();
};
template <class T> inline const bool COLUMNS_ARE_KNOWN = (Columns::Known().Add(T()), true);

/// What is wrong with a file of tables, each with its row: columns that nobody reads, quests of no known kind, tasks
/// that nothing counts, and chapters of the story without a cover.
std::vector<std::string> FaultsOf(std::string_view file, const Engine::Json& tables);

}  // namespace Sandbox
