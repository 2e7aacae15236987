#pragma once
#include "game/features/abundance/AbundanceView.h"
#include "game/framework/BasePresenter.h"

namespace Halvo {

/// The harvest time: each harvest fills an apple, and a full one can begin a time in which plants yield more. The
/// server decides how much. The apple is one of the signs, and a small panel beside them tells the rest.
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
  // ---- the panel
  void OpenAbundance();
  void CloseAbundance(bool doMotion, bool doResetSelfMode);

  // ---- what the server says
  Task<> RequestAbundanceDetail();
  void OnAbundanceDetail(std::shared_ptr<AbundanceDetailData> reply);
  void UpdateStatus(const std::shared_ptr<AbundanceData>& status);
  void OnAbundanceEvent(std::shared_ptr<AbundanceDetailEventData> event);
  /// Then it is asked what there is without it.
  void AwaitEventsEnd();
  /// Takes over what has changed. What it can't tell is asked for.
  void Keep(const AbundanceData& status);

  // ---- a harvest time
  Task<> StartHarvestTime();
  void BeginHarvestTime(const AbundanceData& status);
  void Count(const AbundanceData& status);
  void CountDown();
  void EndHarvestTime();
  /// Which part of it is over.
  double Elapsed() const;
  void UpdateArea() {
    Pipe(ProjectScene::Area(), "AbundanceUpdate", Ask(ProjectScene::Area(), "GetAreaId", std::string()));
  }

  WeakRef<AbundanceView> _view;
  std::shared_ptr<AbundanceDetailData> _details;  // none until the server has told
  double _totalTime = 0;                          // of a harvest time, in milliseconds
  double _expire = 0;                             // the end of the one that runs
  ScopedSubscription _clock;                      // counts it down, or waits for the end of an event
  bool _isLastMinuteTold = false, _isEndTold = false, _isToBeAsked = false;
};

}  // namespace Halvo
