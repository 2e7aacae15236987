#include "game/features/quest/QuestModel.h"

namespace Halvo {
namespace {

void Proceed(IQuestData& quests, const QuestProceedData& data) {
  for (auto& quest : quests.GetList()) {
    if (quest->QuestId != data.QuestId) continue;
    for (auto& task : quest->Tasks) {
      if (task->Type != data.Task->Type || task->Code != data.Task->Code) continue;
      task->Progress = data.Task->Progress;
      return;
    }
  }
}

void Complete(IQuestData& quests, const QuestCompleteData& data) {
  const auto list = quests.GetList();
  const auto quest = std::ranges::find(list, data.QuestId, [](auto& one) { return one->QuestId; });
  if (quest == list.end()) return;
  (*quest)->IsNow = false;
  (*quest)->IsCleared = true;
  for (auto& task : (*quest)->Tasks) task->Progress = task->Quantity;
  const auto next = quest + 1;
  if (next == list.end()) return;
  (*next)->IsNow = true;
  quests.Step = int(next - list.begin());
}

}  // namespace

std::shared_ptr<IQuestData> QuestModel::Data(std::string_view label) const {
  if (label == QuestLabel::Base) return BaseData;
  if (label == QuestLabel::Event) return EventData;
  if (label == QuestLabel::Archive) return ArchiveData;
  if (label == QuestLabel::Spot) return SpotData;
  return nullptr;
}

QuestStack& QuestModel::Stack(std::string_view label) { return _stacks[std::string(label)]; }

void QuestModel::ResetQuestStackData(std::string_view label) { Stack(label) = {}; }

std::shared_ptr<EventData> QuestModel::GetQuest(std::string_view label, int step) const {
  const auto quests = Data(label);
  if (!quests || step < 0) return nullptr;
  const auto list = quests->GetList();
  return size_t(step) < list.size() ? list[size_t(step)] : nullptr;
}

std::shared_ptr<EventData> QuestModel::FindQuest(std::string_view label, const std::string& questId) const {
  const auto quests = Data(label);
  for (auto& quest : quests ? quests->GetList() : DataList<Halvo::EventData>()) {
    if (quest->QuestId == questId) return quest;
  }
  return nullptr;
}

void QuestModel::SetBaseData(std::shared_ptr<InformationBaseData> data) {
  UpdateTime();
  BaseData = std::move(data);
  const auto& list = BaseData->List;
  BaseData->Total = int(list.size());
  if (list.empty()) return;
  const auto now = std::ranges::find_if(list, [](auto& quest) { return quest->IsNow; });
  if (BaseData->IsCleared) BaseData->Step = BaseData->Total - 1;
  else if (now != list.end()) BaseData->Step = int(now - list.begin());
}

void QuestModel::SetEventData(std::shared_ptr<InformationEventData> data) {
  UpdateTime();
  EventData = std::move(data);
}

void QuestModel::SetArchiveData(std::shared_ptr<InformationArchiveData> data) {
  UpdateTime();
  ArchiveData = std::move(data);
}

std::string QuestModel::LabelOf(const std::string& label, const std::string& questId) const {
  if (label != QuestLabel::Event) return label;
  if (IsRunningEvent() && questId.starts_with("event_" + EventData->EventId)) return QuestLabel::Event;
  if (ArchiveData && questId.starts_with("event_" + ArchiveData->EventId)) return QuestLabel::Archive;
  return {};
}

static bool IsKept(std::string_view label) {
  return label == QuestLabel::Base || label == QuestLabel::Event || label == QuestLabel::Archive ||
         label == QuestLabel::Spot;
}

bool QuestModel::IsBetweenTasks() const {
  const auto quest = BaseData ? GetQuest(QuestLabel::Base, BaseData->Step) : nullptr;
  if (!quest) return false;
  return std::ranges::any_of(quest->Tasks, [](auto& task) { return task->Progress >= task->Quantity; }) &&
         std::ranges::any_of(quest->Tasks, [](auto& task) { return task->Progress < task->Quantity; });
}

std::string QuestModel::UpdateProceedData(const std::shared_ptr<QuestProceedData>& data) {
  const std::string label = LabelOf(data->Label, data->QuestId);
  if (!IsKept(label)) return label;
  const auto quests = Data(label);
  if (!quests || !data->Task) return {};
  Stack(label).Proceeds.push_back(data);
  Proceed(*quests, *data);
  return label;
}

std::string QuestModel::UpdateCompleteData(const std::shared_ptr<QuestCompleteData>& data) {
  if (data->Label == QuestLabel::Event || data->Label == QuestLabel::Base) UpdateTime();
  const std::string label = LabelOf(data->Label, data->QuestId);
  if (!IsKept(label)) return label;
  const auto quests = Data(label);
  if (!quests) return {};
  const auto copy = std::make_shared<QuestCompleteData>(*data);
  copy->Drops.clear();  // drops count as pending while anything refers to them
  Stack(label).Completes.push_back(copy);
  if (label != QuestLabel::Spot) Stack(label).BeforePageStep = data->Step;
  Complete(*quests, *data);
  return label;
}

std::shared_ptr<QuestProceedData> QuestModel::UpdateCompleteTaskData(const QuestCompleteTaskData& data) {
  if (!data.Task) return nullptr;
  for (const char* const label : {QuestLabel::Base, QuestLabel::Event, QuestLabel::Archive, QuestLabel::Spot}) {
    const auto quests = Data(label);
    for (auto& quest : quests ? quests->GetList() : DataList<Halvo::EventData>()) {
      if (quest->QuestId != data.Code) continue;
      for (auto& task : quest->Tasks) {
        if (task->Type != data.Task->Type || task->Code != data.Task->Code) continue;
        task->Progress = task->Quantity;
        const auto proceed = std::make_shared<QuestProceedData>();
        proceed->Label = label;
        proceed->QuestId = quest->QuestId;
        proceed->Task = std::make_shared<QuestProceedTaskData>();
        proceed->Task->Code = task->Code;
        proceed->Task->Type = task->Type;
        proceed->Task->Progress = task->Progress;
        Stack(label).Proceeds.push_back(proceed);
        return proceed;
      }
    }
  }
  return nullptr;
}

}  // namespace Halvo
