#pragma once
#include "game/avatar/AvatarView.h"
#include "game/features/fishing/FishingProcess.h"
#include "game/features/fishing/rod/FishingBuoy.h"
#include "game/protocol/commands/Fishing.h"
#include "game/ui/toolkit/YRImage.h"

namespace Halvo {

class FishingAbundanceFish;
class FishingSwimFish;

/// The player on the shore, with rod, line and buoy, and with what hangs there after a catch.
///
/// Each motion begins inside its call. Awaiting it waits for its end; if another takes its place, or the spot is left,
/// the flow that waits ends with it.
class FishingAvatarView final : public BaseUIComponent {
 public:
  Event<> UpdateBucket;  // a caught fish has landed in it

  // ---- before the spot is shown
  void Initialize(int sortingOrder);
  /// The player, with a rod that is lent to who wears none. The line needs the buoy: that is loaded before.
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
  Task<> DoPullUp(FishingProcess process, Ref<FishingSwimFish> fish = {},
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

  void OnFixedStep(float) override;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _avatarContainer, _buoyView, _lineRenderer);
    field("avatarSize", _avatarSize);
  }

 private:
  static constexpr size_t LINE_POINTS = 30;

  void InitializeFishingLine();
  void DrawLine();
  void Act(const std::string& action, const std::string& next = {});
  Vec2 HandPosition() const;
  /// From the hand to what hangs at the tip, with the hand at this angle.
  Vec2 RodTip(float handTurn) const;
  Task<> Throw(Vec2 to);
  Task<> PullUp(FishingProcess process, Ref<FishingSwimFish> fish, std::shared_ptr<FishingAbundanceFish> second);
  Task<> PullBack(FishingProcess process, Ref<FishingSwimFish> fish, std::shared_ptr<FishingAbundanceFish> second);

  // Caught fish.
  void DoMotionPullUpFish(FishingSwimFish& fish, Vec2 end);
  void DoMotionPullUpAbundanceFish(FishingAbundanceFish& fish, Vec2 end);
  Tween PullOut(YRImage& image, const FishingFishData& fish, Vec2 end, float delay, Slot& squash);
  void OnCollectEnd(YRImage& image);

  Ref<BaseUIComponent> _avatarContainer;
  Ref<FishingBuoy> _buoyView;
  Ref<LineRenderer> _lineRenderer;
  int _avatarSize = 84, _sortingOrder = 0;
  Ref<AvatarView> _avatar;
  Ref<Node> _hand, _rodTip;
  bool _isLoaded = false, _isCast = false;
  Ref<YRImage> _getFishImage, _getAbundanceFishImage;
  Slot _walk, _line, _fishDisp, _abundanceFishDisp;
};

}  // namespace Halvo
