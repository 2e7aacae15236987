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
  const auto toGarden = [this] { Pipe(ProjectScene::Area(), "SetNormalMode"); };
  calls.Add("OpenSpotPanel", toGarden);
  calls.Add("OpenArchiveListPanel", toGarden);
  calls.Add("OpenRankingPanel", toGarden);
  // So there is no past event whose time could be up, and no ranking to be counted anew.
  calls.Add("OnCheckArchiveTimeUp", [] {});
  calls.Add("OpenFirstArchiveAttentionView", [] {});
  calls.Add("EnableUpdateRanking", [] {});
}

void QuestPresenter::Close() {
  RotateUtility::DenyPortrait();
  for (const char* const label : {QuestLabel::Base, QuestLabel::Event, QuestLabel::Archive}) _view->RemoveWindow(label);
}

LAYOUT_KIND(QuestPresenter);

}  // namespace Halvo
