#include "game/features/quest/archive/ArchiveListView.h"

#include <ranges>

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/features/quest/archive/ArchiveTerms.h"
#include "game/ui/toolkit/Pictures.h"

namespace Halvo {

// ---- Row

void ArchiveListItem::UpdateData(const AreaMapInfoData& event, WeakRef<ContentLoader> loader) {
  constexpr int SOON = 31;  // days
  _thumbnail->Hide();
  if (loader) {
    Pictures::ShowSprite(*_thumbnail,
                         [loader, code = event.Code] { return loader->LoadAreaListSprite("icon_area_icon_" + code); },
                         {*this, [this] { _thumbnail->Show(); }});
  }
  std::string name = event.Name;
  std::erase_if(name, [](char c) { return c == '\r' || c == '\n'; });
  _nameText->SetText(std::move(name));
  const AreaMapInfoQuestData quest = event.Quest ? *event.Quest : AreaMapInfoQuestData();
  _stepText->SetText(StringUtility::join(quest.Total < 1 ? 0 : std::max(0, quest.Step), "/", quest.Total));
  quest.Term ? _challengeLabel->Show() : _challengeLabel->Hide();
  _button->OnClick([this] { OnTappedHandler(); });
  _termText->SetText("");
  if (!event.OpenTerm) return;
  const std::string term = "チャレンジ開始は" + DateUtility::EndTerm(event.OpenTerm->End, 8, "", true) + "まで";
  _termText->SetText(DaysLeft(*event.OpenTerm) < SOON ? "<color=#EC5E5B>" + term + "</color>" : term);
}

// ---- List

void ArchiveListView::Initialize(WeakRef<ITextureLoader> loader) {
  QuestTabPanel::Initialize(std::move(loader));
  _scroll->SetContent(*_scrollContainer);
}

void ArchiveListView::UpdateData(const ArchiveListData& data, const WeakRef<ContentLoader>& loader) {
  ShowSale(data.Sale.get());
  _scrollContainer->ResetAll();
  for (const auto& event : data.List | std::views::reverse) {  // latest event first
    auto& row = *_archiveListItemTemplate->Clone().Get<ArchiveListItem>();
    row.UpdateData(*event, loader);
    row.OnTappedHandler = [this, event] { OnTappedArchiveItem(event); };
    _scrollContainer->AddLeft(row);
  }
  const bool isEmpty = data.List.empty();
  isEmpty ? _scroll->Hide() : _scroll->Show();
  isEmpty ? _allCompleteImage->Show() : _allCompleteImage->Hide();
  _scrollContainer->Refresh();
  _scroll->SetViewportSize(_scrollContainer->Width(), _scrollContainer->Height(), true);
}

void ArchiveListView::ShowSale(const ArchiveConditionSaleData* sale) {
  constexpr float TOP = -64, HEIGHT = 218, SALE_HEIGHT = 22;
  _saleTimer.Cancel();
  const bool isOn = sale && sale->ExistSale() && !sale->ExpireSale();
  const float place = isOn ? SALE_HEIGHT : 0;
  _scroll->SetPosition(_scroll->X(), TOP - place);
  _scroll->SetSize(_scroll->Width(), HEIGHT - place);
  isOn ? _saleTermBackground->Show() : _saleTermBackground->Hide();
  if (!isOn || !sale->Term) return;
  _saleTermText->SetText(DateUtility::EndTerm(sale->Term->End, 8, "まで", true));
  _saleTimer = CallWhenEnded(*this, *sale->Term, [this] { ShowSale(nullptr); });
}

void ArchiveListView::SetBalance(int gems, int timeSand) {
  _gemBar->SetValueTextMessage(StringUtility::Digit3Separator(gems));
  _timeSandBar->SetValueTextMessage(StringUtility::Digit3Separator(timeSand));
}

REGISTER_COMPONENT(ArchiveListItem);
REGISTER_COMPONENT(ArchiveListView);

}  // namespace Halvo
