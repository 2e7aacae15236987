#pragma once
#include "engine/motion/Skeleton.h"
#include "game/avatar/timeline/ActionResult.h"
#include "game/core/Halvo.h"
#include "game/core/records/FieldNames.h"

namespace Halvo {

/// Skeleton of an NPC, with separate animation tracks for blinking, body and face.
class SkelNPCFrontView final : public Component {
 public:
  enum Track { Eyes, Body, Face };

  std::vector<std::string> AnimationList;

  /// Throws if the skeleton can't be loaded.
  Task<> Initialize(std::string key, bool useUpdateAddByte);
  Track GetAnimationTrack(std::string_view animationName) const;

  // ---- Animation
  /// Does nothing if the animation does not exist.
  void SetAnimation(std::string_view animationName, bool loop);
  bool HasAnimation(std::string_view name) const {
    return std::ranges::find(AnimationList, name) != AnimationList.end();
  }
  /// Starts in the next frame. The result is available after the first pass.
  AsyncResult<ActionResult> PlayAnimation(std::string animationName, bool loop);
  /// Completes all results, since the NPC is being removed.
  void Leave();
  void Blink() { SetAnimation("face_blink", false); }
  /// Repeats all animations whose names contain `key`, in random order.
  void SetRandomAnimation(std::string key);
  /// Ends the random animations after the current one.
  void StopAction() { _isPlayRandomLoop = false; }
  void ResetFace() { _skelSkeleton->QueueFadeOut(Face, 0, 0); }
  void AddAnimation(int trackIndex, std::string_view animationName, bool loop, float delay) {
    _skelSkeleton->Queue(trackIndex, animationName, loop, delay);
  }
  void ClearTrack(int trackIndex) { _skelSkeleton->ClearTrack(trackIndex); }

  // ---- Appearance
  void SetSkin(std::string_view skinName, bool immediate);
  void SetSlotsToSetupPose() { _skelSkeleton->ToSetupPose(); }
  void FlipX(bool flipX) { _skelSkeleton->FlipX = flipX; }
  void FlipY(bool flipY) { _skelSkeleton->FlipY = flipY; }
  int SortingOrder() const { return _skelSkeleton->Order; }
  void SetSortingOrder(int order);
  void SetLayerName(std::string_view sortingLayerName);
  void ClearDataAsset() { _skelSkeleton->Clear(); }
  /// Draws each slot separately and hides the helper slots.
  void RemoveGuideSlot();

  void Describe(auto& field) {
    Component::Describe(field);
    field("skeleton", _skelSkeleton);
  }

 private:
  Task<> PlayWaitingAnimation(std::string key);

  WeakRef<Skeleton> _skelSkeleton;
  std::vector<WeakRef<SkeletonPiece>> _pieces;
  std::array<ActionCompletion, 3> _ends;  // results by track
  bool _isPlayRandomLoop = false;
  ScopedSubscription _waiting, _blinking;
};

}  // namespace Halvo
