#pragma once
#include "engine/render/Renderer.h"
#include "game/area/model/AreaConstant.h"
#include "game/area/objects/SceneryMetadata.h"
#include "game/core/names/Constant.h"

namespace Halvo {

class ContentLoader;

/// Part of what surrounds the garden. It has a code, which players can exchange, and one picture or two, which come
/// when they are loaded. A newer code ends what the one before was still waiting for.
class SceneryBehaviour : public Component {
 public:
  void SetLoader(WeakRef<ContentLoader> loader) { _loader = std::move(loader); }
  const std::string& Code() const { return _code; }
  /// Shows nothing any more.
  virtual void Reset() = 0;

 protected:
  struct Picture {
    const char *Name, *SortingLayer;
    int Order;
    float Top;                                // its rectangle counts from there
    std::string_view What;                    // in the log
    const Callback<void()>& OnSetupComplete;  // it stands, or can't be had
    ScopedSubscription Load = {};
    WeakRef<SpriteRenderer> Renderer = {};
  };
  static constexpr float GROUND_TOP = -448, SKY_TOP = -540;

  /// Ends when it is known what to show.
  Task<> Update(std::string code, bool useUpdateAddByte);
  /// Begins to load the pictures. What makes no sense throws.
  virtual void Show(const Json& description) = 0;
  /// There will be no pictures.
  virtual void Complete() = 0;

  void Load(Picture& picture, std::string id, ReplaceFurnitureImageMetadata place);
  static void Clear(Picture& picture);
  const WeakRef<ContentLoader>& Loader() const { return _loader; }

  std::string _code;

 private:
  Task<> ShowPicture(Picture& picture, std::string id, ReplaceFurnitureImageMetadata place);
  Task<SpriteRef> LoadSprite(std::string_view what, std::string id);
  Task<SpriteRef> LoadPng(std::string id);

  WeakRef<ContentLoader> _loader;
  unsigned _updates = 0;
  bool _useUpdateAddByte = false;
};

}  // namespace Halvo
