#include "game/features/hud/MenuView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/names/FirstSteps.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/SceneCanvas.h"
#include "game/framework/SetTouchBlocked.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/toolkit/UIComponentFactory.h"
#include "game/ui/toolkit/UIUtility.h"

namespace Halvo {
namespace {

struct Face {
  const char *Skeleton, *Name;
};
constexpr Face FACES[]{{"menu_menu", "メニュー"}, {"menu_map", "ちず"},       {"menu_friends", "庭とも"},
                       {"menu_mirror", "見ため"}, {"menu_frame", "フレーム"}, {"menu_shop", "おみせ"},
                       {"menu_gacha", "ガチャ"},  {"menu_bag", "バッグ"}};
static_assert(std::size(FACES) == size_t(MenuItem::Count), "each item has its picture and its word");

constexpr Vec2 MENU{49.5f, 33}, FOLDED{49.5f, 35};
constexpr float OUTSIDE = -110;  // far enough to hide the offers' balloons, too

float PlaceInRow(int place) { return FOLDED.x + 12.5f + 52 * float(place); }

}  // namespace

// ---- Setup

void MenuView::Initialize() {
  _buttons.resize(std::size(FACES));
  for (size_t item = 0; item < _buttons.size(); ++item) CreateSkelButton(MenuItem(item));
  Button(MenuItem::Menu).Show();
  for (MoveButton& button : Row()) HideButton(button);

  _basketView->Reset();
  _itemDropCountView = CreateCounter({183, 66}, false);
  _rareItemDropCountView = CreateCounter({183, 88}, true);
  UIUtility::SetHeaderObject(UIUtility::HeaderTypeItem, *Button(MenuItem::Pocket).BaseImage);
  UIUtility::SetHeaderObject(UIUtility::HeaderTypeBasket, *_basketView);

  const float outside = OUTSIDE - ViewConfiguration::SafeAreaLeft();
  Button(MenuItem::Menu).SetPosition(MENU.x + outside, MENU.y);
  _container->UIRect().SetX(outside);
}

void MenuView::CreateSkelButton(MenuItem item) {
  const Face& face = FACES[size_t(item)];
  const bool isMenu = item == MenuItem::Menu;
  auto& button = UIComponentFactory::Make<YRRichButton>("hud/MenuButton");
  auto& skel = UIComponentFactory::Instance().CreateSkel(face.Skeleton, 1, 0, 0, false);
  button.SetText(face.Name).SetPosition(isMenu ? MENU : FOLDED);
  button.SetFrontSkel(&skel);
  skel.SetPosition(0, 10);

  auto& badge = UIComponentFactory::Make<NotificationBalloon>("ui/NotificationBalloon");
  badge.AddTo(button);
  badge.SetAnchor({1, 1}, {1, 1}).SetPivot({1, 0.5f}).SetPosition(2, -8);
  badge.Hide();
  button.AddTo(isMenu ? *this : *_container);
  At(item) = {button, badge, {}, {}};

  const auto notifyBalloons = [this, item](void (MenuBalloon::*what)()) {
    return [this, item, what] {
      MoveButton& touched = At(item);
      (*touched.Badge.*what)();
      if (touched.OfferBalloon) (*touched.OfferBalloon.*what)();
    };
  };
  button.OnEnter(notifyBalloons(&MenuBalloon::OnEnter));
  button.OnExit(notifyBalloons(&MenuBalloon::OnExit));
}

/// Puts the icons behind the canvas with their labels and badges, whose sorting order other scenes may have changed.
void MenuView::SortSkeletons() {
  for (MoveButton& button : _buttons) {
    button.Button->FrontSkel()->SetSortingOrder(ProjectScene::GlobalUI(), int(SceneCanvas::GlobalUI::FrontSkel));
  }
}

DropCountView& MenuView::CreateCounter(Vec2 place, bool isRare) {
  auto& counter = UIComponentFactory::Make<DropCountView>("hud/ItemDropCount");
  counter.AddTo(*this);
  counter.Initialize(place, "item", isRare);
  return counter;
}

// ---- Folding

bool MenuView::OnToggleButton() {
  if (_isLock) {
    _menuLockInfoBalloon->ShowUIMotion();
    return true;
  }
  if (_isMenuOpen) Fold(true, false);
  else OpenMenu();
  return _isMenuOpen;
}

void MenuView::OpenMenu() {
  OnOpen();
  _isMenuOpen = true;
  Button(MenuItem::Menu).ToggleNowEventName = "_open";
  Button(MenuItem::Menu).ToggleNextEventName = "_toClose";
  int place = 0;
  for (MoveButton& button : Row()) ShowButton(button, ++place, Ease::OutQuint);
  HideNotification(MenuItem::Menu);
}

void MenuView::Fold(bool isUserAction, bool isHideUIMotion) {
  OnClose();
  YRRichButton& menu = Button(MenuItem::Menu);
  if (!isUserAction && _isMenuOpen) menu.PlayAnimation("tap_toClose", true);
  _isMenuOpen = false;
  menu.ToggleNowEventName = "_close";
  menu.ToggleNextEventName = "_toOpen";
  int place = 0;
  for (MoveButton& button : Row()) {
    if (_isLock || isHideUIMotion || button.OfferLabel.empty()) HideButton(button);
    else ShowButton(button, ++place, Ease::OutQuint);
  }
}

void MenuView::ShowButton(MoveButton& button, int place, Easing ease, float delay) {
  Node& node = button.Button->Host();
  Motion::Cancel(node);
  Motion::MoveX(node, PlaceInRow(place), 0.2f).With(std::move(ease)).Delay(delay);
  button.Button->Enable();
  button.Button->BaseLabel->Show();
  button.Button->Show();
}

void MenuView::HideButton(MoveButton& button) {
  Node& node = button.Button->Host();
  Motion::Cancel(node);
  Motion::MoveX(node, FOLDED.x, 0.15f).With(Ease::InCubic);
  button.Button->BaseLabel->Hide();
  if (!button.Button->Enabled()) return;  // the button is folded already
  button.Button->Disable();
  button.Button->Hide();
}

void MenuView::SetModeTargetButton(bool isOffer) {
  if (!_isLock && (!isOffer || (_isShowMenu && !_isMenuOpen))) CloseMenu();
}

// ---- Showing and hiding

/// Blocks or frees touches on the menu and its row. The buttons at the upper right share their parent node, but stay
/// usable.
void MenuView::SetLeavingRow(bool isLeaving) {
  SetTouchBlocked(Button(MenuItem::Menu), isLeaving);
  SetTouchBlocked(*_container, isLeaving);
}

void MenuView::ShowMenuMotion(float delay, float duration, const Curve& ease) {
  _isShowMenu = true;
  SetLeavingRow(false);
  SortSkeletons();
  int place = 0;
  for (MoveButton& button : Row()) {
    if (!_isLock && !button.OfferLabel.empty()) ShowButton(button, ++place, ease, delay);
  }
  At(MenuItem::Menu).Badge->OnShowMenuUI();
  Node &menu = Button(MenuItem::Menu).Host(), &row = _container->Host();
  Motion::Cancel(menu);
  Motion::Cancel(row);
  Motion::MoveX(menu, MENU.x - ViewConfiguration::SafeAreaFeelingLeft(), duration).With(ease).Delay(delay);
  Motion::MoveX(row, 0, duration).With(ease).Delay(delay);
}

void MenuView::HideMenuMotion() {
  _isShowMenu = false;
  SetLeavingRow(true);
  HideMenuLockInfoBalloon();
  Fold(false, true);
  At(MenuItem::Menu).Badge->OnHideMenuUI();
  const auto& motion = MotionParameter::Instance();
  const float outside = OUTSIDE - ViewConfiguration::SafeAreaLeft();
  Node &menu = Button(MenuItem::Menu).Host(), &row = _container->Host();
  Motion::Cancel(menu);
  Motion::Cancel(row);
  Motion::MoveX(menu, MENU.x + outside, motion.UIHideDuration - 0.04f).With(motion.UIHideEase);
  Motion::MoveX(row, outside, motion.UIHideDuration - 0.04f).With(motion.UIHideEase);
}

// ---- Tutorial

void MenuView::LockMenu() {
  _isLock = true;
  YRRichButton& menu = Button(MenuItem::Menu);
  menu.PlayAnimation("lockMode", false);
  menu.SetCancelPlayMotionMode(true);
  if (_menuLockInfoBalloon) return;
  _menuLockInfoBalloon = YRBalloon::AttachTo(menu, "right", true);
  _menuLockInfoBalloon->SetAnchor({0.5f, 0.5f}, {0.5f, 0.5f}).SetPosition(32, 2);
  _menuLockInfoBalloon->SetText(LOCKED_DURING_TUTORIAL);
}

void MenuView::UnlockMenu() {
  if (!std::exchange(_isLock, false)) return;
  HideMenuLockInfoBalloon();
  Button(MenuItem::Menu).PlayAnimation("tap_toClose", true);
  Button(MenuItem::Menu).SetCancelPlayMotionMode(false);
  ShowTargetNotification();
  SetModeTargetButton(true);
}

void MenuView::HideMenuLockInfoBalloon() {
  if (_menuLockInfoBalloon) _menuLockInfoBalloon->HideUIMotion(false);
}

// ---- Badges

void MenuView::ShowNotification(MenuItem item, std::string_view badgeType) {
  MoveButton& button = At(item);
  if (!button.OfferLabel.empty()) return HideNotification(item);  // the offer's balloon is shown instead
  if (badgeType == "arrival") button.Badge->SetArrivalIcon();
  else if (badgeType == "newRelease") button.Badge->SetNewWorkIcon();
  else button.Badge->SetNewIcon();
  button.Badge->ShowUIMotion();
}

void MenuView::HideNotification(MenuItem item) {
  if (At(item).Badge->IsUse()) At(item).Badge->HideUIMotion();
}

// ---- Offers

void MenuView::SetOffer(MenuItem item, std::string label) {
  MoveButton& button = At(item);
  button.OfferLabel = std::move(label);
  if (button.OfferBalloon) button.OfferBalloon->Reset();
}

void MenuView::ShowRestTime(MenuItem item, std::string text) {
  MoveButton& button = At(item);
  if (_isLock || button.OfferLabel.empty()) return;
  if (!button.OfferBalloon) {
    auto& balloon = UIComponentFactory::Make<MenuIconTargetBalloon>("ui/MenuIconTargetBalloon");
    balloon.AddTo(*button.Button);
    balloon.SetPosition(32, -17);
    button.OfferBalloon = balloon;
  }
  button.OfferBalloon->UpdateBalloon(button.OfferLabel);
  button.OfferBalloon->CountText().SetText(std::move(text));
  if (!_basketView->IsActive()) button.OfferBalloon->Show();
  HideNotification(item);
}

void MenuView::ShowTargetNotification() {
  for (MoveButton& button : Row()) {
    if (!_isLock && button.OfferBalloon && !button.OfferLabel.empty()) button.OfferBalloon->ShowUIMotion();
  }
}

void MenuView::HideTargetNotification() {
  for (MoveButton& button : Row()) {
    if (!_isLock && button.OfferBalloon && !button.OfferLabel.empty()) button.OfferBalloon->WaitModeUIMotion(false);
  }
}

// ---- Items that fly to the bag

/// Shows the basket in place of the offers' balloons, which return with their next countdown step.
void MenuView::ShowBasketIcon() {
  for (MoveButton& button : Row()) {
    if (button.OfferBalloon) button.OfferBalloon->Hide();
  }
  if (!_basketView->IsActive()) _basketView->Show();
}

void MenuView::Count(DropCountView& counter, DropCountView& other, int value, bool isLast) {
  counter.AddValue(value, isLast);
  if (isLast) other.HideUIMotion(2.6f);
  _basketView->Collect(isLast);
}

REGISTER_COMPONENT(MenuView);

}  // namespace Halvo
