#include "game/features/information/InformationListView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/names/FirstSteps.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/toolkit/UIComponentFactory.h"
#include "game/ui/toolkit/UIUtility.h"

namespace Halvo {
namespace {

constexpr float BALLOON_X = 20, WAIT_BALLOON_X = 19;  // x positions of the balloons relative to the icon

/// An icon's position, its delay when the column appears with the area or alone, and its extra time when it disappears.
struct Place {
  Vec2 Shown;
  float AreaDelay, Delay, Leaves;
};
constexpr Place PLACES[]{{{42, 37}, 0, 0, 0.04f},       {{42, -12}, 0.08f, 0.01f, 0.01f},
                         {{42, -61}, 0.104f, 0.04f, 0}, {{86, -61}, 0.104f, 0.02f, 0},
                         {{86, 37}, 0, 0, 0.04f},       {{86, -11}, 0.08f, 0.01f, 0.01f}};
constexpr float OUTSIDE[]{-68, -28};  // x positions of the left and the right column when hidden

const Place& PlaceOf(InformationIconKind sign) { return PLACES[size_t(sign)]; }
Vec2 Beside(InformationIconKind sign, float x) {
  const Vec2 place = PlaceOf(sign).Shown;
  return {place.x - ViewConfiguration::SafeAreaFeelingLeft() + x, place.y};
}

}  // namespace

InformationIcon& InformationListView::Icon(InformationIconKind sign) const {
  switch (sign) {
    case InformationIconKind::News: return *_newsIcon;
    case InformationIconKind::Event: return *_eventIcon;
    case InformationIconKind::Base: return *_baseIcon;
    case InformationIconKind::Spot: return *_spotQuestIcon;
    case InformationIconKind::Bbs: return *_bbsIcon;
    case InformationIconKind::Abundance: return *_abundanceIcon;
  }
  throw std::logic_error("there is no such sign");
}

void InformationListView::Initialize(WeakRef<ITextureLoader> loader) {
  for (const InformationIconKind sign : INFORMATION_ICON_KINDS) Icon(sign).Initialize(loader);
  UIUtility::SetHeaderObject(UIUtility::HeaderTypeEventIcon, *_eventIcon);
}

void InformationListView::SetData(const InformationGetData& data) {
  _newsIcon->Show();
  _eventIcon->SetData(data.Event, data.Archive);
  _baseIcon->SetData(data.Base.get());
  if (_baseIcon->HasEnded()) DropBaseIconArrow();
  _bbsIcon->Show();
  _spotQuestIcon->Show();
}

// ---- Showing and hiding

void InformationListView::Stop() {
  for (const InformationIconKind sign : INFORMATION_ICON_KINDS) {
    Motion::Cancel(Icon(sign).Host());
    if (auto* const balloon = Icon(sign).JustWaitBalloon()) Motion::Cancel(balloon->Host());
  }
}

void InformationListView::ShowUIMotion(bool isAreaEnter) {
  const auto& motion = MotionParameter::Instance();
  const float longer = ViewConfiguration::NotchAddDuration + 0.06f;
  const float first = isAreaEnter ? motion.UIShowDelay + 0.2f : motion.UIHideDuration + 0.1f;
  const float seconds = longer + motion.UIShowDuration;
  const float notch = ViewConfiguration::IsNotch() ? ViewConfiguration::SafeAreaFeelingLeft() : 0;
  _isShowedUI = true;
  Stop();
  const auto delay = [&](InformationIconKind sign) {
    return first + (isAreaEnter ? PlaceOf(sign).AreaDelay : PlaceOf(sign).Delay);
  };
  for (const InformationIconKind sign : INFORMATION_ICON_KINDS) {
    InformationIcon& icon = Icon(sign);
    const Vec2 place = PlaceOf(sign).Shown - Vec2{notch, 0};
    icon.Host().SetScale({1, 1});
    Motion::Move(icon.Host(), place, seconds).With(motion.UIShowGapEase).Delay(delay(sign));
    if (auto* const balloon = icon.JustWaitBalloon()) {
      Motion::Move(balloon->Host(), place + Vec2{WAIT_BALLOON_X, 0}, seconds)
          .With(motion.UIShowGapEase)
          .Delay(delay(sign));
    }
  }
  if (_baseIconArrow) _baseIconArrow->ShowUIMotion(true, delay(InformationIconKind::Base) + seconds);
  _abundanceIcon->ShowInformationIcon(isAreaEnter ? 0.5f : 0.2f);
  ShowNotificationBalloon(delay(InformationIconKind::Spot) + seconds);
}

void InformationListView::HideUIMotion() {
  const auto& motion = MotionParameter::Instance();
  const float notch = ViewConfiguration::IsNotch() ? ViewConfiguration::SafeAreaLeft() : 0;
  _isShowedUI = false;
  Stop();
  HideAllLockBalloon();
  for (auto& balloon : _notificationBalloons) {
    if (balloon) balloon->HideUIMotion(false);
  }
  for (const InformationIconKind sign : INFORMATION_ICON_KINDS) {
    InformationIcon& icon = Icon(sign);
    const Place& place = PlaceOf(sign);
    const float x = OUTSIDE[place.Shown.x > PLACES[0].Shown.x] - notch, seconds = motion.UIHideDuration + place.Leaves;
    Motion::Move(icon.Host(), {x, place.Shown.y}, seconds).With(motion.UIHideEase);
    if (auto* const balloon = icon.JustWaitBalloon()) {
      Motion::Move(balloon->Host(), {x + WAIT_BALLOON_X, place.Shown.y}, seconds).With(motion.UIHideEase);
    }
    icon.HideJustWaitBalloon(true);
  }
  if (_baseIconArrow) _baseIconArrow->HideUIMotion();
  _abundanceIcon->HideInformationIcon();
}

// ---- Balloons

void InformationListView::SetupBalloon(WeakRef<YRBalloon>& balloon, InformationIconKind sign, std::string text,
                                       bool isLock) {
  if (!balloon) balloon = YRBalloon::AttachTo(*this, "right", isLock);
  balloon->SetPosition(Beside(sign, BALLOON_X));
  balloon->SetUseable(true);
  balloon->SetText(std::move(text));
  balloon->SetAutoHide(isLock);
  balloon->SetTakesTurns(!isLock);
}

void InformationListView::SetLocked(InformationIconKind sign, bool isLocked) {
  isLocked ? Icon(sign).Lock() : Icon(sign).Unlock();
  auto& balloon = _lockBalloons[size_t(sign)];
  if (isLocked) {
    SetupBalloon(balloon, sign, LOCKED_DURING_TUTORIAL, true);
  } else if (balloon) {
    balloon->SetUseable(false);
  }
}

void InformationListView::ShowLockBalloon(InformationIconKind sign) {
  if (auto& balloon = _lockBalloons[size_t(sign)]) balloon->ShowUIMotion();
}

void InformationListView::HideAllLockBalloon() {
  for (auto& balloon : _lockBalloons) {
    if (balloon) balloon->HideUIMotion(false);
  }
}

void InformationListView::ShowNotificationBalloon(float delay) {
  if (_eventIcon->IsLocked()) return;
  for (const InformationIconKind sign : INFORMATION_ICON_KINDS) {
    auto& balloon = _notificationBalloons[size_t(sign)];
    if (balloon && Icon(sign).IsActive()) balloon->ShowUIMotion(true, delay);
  }
}

void InformationListView::UpdateNotificationBalloon(const NotificationInformationUIData& data) {
  const auto setup = [this](InformationIconKind sign, const std::shared_ptr<NotificationBadgeData>& notice) {
    if (notice) SetupBalloon(_notificationBalloons[size_t(sign)], sign, notice->Text, false);
  };
  setup(InformationIconKind::Spot, data.Spot);
  setup(InformationIconKind::Base, data.Base);
  setup(InformationIconKind::Event, data.Event);
  if (_isShowedUI) ShowNotificationBalloon(0);
}

void InformationListView::DropNotificationBalloon(InformationIconKind sign) {
  auto& balloon = _notificationBalloons[size_t(sign)];
  if (!balloon) return;
  balloon->SetUseable(false);
  balloon->HideUIMotion(false);
}

void InformationListView::SetupBaseIconArrow() {
  if (!_baseIconArrow) {
    _baseIconArrow = UIComponentFactory::Instance().CreateArrow();
    constexpr float AT_EDGE = -29, SIZE = 0.4f;  // leaves all icons uncovered
    _baseIconArrow->Initialize("right");
    _baseIconArrow->AddTo(*this);
    _baseIconArrow->SetPosition(Beside(InformationIconKind::Base, AT_EDGE));
    _baseIconArrow->Host().SetScale({SIZE, SIZE});
  }
  _baseIconArrow->SetUseable(_baseIcon->IsActive() && !_baseIcon->HasEnded());
  if (_isShowedUI) _baseIconArrow->ShowUIMotion();
}

void InformationListView::DropBaseIconArrow() {
  if (!_baseIconArrow) return;
  _baseIconArrow->SetUseable(false);
  _baseIconArrow->HideUIMotion();
}

REGISTER_COMPONENT(InformationListView);

}  // namespace Halvo
