#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace Sandbox {

/// What a gacha holds, and how likely one draw brings each of it.
class Prizes {
 public:
  struct Prize {
    std::string Code, Rarity;
    double Chance = 0;   // of 1
    double Ensured = 0;  // the same when a rarity is guaranteed
  };

  Prizes() = default;
  /// The guaranteed rarity, or a better one, comes for certain in draws that are ensured. Empty: there are none.
  Prizes(std::string_view gacha, std::string_view ensured);

  const std::vector<Prize>& List() const { return _prizes; }
  const Prize& Draw(bool isEnsured = false) const;

 private:
  std::vector<Prize> _prizes;
};

}  // namespace Sandbox
