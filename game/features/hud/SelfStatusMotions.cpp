// SelfStatusView: animations that show, hide and move the gauges.
#include "game/features/hud/SelfStatusView.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {
namespace {

constexpr float PICTURE_Y = -49, HELP_ICONS_Y = -89;
constexpr float LOWER = -36;  // offset of the gauges in others' gardens

float Inset(float value) { return ViewConfiguration::IsNotch() ? value : 0; }

float PictureX() { return 65 - Inset(ViewConfiguration::SafeAreaFeelingLeft()); }
float PictureAside() { return -53 - Inset(ViewConfiguration::SafeAreaLeft()); }
float HelpIconsAside() { return PictureAside() + 3; }
float BarX() { return Inset(ViewConfiguration::SafeAreaFeelingRight()) - 21; }
float ChipBarX() { return BarX() + 1.5f; }
float BarAside() { return 104 + Inset(ViewConfiguration::SafeAreaRight()); }

Tween Slide(const BaseUIComponent& what, Vec2 to, float seconds, float delay, const Curve& ease) {
  Motion::Cancel(what.Host(), Channel::XY);
  return Motion::Move(what.Host(), to, seconds).Delay(delay).With(ease);
}

Tween SlideIn(const BaseUIComponent& what, Vec2 to, float longer, float delay) {
  const auto& motion = MotionParameter::Instance();
  return Slide(what, to, motion.UIShowDuration + ViewConfiguration::NotchAddDuration + longer, delay,
               motion.UIShowGapEase);
}

Tween SlideOut(const BaseUIComponent& what, Vec2 to, float longer) {
  const auto& motion = MotionParameter::Instance();
  return Slide(what, to, motion.UIHideDuration + longer, 0, motion.UIHideEase);
}

}  // namespace

float SelfStatusView::BarY(const YRStatusBar& bar) const {
  return _places.at(&bar) + (_isSelfMode || &bar == &*_helpBar ? 0 : LOWER);
}

void SelfStatusView::KillMotions() {
  _changes.Cancel();
  for (auto& [bar, y] : _places) Motion::Cancel(bar->Host());
  Motion::Cancel(_userThumbnail->Host());
  Motion::Cancel(_iconContainer->Host());
}

void SelfStatusView::PlaceAside() {
  for (auto& [bar, y] : _places) bar->UIRect().SetPosition({BarAside(), BarY(*bar)});
  _iconContainer->SetPosition(HelpIconsAside(), HELP_ICONS_Y);
  for (auto& icon : _helpIcons) icon->SetScale({});
  _userThumbnail->SetPosition(PictureAside(), PICTURE_Y);
  _userThumbnail->Host().SetScale({});
}

void SelfStatusView::OnShowMoveStaminaBar() { _staminaRecovery->IsRecoveryLock = false; }

// ---- Showing and hiding

void SelfStatusView::ShowUIMotion(bool isSelf) {
  const auto& motion = MotionParameter::Instance();
  _isSelfMode = isSelf;
  _isShowStaminaBar = true;
  KillMotions();
  PlaceAside();
  for (auto& counter : {_staminaDropCountView, _gardenDropCountView, _chipDropCountView, _gemDropCountView}) {
    counter->HelpMode = !isSelf;
  }

  _userThumbnail->SetPosition(PictureX(), PICTURE_Y);
  Motion::Scale(_userThumbnail->Host(), {1, 1}, 0.36f)
      .Delay(motion.UIShowDelay)
      .With(motion.UIShowZoomEase)
      .BindTo(*this)
      .OnStart([this] { _userThumbnail->ShowAnime(); });

  float wait = motion.UIShowDelay + 0.39f;
  if (!isSelf) {
    SlideIn(*_helpBar, {BarX(), BarY(*_helpBar)}, 0, wait);
    _iconContainer->SetPosition(PictureX(), HELP_ICONS_Y);
    const float after = motion.UIShowDuration + ViewConfiguration::NotchAddDuration + wait;
    for (auto& icon : _helpIcons) Motion::Scale(*icon, {1, 1}, 0.32f).Delay(after).With(Ease::OutBack);
    wait += 0.03f;
  }
  SlideIn(*_staminaBar, {BarX(), BarY(*_staminaBar)}, 0, wait).OnEnd([this] { OnShowMoveStaminaBar(); });
  SlideIn(*_gardenLevelBar, {BarX(), BarY(*_gardenLevelBar)}, 0.08f, wait + 0.03f);
  SlideIn(*_chipBar, {ChipBarX(), BarY(*_chipBar)}, 0.1f, wait + 0.05f);
  SlideIn(*_gemBar, {BarX(), BarY(*_gemBar)}, 0.1f, wait + 0.05f).OnEnd([this] { ShowGemBarNotification(); });
}

