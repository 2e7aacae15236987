#include "game/features/settings/ListPages.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/VeskClock.h"
#include "game/framework/SetVisible.h"
#include "game/ui/toolkit/Pictures.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

/// Adapts the scroll to the current rows.
static void FitRows(YRScroll& scroll, YRVerticalLayout& rows) {
  rows.Refresh();
  scroll.SetViewportSize(rows.Width(), rows.Height(), true);
}

// ---- Blocked players

void BlockItemView::UpdateData(const UserBlockUserData& user, WeakRef<ITextureLoader> loader) {
  const auto place = [this] { _thumbnail->SetPosition(0, 4); };
  Pictures::ShowFace(*_thumbnail, user.Code, loader, {.EmptySize = 40, .Scale = 0.128f, .Shown = {*this, place}});
  _nameText->SetText(Text::Escape(user.Name));
  _codeText->SetText("： " + user.ZovivuriId);
}

void BlockListView::UpdateData(const UserBlockListData& data) {
  _scrollContainer->ResetAll();
  for (auto& user : data.Users) {
    auto& row = UIComponentFactory::Make<BlockItemView>("settings/BlockItem");
    row.UpdateData(*user, _textureLoader);
    row.UnblockButton().OnClick([this, code = user->Code, name = user->Name] { OnUnblock(code, name); });
    _scrollContainer->Add(row);
  }
  SetVisible(*_emptyText, data.Users.empty());
  FitRows(*_scroll, *_scrollContainer);
}

// ---- Histories

void SettingHistoryItem::SetTypeLabel(std::string_view label) {
  struct Kind {
    std::string_view Label;
    const char* Text;
    uint32_t Color;
  };
  static constexpr Kind KINDS[]{
      {"spot", "おねがい", 0xFCB828},        {"base", "ストーリー", 0x78DBAD},
      {"event", "イベント", 0xFF7C79},       {"fishing", "つり", 0x6CCFF2},
      {"hiddenFishing", "つり", 0x6CCFF2},   {"gacha.buy", "ガチャ購入", 0x78DBAD},
      {"buy.item", "お店", 0xA594FE},        {"design.storage.expand", "きろく拡張", 0xFCB828},
      {"archive.open", "おもいで", 0xFF7C79}};
  const auto* const kind = std::ranges::find(KINDS, label, &Kind::Label);
  if (kind == std::end(KINDS)) return;
  _typeText->SetText(kind->Text);
  _typeBackground->SetColor(kind->Color);
}

void SettingHistoryItem::UpdateData(std::string_view label, std::string name, double time) {
  SetTypeLabel(label);
  _nameText->SetText(std::move(name));
  _termText->SetText(DateUtility::EndTerm(time, 8, "", true));
}

void SettingHistoryItem::UpdateData(const QuestHistoryItemData& quest) {
  _quantityText->SetText(StringUtility::join(quest.Step, "/", quest.Total));
  UpdateData(quest.Label, quest.Title, quest.Time);
}

void SettingHistoryItem::UpdateData(const PaymentHistoryData& payment) {
  const PaymentHistoryContentData content = payment.Content ? *payment.Content : PaymentHistoryContentData();
  const std::string count = content.Quantity > 1 ? StringUtility::join(" x", content.Quantity) : "";
  _quantityText->SetText(StringUtility::join(int64_t(content.Price) * content.Quantity, "ジェム"));
  _separatorText->SetText("：");
  UpdateData(content.Type, content.Name + count, payment.Time);
}

void SettingHistoryView::Fill(const auto& list) {
  _scrollContainer->ResetAll();
  for (auto& entry : list) {
    auto& row = UIComponentFactory::Make<SettingHistoryItem>("settings/HistoryItem");
    row.UpdateData(*entry);
    _scrollContainer->Add(row);
  }
  SetVisible(*_noHistoryLabel, list.empty());
  FitRows(*_scroll, *_scrollContainer);
}

void SettingHistoryView::UpdateData(const QuestHistoryListData& data) { Fill(data.List); }
void SettingHistoryView::UpdateData(const PaymentHistoryListData& data) { Fill(data.List); }

// ---- Texts

/// Shows the page. The text is measured only now, because measuring takes long.
void ServiceInformationItemView::Show() {
  BaseUIComponent::Show();
  _defaultText->SetSize(_defaultText->Width(), _defaultText->TextPreferredHeight());
  _scroll->SetViewportSize(_defaultText->Width(), _defaultText->Height(), true);
}

REGISTER_COMPONENT(BlockItemView);
REGISTER_COMPONENT(BlockListView);
REGISTER_COMPONENT(SettingHistoryItem);
REGISTER_COMPONENT(SettingHistoryView);
REGISTER_COMPONENT(ServiceInformationView);
REGISTER_COMPONENT(ServiceInformationItemView);
REGISTER_COMPONENT(SettingInquiryView);

}  // namespace Halvo
