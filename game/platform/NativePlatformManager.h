#pragma once
#include <optional>

#include "game/core/Halvo.h"
#include "game/foundation/qnkit/ComponentSingleton.h"

namespace Halvo {

/// The game's one entry to the services of the device.
class NativePlatformManager final : public QNKit::ComponentSingleton<NativePlatformManager> {
 public:
  std::string GetAppVersion() const;
  /// Of the storage for downloads, in megabytes. None if nobody can tell.
  std::optional<int64_t> GetDiscFreeSpaceMB() const;
};

}  // namespace Halvo
