#pragma once
#include "engine/async/Task.h"
#include "engine/render/Texture.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Downloads pictures, and counts who shows each of them.
class ITextureLoader {
 public:
  /// Makes the one that all pictures of a screen share. Whoever can download fills it in.
  static inline std::function<std::unique_ptr<ITextureLoader>()> MakeForView;

  virtual ~ITextureLoader() = default;
  /// Counts as one reference from now on.
  virtual Task<TextureRef> CreateLoadTask(std::string url) = 0;
  /// Releases one reference. True while there are others.
  virtual bool ClearCacheFile(std::string_view url) = 0;
};

}  // namespace Halvo
