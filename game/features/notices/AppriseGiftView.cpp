#include "game/features/notices/AppriseGiftView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/VeskClock.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

// ---- Rows

void AppriseGiftGetButton::ShowDeadline() {
  const double end = _term ? _term->End : 0, left = end - double(Time::ToMilliseconds(VeskClock::UtcNow()));
  const char* const none = end == 0 ? "" : "受取期限切れ";
  _termText->SetText(left > 0 ? "受取期限：" + DateUtility::formatDisitJp(int(left / 1000), "のこり") : none);
}

void AppriseGiftGetButton::SetData(const GiftData& gift, WeakRef<ITextureLoader> loader) {
  _nameText->SetText(gift.Name);
  _titleText->SetText(gift.Description);
  _term = gift.Term;
  ShowDeadline();
  const bool hasReward = !gift.Rewards.empty();
  _itemQuantity->SetText(hasReward ? StringUtility::join("x", gift.Rewards[0]->Value) : "");
  _copyrightText->SetText(hasReward ? gift.Rewards[0]->Copyright : "");
  if (hasReward) _thumbnail->LoadItem(*gift.Rewards[0], loader);
}

void AppriseGiftHistoryItem::SetData(const GiftData& gift) {
  const auto time = Time::Split(DateTimeUtility::ToJSTDateTimeFromUTCMillisec(gift.Time));
  _termText->SetText(StringUtility::join(time.Year, "/", Format::D2(time.Month), "/", Format::D2(time.Day), " ",
                                         Format::D2(time.Hour), ":", Format::D2(time.Minute)));
  _titleText->SetText(gift.Description);
  if (!gift.Rewards.empty())
    _nameText->SetText(StringUtility::join(gift.Rewards[0]->Name, " x ", gift.Rewards[0]->Value));
  if (!gift.Expired) return;
  _termText->SetText("期限切れ");
  for (auto* text : {&_termText, &_titleText, &_nameText}) (*text)->SetColor(0xA8A8A8);
  _background->SetColor(0xE9E2D2);
}

// ---- Page

void AppriseGiftView::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  _countdown = Every(*this, 1, [this] {
    if (Host().ActiveInTree()) ShowDeadlines();
  });
}

void AppriseGiftView::ShowDeadlines() const {
  for (auto* const entry : _rows->Host().FindAllInSubtree<AppriseGiftGetButton>()) entry->ShowDeadline();
}

void AppriseGiftView::SetData(std::shared_ptr<GiftListData> data) {
  _hasGifts = !data->List.empty();
  _hasGifts ? _bulkGetButton->Enable() : _bulkGetButton->Disable();
  _rows->Fill(data->List, [this, data](size_t i) -> BaseUIComponent& {
    auto& entry = UIComponentFactory::Make<AppriseGiftGetButton>("notice/GiftGet");
    entry.SetData(*data->List[i], _textureLoader);
    entry.Button().OnClick({*this, [this, code = data->List[i]->Code] { GiftGetOnClick(code); }});
    return entry;
  });
  ShowDeadlines();  // rows of unchanged presents are reused
  if (_listContainer->IsActive()) ShowList();
}

void AppriseGiftView::SetHistoryData(std::shared_ptr<GiftHistoryListData> data) {
  _hasHistory = !data->List.empty();
  if (!_historyContainer->IsActive()) _historyRows->MoveToTop();
  _historyRows->Fill(data->List, [data](size_t i) -> BaseUIComponent& {
    auto& entry = UIComponentFactory::Make<AppriseGiftHistoryItem>("notice/GiftHistoryItem");
    entry.SetData(*data->List[i]);
    return entry;
  });
  ShowHistory();
}

void AppriseGiftView::ShowFace(bool isList, bool hasRows) {
  _listContainer->Host().SetActive(isList);
  _historyContainer->Host().SetActive(!isList);
  _empty->Host().SetActive(!hasRows);
}

// ---- Received items

void GiftGetItemWindow::SetData(const DropData& drop, WeakRef<ITextureLoader> loader) {
  _itemName->SetText(drop.Name);
  _copyright->SetText(drop.Copyright);
  _thumbnail->SetValueText(drop.Value);
  _thumbnail->LoadItem(drop, loader);
}

REGISTER_COMPONENT(AppriseGiftGetButton);
REGISTER_COMPONENT(AppriseGiftHistoryItem);
REGISTER_COMPONENT(AppriseGiftView);
REGISTER_COMPONENT(GiftGetItemWindow);

}  // namespace Halvo
