#include "game/features/garden/GardeningMenuView.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/framework/SetTouchBlocked.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/effects/YREffectManager.h"
#include "game/ui/toolkit/UIComponentFactory.h"
#include "game/ui/toolkit/UIUtility.h"
#include "game/ui/windows/SkinUIFactory.h"

namespace Halvo {

using View = ViewConfiguration;

static constexpr Vec2 MENU{-41.5f, 36.5f}, FISHING{-41.5f, 95};
static constexpr float CLOSED_X = -17, STEP = 52;

static float OpenX(size_t place) { return CLOSED_X - float(place + 1) * STEP - 26 + 25.5f; }
static float NotchRight() { return View::IsNotch() ? View::SafeAreaFeelingRight() : 0; }
static Vec2 BasketPosition(float y) { return {View::SafeAreaFeelingRight() + View::SafeAreaWidth() - 58, y}; }
static Vec2 DropCountPosition(float more) {
  return {View::SafeAreaFeelingRight() - 161, View::SafeAreaBottom() - View::CanvasHeight() + 72 + more};
}

YRRichButton& GardeningMenuView::CreateSkelButton(std::string_view key) {
  auto& factory = UIComponentFactory::Instance();
  ImageButtonStyle style;
  style.Width = style.Height = 54;
  YRRichButton& button = factory.CreateRichButton(style);
  button.Host().Name = key;
  button.SetImageColor(0xFFFFFF, 0);
  button.EnableBaseColor = button.DisableBaseColor = Colour::Rgb(0xFFFFFF, 0);
  YRSkel& skel = factory.CreateSkel(key, 1, 0, 10, false);
  skel.SetSortingOrder(ProjectScene::AreaUI(), int(SceneCanvas::AreaUI::Base));
  skel.ClearTrack(0);
  skel.SetAnimation("hide", false);
  button.SetFrontSkel(&skel);
  return button;
}

void GardeningMenuView::Initialize() {
  _container->SetSize(0, 0);
  constexpr std::string_view KEYS[]{"gardenmenu_oniwa",   "gardenmenu_edit",  "gardenmenu_animal",
                                    "gardenmenu_harvest", "gardenmenu_water", "gardenmenu_plant"};
  for (auto key : KEYS) {
    YRRichButton& button = CreateSkelButton(key);
    button.AddTo(*_container);
    button.SetAnchor({1, 0}, {1, 0}).SetPivot({1, 0}).SetPosition(CLOSED_X, 8);
    if (_moveButtons.size() < 3) SetNotification(key, button);
    _moveButtons.emplace_back(button);
  }
  _gardeningMenuButton = SkinUIFactory::Instance().CreateGardeningMenuButton();
  _gardeningMenuButton->AddTo(*this);
  _gardeningMenuButton->Host().Name = "gardenmenu_menu";
  _gardeningMenuButton->SetAnchor({1, 0}, {1, 0}).SetPivot({0.5f, 0.5f}).SetPosition(MENU);
  _gardeningMenuButton->Show();
  SetNotification("gardenmenu_menu", *_gardeningMenuButton);
  CloseMenu(false);
  SetPosition(X(), 0);
  MakeCounters();
  _fishingInformationButton->SetPosition(FISHING);
  _fishingInformationButton->SetShown(false);
  UIUtility::SetHeaderObject(UIUtility::HeaderTypeFishing, *_fishingInformationButton);
}

// ---- The row of tools

bool GardeningMenuView::OnToggleButton() {
  const Node& button = _gardeningMenuButton->Host();
  const float scale = View::EffectCanvasScale;
  const int order = SceneCanvasManager::Instance().GetSortingOrder(ProjectScene::GlobalUI().ToString(),
                                                                   int(SceneCanvas::GlobalUI::Front));
  YREffectManager::Instance().Play(EffectType::CommonGlitterbutton, SortingLayerDefine::FrontUI, order, button.Parent(),
                                   button.Position(), {scale, scale});
  _isMenuOpen ? CloseMenu(true) : OpenMenu(true);
  return _isMenuOpen;
}

void GardeningMenuView::OpenMenu(bool doAnimation) {
  if (OnOpen) OnOpen();
  _gardeningMenuButton->Disable();
  _isMenuOpen = true;
  _container->Host().SetScale({1, 1});
  for (size_t i = 0; i < _moveButtons.size(); ++i) {
    YRRichButton& button = *_moveButtons[i];
    Motion::Cancel(button.Host());
    if (doAnimation) {
      Motion::MoveX(button.Host(), OpenX(i), 0.2f).With(Ease::OutQuint).BindTo(*this).OnEnd([this] { Enable(); });
    } else {
      button.SetPosition(OpenX(i), button.Y());
    }
    button.FrontSkel()->ClearTrack(0);
    // A locked button shows its lock again.
    button.FrontSkel()->SetAnimation("show", false, button.IsCancelPlayMotionMode() ? "lockMode" : "waiting_0");
  }
  if (!doAnimation) Enable();
  HideNotification("gardenmenu_menu");
}

void GardeningMenuView::CloseMenu(bool doAnimation) {
  if (OnClose) OnClose();
  _gardeningMenuButton->Disable();
  _isMenuOpen = false;
  for (auto& button : _moveButtons) {
    Motion::Cancel(button->Host());
    button->FrontSkel()->ClearTrack(0);
    if (doAnimation) {
      Motion::MoveX(button->Host(), CLOSED_X, 0.15f).With(Ease::InCubic).BindTo(*this).OnEnd([this] {
        OnComplateCloseMenu();
      });
      button->FrontSkel()->SetAnimation("hide", false);
    } else {
      button->SetPosition(CLOSED_X, button->Y());
    }
  }
  if (!doAnimation) OnComplateCloseMenu();
}

void GardeningMenuView::OnComplateCloseMenu() {
  Enable();
  _container->Host().SetScale({0, 0});
}

// ---- Showing and hiding

void GardeningMenuView::StopMotions() {
  for (const Node* node : {&_gardeningMenuButton->Host(), &_container->Host(), &_fishingInformationButton->Host()}) {
    Motion::Cancel(const_cast<Node&>(*node));
  }
}

void GardeningMenuView::ShowUIMotion(bool isAreaEnter) {
  const auto& motion = MotionParameter::Instance();
  const float right = NotchRight();
  Node& menu = _gardeningMenuButton->Host();
  Node& fishing = _fishingInformationButton->Host();
  StopMotions();
  SetTouchBlocked(*this, false);
  if (auto* badge = Badge("gardenmenu_menu")) badge->OnShowMenuUI();
  const auto showFishing = [this] { _fishingInformationButton->SetShown(true); };
  if (!isAreaEnter) {
    const float seconds = motion.UIShowDuration + View::NotchAddDuration, delay = motion.UIHideDuration + 0.04f;
    const auto slide = [&](Node& node, float x, float later) {
      return Motion::MoveX(node, x, seconds).With(motion.UIShowGapEase).Delay(delay + later).BindTo(*this);
    };
    for (Node* const button : {&menu, &fishing}) button->SetScale({1, 1});  // hiding may have interrupted its growing
    slide(menu, right + MENU.x, 0.18f);
    slide(_container->Host(), right, 0.18f);
    slide(fishing, right + FISHING.x, 0.16f).OnStart(showFishing);
    return;
  }
  _container->SetPosition(right, 0);
  const auto grow = [&](BaseUIComponent& button, Vec2 place, float later) {
    button.SetPosition(place + Vec2{right, 0});
    button.Host().SetScale({0, 0});
    return Motion::Scale(button.Host(), {1, 1}, 0.2f)
        .With(motion.UIShowZoomEase)
        .Delay(motion.UIShowDelay + 0.3f + later)
        .BindTo(*this);
  };
  grow(*_gardeningMenuButton, MENU, 0.21f).OnStart([this] { _gardeningMenuButton->Show(); });
  grow(*_fishingInformationButton, FISHING, 0.16f).OnEnd(showFishing);
}

void GardeningMenuView::HideUIMotion() {
  const auto& motion = MotionParameter::Instance();
  const float right = View::IsNotch() ? View::SafeAreaRight() : 0;
  StopMotions();
  SetTouchBlocked(*this, true);
  _fishingInformationButton->HideLockInfoBalloon();
  if (auto* badge = Badge("gardenmenu_menu")) badge->OnHideMenuUI();
  CloseMenu(true);
  const float seconds = motion.UIHideDuration - 0.04f;
  Motion::MoveX(_gardeningMenuButton->Host(), right + MENU.x + 70, seconds).With(motion.UIHideEase);
  Motion::MoveX(_container->Host(), right + 60, seconds).With(motion.UIHideEase);
  Motion::MoveX(_fishingInformationButton->Host(), right + FISHING.x + 70, seconds + 0.02f)
      .With(motion.UIHideEase)
      .BindTo(*this)
      .OnStart([this] { _fishingInformationButton->SetShown(false); });
}

// ---- Badges

void GardeningMenuView::SetNotification(std::string_view key, YRRichButton& button) {
  NotificationBalloon& badge = Clone(*_notificationBalloonTemplate, &button.Host());
  badge.Initialize();
  badge.Hide();
  badge.SetPivot({-1, -0.5f}).SetPosition(11, -43);
  badge.SetNewIcon();
  button.OnEnter([&badge] { badge.OnEnter(); });
  button.OnExit([&badge] { badge.OnExit(); });
  _notificationDic.emplace(key, badge);
}

NotificationBalloon* GardeningMenuView::Badge(std::string_view key) const {
  const auto found = _notificationDic.find(key);
  return found == _notificationDic.end() ? nullptr : found->second.Get();
}

void GardeningMenuView::ShowNotification(std::string_view key) {
  auto* const badge = Badge(key);
  if (!badge) return;
  badge->Host().Get<Canvas>()->InheritSorting();  // draws the badge in front of the skeletons of all buttons
  badge->ShowUIMotion();
}

void GardeningMenuView::HideNotification(std::string_view key) {
  if (auto* badge = Badge(key)) badge->HideUIMotion();
}

// ---- Received furniture that flies into a basket

void GardeningMenuView::MakeCounters() {
  _basketView = UIComponentFactory::Make<Halvo::BasketView>("hud/Basket");
  _basketView->Reset();
  _basketView->SetPosition(BasketPosition(75));
  UIUtility::SetHeaderObject(UIUtility::HeaderTypeFurnitureBasket, *_basketView);
  _itemDropCountView = UIComponentFactory::Make<DropCountView>("hud/DropCount");
  _itemDropCountView->SetAnchor({1, 1}, {1, 1});
  _itemDropCountView->Initialize(DropCountPosition(3), "furniture", false);
}

void GardeningMenuView::ShowBasketIcon() {
  if (IsShowBasketIcon()) return;
  _basketView->SetPosition(BasketPosition(72));
  _basketView->Show();
}

void GardeningMenuView::UpdateItemFromDrop(int val, bool isLast) {
  _itemDropCountView->AddValue(val, isLast, DropCountPosition(0));
  _basketView->Collect(isLast);
}

REGISTER_COMPONENT(GardeningMenuView);

}  // namespace Halvo
