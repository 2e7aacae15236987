#pragma once
#include "engine/async/Task.h"
#include "engine/render/Texture.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Downloads pictures and counts the references to each.
class ITextureLoader {
 public:
  /// Creates the loader that all pictures of a screen share. Set by the library that implements downloads.
  static inline std::function<std::unique_ptr<ITextureLoader>()> CreateForView;

  virtual ~ITextureLoader() = default;
  /// Downloads a picture and adds a reference to it. ClearCacheFile() removes the reference.
  virtual Task<TextureRef> CreateLoadTask(std::string url) = 0;
  /// Removes a reference to a picture. Returns whether there are others.
  virtual bool ClearCacheFile(std::string_view url) = 0;
};

/// Reference to a downloaded picture that is removed on destruction, unless Release() was called.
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
