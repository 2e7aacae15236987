#pragma once
#include "game/core/records/SharedData.h"

namespace Sandbox {

using namespace Halvo;

/// Things that are used up, such as bait or food.
struct Bag {
  static constexpr std::string_view KIND = "bag";
  /// In lists, the codes of expired stacks end with this.
  static constexpr std::string_view EXPIRED = ":expired";

  struct Stack {
    std::string Code;
    int32_t Count = 0;
    int64_t Time = 0;            // when the first piece was received
    std::optional<int64_t> End;  // when the stack expires

    void Describe(auto& field) { FIELDS(field, Code, Count, Time, End); }
    bool IsExpired(int64_t now) const { return End && *End <= now; }
  };
  std::vector<Stack> Stacks;

  void Describe(auto& field) { FIELDS(field, Stacks); }

  /// Returns how many pieces haven't expired.
  int32_t Count(std::string_view code, int64_t now) const;
  void Add(std::string_view code, int32_t count, int64_t now);
  /// Takes away things, beginning with those that expire first. Refuses the command if there aren't enough.
  void Take(std::string_view code, int32_t count, int64_t now);
  /// Throws away expired things only. The client may still list them as usable.
  void ThrowAway(std::string_view code, int32_t count, int64_t now);
};

}  // namespace Sandbox

COMPILED_JSON(Sandbox::Bag)
