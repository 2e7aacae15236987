#include "game/features/filmeditor/FilmEditorPresenter.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/area/view/AreaBehaviour.h"
#include "game/features/filmeditor/FilmText.h"

namespace Halvo {

void FilmEditorPresenter::Publish(MethodTable& methods) {
  BasePresenter::Publish(methods);
  methods.Add("Open", *this, &FilmEditorPresenter::Open);
  methods.Add("IsUnfinished", [this] { return _isOpen; });
}

void FilmEditorPresenter::OnInitialize() {
  _view->Initialize(SceneName());
  _editor->OnTappedPreviewButton = [this](const FilmStep& step) {
    ScenarioGambitData film;
    film.Scenes = {{step}};
    Play(film);
  };
  _editor->OnTappedParamaterButton = [this](const FilmStep& step) { UseCamera(*step); };
  _editor->OnSaved = [this](const std::string& file) {
    Pipe(ProjectScene::CommonUI(), "ShowToast", file + "を ほぞんしました");
  };
  _editor->Initialize(ContentLoader());
  _editor->PlayButton().OnClick([this] {
    ClearStage();
    if (_editor->Data()) Play(*_editor->Data());
  });
  _editor->ResetPositionButton().OnClick([this] { ClearStage(); });
  _editor->CloseConfirmView().OnExcute = [this] { Leave(); };
}

void FilmEditorPresenter::Open() {
  if (std::exchange(_isOpen, true)) return;
  if (const auto* const area = AreaBehaviour::Instance()) _editor->SetAreaId(area->AreaId);
  _residents = PeopleHere();
  OrderedMap<std::string> people;
  for (const std::string& code : _residents) people[code] = code;
  _editor->SetNpcDic(std::move(people));
  _editor->InitView();
  _editor->Show();
  Pipe(ProjectScene::AreaUI(), "SetHideUIMode", true);
  PipeWakeIfNotRunning(ProjectScene::Cinema(), "HideCinemaUI");  // this also removes the fade of the last film
}

void FilmEditorPresenter::Leave() {
  _isOpen = false;
  _editor->Hide();
  Pipe(ProjectScene::AreaUI(), "SetShowUIMode");
}

std::vector<std::string> FilmEditorPresenter::PeopleHere() {
  std::vector<std::string> people;
  const auto* const area = AreaBehaviour::Instance();
  if (!area) return people;
  for (const auto* const one : area->ObjectsLayer().FindAllInSubtree<AreaAvatarView>()) {
    if (!one->IsPlayer()) people.push_back(one->Code());
  }
  return people;
}

void FilmEditorPresenter::ClearStage() const {
  Pipe(ProjectScene::Area(), "ResetAllCinemaAvatarInfo");
  for (const std::string& code : PeopleHere()) {
    if (!std::ranges::count(_residents, code))
      AreaBehaviour::Instance()->GardenAvatarDirector.RemoveAvatar(code, false);
  }
}

/// Plays the film as it would be saved, so that it can be edited meanwhile.
void FilmEditorPresenter::Play(const ScenarioGambitData& film) const {
  Pipe(ProjectScene::Area(), "PreviewCinemaJob", ReadFilm(WriteFilm(film)));
}

void FilmEditorPresenter::UseCamera(const ScenarioGambitSceneData& step) {
  constexpr float FIXED_ZOOM = 366;  // size to which a "fixedZoom" step adds
  const auto* const area = AreaBehaviour::Instance();
  if (!area) return;
  const Vec3 place = area->CameraWork.GetCurrentCameraPosition();
  const float size = area->MainCamera().HalfHeight - (step.Type == "fixedZoom" ? FIXED_ZOOM : 0);
  if (step.Type == "move") _editor->UpdateCameraPos(int(std::lround(place.x)), int(std::lround(place.y)));
  else _editor->UpdateCameraSize(int(std::lround(size)));
}

REGISTER_COMPONENT(FilmEditorPresenter);

}  // namespace Halvo
