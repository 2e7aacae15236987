#pragma once
#include "game/avatar/AvatarView.h"
#include "game/features/fishing/FishingProcess.h"
#include "game/features/fishing/rod/FishingBuoy.h"
#include "game/protocol/commands/Fishing.h"
#include "game/ui/toolkit/YRImage.h"

namespace Halvo {

class FishingAbundanceFish;
class FishingSwimFish;

/// The player on the shore, with rod, line and buoy, and with what hangs there after a catch. The template is
/// fishing/Angler.
///
/// Awaiting a motion waits for its end. If another takes its place, or the spot is left, the flow that waits ends with
/// it; if the flow ends first, the motion goes on.
class FishingAvatarView final : public BaseUIComponent {
 public:
  Event<> UpdateBucket;  // a caught fish has landed in it

  // ---- before the spot is shown
  void Initialize(int sortingOrder);
  /// The player, with a rod that is lent to who wears none.
  Task<> SetAvatarData(std::shared_ptr<const AvatarData> data);
  void UpdateAvatarSortingOrder(int sortingOrder);
  Task<> LoadBuoySkel(std::string code) { return _buoyView->LoadBuoySkel(std::move(code)); }
  void SetupBuoySkel() { _buoyView->SetupBuoySkel(); }
  /// Ends all that goes on. The avatar stays; the buoy and what has been caught go.
  void RestartPreparation();
  void OnCloseScene();

  bool IsLoaded() const { return _isLoaded; }
  AvatarView* Avatar() const { return _avatar.Get(); }  // null until it is loaded
  YRSkel* Buoy() const { return _buoyView->Buoy(); }    // the same
  void GlitterAtBuoy() const { _buoyView->Glitter(); }

  // ---- all places are those of this view's parent
  Task<> MoveAvater(Vec2 to);
  void StopMoveAvater();
  /// True when the buoy has landed, false at once if there is none.
  Task<bool> DoThrow(Vec2 to);
  void DoInvestigate();
  void DoBite();
  /// The player has pulled, and sees and hears it, while the server is still asked what comes of it.
  void DoPullUpAction(FishingProcess process);
  /// Until the buoy is back at the rod. Fish are those that have been caught.
  Task<> DoPullUp(FishingProcess process, WeakRef<FishingSwimFish> fish = {},
                  std::shared_ptr<FishingAbundanceFish> second = {});
  void ResultAction(std::string_view rarity, bool isKingSize);
  void ShowLine();
  void HideLine();

  // ---- what has been caught
  YRImage* GetFishImage() const { return _getFishImage.Get(); }
  YRImage* GetAbundanceFishImage() const { return _getAbundanceFishImage.Get(); }
  /// The second fish takes the place of the first one.
  void ChangeAbundanceFish(const FishingFishData& second);
  /// The fish that hangs there flies into the bucket.
  void ReserveFish(const Node& bucket);

  void OnLateUpdate(float) override;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _avatarContainer, _buoyView, _lineRenderer);
    field("avatarSize", _avatarSize);
  }

 private:
  void TakeRod();
  void DrawLine(Vec2 from, Vec2 to);
  void Act(const std::string& action, const std::string& next = {});
  /// From this view to the tip of the rod, where the buoy hangs, with the hand turned so far.
  Vec2 RodTip(float handTurn) const;
  Task<> Walk(Vec2 to);
  Task<> Throw(Vec2 to);
  Task<> PullUp(FishingProcess process, WeakRef<FishingSwimFish> fish, std::shared_ptr<FishingAbundanceFish> second);
  Task<> PullBack(Vec2 end);

  // ---- in CaughtFish.cpp
  void DoMotionPullUpFish(FishingSwimFish& fish, Vec2 end);
  void DoMotionPullUpAbundanceFish(FishingAbundanceFish& fish, Vec2 end);
  void PullOut(WeakRef<YRImage> image, float fishScale, Vec2 end, float delay, ScopedSubscription& squash,
               Callback<void()> starts);
  Task<> FlyAway(WeakRef<YRImage> image, Vec2 to);

  WeakRef<BaseUIComponent> _avatarContainer;
  WeakRef<FishingBuoy> _buoyView;
  WeakRef<LineRenderer> _lineRenderer;
  int _avatarSize = 84, _sortingOrder = 0;
  WeakRef<AvatarView> _avatar;
  WeakRef<Node> _hand, _rodTip;
  bool _isLoaded = false, _isCast = false;
  WeakRef<YRImage> _getFishImage, _getAbundanceFishImage;
  ScopedSubscription _walk, _line, _fishDisp, _abundanceFishDisp;
};

/// A high way through the air, past these parts of it and so far above the straight one.
std::vector<Vec3> FishingArc(Vec2 from, Vec2 to, std::initializer_list<Vec2> heights);
/// What comes out of the water flies like this.
inline std::vector<Vec3> FishingPullArc(Vec2 from, Vec2 to) {
  return FishingArc(from, to, {{0.2f, 80}, {0.5f, 120}, {0.8f, 100}});
}

}  // namespace Halvo
