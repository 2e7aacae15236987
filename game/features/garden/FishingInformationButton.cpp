#include "game/features/garden/FishingInformationButton.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/names/FirstSteps.h"

namespace Halvo {

void FishingInformationButton::OnClick(Callback<void()> action) {
  _button->OnClick([this, action = std::move(action)] {
    if (_textNotificationBalloon) {
      _textNotificationBalloon->SetUseable(false);
      _textNotificationBalloon->HideUIMotion(false);
    }
    if (action) action();
  });
}

// ---- Balloons

YRBalloon& FishingInformationButton::MakeBalloon(bool isLock) {
  YRBalloon& balloon = YRBalloon::AttachTo(*this, "left", isLock);
  balloon.SetPosition(-28, 2);
  return balloon;
}

void FishingInformationButton::SetLockImage(bool isLocked) {
  if (!isLocked) {
    _button->SetSize(51, 40).SetPosition(0, 2.5f);
    _button->SetImage(_unlockImage);
    _fishingTitle->Show();
    if (_lockInfoBalloon) _lockInfoBalloon->SetUseable(false);
    return;
  }
  _button->SetSize(52, 46).SetPosition(0, 0);
  _button->SetImage(_lockImage);
  _fishingTitle->Hide();
  if (_lockInfoBalloon) return;
  _lockInfoBalloon = MakeBalloon(true);
  _lockInfoBalloon->SetText(LOCKED_DURING_TUTORIAL);
}

void FishingInformationButton::ShowLockInfoBalloon() {
  if (_lockInfoBalloon) _lockInfoBalloon->ShowUIMotion();
}

void FishingInformationButton::HideLockInfoBalloon() {
  if (_lockInfoBalloon) _lockInfoBalloon->HideUIMotion(false);
}

// ---- Badges

void FishingInformationButton::ShowNotification(bool isNew, bool isLimited, bool isUseChum, bool isAbundance,
                                                const std::string& text) {
  for (auto& mark : {_newIcon, _limitedBalloon, _useChumBalloon}) mark->Hide();
  _isNew = isNew;
  _isLimited = isLimited;
  _isUseChum = isUseChum;
  _isAbundance = isAbundance;
  if (!text.empty()) {
    if (!_textNotificationBalloon) _textNotificationBalloon = MakeBalloon(false);
    _textNotificationBalloon->SetTakesTurns(true);
    _textNotificationBalloon->SetUseable(true);
    _textNotificationBalloon->SetText(text);
    _textNotificationBalloon->HideUIMotion(false);
  }
  UpdateUI();
}

void FishingInformationButton::SetShown(bool isShown) {
  _isShow = isShown;
  UpdateUI();
}

void FishingInformationButton::StopMotions() {
  for (auto& mark : {_abundanceGlow, _abundanceIcon, _newIcon, _limitedBalloon}) {
    Motion::Cancel(mark->Host());
    Motion::Cancel(mark->ImageComponent());
  }
}

/// Scales the badge up after a short delay.
static void PopUp(YRImage& mark) {
  mark.Host().SetScale({0.8f, 0.8f});
  Motion::Scale(mark.Host(), {1, 1}, 0.32f).With(Ease::OutBack).Delay(0.16f).OnStart({mark, [&mark] { mark.Show(); }});
}

void FishingInformationButton::UpdateUI() {
  StopMotions();
  if (!_isShow) {
    for (auto& mark : {_newIcon, _limitedBalloon, _useChumBalloon, _abundanceIcon, _abundanceGlow}) mark->Hide();
    if (_textNotificationBalloon) _textNotificationBalloon->HideUIMotion(false);
    return;
  }
  if (_textNotificationBalloon) {
    const bool isLocked = _lockInfoBalloon && _lockInfoBalloon->IsUseable();
    isLocked ? _textNotificationBalloon->HideUIMotion(false) : _textNotificationBalloon->ShowUIMotion(true, 0.24f);
  }
  if (_isAbundance) return ShowAbundance();
  if (_isNew) {
    _newIcon->Show();
    _newIcon->Host().SetScale({1, 1});
    Motion::Scale(_newIcon->Host(), {1.2f, 1.2f}, 0.6f).With(Ease::InOutSine).Loops(0);
  } else if (_isLimited) {
    PopUp(*_limitedBalloon);
  } else if (_isUseChum) {
    _useChumBalloon->Show();
  }
}

void FishingInformationButton::ShowAbundance() {
  Image& glow = _abundanceGlow->ImageComponent();
  Node& halo = _abundanceGlow->Host();
  _abundanceGlow->Show();
  glow.Tint.a = 0;
  Motion::Fade(glow, 1, 0.4f);
  halo.SetScale({0.94f, 0.94f});
  Motion::Scale(halo, {1, 1}, 0.4f).With(Ease::OutCubic);
  Motion::Turn(halo, 0, 0.03f).OnEnd({halo, [&halo] {
                                        Motion::Spin(halo, 360, 60).With(Ease::Linear).Loops(0, false);
                                      }});
  PopUp(*_abundanceIcon);
  if (_isUseChum) _useChumBalloon->Show();
}

// ---- Countdown

void FishingInformationButton::UpdateAbundanceTimer(std::string text) {
  if (!_timerDisplay->IsActive()) {
    _fishingTitle->Hide();
    _timerDisplay->Show();
    UpdateUI();
  }
  _timerText->SetText(std::move(text));
}

void FishingInformationButton::HideAbundanceTimer() {
  if (!_timerDisplay->IsActive()) return;
  _isAbundance = false;
  StopMotions();
  _fishingTitle->Show();
  for (auto& part : {_timerDisplay, _abundanceGlow, _abundanceIcon}) part->Hide();
  _timerText->SetText("");
  UpdateUI();
}

std::string FishingInformationButton::GetAbundanceTimerTxt() const { return _isAbundance ? _timerText->Text() : ""; }

REGISTER_COMPONENT(FishingInformationButton);

}  // namespace Halvo
