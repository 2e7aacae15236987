#pragma once
#include "game/features/filmeditor/CinemaCreator.h"
#include "game/framework/BasePresenter.h"
#include "game/framework/BaseView.h"

namespace Halvo {

/// Opens the film editor over the current area and plays its films there. Players can't open it. Developers run: ./run
/// --stage all --call FilmEditor.Open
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
  /// Removes everybody who has joined for a film, and resets the others.
  void ClearStage() const;
  void Play(const ScenarioGambitData& film) const;
  void UseCamera(const ScenarioGambitSceneData& step);

  WeakRef<BaseView> _view;
  WeakRef<CinemaCreator> _editor;
  std::vector<std::string> _residents;  // characters who were here when the editor was opened
};

}  // namespace Halvo
