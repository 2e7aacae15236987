#pragma once
#include "engine/async/Task.h"
#include "engine/data/Picture.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Where the sheets of avatars come from. What fails throws.
class IAvatarLoader {
 public:
  virtual ~IAvatarLoader() = default;
  /// Of the body, the face or the hair.
  virtual Task<Bytes> LoadAvatarPartsBin(std::string category, std::string id, bool isLowQuality) = 0;
  /// Of eyes or a mouth that are worn.
  virtual Task<Bytes> LoadFacepartsBin(std::string category, std::string code, bool isLowQuality) = 0;
  /// Of anything else that is worn. Null if there is none.
  virtual Task<std::shared_ptr<const Picture>> LoadAvatarItemContent(std::string category, std::string code,
                                                                     bool isLowQuality) = 0;
};

}  // namespace Halvo
