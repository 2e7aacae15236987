#pragma once
#include "game/features/hud/HudSubPresenter.h"
#include "game/features/hud/SelfStatusView.h"

namespace Halvo {

struct AreaEnterAreaData;
struct HelpLeftData;

/// Shows the player's gauges. They are created when the first area opens; calls before that have no effect.
class SelfStatus final : public HudSubPresenter {
 public:
  Callback<void(std::string code)> ShowProfile;  // called when the owner's picture is clicked
  Callback<void()> ShowPocket;                   // called when the player wants to restore stamina
  Callback<void()> OnCreated;                    // called once the gauges exist

  void Initialize(IMainPresenter& main, WeakRef<ITextureLoader> loader) override;
  void Publish(MethodTable& methods) override;
  void Close();

  /// Returns null until the first area opens.
  SelfStatusView* View() const { return _isCreated ? _selfStatus.Get() : nullptr; }
  /// Hides the gauges. During the tutorial their buttons are disabled.
  void WillEnterArea();
  void DidEnterArea() { ShowUIMotion(); }
  void RecoveryEnterArea() { ShowUIMotion(); }
  /// Shows only the gauges that matter in this mode.
  void SetMode(SelectMode mode);
  void EnableStaminaButton(bool isEnabled);
  void EnableGemButton(bool isEnabled);
  void SetGemBarNotification(std::string text);
  void ShowGemShop();
  /// Counts up a gauge when a drop reaches it. Ignores drops other than stamina, garden points, coins and gems.
  void UpdateFromDrop(DropGroup group, int amount, bool isLast);

  void Describe(auto& field) {
    Component::Describe(field);
    FIELDS(field, _selfStatus, _baseAvatarArea, _frontArea);
  }

 private:
  void Create();
  void ShowUIMotion();
  void OnHelpLeft(std::shared_ptr<HelpLeftData> data);
  void OnUpdateStatus(const UserStatusData* status);
  void LoadUserThumbnailAndSkin(std::shared_ptr<AreaEnterAreaData> area, std::string skin);
  void LoadUserThumbnail(std::string userCode, float waitMs);
  void OnClickStaminaButton();

  WeakRef<SelfStatusView> _selfStatus;
  WeakRef<BaseUIComponent> _baseAvatarArea, _frontArea;
  std::shared_ptr<HelpLeftData> _helpLeftData;
  bool _isCreated = false, _isLoadedThumbnailAndSkin = false;
  ScopedSubscription _frame, _reload;
};

}  // namespace Halvo
