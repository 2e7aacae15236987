#pragma once
#include "engine/async/Task.h"
#include "engine/render/Texture.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Downloads pictures, and counts who shows each of them.
class ITextureLoader {
 public:
  /// Makes the one that all pictures of a screen share. Whoever can download fills it in.
  static inline std::function<std::unique_ptr<ITextureLoader>()> CreateForView;

  virtual ~ITextureLoader() = default;
  /// Counts as one reference from now on.
  virtual Task<TextureRef> CreateLoadTask(std::string url) = 0;
  /// Releases one reference. True while there are others.
  virtual bool ClearCacheFile(std::string_view url) = 0;
};

/// One reference to a download. It is released with this, unless whoever shows the picture takes it over.
class ScopedTextureReference {
 public:
  ScopedTextureReference(std::string url, WeakRef<ITextureLoader> loader)
      : _url(std::move(url)), _loader(std::move(loader)) {}
  ScopedTextureReference(const ScopedTextureReference&) = delete;
  ~ScopedTextureReference() {
    if (_loader && !_url.empty()) _loader->ClearCacheFile(_url);
  }
  void Release() { _loader = {}; }

 private:
  std::string _url;
  WeakRef<ITextureLoader> _loader;
};

}  // namespace Halvo
