#pragma once
#include "engine/ui/Effects.h"
#include "game/features/quest/QuestRewardItemThumbnail.h"
#include "game/features/quest/QuestTaskItem.h"
#include "game/ui/toolkit/YRTimeBar.h"

namespace Halvo {

/// Card of a short quest with its only task and its reward.
class SpotQuestItem final : public QuestTaskItem {
 public:
  /// `quest` must have at least one task.
  void UpdateData(const SpotQuestData& quest, WeakRef<ITextureLoader> loader,
                  Callback<void(const std::shared_ptr<BaseItemData>&)> tappedReward);
  /// Shows the "new" mark once, if the quest is new.
  void ShowNotiImage();
  void HideNotiImage();

  void Describe(auto& field) {
    QuestTaskItem::Describe(field);
    FIELDS(field, _background, _paper, _termBackgroundImage, _termText, _repeatText, _itemThumbnail, _termBar,
           _newIcon);
  }

 private:
  void ShowTerm(const SpotQuestData& quest);
  void ShowReward(const SpotQuestData& quest, WeakRef<ITextureLoader> loader,
                  Callback<void(const std::shared_ptr<BaseItemData>&)> tapped);

  WeakRef<YRImage> _background, _termBackgroundImage, _newIcon;
  WeakRef<Gradient> _paper;
  WeakRef<YRText> _termText, _repeatText;
  WeakRef<QuestRewardItemThumbnail> _itemThumbnail;
  WeakRef<YRTimeBar> _termBar;
  bool _hasNoti = false;
};

}  // namespace Halvo
