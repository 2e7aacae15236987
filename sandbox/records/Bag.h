#pragma once
#include "game/core/records/SharedData.h"

namespace Sandbox {

using namespace Halvo;

/// Things that are used up.
struct Bag {
  static constexpr std::string_view KIND = "bag";
  /// In the list, a stack that has expired has this behind its code.
  static constexpr std::string_view EXPIRED = ":expired";

  struct Stack {
    std::string Code;
    int32_t Count = 0;
    int64_t Time = 0;            // when the first came
    std::optional<int64_t> End;  // when it expires

    void Describe(auto& field) { FIELDS(field, Code, Count, Time, End); }
    bool IsExpired(int64_t now) const { return End && *End <= now; }
  };
  std::vector<Stack> Stacks;

  void Describe(auto& field) { FIELDS(field, Stacks); }

  /// Those that can still be used.
  int32_t Count(std::string_view code, int64_t now) const;
  void Add(std::string_view code, int32_t count, int64_t now);
  /// Those that expire first go first. Refuses if there are fewer.
  void Take(std::string_view code, int32_t count, int64_t now);
  /// Only what has expired, also if the list was looked at before, when it counted with others.
  void ThrowAway(std::string_view code, int32_t count, int64_t now);
};

}  // namespace Sandbox

COMPILED_JSON(Sandbox::Bag)
