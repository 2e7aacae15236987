#include "game/foundation/values/TextExtensions.h"

#include "engine/base/Strings.h"

namespace TobuKit {

double FuzzySearch::CalculateScore(std::string_view x, std::string_view y, const IEditDistance& editDistance) {
  const std::u16string a = Engine::Utf16::From(x), b = Engine::Utf16::From(y);
  return 1 - editDistance.Between(a, b) / double(std::max(a.size(), b.size()));
}

std::vector<std::string> FuzzySearch::Search(const std::vector<std::string>& words, std::string_view word,
                                             double fuzzyness, const IEditDistance& editDistance) {
  std::vector<std::string> found;
  std::ranges::copy_if(words, std::back_inserter(found),
                       [&](const std::string& one) { return CalculateScore(one, word, editDistance) > fuzzyness; });
  return found;
}

std::string StringExtension::Quote(std::string_view text, char quote, char escape) {
  return quote + Engine::Strings::Replace(text, {&quote, 1}, std::string{escape, quote}) + quote;
}

std::string StringExtension::Unquote(std::string_view text, char quote, char escape) {
  if (text.size() < 2 || text.front() != quote || text.back() != quote) return std::string(text);
  return Engine::Strings::Replace(text.substr(1, text.size() - 2), std::string{escape, quote}, {&quote, 1});
}

}  // namespace TobuKit
