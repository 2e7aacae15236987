#include "game/features/garden/GardenNotices.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/names/AreaAvatarStatus.h"
#include "game/core/services/VeskClock.h"
#include "game/features/garden/AreaUIPresenter.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/protocol/commands/Abundance.h"

namespace Halvo {

static constexpr int WINDOW = int(SceneCanvas::AreaUI::Middle);

void GardenNotices::Initialize(AreaUIPresenter& tools, IMainPresenter& main, WeakRef<ITextureLoader> loader) {
  AreaUISubPresenter::Initialize(tools, main, std::move(loader));
  View().GardeningMenu().FishingInformationButton().OnClick([this] { OnClickFishing(); });
  View().MultipleTimeView().ShowDetail = [this](const Multiple& data) { ShowMultipleTimeWindow(*data); };
  View().MultipleTimeWindow().ShowFaq = [this](const std::string& page) {
    const int order = SceneCanvasManager::Instance().GetSortingOrder(ProjectScene::AreaUI().ToString(),
                                                                     int(SceneCanvas::AreaUI::Front));
    OpenManual(View().MultipleTimeWindow().FaqButton().Host(), page, order);
  };
}

void GardenNotices::Publish(MethodTable& methods) {
  auto& pond = View().GardeningMenu().FishingInformationButton();
  methods.Add("OnNotificationCheck", [this](std::shared_ptr<NotificationGardenMenuData> data) {
    View().GardeningMenu().ShowNotification("gardenmenu_menu");
    Model().NotificationGardenMenuData = std::move(data);
  });
  methods.Add("OnNotificationCheckFishing", *this, &GardenNotices::OnNotificationCheckFishing);
  methods.Add("LockFishingButton", [&pond] { pond.SetLockImage(true); });
  methods.Add("UnlockFishingButton", [&pond] { pond.SetLockImage(false); });
  methods.Add("IsFishingAbundance", [&pond] { return pond.IsAbundance(); });
  methods.Add("IsUseChum", [&pond] { return pond.IsUseChum(); });
  methods.Add("GetFishingAbundanceTerm", [this] { return _fishingAbundanceTerm; });
  methods.Add("GetFishingAbundanceTimerTxt", [&pond] { return pond.GetAbundanceTimerTxt(); });

  methods.Add("MultipleTimeTargetCode", [this] { return View().MultipleTimeView().MultipleTimeTargetCode(); });
  methods.Add("StartMultipleTime", [this](Multiple data) { UpdateAndShowMultipleTimeView(std::move(data), false); });
  methods.Add("RequestAbundanceStatus", *this, &GardenNotices::RequestAbundanceStatus);
  methods.Add("ShowHeaderAlert", [this] {
    if (IsMultipleTimeShowable()) View().ShowMultipleTimeView(false, true, true);
  });
}

void GardenNotices::DidEnterArea() {
  if (Main().IsTutorial()) View().GardeningMenu().FishingInformationButton().SetLockImage(true);
}

// ---- The menu

void GardenNotices::OnOpenGardeningMenu() {
  const auto& badges = Model().NotificationGardenMenuData;
  if (!badges) return;
  auto& menu = View().GardeningMenu();
  if (badges->Animal) menu.ShowNotification("gardenmenu_animal");
  if (badges->Gardenbook) menu.ShowNotification("gardenmenu_oniwa");
  if (badges->Furniture) menu.ShowNotification("gardenmenu_edit");
}

void GardenNotices::OnCloseGardeningMenu() {
  if (!Model().NotificationGardenMenuData) return;
  for (auto key : {"gardenmenu_animal", "gardenmenu_oniwa", "gardenmenu_edit"})
    View().GardeningMenu().HideNotification(key);
}

// ---- Fishing

void GardenNotices::OnNotificationCheckFishing(std::shared_ptr<NotificationFishingDataList> badges) {
  bool isNew = false, isLimited = false, isUseChum = false, isAbundance = false;
  std::string text;
  for (auto& badge : badges ? badges->List : DataList<NotificationFishingData>()) {
    if (badge->BadgeType == "new") isNew = true;
    else if (badge->BadgeType == "limited") isLimited = true;
    else if (badge->BadgeType == "inUseChum") isUseChum = true;
    else if (badge->BadgeType == "abundance") {
      isAbundance = true;
      if (badge->Term) StartCountFishingAbundance(badge->Term);
      else _fishingAbundanceTerm = nullptr;
    }
    if (badge->Text.empty()) continue;
    text = badge->Text;
    Model().FishingTextNotificationData = badge;
  }
  if (!isAbundance) EndFishingAbundance();
  View().GardeningMenu().FishingInformationButton().ShowNotification(isNew, isLimited, isUseChum, isAbundance, text);
}

void GardenNotices::StartCountFishingAbundance(std::shared_ptr<TermData> term) {
  _fishingAbundanceTerm = std::move(term);
  _fishingAbundanceTimer = Every(*this, 1, [this] { UpdateFishingAbundance(); });
  UpdateFishingAbundance();
}

static std::string RestText(int64_t seconds) {
  constexpr int64_t SOON = 10 * 60;
  return seconds < SOON ? "<color=#FFDF5C>もうすぐ終了</color>" : DateUtility::RestTime(seconds);
}

void GardenNotices::UpdateFishingAbundance() {
  if (!_fishingAbundanceTerm) return EndFishingAbundance();
  const Ticks left = VeskClock::TimeSpanFromNow(VeskClock::At(_fishingAbundanceTerm->End));
  if (left <= Ticks(0)) return EndFishingAbundance();
  const std::string text = RestText(std::chrono::duration_cast<std::chrono::seconds>(left).count());
  View().GardeningMenu().FishingInformationButton().UpdateAbundanceTimer(text);
  CallFishingScenes("UpdateAbundanceTimer", text);
}

void GardenNotices::EndFishingAbundance() {
  _fishingAbundanceTimer.Cancel();
  View().GardeningMenu().FishingInformationButton().HideAbundanceTimer();
  CallFishingScenes("HideAbundanceTimer");
}

template <class... A> void GardenNotices::CallFishingScenes(MethodName method, A... with) const {
  for (const ProjectScene* scene : {&ProjectScene::FishingInformationUI(), &ProjectScene::Fishing()}) {
    if (Main().IsLoadedScene(*scene) && Reciprocate(*scene, "IsOpen").Or(false)) Pipe(*scene, method, with...);
  }
}

void GardenNotices::OnClickFishing() {
  if (const auto seen = std::exchange(Model().FishingTextNotificationData, nullptr)) {
    Pipe(ProjectScene::GlobalUI(), "RequestNotificationUpdate", seen);
  }
  Presenter().HideAllLockBalloon(true);
  if (Main().IsTutorial()) return View().GardeningMenu().FishingInformationButton().ShowLockInfoBalloon();
  Pipe(ProjectScene::Area(), "SetForceSelfAreaAvatarStatus", AreaAvatarStatus::Map);
  const auto comeBack = [this] {
    Pipe(ProjectScene::Area(), "SetForceSelfAreaAvatarStatus", AreaAvatarStatus::Normal);
  };
  OpenBehindLoading({ProjectScene::FishingInformationUI(), "OpenScene", PipeCommand::List("", "", false)},
                    TipsType::None, {*this, comeBack});
}

// ---- Bonus times

void GardenNotices::RequestAbundanceStatus(bool isLogin) {
  Send(AbundanceStatusCommand(), {*this, [this, isLogin](auto& reply) {
                                    if (reply->IsMagnification)
                                      UpdateAndShowMultipleTimeView(reply->EventMagnification, isLogin);
                                  }});
}

/// `isLogin`: only stores the bonus time, since entering the garden shows it.
void GardenNotices::UpdateAndShowMultipleTimeView(Multiple data, bool isLogin) {
  if (!data) return;
  View().MultipleTimeView().UpdateData(std::move(data));
  if (!isLogin && IsMultipleTimeShowable()) Presenter().ShowMultipleTimeView(false, true);
}

bool GardenNotices::IsMultipleTimeShowable() {
  const SelectMode mode = ModeUtility::CurrentAreaMode;
  return mode == SelectMode::Normal || mode == SelectMode::ShowFriendsList || IsPullUp(mode) ||
         mode == SelectMode::Information;
}

void GardenNotices::ShowMultipleTimeWindow(const AbundanceEventMagnificationData& data) {
  auto& window = View().MultipleTimeWindow();
  Presenter().LockLocalScreen(WINDOW, 0.5f);
  window.UpdateData("multiple", data.Effect, data.Code, data.Name, "2times", data.Term);
  window.CloseButton().OnClick([this] { HideMultipleTimeWindow(); });
  window.Show();
}

void GardenNotices::HideMultipleTimeWindow() {
  View().MultipleTimeWindow().Hide();
  Presenter().UnlockLocalScreen(WINDOW);
}

REGISTER_COMPONENT(GardenNotices);

}  // namespace Halvo
