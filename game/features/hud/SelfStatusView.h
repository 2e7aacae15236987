#pragma once
#include "engine/motion/Motion.h"
#include "engine/scene/Layout.h"
#include "engine/ui/GraphicGroup.h"
#include "game/core/services/ModeUtility.h"
#include "game/features/hud/StaminaViews.h"
#include "game/protocol/records/PlayerStatusData.h"
#include "game/ui/drops/DropBurst.h"
#include "game/ui/drops/DropCountView.h"
#include "game/ui/windows/SelfUserThumbnail.h"
#include "game/ui/windows/YRStatusBar.h"

namespace Halvo {

/// Picture of the area's owner and the player's gauges: stamina, garden level, coins and gems. In others' gardens there
/// is also a gauge for the remaining helps, and the others hang lower.
///
/// While the player works in the garden, only the gauges that the work changes are shown.
class SelfStatusView final : public BaseUIComponent {
 public:
  Callback<void(std::string code)> OnClickUserThumbnail;
  Callback<void(std::string words)> OnExplain;  // called with an explanation when a gauge is clicked

  /// `pictureCanvas` holds the picture, `frontCanvas` the counters beside the gauges.
  void Initialize(WeakRef<ITextureLoader> loader, const BaseUIComponent& pictureCanvas,
                  const BaseUIComponent& frontCanvas);
  YRStaminaBar& StaminaBar() const { return *_staminaBar; }
  YRStatusBar& GemBar() const { return *_gemBar; }
  void EnableStaminaButton(bool isEnabled) { SetUsable(*_staminaBar, *_staminaLock, isEnabled); }
  void EnableGemButton(bool isEnabled) { SetUsable(*_gemBar, *_gemLock, isEnabled); }
  StaminaRecoveryView& StaminaRecovery() const { return *_staminaRecovery; }

  // ---- Owner's picture
  void LoadUserThumbnail(std::string userCode, Callback<void(bool)> complete = {});
  const std::string& ShownUser() const { return _code; }
  /// Shows the picture in the frame `skin`.
  Task<> LoadUserThumbnail(std::string userCode, std::string skin, Callback<void(bool)> complete);

  // ---- Values. The displayed numbers count up or down to the new values.
  void UpdateStamina(const StaminaData& data);
  void UpdateGardenLevel(const LevelData& level);
  void UpdateChip(int chip);
  void UpdateGem(int gem);
  void UpdateHelpCount(int left, int max, int areaLeft, bool isFirstHalf);
  /// Counts up a gauge when a drop reaches it.
  void UpdateFromDrop(DropGroup group, int value, bool isLast);

  // ---- Balloons
  void ShowStaminaMaxBalloon(float delay, float hideTimer);
  void HideStaminaMaxBalloon(bool doMotion);
  void SetGemBarNotification(std::string text) { _gemBarNotificationText->SetText(std::move(text)); }
  void ShowGemBarNotification();
  /// `isShowed`: the notice was shown to its end and will not be shown again.
  void HideGemBarNotification(bool isShowed);

  // ---- Exhausted limits
  void AlertJobAreaHelpMaxCount();
  void AlertGardeningJobMaxCount();

  // ---- Animations
  void ShowUIMotion(bool isSelf);
  void HideUIMotion(bool doMotion, bool isSelf, Callback<void()> complete = {});
  void ChangeUIMotion(SelectMode mode, bool isSelf);

  void OnDestroy() override;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _staminaBar, _gardenLevelBar, _chipBar, _gemBar, _helpBar, _iconContainer, _staminaRecovery,
           _staminaMaxIconButton, _staminaMaxBalloon, _staminaMaxText, _gemBarNotificationBalloon,
           _gemBarNotificationText, _gemBarNotificationButton, _staminaLock, _gemLock);
    field("dropCount", _dropCountViewTemplate);
  }

 private:
  static constexpr unsigned Picture = 1, Help = 2, Stamina = 4, Others = 8;

  void CreateCounters(const BaseUIComponent& canvas);
  void ExplainGauges();
  static void SetUsable(const YRStatusBar& bar, YRBaseButton& lock, bool isEnabled);
  void ShowStaminaTimes(const StaminaData& data);
  void Pulse(BaseUIComponent& what, float scale);

  float BarY(const YRStatusBar& bar) const;
  void KillMotions();
  void PlaceAside();
  void HideRecovery();
  void OnShowMoveStaminaBar();
  unsigned HiddenBy(SelectMode before) const;
  unsigned ShownIn(SelectMode mode) const;
  void ChangeToHideUIMotion(unsigned parts);
  void ChangeToShowUIMotion(unsigned parts);

  WeakRef<ITextureLoader> _textureLoader;
  std::string _code;  // player whose picture is shown
  WeakRef<SelfUserThumbnail> _userThumbnail;
  WeakRef<YRStaminaBar> _staminaBar;
  WeakRef<YRStatusBar> _gardenLevelBar, _chipBar, _gemBar, _helpBar;
  std::map<const YRStatusBar*, float> _places;  // y of each gauge
  WeakRef<BaseUIComponent> _iconContainer;
  std::vector<WeakRef<Node>> _helpIcons;
  std::shared_ptr<Template> _dropCountViewTemplate;
  WeakRef<DropCountView> _staminaDropCountView, _gardenDropCountView, _chipDropCountView, _gemDropCountView;
  WeakRef<StaminaRecoveryView> _staminaRecovery;

  WeakRef<YRBaseButton> _staminaMaxIconButton;
  WeakRef<YRImage> _staminaMaxBalloon, _gemBarNotificationBalloon;
  WeakRef<YRText> _staminaMaxText, _gemBarNotificationText;
  WeakRef<YRBaseButton> _gemBarNotificationButton, _staminaLock, _gemLock;
  ScopedSubscription _staminaMaxBalloonObserver, _gemNotificationObserver;
  bool _isShowedNotification = false;

  int _staminaDisplayValue = -1, _gardenExpDisplayValue = -1, _staminaAllRecoveryTimeSec = 0, _helpAreaLeft = 0;
  std::array<int32_t, 2> _staminaTarget{-1};  // target value and maximum
  std::array<int32_t, 4> _gardenTarget{-1};   // target value, maximum, level and minimum
  Tween _staminaCount, _gardenCount;

  SelectMode _mode = SelectMode::Normal;
  bool _isSelfMode = true;
  ScopedSubscription _changes;
  bool _isShowStaminaBar = false;  // whether the stamina gauge is shown or appearing
};

}  // namespace Halvo
