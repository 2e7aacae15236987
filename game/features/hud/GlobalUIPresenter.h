#pragma once
#include "game/features/hud/AreaNotices.h"
#include "game/features/hud/Chat.h"
#include "game/features/hud/GlobalUIView.h"
#include "game/features/hud/MenuNavigation.h"
#include "game/features/hud/MenuOffers.h"
#include "game/features/hud/PhotoMode.h"
#include "game/features/hud/StaminaRecovery.h"
#include "game/framework/BasePresenter.h"
#include "game/ui/drops/DropEntries.h"

namespace Halvo {

struct AreaEnterAreaData;

/// Presenter of the HUD, which stays open for the whole run. Connects its parts, each a HudSubPresenter, with each
/// other and with the menus.
class GlobalUIPresenter final : public BasePresenter {
 public:
  std::string SceneName() const override { return ProjectScene::GlobalUI().ToString(); }
  void OnInitialize() override;
  void Close() override;
  void AdjustSafeArea() override { _view->AdjustSafeArea(); }
  void Publish(MethodTable& methods) override;

  void Describe(auto& field) {
    FIELDS(field, _view, _badges, _offers, _navigation, _chat, _visitors, _notices, _status, _recovery, _photo, _drops);
  }

 private:
  std::vector<HudSubPresenter*> StatusParts() const;
  void ConnectMenus();
  void ConnectPeople();
  void ConnectStatus();
  void ConnectDrops();

  // ---- Changing areas
  void WillEnterArea(bool isSelfArea);
  void DidEnterArea(std::shared_ptr<AreaEnterAreaData> area, const std::string& skin);
  void RecoveryEnterArea();

  // ---- Tutorial
  void Tutorial(const std::string& code);
  void UnlockMenu();

  // ---- Playing with others
  void OnClickPlayingModeButton();
  void SetCommunicationEnable(bool isEnable);

  WeakRef<GlobalUIView> _view;
  WeakRef<MenuBadges> _badges;
  WeakRef<MenuOffers> _offers;
  WeakRef<MenuNavigation> _navigation;
  WeakRef<Chat> _chat;
  WeakRef<HudVisitors> _visitors;
  WeakRef<AreaNotices> _notices;
  WeakRef<SelfStatus> _status;
  WeakRef<StaminaRecovery> _recovery;
  WeakRef<PhotoMode> _photo;
  WeakRef<DropEntries> _drops;
};

}  // namespace Halvo
