#pragma once
#include <string>
#include <string_view>

#include "game/core/Halvo.h"

namespace Halvo {

/// What differs from build to build and from machine to machine: hosts, keys, addresses.
///
/// The defaults ship as assets/settings.json. A file of the machine goes over them; the local server writes one.
class Settings {
 public:
  static std::string Text(std::string_view key);
  /// Reads the defaults and then, if one is named, the machine's own file.
  static void Load(const std::string& file = {});
  static void Set(std::string_view key, std::string value);
};

}  // namespace Halvo
