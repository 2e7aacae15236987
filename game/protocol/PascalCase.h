#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace Halvo {

/// Splits a name in PascalCase, such as "UserCheck", into its words.
inline std::vector<std::string> SplitPascalCase(std::string_view name) {
  std::vector<std::string> words;
  for (const char c : name) {
    if (words.empty() || (c >= 'A' && c <= 'Z')) words.emplace_back();
    words.back() += c;
  }
  return words;
}

}  // namespace Halvo
