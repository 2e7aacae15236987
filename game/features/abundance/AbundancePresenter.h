#pragma once
#include "game/features/abundance/AbundanceView.h"
#include "game/framework/BasePresenter.h"

namespace Halvo {

/// Harvest time: each harvest fills an apple among the information icons. When it is full, the player can start a time
/// in which plants yield more. The server keeps the count.
class AbundancePresenter final : public BasePresenter {
 public:
  std::string SceneName() const override { return ProjectScene::Abundance().ToString(); }
  bool IsOpen() const override { return _view->DetailView().IsActive(); }
  void OnInitialize() override;
  void Close() override;
  void AdjustSafeArea() override { _view->AdjustSafeArea(); }
  void Publish(MethodTable& methods) override;

  void Describe(auto& field) {
    BasePresenter::Describe(field);
    FIELDS(field, _view);
  }

 private:
  // ---- Panel
  void OpenAbundance();
  void CloseAbundance(bool doMotion, bool doResetSelfMode);

  // ---- Data from the server
  Task<> RequestAbundanceDetail();
  void OnAbundanceDetail(std::shared_ptr<AbundanceDetailData> reply);
  void UpdateStatus(const std::shared_ptr<AbundanceData>& status);
  void OnAbundanceEvent(std::shared_ptr<AbundanceDetailEventData> event);
  /// Requests the details again when the current event ends.
  void AwaitEventsEnd();
  /// Stores a new state. Requests the details if an event has started or ended, since `status` lacks its data.
  void Keep(const AbundanceData& status);

  // ---- Harvest time
  Task<> StartHarvestTime();
  void BeginHarvestTime(const AbundanceData& status);
  void Count(const AbundanceData& status);
  void CountDown();
  void EndHarvestTime();
  /// Returns the part of the harvest time that is over, from 0 to 1.
  double Elapsed() const;
  void UpdateArea() {
    Pipe(ProjectScene::Area(), "AbundanceUpdate", Ask(ProjectScene::Area(), "GetAreaId", std::string()));
  }

  WeakRef<AbundanceView> _view;
  std::shared_ptr<AbundanceDetailData> _details;  // null until the server has sent the details
  double _totalTime = 0;                          // length of a harvest time in milliseconds
  double _expire = 0;                             // end of the current harvest time
  ScopedSubscription _clock;                      // timer for the countdown, or for the end of an event
  bool _isLastMinuteAnnounced = false, _isEndAnnounced = false, _needsDetails = false;
};

}  // namespace Halvo
