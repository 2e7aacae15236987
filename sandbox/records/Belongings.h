#pragma once
#include "game/core/records/ResponseData.h"
#include "sandbox/Count.h"

namespace Sandbox {

using namespace Halvo;

/// Permanent things of a player: how many of each, and how many of those are in the storage.
struct Belongings {
  struct Entry {
    int32_t Count = 0, Storage = 0;
    int64_t Time = 0;      // when the first piece was received
    int64_t Favorite = 0;  // when the thing became a favourite; 0: it isn't one

    void Describe(auto& field) { FIELDS(field, Count, Storage, Time, Favorite); }
    int32_t Available() const { return Count - Storage; }
  };
  OrderedMap<Entry> List;  // entries by code

  void Describe(auto& field) { FIELDS(field, List); }

  int32_t AtHand(std::string_view code) const {
    const Entry* const kept = List.Find(code);
    return kept ? kept->Available() : 0;
  }
  void Add(std::string_view code, int32_t count, int64_t now) {
    Entry& kept = List[code];
    if (kept.Count == 0) kept.Time = now;
    AddClamped(kept.Count, count);
  }
};

struct Wardrobe : Belongings {
  static constexpr std::string_view KIND = "wardrobe";
};
/// Furniture, soils and sceneries, including those that stand in the garden.
struct Stock : Belongings {
  static constexpr std::string_view KIND = "stock";
};

}  // namespace Sandbox

COMPILED_JSON(Sandbox::Wardrobe)
COMPILED_JSON(Sandbox::Stock)
