#include "game/features/map/AreaListMapIconView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/content/ContentLoader.h"
#include "game/core/services/StringUtility.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/framework/SetVisible.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/effects/YREffectManager.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

static constexpr Vec2 MASCOT{-6.8f, 1.7f};  // position of the mascot at rest
static constexpr uint32_t DIMMED = 0x898989;

void AreaListMapIconView::Initialize(std::shared_ptr<AreaMapInfoData> data, WeakRef<ContentLoader> loader,
                                     Callback<void()> imageFinished) {
  const bool isSame = _data && _data->Code == data->Code;
  _data = std::move(data);
  if (!isSame) _button->SetColor(0xFFFFFF, 0);  // invisible until the new picture has loaded
  _button->BaseImage->PreserveAspect(true);
  _nameText->SetText(_data->Name);
  if (!_questNumberPosition) _questNumberPosition = _questNumberImage->UIRect().Position();
  _questNumberImage->SetPosition(*_questNumberPosition);
  _questNumberScale = 1;
  if (IsLargeIcon) _questNumberImage->SetPosition(22, _data->Type == "onTimeEvent" ? 22.48f : 40);
  ShowKind();
  ShowProgress();
  ShowLock();
  Start(*this, LoadPicture(std::move(loader), std::move(imageFinished)));
}

/// If the picture can't be loaded, only the name is visible.
Task<> AreaListMapIconView::LoadPicture(WeakRef<ContentLoader> loader, Callback<void()> finished) {
  if (loader) {
    const auto picture = co_await Try(loader->LoadAreaListSprite("icon_area_icon_" + _data->Code));
    if (picture && *picture.Value) {
      _button->BaseImage->SetImage(*picture.Value);
      _button->SetColor(_data->IsLocked ? DIMMED : 0xFFFFFF);
    }
  }
  finished();
}

// ---- Appearance

void AreaListMapIconView::ShowKind() {
  const bool isNow = _data->Type == "onTimeEvent", isEvent = _data->Type == "event",
             hasTerm = _data->Quest && _data->Quest->Term;
  _isQuestTarget = isNow || (isEvent ? hasTerm : _data->Quest != nullptr);
  _minizo->SetImage(isNow ? _minizoEventImage : isEvent ? _minizoArchiveImage : _minizoImage);
  _minizo->SetPosition(MASCOT);
  _minizo->Host().SetRotation(4);
  SetVisible(*_minizo, !isEvent || hasTerm);
  SetVisible(*_typeRibbon, !isNow && !isEvent && _data->Quest);
  if (_labelRibbon) SetVisible(*_labelRibbon, isNow);
  if (isEvent && !hasTerm && _data->IsCleared) {
    _questNumberImage->SetPosition(22, 20);
  } else if (isEvent && !hasTerm) {
    _questNumberScale = 0.8f;
    _questNumberImage->SetPosition(_questNumberImage->X(), _questNumberImage->Y() - 3);
  }
  _questNumberImage->Host().SetScale({_questNumberScale, _questNumberScale});
}

void AreaListMapIconView::ShowProgress() {
  const auto& quest = _data->Quest;
  const bool isCleared = quest && _data->IsCleared, isOn = quest && !isCleared && quest->Step >= 1 && quest->Total >= 1;
  SetVisible(*_clearLabel, isCleared);
  SetVisible(*_questNumberImage, isCleared || isOn);
  SetVisible(*_questNumberText, isOn);
  _questNumberImage->ImageComponent().SetEnabled(isOn);  // hides only the plate, not the mascot on it
  if (isOn) _questNumberText->SetText(StringUtility::join(quest->Step, "/", quest->Total));
}

void AreaListMapIconView::ShowLock() {
  const bool isLocked = _data->IsLocked;
  if (isLocked) _questNumberImage->Hide();
  _namePlate->SetColor(isLocked ? DIMMED : 0xFFFFFF);
  _nameText->SetColor(isLocked ? 0xBBBBB6 : 0x99784C);
  SetVisible(*_lockIcon, isLocked);
}

// ---- Animations

void AreaListMapIconView::SetupBaseIconArrow(Vec2 position) {
  if (!_questArrow) {
    _questArrow = UIComponentFactory::Instance().CreateArrow();
    _questArrow->Initialize("left");
    _questArrow->AddTo(*this);
    _questArrow->Host().Rectangle().SetAnchors(
        {0.5f, 0.5f}, {0.5f, 0.5f});  // anchored at the right side, since elsewhere it would point at another icon
    _questArrow->SetPosition(position);
  }
  _questArrow->ShowUIMotion();
}

void AreaListMapIconView::HideBaseIconArrow() {
  if (_questArrow) _questArrow->HideUIMotion();
}

void AreaListMapIconView::MinizouJump() {
  Motion::Cancel(_minizo->Host());
  _minizo->SetPosition(MASCOT);
  Motion::MoveY(_minizo->Host(), MASCOT.y + 8, 0.24f).With(Ease::OutQuad).Loops(4);
}

void AreaListMapIconView::MotionOver() {
  const float scale = ViewConfiguration::EffectCanvasScale * (IsLargeIcon ? 1.8f : 1.4f);
  YREffectManager::Instance().Play(EffectType::CommonGlitterbutton, SortingLayerDefine::BaseUI,
                                   SceneCanvasManager::Instance().GetSortingOrder("AreaList", 0), Host().Parent(),
                                   Host().Position(), Vec2{scale, scale});
  Press(true);
  if (_isQuestTarget) MinizouJump();
}

/// Enlarges the pressed icon and moves its labels aside, or reverts that.
void AreaListMapIconView::Press(bool over) {
  constexpr float SECONDS = 0.26f;
  const auto& motion = MotionParameter::Instance();
  const Curve& ease = over ? motion.AreaBtnDownEase : motion.AreaBtnUpEase;
  const auto swell = [&](BaseUIComponent& part, float rest, float grown) {
    const float from = over ? rest : grown, to = over ? grown : rest;
    Motion::Cancel(part.Host());
    part.Host().SetScale({from, from});
    Motion::Scale(part.Host(), {to, to}, SECONDS).With(ease);
  };
  const auto shift = [&](BaseUIComponent& part, float rest, float away) {
    if (over) part.SetPosition(0, rest);
    Motion::MoveY(part.Host(), over ? away : rest, SECONDS).With(ease);
  };
  const bool isNow = _data->Type == "onTimeEvent";
  swell(*_button, 1, IsLargeIcon ? 1.16f : 1.2f);
  swell(*_namePlate, 1, IsLargeIcon ? 1.4f : over ? 1.3f : 1.2f);
  if (!IsLargeIcon) shift(*_namePlate, 0.5f, -3.5f);
  else if (isNow) shift(*_namePlate, 4, -0.5f);
  else shift(*_namePlate, 20, 15.5f);

  const WeakRef<YRImage>& ribbon = IsLargeIcon && isNow ? _labelRibbon : _typeRibbon;
  if (ribbon) {
    const float rest = !IsLargeIcon ? -26 : isNow ? -36 : -14;
    swell(*ribbon, 1, 1.2f);
    shift(*ribbon, rest, rest + 6);
  }
  if (!IsLargeIcon || !over || _isQuestTarget) swell(*_questNumberImage, _questNumberScale, _questNumberScale + 0.1f);
}

REGISTER_COMPONENT(AreaListMapIconView);

}  // namespace Halvo
