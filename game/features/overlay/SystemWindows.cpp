#include "game/features/overlay/SystemWindows.h"

#include "game/avatar/AvatarTemplates.h"
#include "game/avatar/ui/UIAvatarView.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/UserSettings.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/protocol/commands/FarmAnimals.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

template <class... A> static std::string Join(const A&... parts) { return StringUtility::join(parts...); }

void ResourceDownLoadConfirmWindow::UpdateSize(std::string_view size) { _sizeText->SetText(Join("（", size, "）")); }

void SystemRequirementsAlertWindow::UpdateText() {
  std::string reason, description = "※プレイは可能ですがサポート外となり、快適さの保証はできかねます";
  if (!UserSettings::IsEnoughStorage) reason = "・ストレージが足りません";
  if (!UserSettings::IsEnoughMemory) {
    reason += Join(reason.empty() ? "" : "\n", "・メモリが足りません");
    description += "\n※【お庭に入れない方はこちら】ボタンから【省エネモード】への\n　切り替えをお試しください";
  }
  if (!UserSettings::IsEnoughStorage) {
    description += "\n※ご使用の端末内から【キャッシュクリア】または【端末の画像など\n　データ削除】等お試しください";
  }
  _reasonText->SetText(reason);
  _descriptionText->SetText(description);
}

// ---- Level-up

void LevelUpView::UpdateData(const UserLevelupData& data, std::shared_ptr<AvatarData> avatarData) {
  if (data.StaminaMax && data.StaminaMax->From != data.StaminaMax->To) {
    _updateStaminaText->SetText(
        Join(data.StaminaMax->From, "→<size=14><color=#4bdfa9>", data.StaminaMax->To, "</color></size>"));
    Node& row = _updateStaminaView->Host();
    Motion::Cancel(row, Channel::Scale);
    row.SetScale({0.74f, 0.74f});
    Motion::Scale(row, {1, 1}, 0.6f).With(MotionParameter::Instance().UIBtnOverEase);
    _updateStaminaView->Show();
  } else {
    _updateStaminaView->Hide();
  }
  _levelText->SetText("Lv." + StringUtility::SizeTag(26, std::to_string(data.Level)));
  if (!_avatar && !_creation.Active()) PrepareAvatar(std::move(avatarData));
  _showing = Start(*this, ShowAvatar());
}

void LevelUpView::PrepareAvatar(std::shared_ptr<AvatarData> avatarData) {
  _avatarContainer->RemoveAllChildren();
  if (avatarData) _creation = Start(*this, CreateAvatar(std::move(avatarData)));
}

Task<> LevelUpView::CreateAvatar(std::shared_ptr<AvatarData> avatarData) {
  Node& figure = AvatarTemplates::Instance().Avatar->Clone();
  AvatarView* const avatar = co_await UIAvatarView::Create(figure, std::move(avatarData), SortingLayerDefine::BaseUI,
                                                           _avatarContainer->Host(), false, false);
  _avatar = avatar;
}

Task<> LevelUpView::ShowAvatar() {
  constexpr float SIZE = 185;
  const auto isCreated = [this] { return !_creation.Active(); };
  co_await Until(isCreated);
  const WeakRef<AvatarView> avatar = std::exchange(_avatar, {});
  if (!avatar) co_return;
  const int order = SceneCanvasManager::Instance().GetSortingOrder(ProjectScene::CommonUI().ToString(),
                                                                   int(SceneCanvas::CommonUI::Base));
  avatar->UpdateSortingGroupOrder(order);
  avatar->UpdateScale(SIZE);
  avatar->ShowCurrentView();
  avatar->PlayAction("action_joy", false);
}

// ---- Transferred items

void PCItemTransferItem::UpdateData(const std::string& name, int quantity) {
  _nameText->SetText(name);
  _quantityText->SetText(Join("x ", quantity));
}

void PCItemTransferView::Initialize() {
  _itemScrollContainer = UIComponentFactory::Instance().CreateVerticalLayout(YRAlignment::Left, false, false);
  _itemScroll->SetContent(*_itemScrollContainer);
  _itemScrollContainer->SetPosition(10, 0);
}

void PCItemTransferView::UpdateData(const PcMigrateCompleteData& data) {
  _itemScrollContainer->ResetAll();
  const PcMigrateCompleteItemData none, &items = data.Item ? *data.Item : none;
  for (auto& item : items.List) {
    auto& row = *_itemTemplate->Clone().Get<PCItemTransferItem>();
    row.UpdateData(item->Name, item->Quantity);
    _itemScrollContainer->AddLeft(row);
  }
  _itemScrollContainer->Refresh();
  _itemScroll->SetViewportSize(_itemScrollContainer->Width(), _itemScrollContainer->Height(), true);
  _itemTotalText->SetText(Join("合計 <size=24><color=#78DBAD>", Format::N0(items.Total), "</color></size> アイテム"));
  _divurTotalText->SetText(Join("<size=18><color=#78DBAD>", Format::N0(data.Coin), "</color></size>zoru"));
  const float beside = (_exchangefleurBackground->Width() - _divurTotalText->TextPreferredWidth()) / 2;
  _divurIcon->SetPosition(beside - _divurIcon->Width(), -22);
}

REGISTER_COMPONENT(ReloadView);
REGISTER_COMPONENT(SilenceView);
REGISTER_COMPONENT(MaintenanceView);
REGISTER_COMPONENT(AccountStoppedView);
REGISTER_COMPONENT(ForceUpdateWindow);
REGISTER_COMPONENT(InquiryView);
REGISTER_COMPONENT(ResourceDownLoadConfirmWindow);
REGISTER_COMPONENT(SystemRequirementsAlertWindow);
REGISTER_COMPONENT(LevelUpView);
REGISTER_COMPONENT(PCItemTransferItem);
REGISTER_COMPONENT(PCItemTransferView);

}  // namespace Halvo
