#pragma once
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Sandbox {

/// What a gacha holds, and how likely one draw brings each of it.
class Prizes {
 public:
  struct Prize {
    std::string Code, Rarity;
    double Chance = 0;   // of 1
    double Ensured = 0;  // the same when a rarity is guaranteed
    double Offered = 0;  // to be one of two
  };

  Prizes() = default;
  /// The guaranteed rarity, or a better one, comes for certain in draws that are ensured. Empty: there are none.
  Prizes(std::string_view gacha, std::string_view ensured);

  const std::vector<Prize>& List() const { return _prizes; }
  const Prize& Draw(bool isEnsured = false) const;
  /// Two to choose from. They differ: there is nothing to choose between two of the same.
  std::pair<const Prize*, const Prize*> DrawTwo() const;

 private:
  std::vector<Prize> _prizes;
};

}  // namespace Sandbox
