#pragma once
#include <algorithm>
#include <numeric>
#include <string>
#include <string_view>
#include <vector>

namespace TobuKit {

/// How far two texts are apart, in UTF-16 units.
struct IEditDistance {
  virtual ~IEditDistance() = default;
  virtual int Between(const std::u16string& x, const std::u16string& y) const = 0;
};

/// How many items must be put in, taken out or replaced to make one sequence of the other.
struct LevenshteinDistance final : IEditDistance {
  int Between(const std::u16string& x, const std::u16string& y) const override { return Compute(x, y); }
  template <class X, class Y> int Compute(const X& x, const Y& y) const {
    std::vector<int> row(std::size(y) + 1), next(row.size());
    std::iota(row.begin(), row.end(), 0);
    for (const auto& item : x) {
      next[0] = row[0] + 1;
      for (size_t j = 0; j < std::size(y); ++j) {
        next[j + 1] = std::min({row[j + 1] + 1, next[j] + 1, row[j] + (item == y[j] ? 0 : 1)});
      }
      std::swap(row, next);
    }
    return row.back();
  }
};

namespace FuzzySearch {
/// 1 for the same texts, 0 for wholly different ones. Of two empty texts it is no number.
double CalculateScore(std::string_view x, std::string_view y,
                      const IEditDistance& editDistance = LevenshteinDistance());
/// The words that are more similar than that.
std::vector<std::string> Search(const std::vector<std::string>& words, std::string_view word, double fuzzyness,
                                const IEditDistance& editDistance = LevenshteinDistance());
}  // namespace FuzzySearch

namespace StringExtension {
std::string Quote(std::string_view text, char quote = '"', char escape = '\\');
/// Undoes Quote. A text without quotes around it stays as it is.
std::string Unquote(std::string_view text, char quote = '"', char escape = '\\');
}  // namespace StringExtension

}  // namespace TobuKit
