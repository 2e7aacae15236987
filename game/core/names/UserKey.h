#pragma once
#include <string>
#include <string_view>

namespace Halvo {

// Users of an area are identified by "user-" and the player code. The server sends only the code.
inline constexpr std::string_view USER_KEY = "user-";
inline std::string ToUserKey(const std::string& userCode) { return std::string(USER_KEY) + userCode; }
inline std::string ToUserCode(std::string key) {
  if (key.starts_with(USER_KEY)) key.erase(0, USER_KEY.size());
  return key;
}

}  // namespace Halvo
