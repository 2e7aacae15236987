#include "game/features/quest/QuestTaskView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/features/quest/QuestRewardItemThumbnail.h"

namespace Halvo {

static std::string ToUserKey(const auto& task) { return task.Code + task.Type; }

static SpriteRef GetRibbonIcon(std::string_view ribbon) {
  return Resources::Get<Sprite>(ribbon == "event"       ? "ui/ribbon-event"
                                : ribbon == "miniEvent" ? "ui/ribbon-amber"
                                                        : "ui/ribbon-story");
}

void QuestRewardItemThumbnail::UpdateData(const std::shared_ptr<QuestRewardData>& reward,
                                          WeakRef<ITextureLoader> loader,
                                          Callback<void(const std::shared_ptr<BaseItemData>&)> tapped) {
  LoadItem(*reward, std::move(loader));
  SetValueText(reward->Value);
  _button->OnClick([reward, tapped = std::move(tapped)] { tapped(reward); });
}

void QuestTaskView::Initialize(WeakRef<ITextureLoader> loader, const QuestPanelFormat& format,
                               const std::shared_ptr<EventData>& step, bool unattained, const std::string& seriesType) {
  _textureLoader = std::move(loader);
  if (!step) return;
  _clearRewardRibbon->SetImage(GetRibbonIcon(format.RewardRibbon));
  _clearRewardLabelShadow->SetColor(format.RewardLabelShadowColor);
  AddTasks(*step, format, unattained, seriesType);
  AddRewards(*step);
  const std::string label = "ステップ" + std::to_string(step->Step) + "クリア報酬";
  _clearRewardLabel->SetText(label);
  _clearRewardLabelShadow->SetText(label);
  _rewardsListButton->OnClick([this] { OnTappedRewardsListButton(); });
}

void QuestTaskView::AddTasks(const EventData& step, const QuestPanelFormat& format, bool unattained,
                             const std::string& seriesType) {
  constexpr size_t LAST_WITH_LINE = 2;
  for (const auto& task : step.Tasks) {
    auto& row = *_questTaskItem->Clone(&Host()).Get<QuestTaskItem>();
    row.Initialize(_textureLoader, task, step.IsCleared, unattained, format, seriesType);
    row.SetPosition(0, -row.Height() * float(_taskList.size()));
    row.ShortcutButton().OnClick([this, type = QuestTaskItem::ShortcutTypeOf(*task), code = task->Code, seriesType] {
      OnTappedShortcutButton(type, code, seriesType);
    });
    if (_taskList.size() == LAST_WITH_LINE) row.HideSeparateLine();
    _taskList.push_back(row);
    _taskDic[ToUserKey(*task)] = row;
  }
}

void QuestTaskView::AddRewards(const EventData& step) {
  constexpr float LEFT = 20, GAP = 8, Y = -165;
  float x = LEFT;
  for (const auto& reward : step.Rewards) {
    auto& picture = *_reward->Clone(&Host()).Get<QuestRewardItemThumbnail>();
    picture.UpdateData(reward, _textureLoader,
                       {*this, [this](const std::shared_ptr<BaseItemData>& item) { OnTappedItem(item); }});
    picture.SetPosition(x, Y);
    x += picture.Width() + GAP;
  }
}

void QuestTaskView::UpdateTaskData(const EventData& step) {
  for (const auto& task : step.Tasks) {
    const auto row = _taskDic.find(ToUserKey(*task));
    if (row != _taskDic.end()) row->second->UpdateTaskData(task);
  }
}

void QuestTaskView::UpdateProgressData(const QuestProceedData& data, bool doMotion) {
  const auto row = data.Task ? _taskDic.find(ToUserKey(*data.Task)) : _taskDic.end();
  if (row != _taskDic.end()) row->second->UpdateTaskView(doMotion);
}

void QuestTaskView::UpdateCompleteData(bool doMotion) {
  for (auto& task : _taskList) task->UpdateTaskView(doMotion);
}

void QuestTaskView::ShowAppeal(float delay) {
  for (auto& task : _taskList) task->ShowAppeal(delay);
}

void QuestTaskView::HideHint() {
  for (auto& task : _taskList) task->HideHint();
}

void QuestTaskView::SetCurrent() {
  for (auto& task : _taskList) task->ShowShortcut();
}

REGISTER_COMPONENT(QuestRewardItemThumbnail);
REGISTER_COMPONENT(QuestTaskView);

}  // namespace Halvo
