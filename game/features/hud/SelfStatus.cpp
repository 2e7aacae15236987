#include "game/features/hud/SelfStatus.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/framework/GardenPanels.h"
#include "game/protocol/BindingCommand.h"
#include "game/protocol/commands/Items.h"
#include "game/protocol/records/AreaData.h"

namespace Halvo {

static const std::string STATUS_BINDING = "GlobalUI.UpdateStatus";

void SelfStatus::Initialize(IMainPresenter& main, WeakRef<ITextureLoader> loader) {
  HudSubPresenter::Initialize(main, std::move(loader));
  _selfStatus->Hide();
  _helpLeftData = std::make_shared<HelpLeftData>();
  main.Binding(
      UserStatusBindingCommand(STATUS_BINDING, {*this, [this](auto& status) { OnUpdateStatus(status.get()); }}));
}

void SelfStatus::Close() {
  Main().Unbinding(STATUS_BINDING);
  if (View()) View()->Hide();
}

void SelfStatus::Publish(MethodTable& methods) {
  methods.Add("OnHelpLeft", *this, &SelfStatus::OnHelpLeft);
  methods.Add("GetHelpLeftData", [this] { return _helpLeftData; });
  methods.Add("LoadUserThumbnailAndSkin", *this, &SelfStatus::LoadUserThumbnailAndSkin);
  methods.Add("IsLoadedThumbnailAndSkin", [this] { return _isLoadedThumbnailAndSkin; });
  methods.Add("LoadUserThumbnail", *this, &SelfStatus::LoadUserThumbnail);
  methods.Add("AlertJobAreaHelpMaxCount", [this] {
    if (View()) View()->AlertJobAreaHelpMaxCount();
  });
  methods.Add("AlertGardeningJobMaxCount", [this] {
    if (View()) View()->AlertGardeningJobMaxCount();
  });
  methods.Add("HideGemBarNotification", [this] {
    if (View()) View()->HideGemBarNotification(true);
  });
  methods.Add("ShowGemShop", *this, &SelfStatus::ShowGemShop);
  // Other scenes announce the item that is about to be used, but no gauge shows it.
  methods.Add("SetUseSoilItemData", [](std::shared_ptr<UserItemData>) {});
  methods.Add("SetUserStatusTryingToUseItem", [](int) {});
}

// ---- Changing areas

void SelfStatus::Create() {
  _isCreated = true;
  _selfStatus->Initialize(_textureLoader, *_baseAvatarArea, *_frontArea);
  _selfStatus->OnClickUserThumbnail = [this](std::string code) { ShowProfile(std::move(code)); };
  _selfStatus->OnExplain = [this](std::string words) { Pipe(ProjectScene::CommonUI(), "ShowToast", std::move(words)); };
  _selfStatus->StaminaBar().RightButton->OnClick([this] { OnClickStaminaButton(); });
  _selfStatus->GemBar().RightButton->OnClick([this] { ShowGemShop(); });
  OnUpdateStatus(Main().GetUserStatus().get());
  OnHelpLeft(_helpLeftData);  // this data arrives before the gauges exist
  OnCreated();
}

void SelfStatus::WillEnterArea() {
  if (!_isCreated) Create();
  View()->HideUIMotion(true, true);
  if (!Main().IsTutorial()) return;
  EnableStaminaButton(false);
  EnableGemButton(false);
}

void SelfStatus::ShowUIMotion() {
  if (!View()) return;
  View()->Show();
  View()->ShowUIMotion(Main().IsSelfArea());
}

void SelfStatus::SetMode(SelectMode mode) {
  if (View() && mode != SelectMode::Select) View()->ChangeUIMotion(mode, Main().IsSelfArea());
}

// ---- Values

void SelfStatus::OnUpdateStatus(const UserStatusData* status) {
  if (!View() || !status) return;
  View()->UpdateChip(status->DisplayCoin);
  View()->UpdateGem(status->DisplayGem);
  if (status->Garden) View()->UpdateGardenLevel(*status->Garden);
}

void SelfStatus::OnHelpLeft(std::shared_ptr<HelpLeftData> data) {
  if (!data) return;
  _helpLeftData = std::move(data);
  if (!View()) return;
  View()->UpdateHelpCount(_helpLeftData->Today, _helpLeftData->Max, _helpLeftData->Area, _helpLeftData->IsFirstHalf());
}

void SelfStatus::UpdateFromDrop(DropGroup group, int amount, bool isLast) {
  if (View()) View()->UpdateFromDrop(group, amount, isLast);
}

void SelfStatus::SetGemBarNotification(std::string text) {
  if (View()) View()->SetGemBarNotification(std::move(text));
}

// ---- Owner's picture

void SelfStatus::LoadUserThumbnailAndSkin(std::shared_ptr<AreaEnterAreaData> area, std::string skin) {
  _isLoadedThumbnailAndSkin = !View() || !area;
  if (_isLoadedThumbnailAndSkin) return;
  // Public areas have no owner, so the player is shown.
  const std::string& owner = area->UserCode.empty() ? Main().GetSelfAvatarData()->Code : area->UserCode;
  _frame = Start(*View(), View()->LoadUserThumbnail(owner, std::move(skin),
                                                    {*this, [this] { _isLoadedThumbnailAndSkin = true; }}));
}

void SelfStatus::LoadUserThumbnail(std::string userCode, float waitMs) {
  const bool isShown = View() && View()->ShownUser() == userCode;  // public areas show the player, too
  if (!Main().IsSelfArea() && !isShown) return;
  _reload = After(*this, waitMs / 1000, [this, userCode] {
    if (View()) View()->LoadUserThumbnail(userCode);
  });
}

// ---- Buttons

void SelfStatus::EnableStaminaButton(bool isEnabled) {
  if (View()) View()->EnableStaminaButton(isEnabled);
}
void SelfStatus::EnableGemButton(bool isEnabled) {
  if (View()) View()->EnableGemButton(isEnabled);
}

void SelfStatus::OnClickStaminaButton() {
  CloseGardenPanels(Main(), true, false);
  ShowPocket();
}

void SelfStatus::ShowGemShop() { OpenBehindLoading(ProjectScene::GemShop(), "Open"); }

REGISTER_COMPONENT(SelfStatus);

}  // namespace Halvo
