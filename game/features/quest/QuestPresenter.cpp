#include "game/features/quest/QuestPresenter.h"

#include "engine/scene/Kinds.h"
#include "game/framework/MotionNotices.h"

namespace Halvo {

void QuestPresenter::OnInitialize() {
  _view->Initialize(SceneName());
  for (QuestTopic* topic : Topics()) topic->Initialize(Main(), *_view, _model);
  const auto close = [this] { _panels->CloseQuestView(true, true); };
  _clear->CloseQuestView = _shortcuts->CloseQuestView = close;
  _progress->Celebrate = [this](ClearedQuests quests) { _clear->Celebrate(std::move(quests)); };
  _panels->OnRefreshed = [this] { _clear->OnUpdateInformation(); };
}

void QuestPresenter::Publish(Calls& calls) {
  BasePresenter::Publish(calls);
  for (QuestTopic* topic : Topics()) topic->Publish(calls);
  // These panels are still to come. The garden has made room for them already.
  for (const char* const panel : {"OpenSpotPanel", "OpenArchiveListPanel", "OpenRankingPanel"}) {
    calls.Add(panel, [this] { Pipe(ProjectScene::Area(), "SetNormalMode"); });
  }
  // So there is no past event whose time could be up, and no ranking to be counted anew.
  for (const char* const news : {"OnCheckArchiveTimeUp", "OpenFirstArchiveAttentionView", "EnableUpdateRanking"}) {
    calls.Add(news, [] {});
  }
}

void QuestPresenter::Close() {
  RotateUtility::DenyPortrait();
  for (const char* const label : {QuestLabel::Base, QuestLabel::Event, QuestLabel::Archive}) _view->RemoveWindow(label);
}

LAYOUT_KIND(QuestPresenter);

}  // namespace Halvo
