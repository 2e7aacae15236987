#pragma once
#include "sandbox/records/Garden.h"

namespace Sandbox {

/// Slots for saved copies of looks or gardens. The last ones must be bought first.
template <class T> struct Slots {
  struct Slot {
    std::string Title;
    std::shared_ptr<T> Copy;
    bool IsBought = false;

    void Describe(auto& field) { FIELDS(field, Title, Copy, IsBought); }
  };
  OrderedMap<Slot> List;  // slots by number, from 1

  void Describe(auto& field) { FIELDS(field, List); }

  static constexpr int32_t COUNT = 5, FREE = 3;
  bool IsOpen(int32_t number) const {
    const Slot* const slot = List.Find(std::to_string(number));
    return number >= 1 && number <= COUNT && (number <= FREE || (slot && slot->IsBought));
  }
  const Slot* Find(int32_t number) const { return List.Find(std::to_string(number)); }
  Slot& At(int32_t number) { return List[std::to_string(number)]; }
};

struct Layout {
  Garden Land;
  OrderedMap<std::string> Soils;  // soil codes by cell

  void Describe(auto& field) { FIELDS(field, Land, Soils); }
};
struct Designs : Slots<Layout> {
  static constexpr std::string_view KIND = "designs";
  static constexpr int32_t GEMS = 10;
};
struct Outfits : Slots<BodyData> {
  static constexpr std::string_view KIND = "outfits";
  static constexpr int32_t GEMS = 5;
};

}  // namespace Sandbox
