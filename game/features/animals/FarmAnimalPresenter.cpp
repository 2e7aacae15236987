#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/ModeUtility.h"
#include "game/features/animals/FarmAnimalListView.h"
#include "game/framework/BasePresenter.h"
#include "game/framework/BaseView.h"
#include "game/framework/SceneKeepAlive.h"

namespace Halvo {

class FarmAnimalView final : public BaseView {
 public:
  FarmAnimalListView& ListView() const { return *_listView; }
  void Initialize(const std::string& sceneName) override {
    BaseView::Initialize(sceneName);
    _listView->Initialize(UITextureLoader());
  }
  void Describe(auto& field) {
    BaseView::Describe(field);
    FIELDS(field, _listView);
  }

 private:
  WeakRef<FarmAnimalListView> _listView;
};

/// Screen for choosing the animal that walks in the garden.
class FarmAnimalPresenter final : public BasePresenter {
 public:
  std::string SceneName() const override { return "FarmAnimal"; }
  void OnInitialize() override;
  void AdjustSafeArea() override { _view->AdjustSafeArea(); }
  void Publish(MethodTable& methods) override;

  void OpenFarmAnimal();
  void HideUIMotion(bool doMotion, bool doResetSelfMode, bool doCloseScene);

  void Describe(auto& field) {
    BasePresenter::Describe(field);
    FIELDS(field, _view);
  }

 private:
  void RequestAnimals();
  Task<> Choose(std::string code);

  WeakRef<FarmAnimalView> _view;
  ScopedSubscription _closing;
};

void FarmAnimalPresenter::Publish(MethodTable& methods) {
  BasePresenter::Publish(methods);
  methods.Add("OpenFarmAnimal", *this, &FarmAnimalPresenter::OpenFarmAnimal);
  methods.Add("HideUIMotion", *this, &FarmAnimalPresenter::HideUIMotion);
  methods.Add("AskAnew", *this, &FarmAnimalPresenter::RequestAnimals);
}

void FarmAnimalPresenter::OnInitialize() {
  _view->Initialize(SceneName());
  _view->ListView().OnClickItem = [this](const std::string& code) { Start(*this, Choose(code)); };
  _view->ListView().CloseButton().OnClick([this] { HideUIMotion(true, true, true); });
}

void FarmAnimalPresenter::OpenFarmAnimal() {
  _isOpen = true;
  _closing.Cancel();
  Pipe(ProjectScene::Area(), "StartPullUpUI", SelectMode::FarmAnimal);
  _view->ListView().ShowUIMotion({*this, [this] { RequestAnimals(); }});
}

void FarmAnimalPresenter::RequestAnimals() {
  Send(PcFarmAnimalListCommand(), {*this, [this](const auto& reply) { _view->ListView().SetData(*reply); }});
}

void FarmAnimalPresenter::HideUIMotion(bool doMotion, bool doResetSelfMode, bool doCloseScene) {
  constexpr double LOWERED = 0.6;
  if (!std::exchange(_isOpen, false)) return;
  if (doResetSelfMode) Pipe(ProjectScene::Area(), "EndPullUpUI");
  _view->ListView().HideUIMotion(doMotion);
  if (doCloseScene) _closing = After(*this, LOWERED, [this] { Main().CloseScene(ProjectScene::FarmAnimal()); });
}

Task<> FarmAnimalPresenter::Choose(std::string code) {
  const SceneKeepAlive untilItHasCome(*this);
  const auto animal = co_await Send(PcFarmAnimalSaveCommand{.Code = code});
  _view->ListView().SelectedItem(animal->Code);
  if (Main().IsSelfArea())
    Pipe(ProjectScene::Area(), "UpdateFarmAnimal", animal);  // players elsewhere see the change on coming home
}

REGISTER_COMPONENT(FarmAnimalView);
REGISTER_COMPONENT(FarmAnimalPresenter);

}  // namespace Halvo
