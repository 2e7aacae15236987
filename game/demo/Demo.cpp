#include "engine/scene/Kinds.h"
#include "game/core/services/SoundManager.h"
#include "game/demo/Garden.h"
#include "game/framework/BasePresenter.h"
#include "game/framework/BaseView.h"
#include "game/protocol/records/AreaData.h"

namespace Demo {

/// Stands in for the area: whichever place the player enters looks like this garden.
class DemoArea final : public BasePresenter {
 public:
  std::string SceneName() const override { return ProjectScene::Area().ToString(); }
  void OnInitialize() override {
    _view->Initialize(SceneName());
    _garden->Picked.Subscribe(*this, [this](int coins) {
      const auto drop = std::make_shared<DropData>();
      drop->Type = "coin";
      drop->Value = coins;
      Main().OnEndDropItem({drop});
    });
  }

  void Publish(Calls& calls) override {
    BasePresenter::Publish(calls);
    calls.Add("IsEndAreaEnterProcess", [this] { return !_isEntering; });
    calls.Add("SetAreaEnterProcess", [this] { _isEntering = true; });
    calls.Add("EndAreaEnterProcess", [this] { _isEntering = false; });
    calls.Add("GetAreaId", [this] { return _areaId; });
    calls.Add("PlayAreaBgm", [](const std::string&) {
      SoundManager::Instance().ChangeAndPlayBgm(SoundBgmConstant::SoundSorceBgmUser, true);
    });
    calls.Add("OnAreaEnter", *this, &DemoArea::OnAreaEnter);
  }
  void Describe(auto& field) {
    BasePresenter::Describe(field);
    field("view", _view);
    field("garden", _garden);
  }

 private:
  void OnAreaEnter(std::shared_ptr<AreaEnterData> reply) {
    _areaId = reply->Area ? reply->Area->AreaId : "";
    _isEntering = false;
    Pipe(ProjectScene::StartUI(), "HideTitleView");
    Pipe(ProjectScene::CommonUI(), "HideLoading", true);
    for (auto* scene : {&ProjectScene::AreaUI(), &ProjectScene::InformationUI()}) Pipe(*scene, "DidEnterArea");
    Pipe(ProjectScene::GlobalUI(), "LoadUserThumbnailAndSkin", reply->Area, "");
    Pipe(ProjectScene::GlobalUI(), "DidEnterArea", reply->Area, "");
    Pipe(ProjectScene::GlobalUI(), "RequestNotificationCheck", false, nullptr);
    Pipe(ProjectScene::GlobalUI(), "RequestDedazavCheck");
    Pipe(ProjectScene::GlobalUI(), "RequestTargetGachaCheck");
  }

  Ref<BaseView> _view;
  Ref<Garden> _garden;
  std::string _areaId;
  bool _isEntering = false;
};

using Garden = ::Demo::Garden;
LAYOUT_KIND_AS(Garden, "DemoGarden");
LAYOUT_KIND(DemoArea);

}  // namespace Demo
