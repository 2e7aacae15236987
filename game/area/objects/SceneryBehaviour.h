#pragma once
#include "engine/render/Renderer.h"
#include "game/area/objects/SceneryMetadata.h"
#include "game/content/ContentLoader.h"
#include "game/core/names/Constant.h"

namespace Halvo {

/// Part of what surrounds the garden. It has a code, which players can exchange, and one picture or two, which come one
/// by one. A newer code ends the loads of the one before.
class SceneryBehaviour : public Component {
 public:
  void SetLoader(Ref<ContentLoader> loader) { _loader = std::move(loader); }
  /// Shows nothing any more.
  virtual void Reset() = 0;

 protected:
  struct Picture {
    const char *Name, *SortingLayer;
    int Order;
    float Top;                                // its rectangle counts from there
    std::string_view What;                    // in the log
    const Callback<void()>& OnSetupComplete;  // it stands, or can't be had
    Slot Load = {};
    Ref<SpriteRenderer> Renderer = {};
  };
  static constexpr float GROUND_TOP = -448, SKY_TOP = -540;

  /// Clears it and reads the description of the new code. Null, and a line in the log, if that can't be had.
  Task<JsonRef> Change(std::string code);
  void Load(Picture& picture, std::string id, ReplaceFurnitureImageMetadata place, bool useUpdateAddByte);
  void Clear(Picture& picture);

  std::string _code;

 private:
  Task<> ShowPicture(Picture& picture, std::string id, ReplaceFurnitureImageMetadata place, bool useUpdateAddByte);
  Task<SpriteRef> LoadPicture(std::string_view what, std::string id, bool useUpdateAddByte);
  Ref<ContentLoader> _loader;
};

}  // namespace Halvo
