#pragma once
#include "engine/render/Sprite.h"
#include "game/core/records/SharedData.h"
#include "game/core/services/ITextureLoader.h"

namespace Halvo {

/// Pictures of the falling icons. Each is loaded once and kept for later bursts.
class DropPictures final : public Owner {
 public:
  struct Picture {
    std::string Type, Code, Thumbnail;
    SpriteRef Shown;       // null if there is no picture
    bool IsReady = false;  // whether loading has succeeded or failed
    std::unique_ptr<ScopedTextureReference> Claim;
  };
  using PictureRef = std::shared_ptr<const Picture>;

  ~DropPictures() override { CancelOwned(); }
  PictureRef Get(const DropData& drop, WeakRef<ITextureLoader> loader);
  /// Releases pictures that no icon shows, if there are many.
  void Trim();

 private:
  Task<> Load(std::shared_ptr<Picture> picture, std::vector<std::string> addresses, WeakRef<ITextureLoader> loader);
  std::vector<std::shared_ptr<Picture>> _all;
};

}  // namespace Halvo
