#pragma once
#include "game/features/filmeditor/CinemaCreator.h"
#include "game/framework/BasePresenter.h"
#include "game/framework/BaseView.h"

namespace Halvo {

/// Opens the film editor over the area in which the player stands, and plays there what is made in it. No way in the
/// game leads here: ./run --stage all --call FilmEditor.Open
class FilmEditorPresenter final : public BasePresenter {
 public:
  std::string SceneName() const override { return "FilmEditor"; }
  void OnInitialize() override;
  void AdjustSafeArea() override { _view->AdjustSafeArea(); }

  void Publish(MethodTable& methods) override;
  void Describe(auto& field) {
    BasePresenter::Describe(field);
    FIELDS(field, _view, _editor);
  }

 private:
  void Open();
  void Leave();
  static std::vector<std::string> PeopleHere();
  /// As it was before the film: who came for it has gone.
  void ClearStage() const;
  void Play(const ScenarioGambitData& film) const;
  void UseCamera(const ScenarioGambitSceneData& step);

  WeakRef<BaseView> _view;
  WeakRef<CinemaCreator> _editor;
  std::vector<std::string> _residents;  // who was here before
};

}  // namespace Halvo
