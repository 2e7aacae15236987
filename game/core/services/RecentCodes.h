#pragma once
#include <vector>

#include "game/core/services/LocalPreferences.h"

namespace Halvo {

/// Codes of the items that the player has used recently on this device, newest first.
class RecentCodes {
 public:
  static std::vector<std::string> Read(const PreferenceKey<std::string>& key, size_t most);
  static void Add(const PreferenceKey<std::string>& key, const std::string& code, size_t most);
};

}  // namespace Halvo
