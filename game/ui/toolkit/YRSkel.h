#pragma once
#include "engine/motion/Motion.h"
#include "engine/motion/Skeleton.h"
#include "game/core/names/ProjectScene.h"
#include "game/framework/BaseUIComponent.h"

namespace Halvo {

/// Loads skeletons that aren't packaged with the client. Throws if loading fails.
class ISkelLoader {
 public:
  virtual ~ISkelLoader() = default;
  virtual Task<SkeletonRef> LoadSkel(std::string category, std::string key, bool useUpdateAddByte) = 0;
  /// Returns a skeleton of the skin that the player has chosen.
  virtual Task<SkeletonRef> GetSkel(std::string key, std::string category) = 0;
};

/// Skeletal animation in the UI. An animation can be followed by others.
class YRSkel : public BaseUIComponent {
 public:
  std::vector<std::string> AnimationList;

  static void SetContentLoader(WeakRef<ISkelLoader> loader) { _loader = std::move(loader); }

  // ---- packaged data, or data from the layout
  void Initialize(std::string_view key, float scale, int posX, int posY, bool flipX);
  virtual void Initialize(std::string_view key, int posX, int posY, bool flipX);
  virtual void Initialize();
  virtual void Setup(int posX, int posY, bool flipX) { SetProperty(_skelSkeleton->Data(), posX, posY, flipX); }
  /// Downloads the data first.
  Task<> Initialize(std::string category, std::string key, int posX, int posY, bool flipX, bool useUpdateAddByte);
  virtual void SetProperty(SkeletonRef data, int posX, int posY, bool flipX);

  // ---- position and look
  using BaseUIComponent::Show;
  void SetScale(Vec2 scale);
  void SetZeroScale() { Pose().SetScale({}); }
  Tween DOScale(Vec2 end, float duration, Easing ease = {}) { return Motion::Scale(Pose(), end, duration).With(ease); }
  void DOKill() { Motion::Cancel(Pose()); }
  void SetLocalPosition(Vec3 position) { Pose().SetPosition(position); }
  void FlipX(bool on) { _skelSkeleton->FlipX = on; }
  void FlipY(bool on) { _skelSkeleton->FlipY = on; }
  void SetSkin(std::string_view name, bool immediate = true);
  void SetSlotsToSetupPose() { _skelSkeleton->ToSetupPose(); }
  void SetTimeScale(float speed) { _skelSkeleton->Speed = speed; }
  void SetSortingOrder(const ProjectScene& scene, int canvas);
  void SetForceSortingOrder(int order);
  void SetForceLayerName(std::string_view name);
  int SortingOrder() const { return _skelSkeleton->Order; }
  Engine::Skeleton& Skeleton() const { return *_skelSkeleton; }
  /// Hides slots that exist only as guides for artists.
  void RemoveGuideSlot();
  void ClearDataAsset() { _skelSkeleton->Clear(); }

  // ---- animations
  /// The animation after `complete` loops; those after `end` and `start` play once. Names that the skeleton doesn't
  /// have are ignored.
  void SetAnimation(int track, std::string_view name, bool loop, std::string completeAnimationName = {},
                    std::string endAnimationName = {}, std::string startAnimationName = {});
  void SetAnimation(std::string_view name, bool loop, std::string completeAnimationName = {},
                    std::string endAnimationName = {}, std::string startAnimationName = {}) {
    SetAnimation(0, name, loop, std::move(completeAnimationName), std::move(endAnimationName),
                 std::move(startAnimationName));
  }
  /// Starts in the next frame. The callbacks are called whenever the animation completes, ends or starts.
  void SetAnimation(int track, std::string name, bool loop, Callback<void()> complete, Callback<void()> end = {},
                    Callback<void()> start = {});
  void AddAnimation(int track, std::string_view name, bool loop, float delay);
  void SetEmptyAnimation(int track, float mixDuration) { _skelSkeleton->FadeOut(track, mixDuration); }
  void SetEmptyAnimations(float mixDuration) { _skelSkeleton->FadeOutAll(mixDuration); }
  void AddEmptyAnimation(int track, float mixDuration, float delay);
  void ClearTrack(int track) { _skelSkeleton->ClearTrack(track); }
  /// Sets the action for an event of the skeleton's data. Each event has one action.
  void AddEvent(std::string name, Callback<void()> action) { _events[std::move(name)] = std::move(action); }
  void RemoveEvent(const std::string& name) { _events.erase(name); }

  void OnWake() override;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    field("skeleton", _skelSkeleton);
  }

 protected:
  /// Throws if no loader has been set.
  static ISkelLoader& Loader();
  /// Returns null and logs an error if no such skeleton is packaged.
  static SkeletonRef BuiltIn(std::string_view key);
  Node& Pose() const { return _skelSkeleton->Host(); }
  void Show(SkeletonRef data, int posX, int posY, bool flipX);

  WeakRef<Engine::Skeleton> _skelSkeleton;
  std::vector<WeakRef<SkeletonPiece>> _pieces;

 private:
  static inline WeakRef<ISkelLoader> _loader;
  ScopedSubscription _onComplete, _onEnd, _onStart;  // listeners that start the following animations
  std::map<std::string, Callback<void()>, std::less<>> _events;
};

/// Skeleton whose data depends on the player's skin.
class YRSkinSkel final : public YRSkel {
 public:
  Task<YRSkinSkel*> Initialize(std::string key, int posX, int posY, bool flipX);
  Task<YRSkinSkel*> Initialize(std::string key, float scale, int posX, int posY, bool flipX);
};

/// Skeleton whose slots have different sorting orders, selected by the first word of their names, such as "back" or
/// "front".
class YRLayeredSkel : public YRSkel {
 public:
  using LayerDic = std::map<std::string, int, std::less<>>;
  using YRSkel::Initialize;
  void Initialize(std::string_view key, LayerDic layerDic, int posX, int posY, bool flipX);
  void Initialize(std::string_view key, int scale, LayerDic layerDic, int posX, int posY, bool flipX);

 protected:
  void ShowLayers(SkeletonRef data, LayerDic layerDic, int posX, int posY, bool flipX);
  void ApplyLayers();

  LayerDic _layerDic;
};

class YRSkinLayeredSkel final : public YRLayeredSkel {
 public:
  Task<YRSkinLayeredSkel*> Initialize(std::string key, LayerDic layerDic, int posX, int posY, bool flipX);
  Task<YRSkinLayeredSkel*> Initialize(std::string key, int scale, LayerDic layerDic, int posX, int posY, bool flipX);
  /// Returns whether the layers already have these orders.
  bool CheckLayerDiff(int back, int front) const;
  void UpdateLayer(LayerDic layerDic);
};

}  // namespace Halvo
