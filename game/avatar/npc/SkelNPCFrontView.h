#pragma once
#include "engine/motion/Skeleton.h"
#include "game/avatar/timeline/ActionResult.h"
#include "game/core/Halvo.h"
#include "game/core/records/FieldNames.h"

namespace Halvo {

/// The skeleton of somebody of the town. It plays on three tracks: its eyes blink, its body moves, its face talks.
class SkelNPCFrontView final : public Component {
 public:
  enum Track { Eyes, Body, Face };

  std::vector<std::string> AnimationList;

  /// Throws if there is no such skeleton.
  Task<> Initialize(std::string key, bool useUpdateAddByte);
  Track GetAnimationTrack(std::string_view animationName) const;

  // ---- playing
  /// What the skeleton lacks is ignored.
  void SetAnimation(std::string_view animationName, bool loop);
  bool HasAnimation(std::string_view name) const {
    return std::ranges::find(AnimationList, name) != AnimationList.end();
  }
  /// From the next frame on. It has been played after its first pass.
  AsyncResult<ActionResult> PlayAnimation(std::string animationName, bool loop);
  /// It has left: nobody needs to wait.
  void Leave();
  void Blink() { SetAnimation("face_blink", false); }
  /// All animations with this in their names, again and again in an order of their own.
  void SetRandomAnimation(std::string key);
  /// What it is doing still comes to its end.
  void StopAction() { _isPlayRandomLoop = false; }
  void ResetFace() { _skelSkeleton->QueueFadeOut(Face, 0, 0); }
  void AddAnimation(int trackIndex, std::string_view animationName, bool loop, float delay) {
    _skelSkeleton->Queue(trackIndex, animationName, loop, delay);
  }
  void ClearTrack(int trackIndex) { _skelSkeleton->ClearTrack(trackIndex); }

  // ---- how it looks
  void SetSkin(std::string_view skinName, bool immediate);
  void SetSlotsToSetupPose() { _skelSkeleton->ToSetupPose(); }
  void FlipX(bool flipX) { _skelSkeleton->FlipX = flipX; }
  void FlipY(bool flipY) { _skelSkeleton->FlipY = flipY; }
  int SortingOrder() const { return _skelSkeleton->Order; }
  void SetSortingOrder(int order);
  void SetLayerName(std::string_view sortingLayerName);
  void ClearDataAsset() { _skelSkeleton->Clear(); }
  /// Draws each slot for itself, without those that only guide who draws.
  void RemoveGuideSlot();

  void Describe(auto& field) {
    Component::Describe(field);
    field("skeleton", _skelSkeleton);
  }

 private:
  Task<> PlayWaitingAnimation(std::string key);

  WeakRef<Skeleton> _skelSkeleton;
  std::vector<WeakRef<SkeletonPiece>> _pieces;
  std::array<ActionCompletion, 3> _ends;  // by track
  bool _isPlayRandomLoop = false;
  ScopedSubscription _waiting, _blinking;
};

}  // namespace Halvo
