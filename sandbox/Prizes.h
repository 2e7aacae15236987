#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace Sandbox {

/// What a gacha holds, and how likely one draw brings each of it.
///
/// Draws can be sure of a rarity: then they bring it or a better one. An empty word is sure of nothing.
class Prizes {
 public:
  struct Prize {
    std::string Code, Rarity;
    double Share = 0;  // against the others
  };

  Prizes() = default;
  explicit Prizes(std::string_view gacha);

  const std::vector<Prize>& List() const { return _prizes; }
  /// Of 1.
  double ChanceOf(const Prize& prize, std::string_view sure = {}) const;
  const Prize& Draw(std::string_view sure = {}) const;

  static bool IsRarity(std::string_view word);
  /// The better one of two rarities, or the only one.
  static std::string_view BetterRarity(std::string_view one, std::string_view other);

 private:
  std::vector<Prize> _prizes;
};

}  // namespace Sandbox
