#pragma once
#include "engine/scene/Layout.h"
#include "game/features/quest/QuestTaskItem.h"

namespace Halvo {

/// The page of a step: what is to be done, and what comes of it.
class QuestTaskView final : public BaseUIComponent {
 public:
  Callback<void()> OnTappedRewardsListButton;
  Callback<void(const std::shared_ptr<BaseItemData>&)> OnTappedItem;
  Callback<void(const std::string& type, const std::string& code, const std::string& seriesType)>
      OnTappedShortcutButton;

  /// The player has not come as far as an unattained step.
  void Initialize(WeakRef<ITextureLoader> loader, const QuestPanelFormat& format,
                  const std::shared_ptr<EventData>& step, bool unattained, const std::string& seriesType);
  void UpdateTaskData(const EventData& step);
  void UpdateProgressData(const QuestProceedData& data, bool doMotion);
  void UpdateCompleteData(bool doMotion);
  void ShowAppeal(float delay);
  void HideHint();
  /// The player has come here.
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
  std::map<std::string, WeakRef<QuestTaskItem>, std::less<>> _taskDic;  // by code and type
};

}  // namespace Halvo
