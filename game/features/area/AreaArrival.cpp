#include "game/features/area/AreaArrival.h"

#include "engine/async/Background.h"
#include "game/avatar/npc/NPCView.h"
#include "game/avatar/npc/SkelNPCView.h"
#include "game/content/ContentLoader.h"
#include "game/core/services/LocalPreferences.h"
#include "game/features/area/AreaPresenter.h"
#include "game/platform/AnalyticsManager.h"
#include "game/platform/ReviewManager.h"
#include "game/protocol/commands/Notices.h"

namespace Halvo {

void AreaArrival::Arrive(const LoadRequest& request, bool isOwn) {
  const auto& hud = ProjectScene::GlobalUI();
  const bool isFirstTrip = Main().IsTutorial() && !isOwn && Main().IsNew();
  if (request.IsEnter || request.IsReplaceAreaDesign) {
    Pipe(ProjectScene::AreaUI(), "DidEnterArea");
    Pipe(hud, "DidEnterArea", request.Area, request.Skin);
    Pipe(ProjectScene::InformationUI(), "DidEnterArea");
    if (!isFirstTrip) {
      View().CameraWork.InitCameraPosition();
      View().CameraWork.ZoomInToInitialZoom(!isOwn);
    }
  }
  if (!request.IsEnter && Self()) Self()->Avatar().PlayAction("joy", false);
  else if (request.IsEnter && isOwn) ReviewManager::Instance().ShowReview(3);
  _area.EndAreaEnterProcess();
  constexpr float CLEAR_OF_BUTTONS = 0.4f;
  if (!request.IsEnter && !request.IsReplaceAreaDesign && Self())
    View().CameraWork.KeepInView(Self()->Host().Position(), CLEAR_OF_BUTTONS);

  if (const int others = Sync().UserCount() - 1; others > 0) {
    Pipe(hud, "ShowAreaEnterText", std::to_string(others) + "人 入室中です");
  }
  Pipe(hud, "ShowChatUIBalloon", 2.f);
  if (_area.Visitors.ApplyPendingChanges()) isFirstTrip ? _area.Own.SendMoveEnd() : StepAside(request.IsEnter);
  ShowOwnersWords();
  GuideFirstSteps(isOwn);
  Start(_area, LoadNameLabels());
  if (Main().HasQuestTaskShortcut() || (Main().HasShortcut() && Main().IsLoadedScene(ProjectScene::Quest()))) {
    _area.Entry.ApplyShortcut();
  }
  _area.Own.Bind();
  request.End();
  PipeWakeIfNotRunning(ProjectScene::Quest(),
                       "OnCheckArchiveTimeUp");  // this check is postponed while a garden is being saved
  Track(request, isOwn);
}

/// Moves the own avatar away from the entrance if another user stands there. After a garden save all users are at the
/// entrance, so each goes to a cell of its own.
void AreaArrival::StepAside(bool isEnter) {
  const WeakRef<AreaAvatarView> self = Self();
  if (!self) return;
  const std::string key = ToUserKey(_area.UserAvatarId());
  const AreaVisitors& visitors = _area.Visitors;
  const Vec3 entry = self->Coord();
  const Vec3 cell = isEnter ? visitors.FreeCellNear(entry, key) : visitors.CellAfterSave(entry, key);
  if (cell != entry) Director().MoveAvatar(self->Code(), cell);
  else if (isEnter) _area.Own.SendMoveEnd();
  constexpr float UNTIL_OTHERS_ARE_SEEN = 1;  // time for users who have entered at the same moment to appear
  if (isEnter) After(_area, UNTIL_OTHERS_ARE_SEEN, [this] { _area.Visitors.LeaveSharedCell(); });
}

void AreaArrival::ShowOwnersWords() {
  const auto& owner = Model().OwnerData;
  if (!owner || !owner->Reaction) return;
  const auto message = [](const std::shared_ptr<UserReactionData>& memo) {
    return memo ? memo->Message : std::string();
  };
  const auto show = [this](const std::string& memo) {
    if (!memo.empty()) Pipe(ProjectScene::GlobalUI(), "ShowGardenMemoView", memo, 1.6f);
  };
  show(message(owner->Reaction->Welcome));
  _ownerWaitingMemo = After(_area, 30, [show, memo = message(owner->Reaction->Waiting)] { show(memo); });
}

void AreaArrival::GuideFirstSteps(bool isOwn) {
  if (!Main().IsTutorial()) return;
  if (!isOwn) {
    if (Main().IsNew()) _area.Films.StartCinema(std::string(Constant::OPENING_CINEMA_CODE), {});
    return;
  }
  if (Main().IsShowedInformationTutorial()) return;
  PipeWakeIfNotRunning(ProjectScene::Faq(), "OpenManualPage", "quest", 1.8f);
  Main().SetShowedInformationTutorial(true);
  if (!LocalPreferences::SavedInitialGarden.Get()) SaveFirstGarden();
}

/// Stores the initial garden as first design, so that players can always return to it.
void AreaArrival::SaveFirstGarden() {
  const auto save = [this](std::string png) {
    DesignSaveCommand command{
        .StorageCode = "design:1", .Title = "はじまりのお庭", .Image = Base64Image{std::move(png)}};
    const auto saved = [](const std::shared_ptr<DesignSaveData>& reply) {
      if (reply->Success) LocalPreferences::SavedInitialGarden.Set(true);
    };
    Main().ExecuteCommand(Request(std::move(command), saved, [](const VeskClientException&) {}));
  };
  // The picture is drawn behind the loading screen, since that takes longer than a frame.
  const auto garden = std::make_shared<const Picture>(AreaUtility::DrawAreaDesign(View().MainCamera()));
  const auto listed = [this, save, garden](const std::shared_ptr<DesignListData>& reply) {
    if (!std::ranges::all_of(reply->List, &AreaDesignData::IsClear)) return;
    Start(_area, [save, garden]() -> Task<> {
      const auto compress = [garden] { return garden->ToPng(); };
      save(co_await Background(compress));
    });
  };
  Main().ExecuteCommand(Request(DesignListCommand{.Type = "user"}, {_area, listed}, [](const VeskClientException&) {}));
}

Task<> AreaArrival::LoadNameLabels() {
  const auto bridges = View().BridgeDic;
  for (auto& [code, bridge] : bridges) {
    const std::string npc = bridge ? AreaWindows::GetNpcCodeByBridge(*bridge) : std::string();
    if (npc.empty() || bridge->Type == "display" || !Director().GetAvatar(npc)) continue;
    const auto label = co_await Try(_area.ContentLoader()->LoadNpcNameLabel(npc));
    AreaAvatarView* const avatar = Director().GetAvatar(npc);
    if (!label || !avatar) continue;
    const auto set = [&](auto* view) {
      if (!view) return;
      view->SetNameLabel(*label.Value);
      if (!_area.Films.IsPlaying()) view->ShowNameLabel();
    };
    set(avatar->Host().Get<SkelNPCView>());
    set(avatar->Host().Get<NPCView>());
  }
}

void AreaArrival::Track(const LoadRequest& request, bool isOwn) const {
  auto& analytics = AnalyticsManager::Instance();
  if (!request.Area->Name.empty()) {
    analytics.TrackWithProperties(AnalyticsManager::Event_Area_Enter, {{"エリア名", request.Area->Name}});
  }
  if (!request.IsEnter && isOwn) {
    const char* const way = request.IsReplaceAreaDesign ? "お庭帳" : "もようがえ";
    analytics.TrackWithProperties(AnalyticsManager::Event_AreaEdit_Save, {{"方法", way}});
  }
  if (request.IsSaveAndReplaceAreaDesign) analytics.Track(AnalyticsManager::Event_AreaDesign_Save);
  if (!isOwn) return;
  const auto flag = [](bool on) { return std::string(on ? "1" : "0"); };
  const auto news = Ask(ProjectScene::InformationUI(), "GetInformationNews", std::shared_ptr<InformationNewsData>());
  const bool hasGift = (news && news->Gift && !news->Gift->List.empty()) || Main().GiftCount() > 0;
  const bool isFull = Ask(ProjectScene::Abundance(), "IsFullAbundanceCount", false);
  analytics.TrackWithProperties(AnalyticsManager::Event_Home,
                                {{"未読のギフト有無", flag(hasGift)}, {"ほうさくタイムの満タン度", flag(isFull)}});
}

}  // namespace Halvo
