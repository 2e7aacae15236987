#pragma once
#include "game/features/hud/HudSubPresenter.h"
#include "game/features/hud/SelfStatusView.h"

namespace Halvo {

struct AreaEnterAreaData;
struct HelpLeftData;

/// The player's status beside the garden. It is there from the first garden on; until then all that concerns it is
/// dropped.
class SelfStatus final : public HudSubPresenter {
 public:
  Callback<void(std::string code)> ShowProfile;  // the owner's picture was touched
  Callback<void()> ShowPocket;                   // the player wants stamina
  Callback<void()> OnCreated;                    // it is there now

  void Initialize(IMainPresenter& main, WeakRef<ITextureLoader> loader) override;
  void Publish(MethodTable& methods) override;
  void Close();

  /// Null before the first garden.
  SelfStatusView* View() const { return _isCreated ? _selfStatus.Get() : nullptr; }
  /// Slides it out. During the tutorial its buttons can't be pressed.
  void WillEnterArea();
  void DidEnterArea() { ShowUIMotion(); }
  void RecoveryEnterArea() { ShowUIMotion(); }
  /// Only what the mode uses up stays.
  void SetMode(SelectMode mode);
  void EnableStaminaButton(bool isEnabled);
  void EnableGemButton(bool isEnabled);
  void SetGemBarNotification(std::string text);
  void ShowGemShop();
  /// Something has landed in a gauge. Others than stamina, garden, coins and gems are not counted here.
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
