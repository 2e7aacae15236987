#pragma once
#include "engine/render/Sprite.h"
#include "game/core/records/SharedData.h"
#include "game/core/services/ITextureLoader.h"

namespace Halvo {

/// The pictures of what falls, each loaded once and kept for the next time.
class DropPictures final : public Owner {
 public:
  struct Picture {
    std::string Type, Code, Thumbnail;
    SpriteRef Shown;       // none if there is nothing to load
    bool IsReady = false;  // there, or given up
    std::unique_ptr<ScopedTextureReference> Claim;
  };
  using PictureRef = std::shared_ptr<const Picture>;

  ~DropPictures() override { CancelOwned(); }
  PictureRef Get(const DropData& drop, WeakRef<ITextureLoader> loader);
  /// Gives back what nobody shows, if there is much.
  void Trim();

 private:
  Task<> Load(std::shared_ptr<Picture> picture, std::vector<std::string> addresses, WeakRef<ITextureLoader> loader);
  std::vector<std::shared_ptr<Picture>> _all;
};

}  // namespace Halvo
