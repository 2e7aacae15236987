#pragma once
#include "engine/scene/Layout.h"
#include "game/features/quest/QuestTaskItem.h"

namespace Halvo {

/// Page of a step with its tasks and rewards.
class QuestTaskView final : public BaseUIComponent {
 public:
  Callback<void()> OnTappedRewardsListButton;
  Callback<void(const std::shared_ptr<BaseItemData>&)> OnTappedItem;
  Callback<void(const std::string& type, const std::string& code, const std::string& seriesType)>
      OnTappedShortcutButton;

  /// `unattained`: the player has not reached this step yet, so its shortcuts are disabled.
  void Initialize(WeakRef<ITextureLoader> loader, const QuestPanelFormat& format,
                  const std::shared_ptr<EventData>& step, bool unattained, const std::string& seriesType);
  void UpdateTaskData(const EventData& step);
  void UpdateProgressData(const QuestProceedData& data, bool doMotion);
  void UpdateCompleteData(bool doMotion);
  void ShowAppeal(float delay);
  void HideHint();
  /// Enables the shortcuts, since the player has reached this step.
  void SetCurrent();
  void SetDecoration(bool isShown) { isShown ? _decorationImage->Show() : _decorationImage->Hide(); }
  const std::vector<WeakRef<QuestTaskItem>>& Tasks() const { return _taskList; }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _clearRewardRibbon, _decorationImage, _clearRewardLabel, _clearRewardLabelShadow, _rewardsListButton);
    field("task", _questTaskItem);
    field("reward", _reward);
  }

 private:
  void AddTasks(const EventData& step, const QuestPanelFormat& format, bool unattained, const std::string& seriesType);
  void AddRewards(const EventData& step);

  WeakRef<YRImage> _clearRewardRibbon, _decorationImage;
  WeakRef<YRText> _clearRewardLabel, _clearRewardLabelShadow;
  WeakRef<YRThickButton> _rewardsListButton;
  std::shared_ptr<Template> _questTaskItem, _reward;
  WeakRef<ITextureLoader> _textureLoader;
  std::vector<WeakRef<QuestTaskItem>> _taskList;
  std::map<std::string, WeakRef<QuestTaskItem>, std::less<>> _taskDic;  // rows by code and type of their task
};

}  // namespace Halvo
