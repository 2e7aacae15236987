#pragma once
#include <algorithm>
#include <numeric>
#include <string>
#include <string_view>
#include <vector>

namespace TobuKit {

/// Measures how different two texts are, in UTF-16 units.
struct IEditDistance {
  virtual ~IEditDistance() = default;
  virtual int Between(const std::u16string& x, const std::u16string& y) const = 0;
};

/// Number of items to insert, delete or replace to turn one sequence into the other.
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
/// Returns 1 for equal texts and 0 for completely different ones. NaN if both are empty.
double CalculateScore(std::string_view x, std::string_view y,
                      const IEditDistance& editDistance = LevenshteinDistance());
/// Returns the words whose score is above `fuzzyness`.
std::vector<std::string> Search(const std::vector<std::string>& words, std::string_view word, double fuzzyness,
                                const IEditDistance& editDistance = LevenshteinDistance());
}  // namespace FuzzySearch

namespace StringExtension {
std::string Quote(std::string_view text, char quote = '"', char escape = '\\');
/// Reverts Quote(). Returns a text without quotes unchanged.
std::string Unquote(std::string_view text, char quote = '"', char escape = '\\');
}  // namespace StringExtension

}  // namespace TobuKit
