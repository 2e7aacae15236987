// End of a past event. The player is asked about it as soon as no other screen is open.
#include "game/features/quest/archive/ArchiveTerms.h"
#include "game/features/quest/archive/Archives.h"
#include "game/framework/GardenSight.h"

namespace Halvo {

bool Archives::IsTimeUp() const {
  const auto& event = Model().ArchiveData;
  const bool isAsked = _question.IsOpen() || _offer == WeakRef<ArchiveOfferView>(_archiveContinueView);
  return !isAsked && event && event->Term && HasEnded(*event->Term);
}

/// Asks about the end if the days are over.
void Archives::OnCheckArchiveTimeUp() {
  if (IsTimeUp() && !_asking.Active()) _asking = Start(*this, AskAboutEnd());
}

Task<> Archives::AskAboutEnd() {
  do co_await NextFrame();
  while (IsTimeUp() && (WasAskedJustNow() || !IsWayFree()));
  if (IsTimeUp() && !ShowEndIfCleared()) _request = Start(*this, OfferMoreDays(Model().ArchiveData->EventId));
}

/// Returns whether a question may open now. Closes the panel of the quests.
bool Archives::IsWayFree() {
  if (Model().CurrentType.empty()) return GardenSight::IsIdle(Main());
  const bool isFree = GardenSight::IsFree(Main(), ProjectScene::Quest().ToString());
  if (isFree) _panels->CloseQuestView(false, true);
  return isFree;
}

Task<> Archives::OfferMoreDays(std::string eventId) {
  const Conditions conditions = co_await RequestArchiveConditionGet(std::move(eventId));
  if (!conditions) co_return;
  if (conditions->Current) {
    if (conditions->Term && HasEnded(*conditions->Term))
      ShowArchiveEndView(conditions->Title, ArchiveEndReason::PeriodOver);
  } else if (conditions->IsFirst) {
    PipeWakeIfNotRunning(ProjectScene::InformationUI(), "RequestInformationGet");
  } else {
    _archiveContinueView->UpdateData(*conditions);
    ShowOffer(*_archiveContinueView, conditions, ScreenLock(SceneCanvas::Quest::Base, ModalOpener::DIM));
  }
}

bool Archives::ShowEndIfCleared() {
  const auto& event = Model().ArchiveData;
  if (!event || event->List.empty() || !event->List.back()->IsCleared) return false;
  ShowArchiveEndView(event->List.back()->Title, ArchiveEndReason::Cleared);
  return true;
}

void Archives::ShowArchiveEndView(const std::string& title, ArchiveEndReason end) {
  _archiveEndView->UpdateData(title, end);
  _question.Open(*_archiveEndView, SceneCanvas::Quest::Front);
}

Task<> Archives::RequestArchiveClose() {
  const LoadingScreenLock waiting(Main());
  CloseWindows();
  co_await Send(ArchiveCloseCommand());
  Model().SetArchiveData(nullptr);  // the player must not be asked to extend the event
  _panels->CloseQuestView(false, true);
  PipeWakeIfNotRunning(ProjectScene::InformationUI(), "RequestInformationGet");
}

}  // namespace Halvo
