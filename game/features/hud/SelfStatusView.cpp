#include "game/features/hud/SelfStatusView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/names/FirstSteps.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/VeskClock.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/framework/ViewConfiguration.h"
#include "game/platform/AnalyticsManager.h"
#include "game/ui/toolkit/UIComponentFactory.h"
#include "game/ui/toolkit/UIUtility.h"
#include "game/ui/windows/SkinUIFactory.h"

namespace Halvo {

static constexpr uint32_t WHITE = 0xFFFFFF;
static constexpr float COUNTS = 0.2f;  // seconds in which numbers count to a new value
static constexpr float BALLOON = 0.16f;
static constexpr Vec2 STAMINA_BALLOON_AWAY{83, 0};

static std::string Limited(int value) { return StringUtility::FormatLimitOverValue(value, 1'000'000, "+"); }

void SelfStatusView::Initialize(WeakRef<ITextureLoader> loader, const BaseUIComponent& pictureCanvas,
                                const BaseUIComponent& frontCanvas) {
  _textureLoader = std::move(loader);
  Start(*this, [this, canvas = WeakRef(&pictureCanvas)]() -> Task<> {
    _userThumbnail = co_await SkinUIFactory::Instance().CreateUserThumbnail(true);
    _userThumbnail->OnTappedHandler = {*this, [this] { OnClickUserThumbnail(_code); }};
    _userThumbnail->AddTo(*canvas);
    _userThumbnail->SetPosition(0, 0).Show();
  });
  CreateCounters(frontCanvas);
  ExplainGauges();

  UIUtility::SetHeaderObject(UIUtility::HeaderTypeGarden, _gardenLevelBar->IconImage());
  UIUtility::SetHeaderObject(UIUtility::HeaderTypeStamina, _staminaBar->IconImage());
  UIUtility::SetHeaderObject(UIUtility::HeaderTypeChip, _chipBar->IconImage());
  UIUtility::SetHeaderObject(UIUtility::HeaderTypeGem, _gemBar->IconImage());
  UIUtility::SetHeaderObject(UIUtility::HeaderTypeHelp, *_helpBar);

  _staminaBar->SetUnlimitedStaminaEffectSortingOrder(ProjectScene::GlobalUI(), int(SceneCanvas::GlobalUI::Base));
  for (YRStatusBar* bar : std::initializer_list<YRStatusBar*>{&*_staminaBar, &*_chipBar, &*_helpBar}) {
    bar->SetValueTextColor(WHITE).UnsetOutline();
  }
  _helpBar->ShowBottomText();
  _staminaMaxText->SetYRColor(YRColor::Brown99784C);
  _staminaMaxIconButton->OnClick([this] { ShowStaminaMaxBalloon(0, 4); });
  _gemBarNotificationButton->OnClick([this] { _gemBar->RightButton->OnClick(Pointer()); });
  _gemBarNotificationBalloon->Hide();
  _staminaRecovery->Initialize(_textureLoader);
  for (auto& icon : _iconContainer->Host().Children()) _helpIcons.push_back(*icon);
  for (YRStatusBar* bar :
       std::initializer_list<YRStatusBar*>{&*_staminaBar, &*_gardenLevelBar, &*_chipBar, &*_gemBar, &*_helpBar}) {
    _places.emplace(bar, bar->Y());
    bar->Show();
  }
  _iconContainer->Show();
  HideUIMotion(false, true);
}

void SelfStatusView::ExplainGauges() {
  const std::pair<YRStatusBar&, const char*> words[]{
      {*_staminaBar, "スタミナは はたらくと へって、\nやすむと ふえます"},
      {*_gardenLevelBar, "お庭の レベルは、\nけいけんちが たまると あがります"},
      {*_chipBar, "zoru（ヴェスクチップ）は お庭の\nおかねです。とどけると ふえます"},
      {*_gemBar, "ジェムは zizeの おみせと\nガチャで つかえます"},
      {*_helpBar, "ハート 1つで、だれかを\n1かい てつだえます"},
  };
  for (auto& [gauge, what] : words) gauge.OnTappedHandler = [this, what = what] { OnExplain(what); };
  for (auto& lock : {_staminaLock, _gemLock}) lock->OnClick([this] { OnExplain(LOCKED_DURING_TUTORIAL); });
}

void SelfStatusView::SetUsable(const YRStatusBar& bar, YRBaseButton& lock, bool isEnabled) {
  isEnabled ? bar.RightButton->Enable() : bar.RightButton->Disable();
  lock.Host().SetActive(!isEnabled);
}

/// Creates the counters that show received amounts, like "+ 120", beside the gauges.
void SelfStatusView::CreateCounters(const BaseUIComponent& canvas) {
  const float x = ViewConfiguration::SafeAreaFeelingRight() - 196;
  const auto create = [&](float y, std::string_view type) -> DropCountView& {
    auto& counter = *_dropCountViewTemplate->Clone(&canvas.Host()).Get<DropCountView>();
    counter.SetAnchor({1, 1}, {1, 1});
    counter.Initialize({x, y}, type, false);
    return counter;
  };
  _staminaDropCountView = create(-63, "stamina");
  _gardenDropCountView = create(-99, "garden");
  _chipDropCountView = create(-135, "coin");
  _gemDropCountView = create(-171, "gem");
}

void SelfStatusView::OnDestroy() {
  if (_userThumbnail) Motion::Cancel(_userThumbnail->Host());
}

// ---- Owner's picture

void SelfStatusView::LoadUserThumbnail(std::string userCode, Callback<void(bool)> complete) {
  _code = std::move(userCode);
  _userThumbnail->LoadUserThumbnail(_code, _textureLoader, std::move(complete));
}

Task<> SelfStatusView::LoadUserThumbnail(std::string userCode, std::string skin, Callback<void(bool)> complete) {
  LoadUserThumbnail(std::move(userCode), std::move(complete));
  const auto masta = co_await SkinUIFactory::Instance().GetMasta(std::move(skin));
  const auto order = [](SceneCanvas::GlobalUI canvas) {
    return SceneCanvasManager::Instance().GetSortingOrder(ProjectScene::GlobalUI().ToString(), int(canvas));
  };
  YRLayeredSkel::LayerDic layers{{"back", order(SceneCanvas::GlobalUI::BackSkel)},
                                 {"front", order(SceneCanvas::GlobalUI::FrontSkel)}};
  YRSkinLayeredSkel* const frame = co_await UIComponentFactory::Instance().CreateSkinLayeredSkel(
      masta->UserThumbnailSkelKey, 1, std::move(layers), 0, 0, false);
  frame->ClearTrack(0);
  frame->SetAnimation("ready", false);
  _userThumbnail->SetBackSkel(frame);
}

// ---- Values

void SelfStatusView::UpdateChip(int chip) { _chipBar->SetValueTextMessage(Limited(chip)); }
void SelfStatusView::UpdateGem(int gem) { _gemBar->SetValueTextMessage(Limited(gem)); }

void SelfStatusView::UpdateGardenLevel(const LevelData& level) {
  const std::array target{level.DisplayValue, level.Level, level.Min, level.Max};
  if (std::exchange(_gardenTarget, target) == target) return;
  _gardenCount.Cancel();
  _gardenLevelBar->SetProgress(float(level.DisplayValue - level.Min), float(level.Max - level.Min));
  const auto show = [this, max = level.Max](float exp) {
    _gardenExpDisplayValue = int(exp);
    _gardenLevelBar->SetValueTextMessage(StringUtility::join("あと", std::max(max - _gardenExpDisplayValue, 0), "pt"));
  };
  _gardenCount = Motion::Number(*this, float(std::max(_gardenExpDisplayValue, 0)),
                                float(std::max(level.DisplayValue, 0)), COUNTS, show)
                     .With(Ease::Linear)
                     .OnEnd([this, now = level.Level] { _gardenLevelBar->SetIconTextMessage(std::to_string(now)); });
  AnalyticsManager::Instance().SetUserProfile("ユーザー情報_お庭レベル", level.Level);
}

void SelfStatusView::UpdateStamina(const StaminaData& data) {
  _staminaAllRecoveryTimeSec = data.AllRecoveryTimeSec;
  if (data.IsActiveUnlimitedStamina()) {
    _staminaBar->UpdateUnlimitedStaminaData(data, false);
    return _staminaCount.Cancel();
  }
  const bool wasUnlimited = _staminaBar->UnlimitedStaminaMode;
  _staminaBar->SetNormalStaminaMode();
  ShowStaminaTimes(data);
  const std::array target{data.DisplayValue, data.Max};
  if (std::exchange(_staminaTarget, target) == target && !wasUnlimited) return;
  if (data.Value > 0) _staminaRecovery->Reset();
  _staminaCount.Cancel();
  if (data.Max == 0) return;
  const auto show = [this, max = data.Max](float value) {
    _staminaDisplayValue = int(value);
    _staminaBar->SetValueTextMessage(StringUtility::join(_staminaDisplayValue, " / ", max));
  };
  _staminaCount = Motion::Number(*this, float(std::max(_staminaDisplayValue, 0)), float(std::max(data.DisplayValue, 0)),
                                 COUNTS, show)
                      .With(Ease::Linear);
  _staminaBar->SetProgress(float(data.DisplayValue), float(data.Max));
}

void SelfStatusView::ShowStaminaTimes(const StaminaData& data) {
  if (data.AllRecoveryTimeSec > 0) {
    _staminaMaxText->SetText("全回復まで\n" + DateUtility::formatDisitColon(data.AllRecoveryTimeSec));
  }
  if (data.RecoveryTimeSec < 1) return _staminaBar->HideBottomText();
  _staminaBar->SetBottomTextMessage("回復まで" + DateUtility::formatDisitColon(data.RecoveryTimeSec));
  _staminaBar->ShowBottomText();
}

void SelfStatusView::UpdateHelpCount(int left, int max, int areaLeft, bool isFirstHalf) {
  _helpAreaLeft = areaLeft;
  _helpBar->SetBottomTextMessage(isFirstHalf ? "PM5時に回復" : "AM5時に回復");
  _helpBar->SetValueTextMessage(StringUtility::join(left, " / ", max));
  _helpBar->SetProgress(float(left), float(max));

  constexpr float ICON = 12, GAP = 3;
  const int shown = std::clamp(areaLeft, 0, int(_helpIcons.size()));
  for (int i = 0; i < int(_helpIcons.size()); ++i) _helpIcons[size_t(i)]->Rectangle().SetWidth(i < shown ? ICON : 0);
  _iconContainer->UIRect().SetWidth(shown ? float(shown) * (ICON + GAP) - GAP : 0);
}

void SelfStatusView::UpdateFromDrop(DropGroup group, int value, bool isLast) {
  const auto counter = group == DropGroup::Stamina  ? _staminaDropCountView
                       : group == DropGroup::Garden ? _gardenDropCountView
                       : group == DropGroup::Coin   ? _chipDropCountView
                       : group == DropGroup::Gem    ? _gemDropCountView
                                                    : WeakRef<DropCountView>();
  if (counter) counter->AddValue(value, isLast);
}

// ---- Exhausted limits

void SelfStatusView::Pulse(BaseUIComponent& what, float scale) {
  Motion::Cancel(what.Host(), Channel::Scale);
  Motion::Scale(what.Host(), {scale, scale}, 0.16f).With(Ease::OutCubic).OnEnd([&what] {
    Motion::Scale(what.Host(), {1, 1}, 0.24f).With(Ease::OutBack);
  });
}

void SelfStatusView::AlertJobAreaHelpMaxCount() { Pulse(*_iconContainer, 1.3f); }

void SelfStatusView::AlertGardeningJobMaxCount() {
  if (_mode == SelectMode::Help) return Pulse(_helpBar->IconImage(), 1.2f);
  if (_mode == SelectMode::Water || _mode == SelectMode::Harvest) Pulse(_staminaBar->IconImage(), 1.2f);
}

// ---- Balloons

static GraphicGroup& AlphaOf(const YRImage& balloon) { return *balloon.Host().Get<GraphicGroup>(); }

static void KillMotions(const YRImage& balloon) {
  Motion::Cancel(balloon.Host());
  Motion::Cancel(AlphaOf(balloon));
}

void SelfStatusView::ShowStaminaMaxBalloon(float delay, float hideTimer) {
  if (!_isShowStaminaBar || _staminaAllRecoveryTimeSec == 0 || _staminaBar->UnlimitedStaminaMode) return;
  if (_staminaRecovery->IsActive()) _staminaRecovery->HideForFixedTime();
  Halvo::KillMotions(*_staminaMaxBalloon);
  Motion::Fade(AlphaOf(*_staminaMaxBalloon), 1, BALLOON).Delay(delay);
  Motion::MoveX(_staminaMaxBalloon->Host(), 78, 0.18f).With(Ease::OutCubic).Delay(delay);
  _staminaMaxBalloon->Show();
  _staminaMaxBalloonObserver = After(*this, hideTimer, [this] { HideStaminaMaxBalloon(true); });
}

void SelfStatusView::HideStaminaMaxBalloon(bool doMotion) {
  _staminaMaxBalloonObserver.Cancel();
  Halvo::KillMotions(*_staminaMaxBalloon);
  if (!doMotion) {
    AlphaOf(*_staminaMaxBalloon).Alpha = 0;
    _staminaMaxBalloon->SetPosition(STAMINA_BALLOON_AWAY).Hide();
    return;
  }
  Motion::Fade(AlphaOf(*_staminaMaxBalloon), 0, BALLOON).With(Ease::InCubic);
  Motion::Move(_staminaMaxBalloon->Host(), STAMINA_BALLOON_AWAY, BALLOON).With(Ease::InCubic).OnEnd([this] {
    _staminaMaxBalloon->Hide();
  });
}

void SelfStatusView::ShowGemBarNotification() {
  if (_isShowedNotification || _gemBarNotificationText->Text().empty()) return;
  Halvo::KillMotions(*_gemBarNotificationBalloon);
  AlphaOf(*_gemBarNotificationBalloon).Alpha = 0;
  _gemBarNotificationBalloon->SetPosition(-6, 1).Show();
  Motion::Fade(AlphaOf(*_gemBarNotificationBalloon), 1, BALLOON).Delay(0.04f);
  Motion::MoveX(_gemBarNotificationBalloon->Host(), -13, 0.24f).With(Ease::OutCubic);
  _gemNotificationObserver = After(*this, 5, [this] { HideGemBarNotification(true); });
}

void SelfStatusView::HideGemBarNotification(bool isShowed) {
  _gemNotificationObserver.Cancel();
  Halvo::KillMotions(*_gemBarNotificationBalloon);
  _isShowedNotification |= isShowed;
  if (!_gemBarNotificationBalloon->IsActive()) return;
  Motion::MoveX(_gemBarNotificationBalloon->Host(), -3, BALLOON).With(Ease::InCubic);
  Motion::Fade(AlphaOf(*_gemBarNotificationBalloon), 0, BALLOON).OnEnd([this] { _gemBarNotificationBalloon->Hide(); });
}

REGISTER_COMPONENT(SelfStatusView);

}  // namespace Halvo
