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

/// The picture of the garden's owner, and the player's gauges: stamina, garden level, coins and gems. In somebody
/// else's garden they hang lower, and above them stands how often the player may still help.
///
/// While the player works in the garden only what that uses up is seen.
class SelfStatusView final : public BaseUIComponent {
 public:
  Callback<void(std::string code)> OnClickUserThumbnail;
  Callback<void(std::string words)> OnExplain;  // a gauge was touched

  /// The picture and the numbers beside the gauges lie on canvases of their own.
  void Initialize(WeakRef<ITextureLoader> loader, const BaseUIComponent& pictureCanvas,
                  const BaseUIComponent& frontCanvas);
  YRStaminaBar& StaminaBar() const { return *_staminaBar; }
  YRStatusBar& GemBar() const { return *_gemBar; }
  void EnableStaminaButton(bool isEnabled) { SetUsable(*_staminaBar, *_staminaLock, isEnabled); }
  void EnableGemButton(bool isEnabled) { SetUsable(*_gemBar, *_gemLock, isEnabled); }
  StaminaRecoveryView& StaminaRecovery() const { return *_staminaRecovery; }

  // ---- the picture
  void LoadUserThumbnail(std::string userCode, Callback<void(bool)> complete = {});
  const std::string& ShownUser() const { return _code; }
  /// With the frame of a skin.
  Task<> LoadUserThumbnail(std::string userCode, std::string skin, Callback<void(bool)> complete);

  // ---- values. Numbers count up to them.
  void UpdateStamina(const StaminaData& data);
  void UpdateGardenLevel(const LevelData& level);
  void UpdateChip(int chip);
  void UpdateGem(int gem);
  void UpdateHelpCount(int left, int max, int areaLeft, bool isFirstHalf);
  /// Something has landed in a gauge.
  void UpdateFromDrop(DropGroup group, int value, bool isLast);

  // ---- balloons
  void ShowStaminaMaxBalloon(float delay, float hideTimer);
  void HideStaminaMaxBalloon(bool doMotion);
  void SetGemBarNotification(std::string text) { _gemBarNotificationText->SetText(std::move(text)); }
  void ShowGemBarNotification();
  /// It does not come again once it was shown to the end.
  void HideGemBarNotification(bool isShowed);

  // ---- something is used up
  void AlertJobAreaHelpMaxCount();
  void AlertGardeningJobMaxCount();

  // ---- motions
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
  std::string _code;  // whom the picture shows
  WeakRef<SelfUserThumbnail> _userThumbnail;
  WeakRef<YRStaminaBar> _staminaBar;
  WeakRef<YRStatusBar> _gardenLevelBar, _chipBar, _gemBar, _helpBar;
  std::map<const YRStatusBar*, float> _places;  // how high each hangs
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
  std::array<int32_t, 2> _staminaTold{-1};  // what it counts to, and the maximum
  std::array<int32_t, 4> _gardenTold{-1};   // the same, with level and minimum
  Tween _staminaCount, _gardenCount;

  SelectMode _mode = SelectMode::Normal;
  bool _isSelfMode = true;
  ScopedSubscription _changes;
  bool _isShowStaminaBar = false;  // or on its way
};

}  // namespace Halvo
