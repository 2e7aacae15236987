#include "game/features/quest/QuestPresenter.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/framework/UIMotionUtility.h"

namespace Halvo {

void QuestPresenter::OnInitialize() {
  _view->Initialize(SceneName());
  for (QuestSubPresenter* topic : Topics()) topic->Initialize(Main(), *_view, _model);
  const auto close = [this] { _panels->CloseQuestView(true, true); };
  _clear->CloseQuestView = _shortcuts->CloseQuestView = close;
  _progress->Celebrate = [this](ClearedQuests quests) { _clear->Celebrate(std::move(quests)); };
  _panels->OnRefreshed = [this] {
    _clear->OnUpdateInformation();
    // The server doesn't know yet that the tutorial has ended if the connection was lost at that moment.
    if (Main().IsTutorial() && _panels->SeriesNumber() > 0) _progress->EndTutorial(true);
  };
  _panels->OnSpotChange = [this] { _spots->OnSpotGet(); };
  _panels->OnArchiveTimeUp = [this] { _archives->OnArchiveTimeUp(); };
  _panels->OnEventChange = [this] { _ranking->OnEventChange(); };
  _panels->WillClose = [this] {
    _archives->CloseWindows();
    _ranking->OnClose();
  };
}

void QuestPresenter::Publish(MethodTable& methods) {
  BasePresenter::Publish(methods);
  for (QuestSubPresenter* topic : Topics()) topic->Publish(methods);
}

void QuestPresenter::Close() {
  RotateUtility::DenyPortrait();
  _archives->Close();
  for (const char* const label : {QuestLabel::Base, QuestLabel::Event, QuestLabel::Archive}) _view->RemoveWindow(label);
}

REGISTER_COMPONENT(QuestPresenter);

}  // namespace Halvo
