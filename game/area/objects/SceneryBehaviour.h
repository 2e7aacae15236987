#pragma once
#include "engine/render/Renderer.h"
#include "game/area/model/AreaConstant.h"
#include "game/area/objects/SceneryMetadata.h"
#include "game/core/names/Constant.h"
#include "game/framework/RetryTimer.h"

namespace Halvo {

class ContentLoader;

/// Base of the scenery around the garden: sky, ground, background and foreground. Each has a code that players can
/// change, and one or two pictures. Setting a new code cancels loading of the former one.
class SceneryBehaviour : public Component {
 public:
  void SetLoader(WeakRef<ContentLoader> loader) { _loader = std::move(loader); }
  const std::string& Code() const { return _code; }
  /// Removes the pictures. Derived classes call it, too.
  virtual void Reset() { _nextTry.Cancel(); }

 protected:
  struct Picture {
    const char *Name, *SortingLayer;
    int Order;
    float Top;                                // y of the pictures' origin
    std::string_view What;                    // name of the scenery for the log
    const Callback<void()>& OnSetupComplete;  // called when the picture is shown or has failed to load
    ScopedSubscription Load = {};
    WeakRef<SpriteRenderer> Renderer = {};
    RetryTimer NextTry = {};
  };
  static constexpr float GROUND_TOP = -448, SKY_TOP = -540;

  /// Returns when the pictures are known; they may still be loading.
  Task<> Update(std::string code, bool useUpdateAddByte);
  /// Starts to load the pictures. Throws if `description` is invalid.
  virtual void Show(const Json& description) = 0;
  /// Called when there are no pictures to load.
  virtual void Complete() = 0;

  /// Tries again later if it fails. `isAgain`: such a try, which doesn't call OnSetupComplete again.
  void Load(Picture& picture, std::string id, ReplaceFurnitureImageMetadata place, bool isAgain = false);
  static void Clear(Picture& picture);
  const WeakRef<ContentLoader>& Loader() const { return _loader; }

  std::string _code;

 private:
  Task<> ShowPicture(Picture& picture, std::string id, ReplaceFurnitureImageMetadata place, bool isAgain);
  Task<SpriteRef> LoadSprite(std::string_view what, std::string id);
  Task<SpriteRef> LoadPng(std::string id);

  WeakRef<ContentLoader> _loader;
  unsigned _updates = 0;
  RetryTimer _nextTry;
  bool _useUpdateAddByte = false;
};

}  // namespace Halvo
