#pragma once
#include "game/features/cinema/CinemaView.h"
#include "game/framework/BasePresenter.h"
#include "game/protocol/commands/CutScenes.h"

namespace Halvo {

struct CinemaModel {
  std::shared_ptr<ScenarioGambitData> ScenarioData;  // the film that is playing
};

/// Presenter of everything that lies over the area while a film plays. Also skips films.
class CinemaPresenter final : public BasePresenter {
 public:
  std::string SceneName() const override { return ProjectScene::Cinema().ToString(); }
  void OnInitialize() override;
  void AdjustSafeArea() override { _view->AdjustSafeArea(); }

  void Publish(MethodTable& methods) override;
  void Describe(auto& field) {
    BasePresenter::Describe(field);
    FIELDS(field, _view);
  }

 private:
  void Standby(std::shared_ptr<ScenarioGambitData> data);
  void StartCinema();
  void HideCinemaUI();
  Task<> Skip();

  WeakRef<CinemaView> _view;
  CinemaModel _model;
  int32_t _currentSceneIndex = 0;  // number of the film's frame that is playing
  ScopedSubscription _skipping;
};

}  // namespace Halvo
