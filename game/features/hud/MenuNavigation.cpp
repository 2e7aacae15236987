#include "game/features/hud/MenuNavigation.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/names/TipsType.h"
#include "game/core/services/SoundManager.h"
#include "game/framework/GardenPanels.h"

namespace Halvo {

static constexpr float SOON = 0.3f;  // seconds

void MenuNavigation::Initialize(IMainPresenter& main, WeakRef<ITextureLoader> loader) {
  HudSubPresenter::Initialize(main, std::move(loader));
  _mainMenu->OnOpen = [this] {
    _closeMenuTimer.Cancel();
    _badges->UpdateNotification(true);
    _visitors->MiniProfile().Hide();
  };
  _mainMenu->OnClose = [this] {
    _closeMenuTimer.Cancel();
    _badges->UpdateNotification(false);
  };
  const auto bind = [this](MenuItem item, void (MenuNavigation::*open)()) {
    _mainMenu->Button(item).OnClick([this, open] { (this->*open)(); });
  };
  _mainMenu->Button(MenuItem::Menu).OnClick([this] { OnMenuToggle(); });
  bind(MenuItem::Map, &MenuNavigation::OnClickAreaListButton);
  bind(MenuItem::Friends, &MenuNavigation::OnClickFriendButton);
  bind(MenuItem::Appearance, &MenuNavigation::OnClickDressupButton);
  bind(MenuItem::Skinset, &MenuNavigation::OnClickSkinsetButton);
  bind(MenuItem::Shop, &MenuNavigation::OnClickShopButton);
  bind(MenuItem::Pocket, &MenuNavigation::OnClickPocketButton);
}

void MenuNavigation::Publish(MethodTable& methods) {
  methods.Add("CloseMenu", *this, &MenuNavigation::CloseMenu);
  methods.Add("HideLockInfoBalloon", *this, &MenuNavigation::HideLockInfoBalloon);
  methods.Add("OnClickDressupButton", *this, &MenuNavigation::OnClickDressupButton);
  methods.Add("OnClickSkinsetButton", *this, &MenuNavigation::OnClickSkinsetButton);
  methods.Add("OnClickPocketButton", *this, &MenuNavigation::OnClickPocketButton);
  methods.Add("OnClickFriendButton", *this, &MenuNavigation::OnClickFriendButton);
  methods.Add("OnClickAreaListButton", *this, &MenuNavigation::OnClickAreaListButton);
  methods.Add("OnClickGachaButton", *this, &MenuNavigation::OnClickGachaButton);
}

// ---- Menu

void MenuNavigation::OnMenuToggle() {
  HideLockInfoBalloon(true);
  PlayGlitter(_mainMenu->Button(MenuItem::Menu), {});
  if (_mainMenu->OnToggleButton()) Pipe(ProjectScene::AreaUI(), "CloseGardeningMenu", 0.f);
  ClosePanels();
}

void MenuNavigation::CloseMenu(float delay) {
  const auto close = [this] {
    if (_mainMenu->IsMenuOpen()) _mainMenu->CloseMenu();
  };
  _closeMenuTimer.Cancel();
  if (delay == 0) close();
  else _closeMenuTimer = After(*this, delay, close);
  if (_visitors->MiniProfile().IsActive()) _visitors->MiniProfile().HideUIMotion(UserMiniProfileView::SECONDS);
}

void MenuNavigation::HideLockInfoBalloon(bool isSelf) {
  _mainMenu->HideMenuLockInfoBalloon();
  if (!isSelf) return;
  for (auto* scene : {&ProjectScene::AreaUI(), &ProjectScene::InformationUI()})
    Pipe(*scene, "HideAllLockBalloon", false);
}

/// Closes all panels over the garden and shows the garden's tools again.
void MenuNavigation::ClosePanels() { CloseGardenPanels(Main(), true, true); }

// ---- Opening screens

void MenuNavigation::OnClickDressupButton() {
  SetAvatarStatus(AreaAvatarStatus::Dressup);
  CloseMenu(0);
  OpenBehindLoading({ProjectScene::Dressup(), ""}, TipsType::None,
                    {*this, [this] { SetAvatarStatus(AreaAvatarStatus::Normal); }});
  _badges->Clear(MenuItem::Appearance);
}

void MenuNavigation::OnClickSkinsetButton() {
  if (!Main().IsSelfArea()) return ShowErrorToast("Myフレームは、自分のお庭でのみ切り替えできます。");
  PipeWakeIfNotRunning(ProjectScene::Skinset(), "OpenSkinset");
  CloseMenu(SOON);
  _badges->Clear(MenuItem::Skinset);
}

void MenuNavigation::OnClickShopButton() {
  SetAvatarStatus(AreaAvatarStatus::Shop);
  const auto open = [] {
    return PipeCommand(ProjectScene::DedazavShop(), "OpenShop", PipeCommand::List("npc_dedazav", nullptr, "", "", ""));
  };
  OpenShopBehindLoading(ProjectScene::DedazavShop(), open,
                        {*this, [this] { SetAvatarStatus(AreaAvatarStatus::Normal); }});
  _badges->Clear(MenuItem::Shop);
}

void MenuNavigation::OpenPocket(const char* category) {
  PipeWakeIfNotRunning(ProjectScene::Pocket(), "OpenPocket", category, "");
}

void MenuNavigation::OnClickPocketButton() {
  OpenPocket("");
  CloseMenu(SOON);
  _badges->Clear(MenuItem::Pocket);
}

void MenuNavigation::OnClickFriendButton() {
  PipeWakeIfNotRunning(ProjectScene::Friends(),
                       _badges->HasNewFriends() ? MethodName("OpenWithNews") : MethodName("OpenFriends"));
  CloseMenu(SOON);
  Pipe(ProjectScene::AreaUI(), "SetFriendListMode");
  _badges->Clear(MenuItem::Friends);
}

void MenuNavigation::OnClickGachaButton(const std::string& gachaCode, const std::string& selectTargetGachaCode) {
  SetAvatarStatus(AreaAvatarStatus::Gacha);
  SoundManager::Instance().ChangeAndPlayBgm(SoundBgmConstant::SoundSorceBgmGacha, true);
  Pipe(ProjectScene::AreaUI(), "SetHideUIMode", true);
  const auto open = [=, this] {
    return PipeCommand(ProjectScene::Gacha(), "Open",
                       PipeCommand::List(gachaCode, _badges->ConsumeNewLune(), selectTargetGachaCode));
  };
  const auto takeBack = [this] {
    SetAvatarStatus(AreaAvatarStatus::Normal);
    Pipe(ProjectScene::AreaUI(), "SetShowUIMode");
  };
  OpenShopBehindLoading(ProjectScene::Gacha(), {*this, open}, {*this, takeBack});
  _badges->Clear(MenuItem::Gacha);
}

void MenuNavigation::OnClickAreaListButton() {
  const ProjectScene& scene = ProjectScene::AreaList();
  SetAvatarStatus(AreaAvatarStatus::Map);
  Pipe(ProjectScene::AreaUI(), "SetHideUIMode", true);
  OpenBehindLoading({scene, "OpenAreaList"}, TipsType::None, {*this, [this] {
                                                                SetAvatarStatus(AreaAvatarStatus::Normal);
                                                                Pipe(ProjectScene::AreaUI(), "SetShowUIMode");
                                                              }});
  _badges->Clear(MenuItem::Map);
}

void MenuNavigation::OnClickFAQButton() { PipeWakeIfNotRunning(ProjectScene::Faq(), "Open"); }

void MenuNavigation::OnClickSettingButton() {
  constexpr int TOP = 0;
  PipeWakeIfNotRunning(ProjectScene::Setting(), "Open", TOP);
}

void MenuNavigation::ShowProfile(const std::string& code) {
  CloseMenu(0);
  Pipe(ProjectScene::AreaUI(), "CloseGardeningMenu", 0.f);
  ClosePanels();
  if (code.empty() || code.starts_with("npc")) return;
  SetAvatarStatus(AreaAvatarStatus::OtherUI);
  OpenBehindLoading({ProjectScene::Profile(), "Open", {code}}, TipsType::Profile,
                    {*this, [this] { SetAvatarStatus(AreaAvatarStatus::Normal); }});
}

REGISTER_COMPONENT(MenuNavigation);

}  // namespace Halvo
