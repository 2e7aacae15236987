#include "game/gallery/Overlay.h"

#include "engine/render/Camera.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/names/TipsType.h"
#include "game/core/services/UserSettings.h"
#include "game/core/services/VeskClock.h"
#include "game/framework/IPresenter.h"
#include "game/framework/SharedCamera.h"
#include "game/gallery/People.h"
#include "game/protocol/commands/FarmAnimals.h"
#include "game/protocol/commands/Login.h"
#include "game/ui/toolkit/UIComponentFactory.h"
#include "game/ui/windows/YRConfirmWindow.h"

namespace Gallery {
namespace {

template <class... A> void Pipe(MethodName method, A... with) {
  auto* const root = World::FindComponent<IMainPresenter>();
  if (root)
    root->PipeScene({ProjectScene::CommonUI(), std::move(method), PipeCommand::List(std::move(with)...)}, false);
}

std::shared_ptr<BaseItemData> Item() {
  auto item = std::make_shared<BaseItemData>();
  item->Code = "material_harvest_turnip";
  item->Name = "かぶ";
  item->RawDescription = "まるくて しろい。\nすぐに ころがって いく。";
  return item;
}

std::shared_ptr<UserLevelupData> Level() {
  auto level = std::make_shared<UserLevelupData>();
  level->Level = 12;
  level->StaminaMax = std::make_shared<StaminaMax>();
  level->StaminaMax->From = 41;
  level->StaminaMax->To = 42;
  return level;
}

std::shared_ptr<IResponse> Moved() {
  auto moved = std::make_shared<PcMigrateCompleteData>();
  moved->Item = std::make_shared<PcMigrateCompleteItemData>();
  for (const char* name : {"まるい き", "ちいさな いえ", "テーブル", "はなの はち", "しろい さく", "かびん", "いす"}) {
    auto& one = *moved->Item->List.emplace_back(std::make_shared<PcMigrateCompleteItemDetailData>());
    one.Name = name;
    one.Quantity = 3;
    moved->Item->Total += one.Quantity;
  }
  moved->Coin = 12480;
  return moved;
}

std::shared_ptr<MaintenanceUpdateData> Maintenance() {
  auto maintenance = std::make_shared<MaintenanceUpdateData>();
  maintenance->Term = std::make_shared<TermData>();
  maintenance->Term->Start = double(Time::ToMilliseconds(VeskClock::UtcNow())) + 600'000;
  return maintenance;
}

}  // namespace

void OverlayShow::OnWake() {
  const auto passing = [this](MethodName show, MethodName hide) {  // for overlays that the player can't close
    return [this, show, hide] {
      Pipe(show);
      After(*this, 4, [hide] { Pipe(hide); });
    };
  };
  const auto load = [this](TipsType tips) {
    return [this, tips] {
      Pipe(tips == TipsType::None ? MethodName("StandbyAppAwakeLoading") : MethodName("StandbyLoading"));
      Pipe("StartLoadingAndTips", tips, true);
      Pipe("SetLoadingText", "お庭に むかっています・・・");
      After(*this, 6, [] { Pipe("HideLoading", true); });
    };
  };
  Add("ロード", load(TipsType::TesselLogin));
  Add("きどう", load(TipsType::None));
  Add("へんじまち", [this] {
    Pipe("StandbyMiniLoading");
    Pipe("StartMiniLoading");
    After(*this, 4, [] { Pipe("HideMiniLoading"); });
  });
  Add("おしらせ", [] { Pipe("ShowToast", "ほぞんしました"); });
  Add("エラー", [] { Pipe("ShowErrorToast", "通信環境が不安定です"); });
  Add("アイテム", [] { Pipe("ShowItemWindow", Item(), Vec2{0, 0}); });
  UseLocalContent();
  Add("レベル", [] {
    if (auto* const root = World::FindComponent<IMainPresenter>()) root->SetSelfAvatarData(MakeAvatarData("mei"), true);
    Pipe("ShowLevelUp", Level());
  });
  Add("おひっこし", [] {
    Pipe("SetPcMigrateCompleteData", Moved());
    Pipe("ShowPcTransferView");
  });
  Add("さいせつぞく", [this] {
    Pipe("ShowReloadView", false);
    After(*this, 4, [] { Pipe("HideReloadView"); });
  });
  Add("お手入れ", passing("ShowMaintenance", "HideMaintenance"));
  Add("こうしん", passing("ShowForceUpdate", "HideForceUpdate"));
  Add("ていし", [this] {
    Pipe("ShowAccountStoppedError");
    After(*this, 4, [] { World::FindNode("accountStoppedError")->SetActive(false); });
  });
  Add("ひょうか", [] {
    Node* const window = World::FindNode("reviewConfirmWindow");
    if (!window) return;  // the game asks only once
    window->SetActive(true);
    window->Get<YRConfirmWindow>()->SetText("\n\nトブヴェスクは いかがですか？");
  });
  Add("たんまつ", [] {
    UserSettings::IsEnoughStorage = UserSettings::IsEnoughMemory = false;
    Pipe("ShowSystemRequirements");
    UserSettings::IsEnoughStorage = UserSettings::IsEnoughMemory = true;
  });
  Add("そうだん", [] { Pipe("ShowInquiry", 0, ""); });
  Add("ダウンロード", [] { Pipe("ShowResourceDownLoadConfirmWindow", "12.50MB", "AreaEnter"); });
  Add("メンテまで", [this] {
    Pipe("ShowMaintenanceCountDown", Maintenance());
    After(*this, 6, [] { Pipe("HideMaintenanceCountDown"); });
  });
  Add("あさまで", [this] {
    const Time::Parts now = Time::Split(DateTimeUtility::JSTNow() + std::chrono::minutes(20));
    Pipe("ShowAM5CountDownForDebug", now.Hour, now.Minute);
    After(*this, 6, [] { Pipe("HideAM5CountDown"); });
  });
  Add("ページ", [] { Pipe("OpenStaffBlog"); });
  Start(*this, Open());
}

Task<> OverlayShow::Open() {
  co_await NextFrame();
  UICamera::Set(Camera::All().back());
  _overlay = co_await Scenes::Load("CommonUI");
}

void OverlayShow::OnDestroy() {
  if (_overlay) Start(World::GlobalOwner(), Scenes::Unload(_overlay));
}

void OverlayShow::Add(const char* title, Callback<void()> show) {
  constexpr int COLUMNS = 5;
  auto& button = UIComponentFactory::Instance().CreateThickButton(title, 100, 42, "wood", 12);
  button.Host().SetParent(&Host());
  button.SetPosition(float(_count % COLUMNS) * 105, -float(_count / COLUMNS) * 50);
  button.OnClick(std::move(show));
  ++_count;
}

REGISTER_COMPONENT(OverlayShow);

}  // namespace Gallery
