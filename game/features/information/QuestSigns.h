#pragma once
#include "game/features/information/InformationSubPresenter.h"

namespace Halvo {

/// Updates the icons of the story, of current and past events, and of favours. The rules of quests belong to the Quest
/// scene.
class QuestSigns final : public InformationSubPresenter {
 public:
  void Publish(MethodTable& methods) override;
  void Close() { _laterChances.Cancel(); }
  /// Loads all quests. A newer call replaces an older one.
  void RequestInformationGet() { _request = Start(*this, LoadQuests()); }
  void RequestInformationSpotGet();

 private:
  Task<> LoadQuests();
  void ReceiveInformation(std::shared_ptr<InformationGetData> reply);
  void TrackProgress() const;
  void UpdateLock();
  void SetEventIconMode(std::string key, bool anytime);

  // ---- Steps
  void OnQuestComplete(const std::shared_ptr<QuestCompleteData>& quest);
  void OnStandbyNoti(const std::string& key);
  void OnQuestInfoEffect(const std::string& label);
  void OnUpdateInformation();
  /// Returns the current or past event to which the quest belongs, or null.
  StepQuestData* EventOf(const std::string& questId) const;
  void KeepStoryCode(const std::string& code) const;

  // ---- Extra rewards. They are the same for all players, so requests are rare.
  void RequestPresentchanceList(bool required);
  void SendPresentchanceList();
  void BeginChancesGap();

  std::optional<double> _lastChances;
  ScopedSubscription _request, _laterChances;
  bool _isArchiveOpenSuccess = false;
};

}  // namespace Halvo
