#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace Sandbox {

/// Prizes of a gacha with their probabilities.
///
/// `sure` is a guaranteed rarity: the draw then brings that one or a better one. Empty if nothing is guaranteed.
class Prizes {
 public:
  struct Prize {
    std::string Code, Rarity;
    double Share = 0;  // relative weight
  };

  Prizes() = default;
  explicit Prizes(std::string_view gacha);

  const std::vector<Prize>& List() const { return _prizes; }
  /// Returns the probability from 0 to 1.
  double ChanceOf(const Prize& prize, std::string_view sure = {}) const;
  const Prize& Draw(std::string_view sure = {}) const;

  static bool IsRarity(std::string_view word);
  /// Returns the better one of two rarities. One of them may be empty.
  static std::string_view BetterRarity(std::string_view one, std::string_view other);

 private:
  std::vector<Prize> _prizes;
};

}  // namespace Sandbox
