#pragma once
#include "game/avatar/AvatarView.h"
#include "game/features/fishing/FishingProcess.h"
#include "game/features/fishing/rod/FishingBuoy.h"
#include "game/protocol/commands/Fishing.h"
#include "game/ui/toolkit/YRImage.h"

namespace Halvo {

class FishingAbundanceFish;
class FishingSwimFish;

/// The player's avatar on the shore, with rod, line, buoy and caught fish. Created from the template "fishing/Angler".
///
/// Each motion is a task that ends with the motion. If another motion replaces it, or the spot closes, the awaiting
/// task is cancelled. Cancelling the awaiting task doesn't stop the motion.
class FishingAvatarView final : public BaseUIComponent {
 public:
  Event<> UpdateBucket;  // raised when a caught fish has reached the bucket

  // ---- Setup
  void Initialize(int sortingOrder);
  /// Loads the avatar. Players without a fishing rod get a standard one.
  Task<> SetAvatarData(std::shared_ptr<const AvatarData> data);
  void UpdateAvatarSortingOrder(int sortingOrder);
  Task<> LoadBuoySkel(std::string code) { return _buoyView->LoadBuoySkel(std::move(code)); }
  void SetupBuoySkel() { _buoyView->SetupBuoySkel(); }
  /// Cancels all motion, and removes the buoy and caught fish. Keeps the avatar.
  void RestartPreparation();
  void OnCloseScene();

  bool IsLoaded() const { return _isLoaded; }
  AvatarView* Avatar() const { return _avatar.Get(); }  // null until the avatar has loaded
  YRSkel* Buoy() const { return _buoyView->Buoy(); }    // null until the buoy has loaded
  void GlitterAtBuoy() const { _buoyView->Glitter(); }

  // ---- Motion. Positions are relative to this view's parent
  Task<> MoveAvater(Vec2 to);
  void StopMoveAvater();
  /// Returns true when the buoy has landed, or false at once if no buoy was loaded.
  Task<bool> DoThrow(Vec2 to);
  void DoInvestigate();
  void DoBite();
  /// Starts the pulling animation at once, while the server still decides about the catch.
  void DoPullUpAction(FishingProcess process);
  /// Pulls in the line. Ends when the buoy is back at the rod. `fish` and `second` are the caught ones, if any.
  Task<> DoPullUp(FishingProcess process, WeakRef<FishingSwimFish> fish = {},
                  std::shared_ptr<FishingAbundanceFish> second = {});
  void ResultAction(std::string_view rarity, bool isKingSize);
  void ShowLine();
  void HideLine();

  // ---- Caught fish
  YRImage* GetFishImage() const { return _getFishImage.Get(); }
  YRImage* GetAbundanceFishImage() const { return _getAbundanceFishImage.Get(); }
  /// Moves the second fish to the place of the first one.
  void ChangeAbundanceFish(const FishingFishData& second);
  /// Lets the fish at the rod fly into the bucket.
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
  /// Returns the position of the rod's tip relative to this view. `handTurn`: angle of the hand in degrees.
  Vec2 RodTip(float handTurn) const;
  Task<> Walk(Vec2 to);
  Task<> Throw(Vec2 to);
  Task<> PullUp(FishingProcess process, WeakRef<FishingSwimFish> fish, std::shared_ptr<FishingAbundanceFish> second);
  Task<> PullBack(Vec2 end);

  // ---- Caught fish, see CaughtFish.cpp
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

/// Returns a curve from `from` to `to`. `heights`: a part of the way, and the height above the straight line there.
std::vector<Vec3> FishingArc(Vec2 from, Vec2 to, std::initializer_list<Vec2> heights);
/// Returns the curve of whatever is pulled out of the water.
inline std::vector<Vec3> FishingPullArc(Vec2 from, Vec2 to) {
  return FishingArc(from, to, {{0.2f, 80}, {0.5f, 120}, {0.8f, 100}});
}

}  // namespace Halvo
