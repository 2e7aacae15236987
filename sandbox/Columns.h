#pragma once
// Finds columns in the world's tables that no record describes.
#include <map>

#include "engine/data/JsonSerialization.h"

namespace Sandbox {

/// Names of the columns that an object in the tables may have, and those of nested objects. If there are no names, any
/// column is allowed.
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

  /// Returns the columns of all records that are read from the tables.
  static Columns& Known();
};
template <class T> inline const bool COLUMNS_ARE_KNOWN = (Columns::Known().Add(T()), true);

/// Returns the errors in a file of tables, each with its row: unknown columns, unknown kinds of quests, tasks that
/// nothing counts, and chapters of the story without a cover.
std::vector<std::string> FaultsOf(std::string_view file, const Engine::Json& tables);

}  // namespace Sandbox
