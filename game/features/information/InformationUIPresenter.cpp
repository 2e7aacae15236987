#include "game/features/information/InformationUIPresenter.h"

#include "engine/scene/ComponentRegistry.h"

namespace Halvo {

void InformationUIPresenter::OnInitialize() {
  _view->Initialize(SceneName());
  for (InformationSubPresenter* topic : std::initializer_list<InformationSubPresenter*>{&*_quests, &*_news, &*_taps}) {
    topic->Initialize(Main(), _view->List(), _model);
  }
  _taps->Bind();
}

void InformationUIPresenter::Close() {
  _quests->Close();
  _view->List().Hide();
}

void InformationUIPresenter::Publish(MethodTable& methods) {
  BasePresenter::Publish(methods);
  _quests->Publish(methods);
  _news->Publish(methods);
  _taps->Publish(methods);
  PublishAbundance(methods);

  InformationListView& list = _view->List();
  methods.Add("WillEnterArea", list, &InformationListView::HideUIMotion);
  methods.Add("HideUIMotion", list, &InformationListView::HideUIMotion);
  methods.Add("ShowUIMotion", [&list] { list.ShowUIMotion(false); });
  methods.Add("DidEnterArea", [this, &list] {
    list.ShowUIMotion(true);
    _news->CheckBoard();
  });
  methods.Add("SetupBaseIconArrow", list, &InformationListView::SetupBaseIconArrow);
  methods.Add("OnNotificationCheck", *this, &InformationUIPresenter::OnNotificationCheck);
}

void InformationUIPresenter::PublishAbundance(MethodTable& methods) {
  InformationListView& list = _view->List();
  InformationAbundanceIcon& icon = list.AbundanceIcon();
  methods.Add("SetAbundanceData",
              [this, &list, &icon](bool isCountUp, float part, bool isBonus, std::string firstMessage, bool doMotion) {
                list.SetLocked(InformationIconKind::Abundance, Main().IsTutorial());
                icon.SetData(isCountUp, part, isBonus, std::move(firstMessage), doMotion);
              });
  methods.Add("SetAbundanceUnAvailable", icon, &InformationAbundanceIcon::SetUnAvailable);
  methods.Add("UpdataBonusAbundanceIcon", icon, &InformationAbundanceIcon::SetBonus);
  methods.Add("ChangeAbundanceTimeMode", [&icon](bool) { icon.StartTimer(); });
  methods.Add("UpdateAbundanceTime", icon, &InformationAbundanceIcon::UpdateAbundanceTime);
  methods.Add("UpdateAbundanceHarvestCount", icon, &InformationAbundanceIcon::UpdateAbundanceHarvestCount);
}

void InformationUIPresenter::OnNotificationCheck(std::shared_ptr<NotificationInformationUIData> data) {
  _model->NotificationData = std::move(data);
  if (_model->NotificationData) _view->List().UpdateNotificationBalloon(*_model->NotificationData);
}

/// Sends the request that the server has asked for by a push.
void InformationUIPresenter::WaitToRequest() {
  const std::string command = std::exchange(_waitCommand, {});
  _waitCommandParam = {};
  if (command == "information.get") _quests->RequestInformationGet();
  if (command == "information.spot.get") _quests->RequestInformationSpotGet();
  BasePresenter::WaitToRequest();
}

REGISTER_COMPONENT(InformationUIView);
REGISTER_COMPONENT(InformationUIPresenter);

}  // namespace Halvo
