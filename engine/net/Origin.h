#pragma once
#include <string_view>

namespace Engine {

/// Returns scheme, host and port of a web address. Secrets for one origin must not be sent to another.
inline std::string_view Origin(std::string_view address) {
  const size_t host = address.find("://");
  return host == address.npos ? address : address.substr(0, address.find_first_of("/?#", host + 3));
}

}  // namespace Engine
