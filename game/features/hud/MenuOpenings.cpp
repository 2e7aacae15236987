#include "game/features/hud/MenuOpenings.h"

#include "engine/scene/Kinds.h"
#include "game/core/names/TipsType.h"
#include "game/core/services/SoundManager.h"
#include "game/framework/GardenPanels.h"
#include "game/framework/SwitchClicks.h"

namespace Halvo {

static constexpr float SOON = 0.3f;  // seconds

void MenuOpenings::Initialize(IMainPresenter& main, Ref<ITextureLoader> loader) {
  HudTopic::Initialize(main, std::move(loader));
  _mainMenu->OnOpen = [this] {
    _closeMenuTimer.End();
    _badges->UpdateNotification(true);
    _visitors->MiniProfile().Hide();
  };
  _mainMenu->OnClose = [this] {
    _closeMenuTimer.End();
    _badges->UpdateNotification(false);
  };
  const auto bind = [this](MenuItem item, void (MenuOpenings::*open)()) {
    _mainMenu->Button(item).OnClick([this, open] { (this->*open)(); });
  };
  _mainMenu->Button(MenuItem::Menu).OnClick(SwitchClicks([this] { OnMenuToggle(); }));
  bind(MenuItem::Map, &MenuOpenings::OnClickAreaListButton);
  bind(MenuItem::Friends, &MenuOpenings::OnClickFriendButton);
  bind(MenuItem::Appearance, &MenuOpenings::OnClickDressupButton);
  bind(MenuItem::Skinset, &MenuOpenings::OnClickSkinsetButton);
  bind(MenuItem::Shop, &MenuOpenings::OnClickShopButton);
  bind(MenuItem::Pocket, &MenuOpenings::OnClickPocketButton);
}

void MenuOpenings::Publish(Calls& calls) {
  calls.Add("CloseMenu", *this, &MenuOpenings::CloseMenu);
  calls.Add("HideLockInfoBalloon", *this, &MenuOpenings::HideLockInfoBalloon);
  calls.Add("OnClickDressupButton", *this, &MenuOpenings::OnClickDressupButton);
  calls.Add("OnClickSkinsetButton", *this, &MenuOpenings::OnClickSkinsetButton);
  calls.Add("OnClickPocketButton", *this, &MenuOpenings::OnClickPocketButton);
  calls.Add("OnClickFriendButton", *this, &MenuOpenings::OnClickFriendButton);
  calls.Add("OnClickAreaListButton", *this, &MenuOpenings::OnClickAreaListButton);
  calls.Add("OnClickGachaButton", *this, &MenuOpenings::OnClickGachaButton);
}

// ---- the menu

void MenuOpenings::OnMenuToggle() {
  HideLockInfoBalloon(true);
  PlayGlitter(_mainMenu->Button(MenuItem::Menu), {});
  if (_mainMenu->OnToggleButton()) Pipe(ProjectScene::AreaUI(), "CloseGardeningMenu", 0.f);
  ClosePanels();
}

void MenuOpenings::CloseMenu(float delay) {
  const auto close = [this] {
    if (_mainMenu->IsMenuOpen()) _mainMenu->CloseMenu();
  };
  _closeMenuTimer.End();
  if (delay == 0) close();
  else _closeMenuTimer = After(*this, delay, close);
  if (_visitors->MiniProfile().IsActive()) _visitors->MiniProfile().HideUIMotion(UserMiniProfileView::SECONDS);
}

void MenuOpenings::HideLockInfoBalloon(bool isSelf) {
  _mainMenu->HideMenuLockInfoBalloon();
  if (!isSelf) return;
  for (auto* scene : {&ProjectScene::AreaUI(), &ProjectScene::InformationUI()})
    Pipe(*scene, "HideAllLockBalloon", false);
}

/// What lies open over the garden. It gets its usual tools back.
void MenuOpenings::ClosePanels() { CloseGardenPanels(Main(), true, true); }

// ---- ways to other scenes

void MenuOpenings::OnClickDressupButton() {
  SetAvatarStatus(AreaAvatarStatus::Dressup);
  CloseMenu(0);
  OpenBehindLoading({ProjectScene::Dressup(), ""}, TipsType::None,
                    {*this, [this] { SetAvatarStatus(AreaAvatarStatus::Normal); }});
  _badges->Clear(MenuItem::Appearance);
}

void MenuOpenings::OnClickSkinsetButton() {
  if (!Main().IsSelfArea()) return ShowErrorToast("Myフレームは、自分のお庭でのみ切り替えできます。");
  PipeWakeIfNotRunning(ProjectScene::Skinset(), "OpenSkinset");
  CloseMenu(SOON);
  _badges->Clear(MenuItem::Skinset);
}

void MenuOpenings::OnClickShopButton() {
  SetAvatarStatus(AreaAvatarStatus::Shop);
  const auto open = [] {
    return PipeCommand(ProjectScene::DedazavShop(), "OpenShop", PipeCommand::List("npc_dedazav", nullptr, "", "", ""));
  };
  OpenShopBehindLoading(ProjectScene::DedazavShop(), open,
                        {*this, [this] { SetAvatarStatus(AreaAvatarStatus::Normal); }});
  _badges->Clear(MenuItem::Shop);
}

void MenuOpenings::OpenPocket(const char* category) {
  PipeWakeIfNotRunning(ProjectScene::Pocket(), "OpenPocket", category, "");
}

void MenuOpenings::OnClickPocketButton() {
  OpenPocket("");
  CloseMenu(SOON);
  _badges->Clear(MenuItem::Pocket);
}

void MenuOpenings::OnClickFriendButton() {
  PipeWakeIfNotRunning(ProjectScene::Friends(),
                       _badges->HasNewFriends() ? MethodName("OpenWithNews") : MethodName("OpenFriends"));
  CloseMenu(SOON);
  Pipe(ProjectScene::AreaUI(), "SetFriendListMode");
  _badges->Clear(MenuItem::Friends);
}

void MenuOpenings::OnClickGachaButton(const std::string& gachaCode, const std::string& selectTargetGachaCode) {
  SetAvatarStatus(AreaAvatarStatus::Gacha);
  SoundManager::Instance().ChangeAndPlayBgm(SoundBgmConstant::SoundSorceBgmGacha, true);
  Pipe(ProjectScene::AreaUI(), "SetHideUIMode", true);
  const auto open = [=, this] {
    return PipeCommand(ProjectScene::Gacha(), "Open",
                       PipeCommand::List(gachaCode, _badges->TakeNewLune(), selectTargetGachaCode));
  };
  const auto takeBack = [this] {
    SetAvatarStatus(AreaAvatarStatus::Normal);
    Pipe(ProjectScene::AreaUI(), "SetShowUIMode");
    const std::string area = Reciprocate(ProjectScene::Area(), "GetAreaId").Or(std::string());
    Pipe(ProjectScene::Area(), "PlayAreaBgm", area);
  };
  OpenShopBehindLoading(ProjectScene::Gacha(), {*this, open}, {*this, takeBack});
  _badges->Clear(MenuItem::Gacha);
}

void MenuOpenings::OnClickAreaListButton() {
  const ProjectScene& scene = ProjectScene::AreaList();
  SetAvatarStatus(AreaAvatarStatus::Map);
  Pipe(ProjectScene::AreaUI(), "SetHideUIMode", true);
  OpenBehindLoading({scene, "OpenAreaList"}, TipsType::None, {*this, [this] {
                                                                SetAvatarStatus(AreaAvatarStatus::Normal);
                                                                Pipe(ProjectScene::AreaUI(), "SetShowUIMode");
                                                              }});
  _badges->Clear(MenuItem::Map);
}

void MenuOpenings::OnClickFAQButton() { PipeWakeIfNotRunning(ProjectScene::Faq(), "Open"); }

void MenuOpenings::OnClickSettingButton() {
  constexpr int TOP = 0;
  PipeWakeIfNotRunning(ProjectScene::Setting(), "Open", TOP);
}

void MenuOpenings::ShowProfile(const std::string& code) {
  CloseMenu(0);
  Pipe(ProjectScene::AreaUI(), "CloseGardeningMenu", 0.f);
  ClosePanels();
  if (code.empty() || code.starts_with("npc")) return;
  SetAvatarStatus(AreaAvatarStatus::OtherUI);
  OpenBehindLoading({ProjectScene::Profile(), "Open", {code}}, TipsType::Profile,
                    {*this, [this] { SetAvatarStatus(AreaAvatarStatus::Normal); }});
}

LAYOUT_KIND(MenuOpenings);

}  // namespace Halvo
