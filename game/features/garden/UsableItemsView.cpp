#include "game/features/garden/UsableItemsView.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/VeskClock.h"
#include "game/features/garden/AreaUIUtility.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/toolkit/Pictures.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

using View = ViewConfiguration;

// ---- Buttons

void UsableItemButton::Initialize(WeakRef<ITextureLoader> textureLoader) {
  _textureLoader = std::move(textureLoader);
  _balloonPosition = _limitedBalloon->UIRect().Position();
  OnEnter([this] { ShowBalloon(); });
  OnExit([this] { HideBalloon(true); });
}

void UsableItemButton::UpdateData(std::shared_ptr<UserItemData> item) {
  Pictures::ShowItem(*_thumbnail, *item, _textureLoader);
  _quantityText->SetText(StringUtility::join("x", item->Quantity));
  HideBalloon(false);
  if (!item->End) return _limitedRibbon->Hide();
  _limitedBalloonText->SetText(DateUtility::EndTermDay(double(*item->End), 8, "\nまで有効"));
  _limitedRibbon->Show();
  HideBalloon(false);
}

void UsableItemButton::ShowBalloon() {
  if (!_limitedRibbon->IsActive()) return;
  Motion::Cancel(Balloon());
  Motion::Cancel(_limitedBalloon->Host());
  _limitedBalloon->Show();
  Motion::Fade(Balloon(), 1, 0.16f);
  Motion::MoveX(_limitedBalloon->Host(), _balloonPosition.x, 0.18f).With(Ease::OutCubic);
  _hideTimer = After(*this, 2, [this] { HideBalloon(true); });
}

void UsableItemButton::HideBalloon(bool doMotion) {
  if (!_limitedRibbon->IsActive()) return;
  _hideTimer.Cancel();
  Motion::Cancel(Balloon());
  Motion::Cancel(_limitedBalloon->Host());
  if (doMotion) {
    Motion::Fade(Balloon(), 0, 0.16f).With(Ease::InCubic);
    Motion::MoveX(_limitedBalloon->Host(), _balloonPosition.x - 5, 0.16f)
        .With(Ease::InCubic)
        .BindTo(*this)
        .OnEnd([this] { _limitedBalloon->Hide(); });
    return;
  }
  Balloon().Alpha = 0;
  _limitedBalloon->SetPosition(_balloonPosition - Vec2{5, 0});
  _limitedBalloon->Hide();
}

// ---- The row

void UsableItemsView::Initialize(WeakRef<ITextureLoader> textureLoader) {
  for (auto& button : Buttons()) button->Initialize(textureLoader);
}

void UsableItemsView::SetUsableItemData(const DataList<UserItemData>& items) {
  const auto buttons = Buttons();
  for (size_t i = 0; i < buttons.size(); ++i) {
    buttons[i]->UpdateData(items[i]);
    buttons[i]->OnClick([this, item = items[i]] {
      if (DecideUseItem) DecideUseItem(item);
    });
  }
}

void UsableItemsView::SetupArrow(const DataList<EventTaskData>& tasks) {
  constexpr std::string_view WANTED[]{"instant_boost_all*", "instant_luck_all*", "instant_shizukusan_all*"};
  const auto buttons = Buttons();
  for (size_t i = 0; i < buttons.size(); ++i) {
    const bool isWanted = std::ranges::any_of(tasks, [&](auto& task) {
      // Ignores what follows the asterisk.
      return task->Progress < task->Quantity && std::ranges::count(task->Code, '*') == 1 &&
             task->Code.starts_with(WANTED[i]);
    });
    WeakRef<YRArrow>& arrow = _arrows[i];
    if (isWanted && !arrow) {
      arrow = UIComponentFactory::Instance().CreateArrow();
      arrow->UpdateDirection("left");
      arrow->AddTo(*buttons[i]);
      arrow->SetPosition(52, 0);
    } else if (arrow) {
      if (!isWanted) arrow->HideUIMotion(false);
      arrow->SetUseable(isWanted);
    }
  }
}

void UsableItemsView::ShowUIMotion() {
  const auto& motion = MotionParameter::Instance();
  Show();
  Motion::Cancel(Host());
  Motion::MoveY(Host(), 5, 0.36f).With(motion.UIShowGapEase).Delay(0.1f).BindTo(*this).OnEnd([this] {
    const auto buttons = Buttons();
    for (size_t i = 0; i < buttons.size(); ++i) {
      if (!_arrows[i] || !_arrows[i]->IsUseable()) buttons[i]->ShowBalloon();
      if (_arrows[i]) _arrows[i]->ShowUIMotion(true, 0);
    }
  });
}

void UsableItemsView::HideUIMotion(bool doMotion) {
  const auto& motion = MotionParameter::Instance();
  for (auto& button : Buttons()) button->HideBalloon(doMotion);
  for (auto& arrow : _arrows) {
    if (arrow) arrow->HideUIMotion(false);
  }
  Motion::Cancel(Host());
  const float y = -8 - Height();
  if (doMotion) {
    Motion::MoveY(Host(), y, motion.UIHideDuration).With(motion.UIHideEase).Delay(0.1f).BindTo(*this).OnEnd([this] {
      Hide();
    });
    return;
  }
  SetPosition(View::SafeAreaLeft() + 24 - View::SafeAreaFeelingLeft(), y);
  Hide();
}

REGISTER_COMPONENT(UsableItemButton);
REGISTER_COMPONENT(UsableItemsView);

}  // namespace Halvo
