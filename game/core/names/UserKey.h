#pragma once
#include <string>
#include <string_view>

namespace Halvo {

// A place knows its players by "user-" and their code. The server leaves the first part out.
inline constexpr std::string_view USER_KEY = "user-";
inline std::string ToUserKey(const std::string& userCode) { return std::string(USER_KEY) + userCode; }
inline std::string ToUserCode(std::string key) {
  if (key.starts_with(USER_KEY)) key.erase(0, USER_KEY.size());
  return key;
}

}  // namespace Halvo
