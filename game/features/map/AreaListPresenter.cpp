#include "game/features/map/AreaListPresenter.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/content/ContentLoader.h"
#include "game/core/names/AreaAvatarStatus.h"
#include "game/core/names/TipsType.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/StringUtility.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/WayOut.h"

namespace Halvo {

void AreaListPresenter::Publish(MethodTable& methods) {
  BasePresenter::Publish(methods);
  methods.Add("OpenAreaList", *this, &AreaListPresenter::OpenAreaList);
  methods.Add("SetDataUpdate", *this, &AreaListPresenter::SetDataUpdate);
  methods.Add("AskAnew", [this] {
    if (_view->IsOpen) _refreshing = Start(*this, Refresh());
  });
  methods.Add("CloseAreaListScene", *this, &AreaListPresenter::CloseAreaListScene);
  methods.Add("CloseAreaList", [this] {
    if (_view->IsOpen) OnTappedCloseSceneButton();
  });
}

void AreaListPresenter::OnInitialize() {
  _view->Initialize(SceneName());
  _view->Popup().Initialize(ContentLoader());
  _view->Popup().CancelButton().OnClick([this] { HidePopup(); });
}

// ---- Opening

void AreaListPresenter::OpenAreaList() {
  HidePopup();
  _view->AreaMap().CloseButton().OnClick([this] { OnTappedCloseSceneButton(); });
  if (!_view->HasData) {
    if (!_loading.Active()) _loading = Start(*this, LoadList());
    return;
  }
  HideLoading();
  _view->ShowUIMotion();
  _requests.RunIfFree([this] { _refreshing = Start(*this, Refresh()); });
}

void AreaListPresenter::SetDataUpdate() {
  if (_view->IsOpen || _loading.Active() || _travelling.Active()) _isUpdate = true;
  else CloseAreaListScene();
}

static bool HasAreas(const AreaMapData& map) { return map.Base && map.Base->Main; }

/// Shows the map once all pictures have been loaded.
Task<> AreaListPresenter::LoadList() {
  LoadingScreenLock waiting(Main());
  const auto reply = co_await Try(Send(AreaMapCommand()));
  if (!reply || !HasAreas(**reply.Value)) {  // nothing can be shown without the list
    OnTappedCloseSceneButton();
    if (reply.Error) std::rethrow_exception(reply.Error);
    co_return ShowErrorToast(ErrorMessages::getMessage("area.notFound"));
  }
  _view->HasData = true;
  co_await Seconds(0.123);
  SetAreaMap(**reply.Value);
  _view->AreaMap().SetInitialButtonPosition();
  const auto isComplete = [this] { return _loadedCount >= _iconNum; };
  co_await Try(WithWayOut(Main(), Until(isComplete)));  // players who don't wait see the pictures later
  waiting.Release();
  _view->ShowUIMotion();
}

Task<> AreaListPresenter::Refresh() {
  const auto reply = co_await Try(Send(AreaMapCommand()));
  if (!reply || !HasAreas(**reply.Value) || ToJson(**reply.Value) == _shown) co_return;
  SetAreaMap(**reply.Value);
  _view->AreaMap().UpdateButtonPosition();
}

void AreaListPresenter::SetAreaMap(const AreaMapData& map) {
  AreaListMapView& view = _view->AreaMap();
  _shown = ToJson(map);
  _loadedCount = _iconNum = 0;
  const WeakRef<Halvo::ContentLoader> loader(ContentLoader());
  const Callback<void()> loaded{*this, [this] {
                                  ++_loadedCount;
                                  ShowLoadingCount();
                                }};
  const auto add = [&](const Area& area, const char* type) {
    area->Type = type;
    ++_iconNum;
    return area;
  };
  auto &stories = view.Stories(), &events = view.Events();
  stories.ResetAreaIcons();
  events.ResetAreaIcons();
  const Area main = add(map.Base->Main, "story");
  Prepare(stories.AddMainIcon(main, loader, loaded), main, Vec2{62, 6});
  for (auto& area : map.Base->List)
    Prepare(stories.AddAreaIcon(add(area, "story"), loader, loaded), area, Vec2{52, -12});
  const Area now = map.Event ? map.Event->Current : nullptr;
  view.ShowNonEventIcon(!now);
  if (now) Prepare(events.AddMainIcon(add(now, "onTimeEvent"), loader, loaded), now);
  else events.HideMainIcon();
  if (map.Event) {
    // The newest event is last in the list, but first on the map.
    for (auto area = map.Event->List.rbegin(); area != map.Event->List.rend(); ++area) {
      Prepare(events.AddAreaIcon(add(*area, "event"), loader, loaded), *area);
    }
  }
  ShowLoadingCount();
  view.CalLineData();
}

void AreaListPresenter::ShowLoadingCount() {
  Pipe(ProjectScene::CommonUI(), "SetLoadingTextNonLog",
       StringUtility::join("おでかけ準備中 [", _loadedCount, " / ", _iconNum, "]"));
}

/// During the first quests of the story, an arrow points at the area with the next one.
void AreaListPresenter::Prepare(AreaListMapIconView& icon, const Area& area, std::optional<Vec2> arrow) {
  icon.HideBaseIconArrow();
  if (arrow && icon.IsQuestTarget()) {
    const int series = Ask(ProjectScene::Quest(), "GetBaseQuestSeriesNo", -1);
    if (series != -1 && series < 4 && Ask(ProjectScene::Quest(), "GetBaseQuestStep", -1) == 0)
      icon.SetupBaseIconArrow(*arrow);
  }
  if (area->Notification) {
    auto& badge = icon.NotificationBalloon();
    const std::string& type = area->Notification->BadgeType;
    if (type == "arrival") badge.SetArrivalIcon();
    else if (type == "newRelease") badge.SetNewWorkIcon();
    else badge.SetNewIcon();
    badge.ShowUIMotion();
  } else {
    icon.NotificationBalloon().HideUIMotion();
  }
  const auto touched = [&icon, hasBadge = area->Notification != nullptr](bool on) {
    on ? icon.MotionOver() : icon.MotionOut();
    if (hasBadge) on ? icon.NotificationBalloon().OnEnter() : icon.NotificationBalloon().OnExit();
  };
  icon.Button().OnDown([touched] { touched(true); });
  icon.Button().OnUp([touched] { touched(false); });
  icon.Button().OnClick({*this, [this, area] { ShowPopup(area); }});
}

// ---- Selecting an area

void AreaListPresenter::ShowPopup(const Area& area) {
  _view->LockLayer().Show();
  _view->Popup().SubmitButton().OnClick([this, area] { RequestEnterArea(*area); });
  const bool isEventLock = Ask(ProjectScene::InformationUI(), "IsEventLock", false);
  const std::string story = area->Type == "story" ? Ask(ProjectScene::Quest(), "BaseQuestSeries", std::string()) : "";
  _view->Popup().UpdateAndShow(*area, isEventLock, story);
}

void AreaListPresenter::HidePopup() {
  _view->Popup().HideUIMotion();
  _view->LockLayer().Hide();
}

void AreaListPresenter::RequestEnterArea(const AreaMapInfoData& area) {
  if (Ask(ProjectScene::Area(), "GetAreaId", std::string()) == area.Code) return OnTappedCloseSceneButton();
  _view->Popup().SubmitButton().OnClick(Callback<void()>());  // ignores further taps
  Pipe(ProjectScene::Area(), "SetForceSelfAreaAvatarStatus", AreaAvatarStatus::Normal);
  _travelling = Start(*this, Travel(area.Code, area.Type == "story"         ? TipsType::MoveAreaToStory
                                               : area.Type == "event"       ? TipsType::MoveAreaToEvent
                                               : area.Type == "onTimeEvent" ? TipsType::MoveAreaToOnTime
                                                                            : TipsType::MoveAreaTo));
}

Task<> AreaListPresenter::Travel(std::string code, TipsType tips) {
  const LoadingScreenLock waiting(Main(), tips);  // shown until the area change shows its own loading screen
  _view->HideUIMotion(true);
  co_await Seconds(0.76);
  // The garden's owner may have saved while the map was open. The question about that returns if entering fails.
  if (Ask(ProjectScene::GlobalUI(), "CloseConfirmAreaUpdateWindow", false)) {
    Pipe(ProjectScene::Area(), "EndAreaEnterProcess");
  }
  HidePopup();  // if entering fails, the player is in the garden again
  Main().RequestAreaEnter(code, false);
  if (_isUpdate) CloseAreaListScene();  // if entering fails, the next opening loads a new map
}

// ---- Closing

void AreaListPresenter::OnTappedCloseSceneButton() {
  _view->AreaMap().CloseButton().OnClick(Callback<void()>());
  HideUIMotion();
  // Runs even if the scene has been closed by then.
  After(World::GlobalOwner(), 0.14, [main = WeakRef<IMainPresenter>(Main())] {
    if (main) main->PipeScene({ProjectScene::AreaUI(), "EndAreaList"}, false);
  });
}

/// Closes the map, and the scene if its data is outdated or memory is low.
void AreaListPresenter::HideUIMotion() {
  HidePopup();
  Pipe(ProjectScene::Area(), "SetForceSelfAreaAvatarStatus", AreaAvatarStatus::Normal);
  _view->HideUIMotion(true);
  const bool isMemoryShort =
      LocalPreferences::LowMemoryMode.Get() || LocalDebugPreferences::TemporaryLowMemoryMode.Get();
  if (!std::exchange(_isUpdate, false) && !isMemoryShort) return;
  After(*this, MotionParameter::Instance().UIAreaListHideDuration, [this] { CloseAreaListScene(); });
}

REGISTER_COMPONENT(AreaListPresenter);

}  // namespace Halvo
