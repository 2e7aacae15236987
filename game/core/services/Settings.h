#pragma once
#include <string>
#include <string_view>

#include "game/core/Halvo.h"

namespace Halvo {

/// Settings that differ between builds and machines: hosts, keys and addresses.
///
/// The defaults are in assets/settings.json. A file on the machine, such as the one that the local server writes,
/// overrides them.
class Settings {
 public:
  static std::string Text(std::string_view key);
  /// Reads the defaults, then `file` if it isn't empty. Throws std::runtime_error if that file is missing or invalid.
  static void Load(const std::string& file = {});
  static void Set(std::string_view key, std::string value);
};

}  // namespace Halvo