void SelfStatusView::HideUIMotion(bool doMotion, bool isSelf, Callback<void()> complete) {
  KillMotions();
  _mode = SelectMode::Normal;
  _isShowStaminaBar = false;
  HideRecovery();
  HideStaminaMaxBalloon(doMotion);
  HideGemBarNotification(false);
  if (!doMotion) {
    _isSelfMode = isSelf;
    PlaceAside();
    return complete();
  }
  const auto out = [this](const YRStatusBar& bar, float longer) {
    return SlideOut(bar, {BarAside(), BarY(bar)}, longer);
  };
  if (!_isSelfMode) {
    out(*_helpBar, 0.12f);
    SlideOut(*_iconContainer, {HelpIconsAside(), HELP_ICONS_Y}, 0.08f);
  }
  SlideOut(*_userThumbnail, {PictureAside(), PICTURE_Y}, 0.08f);
  out(*_staminaBar, 0.08f).OnEnd(std::move(complete));
  out(*_gardenLevelBar, 0.02f);
  out(*_chipBar, 0);
  out(*_gemBar, 0);
  _isSelfMode = isSelf;
}

/// Hides the stamina suggestion until its gauge is shown again.
void SelfStatusView::HideRecovery() {
  _staminaRecovery->IsRecoveryLock = true;
  _staminaRecovery->Hide();
}

// ---- Modes of the area

unsigned SelfStatusView::HiddenBy(SelectMode before) const {
  switch (_mode) {
    case SelectMode::ShowPlantList:
    case SelectMode::Item:
    case SelectMode::HideUI:
    case SelectMode::Select: return Picture | Help | Stamina | Others;
    case SelectMode::Plant: return Picture | Help | Others | (before == SelectMode::ShowPlantList ? Stamina : 0);
    case SelectMode::Help: return Picture | Stamina | Others;
    case SelectMode::ShowFriendsList: return Stamina | Others;
    case SelectMode::Skinset: return Others;  // the picture shows the frame that is being chosen
    default: break;
  }
  if (before == SelectMode::ShowFriendsList) return _isSelfMode ? Help : 0;
  return Picture | Others;
}

unsigned SelfStatusView::ShownIn(SelectMode mode) const {
  switch (mode) {
    case SelectMode::Normal: return Picture | Stamina | Others | (_isSelfMode ? 0 : Help);
    case SelectMode::Water:
    case SelectMode::Harvest: return Stamina;
    case SelectMode::Help: return Help;
    case SelectMode::ShowFriendsList: return Picture | Help;
    case SelectMode::Skinset: return Picture;
    default: return 0;
  }
}

void SelfStatusView::ChangeUIMotion(SelectMode mode, bool isSelf) {
  if (mode == _mode) return;
  _isSelfMode = isSelf;
  const SelectMode before = std::exchange(_mode, mode);
  ChangeToHideUIMotion(HiddenBy(before));
  _changes = After(*this, MotionParameter::Instance().UIHideDuration + 0.06f,
                   [this] { ChangeToShowUIMotion(ShownIn(_mode)); });
}

void SelfStatusView::ChangeToHideUIMotion(unsigned parts) {
  const auto out = [](const YRStatusBar& bar, float longer) { return SlideOut(bar, {BarAside(), bar.Y()}, longer); };
  if (parts & Picture) {
    SlideOut(*_userThumbnail, {PictureAside(), PICTURE_Y}, 0.06f);
    if (parts & Help && !_isSelfMode) SlideOut(*_iconContainer, {HelpIconsAside(), HELP_ICONS_Y}, 0.06f);
  }
  if (parts & Help) out(*_helpBar, 0.08f);
  if (parts & Stamina) {
    _isShowStaminaBar = false;
    HideStaminaMaxBalloon(false);
    HideRecovery();
    out(*_staminaBar, 0.04f);
  }
  if (parts & Others) {
    out(*_gardenLevelBar, 0.014f);
    out(*_chipBar, 0.004f);
    out(*_gemBar, 0.004f);
  }
  HideGemBarNotification(true);
}

void SelfStatusView::ChangeToShowUIMotion(unsigned parts) {
  const auto in = [](const YRStatusBar& bar, float x, float longer, float delay) {
    return SlideIn(bar, {x, bar.Y()}, longer, delay);
  };
  if (parts & Picture) {
    SlideIn(*_userThumbnail, {PictureX(), PICTURE_Y}, 0.06f, 0);
    if (parts & Help && !_isSelfMode) SlideIn(*_iconContainer, {PictureX(), HELP_ICONS_Y}, 0.06f, 0);
  }
  if (parts & Help) in(*_helpBar, BarX(), 0.04f, 0.01f);
  if (parts & Stamina) {
    _isShowStaminaBar = true;
    in(*_staminaBar, BarX(), 0, 0.04f).OnEnd([this] { OnShowMoveStaminaBar(); });
  }
  if (parts & Others) {
    in(*_gardenLevelBar, BarX(), 0.02f, 0.06f);
    in(*_chipBar, ChipBarX(), 0.04f, 0.08f);
    in(*_gemBar, BarX(), 0.04f, 0.08f).OnEnd([this] { ShowGemBarNotification(); });
  }
}

}  // namespace Halvo
