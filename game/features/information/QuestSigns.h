#pragma once
#include "game/features/information/InformationSubPresenter.h"

namespace Halvo {

/// The story, the event, one of before, and what people on the way ask for: what the server says of them, and how the
/// player gets on. The quests' own scene holds their rules.
class QuestSigns final : public InformationSubPresenter {
 public:
  void Publish(MethodTable& methods) override;
  void Close() { _laterChances.Cancel(); }
  /// The one asked for last counts.
  void RequestInformationGet() { _asking = Start(*this, AskForAll()); }
  void RequestInformationSpotGet();

 private:
  Task<> AskForAll();
  void ReceiveInformation(std::shared_ptr<InformationGetData> reply);
  void TrackProgress() const;
  void UpdateLock();
  void SetEventIconMode(std::string key, bool anytime);

  // ---- steps
  void OnQuestComplete(const std::shared_ptr<QuestCompleteData>& quest);
  void OnStandbyNoti(const std::string& key);
  void OnQuestInfoEffect(const std::string& label);
  void OnUpdateInformation();
  /// The event that it belongs to, or the one of before. Null if neither.
  StepQuestData* EventOf(const std::string& questId) const;
  void KeepStoryCode(const std::string& code) const;

  // ---- chances for more than the usual reward. They are the same for all players, so each asks for them rarely
  void RequestPresentchanceList(bool required);
  void SendPresentchanceList();
  void BeginChancesGap();

  std::optional<double> _lastChances;
  ScopedSubscription _asking, _laterChances;
  bool _isArchiveOpenSuccess = false;
};

}  // namespace Halvo
