#pragma once
#include "game/core/services/ITextureLoader.h"
#include "game/framework/BaseUIComponent.h"
#include "game/protocol/commands/Fishing.h"

namespace Halvo {

class FishingAbundanceFish;
class FishingAvatarView;
class FishingFishManager;
class FishingFrontUILayer;
class FishingItemGetView;
class FishingResultView;
class FishingShareView;
class FishingSwimFish;
class YRBaseButton;
class YRSkel;
class YRText;
class YRUIAvatarView;

/// What the server says of a pull.
struct FishingCatch {
  std::shared_ptr<FishingFishData> Fish, AbundanceFish;  // the second one in a bumper time
  DataList<DropData> Drops;
  DataList<QuestCompleteData> HiddenQuests, Quests;
};

/// Shows a catch: its card, how rare it is, how many it were in a row, and what came along. Then it goes into the bucket.
class FishingCelebration final : public Component {
 public:
  void Initialize(Ref<ITextureLoader> loader);
  /// The orders of scenes change with each entry.
  void UpdateSortingOrder();
  /// Ends when the player has seen all.
  Task<> Show(FishingCatch caught);
  /// Nothing has been caught here yet.
  void Reset();
  void ForgetCombo();

  /// The next thing that came along. False if there is none.
  bool CheckAndShowGetItemResult();
  void HideItemGetView();
  /// One more has reached it.
  void UpdateBucket();
};

}  // namespace Halvo
