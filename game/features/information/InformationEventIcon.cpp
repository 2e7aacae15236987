#include "game/features/information/InformationEventIcon.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"

namespace Halvo {

static bool IsLastCleared(const DataList<EventData>& quests) { return !quests.empty() && quests.back()->IsCleared; }

void InformationEventIcon::Initialize(WeakRef<ITextureLoader> loader) {
  InformationQuestIcon::Initialize(std::move(loader));
  _notiImage->Host().ToFront();
  _endImage->Host().ToFront();
  _presentBoxImage->Hide();
  _rankingStatusDisplay->Hide();
}

void InformationEventIcon::SetData(std::shared_ptr<InformationEventData> event,
                                   std::shared_ptr<InformationArchiveData> archive) {
  Show();
  _eventData = std::move(event);
  _archiveData = std::move(archive);
  if (IsEventShown() && (!_eventData || _eventData->Disabled)) Disable();
}

// ---- Types

void InformationEventIcon::ChangeQuestType(std::string type) {
  _showType = std::move(type);
  if (_showType == "event") ShowEvent();
  else if (_showType == "ranking") ShowRanking();
  else if (_showType == "archive") ShowArchive();
  else if (_showType == "archiveList") ShowArchiveList();
  OnUpMotion();
}

void InformationEventIcon::ShowParts(bool hasPicture, bool isNext, bool isOver) {
  hasPicture ? Enable() : Disable();
  _backgroundImage->Host().SetActive(hasPicture);
  _noEventIcon->Host().SetActive(!hasPicture);
  _labelImage->Host().SetActive(isNext);
  _endImage->Host().SetActive(isOver);
  _clearImage->Hide();
  _presentBoxImage->Hide();
  _rankingStatusDisplay->Hide();
}

void InformationEventIcon::ShowEvent() {
  _ribbonImage->SetImage(_eventLabelSprite);
  if (!_eventData || _eventData->EventId.empty()) return;
  const InformationEventData& event = *_eventData;
  ShowPicture("quest_icon_" + event.EventId);
  const bool isNext = event.Status == "notice";
  const bool isOpen = isNext || event.Status == "start" || event.Status == "join";
  ShowParts(isOpen && !event.Disabled, isNext && !event.IsLocked, event.Status == "end");
  if (event.Status == "start") ShowNotiImage();
  if (event.IsCleared) Complete();
  UpdatePresentChance();
}

void InformationEventIcon::ShowRanking() {
  _ribbonImage->SetImage(_eventLabelSprite);
  if (_eventData) ShowPicture("quest_icon_" + _eventData->EventId);
  ShowParts(true);
  const std::string state = _eventData && _eventData->Ranking ? _eventData->Ranking->State : "";
  if (state == "aggregate") return ShowStatus("集計中");
  if (state == "result") return ShowStatus("結果発表");
  _clearImage->Host().SetActive(_eventData && !_eventData->List.empty() && _eventData->IsCleared);
}

void InformationEventIcon::ShowArchive() {
  _ribbonImage->SetImage(_archiveLabelSprite);
  if (!_archiveData) return;
  ShowPicture("quest_icon_" + _archiveData->EventId);
  ShowParts(true);
  if (IsLastCleared(_archiveData->List)) Complete();
}

void InformationEventIcon::ShowArchiveList() {
  if (_archiveData) return;
  _ribbonImage->SetImage(_archiveLabelSprite);
  ShowPicture(_archiveIconSprite);
  ShowParts(true);
}

void InformationEventIcon::ShowStatus(const char* text) {
  _rankingStatusTxt->SetText(text);
  _rankingStatusDisplay->Show();
}

void InformationEventIcon::Complete() {
  InformationQuestIcon::Complete();
  _clearImage->Show();
  _presentBoxImage->Hide();
}

// ---- Gift box

void InformationEventIcon::UpdatePresentChance() {
  const InformationEventData& event = *_eventData;
  const bool isOn = !event.IsCleared && size_t(event.Step) < event.List.size();
  const std::string questId = isOn ? event.List[size_t(event.Step)]->QuestId : "";
  const auto& chances = event.PresentList;
  const bool wasShown = std::exchange(_isShowPresentBox, false);
  Motion::Cancel(_presentBoxImage->Host());
  const auto chance = std::ranges::find(chances, questId, [](auto& one) { return one->QuestId; });
  if (chance == chances.end() || (*chance)->Status != "current") return _presentBoxImage->Hide();
  _isShowPresentBox = true;
  ShowPresentBox((*chance)->Type, !wasShown);
}

void InformationEventIcon::ShowPresentBox(const std::string& type, bool doMotion) {
  if (!IsEventShown()) return;
  if (type == "previous") _presentBoxImage->SetImage(_previousBox);
  if (type == "firstCome") _presentBoxImage->SetImage(_firstComeBox);
  if (_eventData && _eventData->IsLocked) return;
  Node& box = _presentBoxImage->Host();
  _presentBoxImage->Show();
  box.SetScale(doMotion ? Vec2() : Vec2{1, 1});
  if (doMotion) Motion::Scale(box, {1, 1}, 0.32f).With(Ease::OutBack);
}

REGISTER_COMPONENT(InformationEventIcon);

}  // namespace Halvo
