#include "game/features/hud/GlobalUIPresenter.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/ModeUtility.h"
#include "game/framework/GardenPanels.h"
#include "game/framework/UIMotionUtility.h"
#include "game/protocol/records/AreaData.h"
#include "game/ui/drops/DropItemManager.h"

namespace Halvo {

// ---- Scene

std::vector<HudSubPresenter*> GlobalUIPresenter::StatusParts() const {
  return {_badges.Get(),  _offers.Get(), _navigation.Get(), _chat.Get(), _visitors.Get(),
          _notices.Get(), _status.Get(), _recovery.Get(),   _photo.Get()};
}

void GlobalUIPresenter::OnInitialize() {
  _view->Initialize(SceneName());
  for (HudSubPresenter* topic : StatusParts()) topic->Initialize(Main(), _view->UITextureLoader());
  _drops->Initialize(Main(), _view->UITextureLoader());
  ConnectMenus();
  ConnectPeople();
  ConnectStatus();
  ConnectDrops();
}

void GlobalUIPresenter::Close() {
  RotateUtility::DenyPortrait();
  _badges->Close();
  _offers->Close();
  _view->MainMenu->Hide();
  _status->Close();
  _recovery->Close();
}

void GlobalUIPresenter::Publish(MethodTable& methods) {
  BasePresenter::Publish(methods);
  for (HudSubPresenter* topic : StatusParts()) topic->Publish(methods);
  _drops->Publish(methods);

  methods.Add("WillEnterArea", *this, &GlobalUIPresenter::WillEnterArea);
  methods.Add("DidEnterArea", *this, &GlobalUIPresenter::DidEnterArea);
  methods.Add("RecoveryEnterArea", *this, &GlobalUIPresenter::RecoveryEnterArea);
  methods.Add("ShowUIMotion", [this] {
    _notices->SetOwnerPictureVisible(true);
    _view->ShowUIMotion(false);
  });
  methods.Add("ShowTRMenuMotion", *_view, &GlobalUIView::ShowTRMenuMotion);
  methods.Add("HideUIMotion", [this](bool isHideTRMenuUI) {
    _notices->SetOwnerPictureVisible(false);
    _visitors->MiniProfile().HideUIMotion(UserMiniProfileView::SECONDS);
    _view->HideUIMotion(isHideTRMenuUI);
  });
  methods.Add("SetMode", [this](SelectMode mode) {
    _status->SetMode(mode);
    _notices->SetMode(mode);
  });
  methods.Add("FollowMode", [this] {  // playing or photo mode has begun, ended, or is covered
    _photo->FollowMode();
    _view->TrMenu->FollowMode();
  });
  methods.Add("GoBack", [this] {
    const bool isPlaying = ModeUtility::CurrentAreaMode == SelectMode::Playing;
    const bool isMenuOpen = _view->MainMenu->IsMenuOpen();
    if (isPlaying) OnClickPlayingModeButton();
    else if (isMenuOpen) _navigation->CloseMenu(0);
    return isPlaying || isMenuOpen;
  });
  methods.Add("Tutorial", *this, &GlobalUIPresenter::Tutorial);
  methods.Add("UnlockMenu", *this, &GlobalUIPresenter::UnlockMenu);

  methods.Add("SetCommunicationEnable", *this, &GlobalUIPresenter::SetCommunicationEnable);
  TRMenuView& menu = *_view->TrMenu;
  methods.Add("SetAreaUserCount", [this, &menu](int count) {
    menu.SetAreaUserCount(count);
    _visitors->RefreshVisitorList();
  });
  methods.Add("ChangeChatUI", menu, &TRMenuView::ChangeChatUI);
  methods.Add("ShowChatUIBalloon", menu, &TRMenuView::ShowChatUIBalloon);
  methods.Add("ShowEventClearShareBalloon", menu, &TRMenuView::ShowEventClearShareBalloon);
  methods.Add("HideEventClearShareBalloon", menu, &TRMenuView::HideEventClearShareBalloon);
}

// ---- Connections between the parts

void GlobalUIPresenter::ConnectMenus() {
  MenuView& menu = *_view->MainMenu;
  menu.Button(MenuItem::Gacha).OnClick([this, &menu] {
    const bool isOffered = !menu.IsMenuOpen() && !menu.Offer(MenuItem::Gacha).empty();
    _navigation->OnClickGachaButton("", isOffered ? _offers->TargetGachaCode() : "");
  });
  const TRMenuView& top = *_view->TrMenu;
  top.SettingButton->OnClick([this] { _navigation->OnClickSettingButton(); });
  top.FaqButton->OnClick([this] { _navigation->OnClickFAQButton(); });
  top.PlayingModeButton->OnClick([this] { OnClickPlayingModeButton(); });
}

void GlobalUIPresenter::ConnectPeople() {
  const TRMenuView& top = *_view->TrMenu;
  top.ChatButton->OnClick([this] {
    _notices->HideMemo();  // the input field takes the place of the owner's message
    _chat->OnClickChatButton();
  });
  top.ChatListButton->OnClick([this] { _chat->ShowTalkList(); });
  top.AreaUserListButton->OnClick([this] { _visitors->OpenVisitorList(); });
  _visitors->ShowProfile = [this](const std::string& code) { _navigation->ShowProfile(code); };
  _notices->OpenVisitorList = [this] { _visitors->OpenVisitorList(); };
  _notices->CloseChatAndVisitorList = [this] {
    _chat->HideTalkList();
    _visitors->HideVisitorList();
  };
}

void GlobalUIPresenter::ConnectStatus() {
  _badges->SetGemBarNotification = [this](std::string text) { _status->SetGemBarNotification(std::move(text)); };
  _status->ShowProfile = [this](const std::string& code) { _navigation->ShowProfile(code); };
  _status->ShowPocket = _recovery->ShowPocket = [this] { _navigation->ShowPocket(); };
  _recovery->OnClickShopButton = [this] { _navigation->OnClickShopButton(); };

  TRMenuView& top = *_view->TrMenu;
  top.CameraButton->OnClick([this] { _photo->OnClickCameraButton(); });
  _photo->OnBeforeOpen = [this, &top] {
    top.HideEventClearShareBalloon();
    _chat->HideTalkList();
  };
  _photo->OnEventOver = [&top] { top.HideEventClearShareBalloon(); };
  _photo->OnBeforeCapture = [this] {
    _notices->Hide();
    _visitors->MiniProfile().Hide();
  };
  _photo->ShowAreaPlayingModeButton = [&top] { top.ShowAreaPlayingModeButton(); };
  _photo->HideAreaPlayingModeButton = [&top] { top.HideAreaPlayingModeButton(); };
}

void GlobalUIPresenter::ConnectDrops() {
  auto& icons = DropItemManager::Instance();
  icons.Initialize();
  Start(icons, [&icons]() -> Task<> { co_await icons.Load(); });
  _drops->ShowBasketIcon = [this] { _view->MainMenu->ShowBasketIcon(); };
  _drops->UpdateFromDrop = [this](DropGroup group, int amount, bool isLast) {
    if (group == DropGroup::Item) _view->MainMenu->UpdateItemFromDrop(amount, isLast);
    else if (group == DropGroup::Rare) _view->MainMenu->UpdateRareItemFromDrop(amount, isLast);
    else _status->UpdateFromDrop(group, amount, isLast);
  };
}

// ---- Changing areas

void GlobalUIPresenter::WillEnterArea(bool) {
  _notices->HideMemo();
  _notices->SetOwnerPictureVisible(true);
  _view->TrMenu->HideAreaPlayingModeButton();
  _view->HideUIMotion(true);
  _view->TrMenu->HideEventClearShareBalloon();
  _status->WillEnterArea();
  _photo->WillEnterArea();
  if (Main().IsTutorial()) _view->MainMenu->LockMenu();
  _chat->WillEnterArea();
  _visitors->WillEnterArea();
}

void GlobalUIPresenter::DidEnterArea(std::shared_ptr<AreaEnterAreaData>, const std::string&) {
  _view->ShowUIMotion(true);
  _status->DidEnterArea();
  const auto self = Main().GetSelfAvatarData();
  _visitors->IsGod = self && self->IsGod;
}

void GlobalUIPresenter::RecoveryEnterArea() {
  _view->ShowUIMotion(true);
  _status->RecoveryEnterArea();
}

// ---- Tutorial

void GlobalUIPresenter::Tutorial(const std::string& code) {
  YRRichButton& menu = _view->MainMenu->Button(MenuItem::Menu);
  code == "end" ? menu.Unlock() : menu.Lock();
  _status->EnableStaminaButton(code == "end");
}

void GlobalUIPresenter::UnlockMenu() {
  _view->MainMenu->UnlockMenu();
  _status->EnableStaminaButton(true);
  _status->EnableGemButton(true);
}

// ---- Playing with others

void GlobalUIPresenter::OnClickPlayingModeButton() {
  CloseGardenPanels(Main(), true, true);  // closes a board that may cover playing mode
  if (ModeUtility::CurrentAreaMode == SelectMode::Playing) {
    Pipe(ProjectScene::Area(), "SetNormalMode");
    _chat->HideTalkList();
    _visitors->MiniProfile().Hide();
  } else {
    Pipe(ProjectScene::Area(), "SetPlayingMode");
    _notices->HideMemo();
    _photo->RequestUserActionList();
  }
}

void GlobalUIPresenter::SetCommunicationEnable(bool isEnable) {
  _view->TrMenu->SetCommunicationEnable(isEnable);
  _notices->SetCommunicationEnable(isEnable);
}

REGISTER_COMPONENT(GlobalUIPresenter);

}  // namespace Halvo
