#include "game/features/quest/archive/ArchiveOfferViews.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/features/quest/QuestPanelFormat.h"
#include "game/features/quest/archive/ArchiveTerms.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/SetVisible.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

// ---- Radio button

void ArchiveRadioButton::UpdateData(ArchiveDays days) {
  constexpr float INDENT = 7, LINE = 1;
  Data = std::move(days);
  SetText(std::to_string(Data->Days) + "日間");
  const PriceData price = Data->Price ? *Data->Price : PriceData();
  const bool isSale = price.TesselCoin < price.OriginalPrice;
  _gemText->SetText(StringUtility::join(isSale ? "<color=#EC5E5B>" : "<color=#99784C>", price.TesselCoin, "</color>"));
  _gemOriginText->SetText(isSale ? std::to_string(price.OriginalPrice) : "");
  SetVisible(*_gemOriginText, isSale);
  const float origin = isSale ? _gemOriginText->TextPreferredWidth() : 0;
  _gemOriginText->SetSize(origin, _gemOriginText->Height());
  for (auto& line : {_gemStrikeoutUp, _gemStrikeoutDown}) line->SetSize(origin, LINE);
  _timeSandText->SetText(std::to_string(Data->Item ? Data->Item->Value : 0));
  const float x = (Width() - (_gemText->TextPreferredWidth() + origin)) / 2 + INDENT;
  _gemText->SetPosition(x, _gemText->Y());
  _timeSandText->SetPosition(x, _timeSandText->Y());
}

void ArchiveRadioButton::Enable() {
  YRRadioButton::Enable();
  Background().SetImage(QuestSprite("archive-choice"));
  SetTextColor(0x99784C);
}

void ArchiveRadioButton::Disable() {
  YRRadioButton::Disable();
  Background().SetImage(QuestSprite("archive-choice-off"));
  SetTextColor(0xC4C4C4);
}

// ---- Start button

void ArchiveStartButton::SetPrice(int price) { _price->SetText(StringUtility::Digit3Separator(price)); }

void ArchiveStartButton::Enable() {
  YRThickButton::Enable();
  _priceBackground->SetColor(0xFFFDF6);
}

void ArchiveStartButton::Disable() {
  YRThickButton::Disable();
  _priceBackground->SetColor(0xF4EFE4);
}

// ---- Base class of both dialogs

void ArchiveOfferView::Initialize() {
  Hide();
  _useGemButton->OnClick([this] { OnStart(_days, true); });
  _useTimeSandButton->OnClick([this] { OnStart(_days, false); });
}

void ArchiveOfferView::SetBalance(int gems, int timeSand) {
  _tesselCoin = gems;
  _timeSand = timeSand;
  _gemBar->SetValueTextMessage(StringUtility::Digit3Separator(gems));
  _timeSandBar->SetValueTextMessage(StringUtility::Digit3Separator(timeSand));
  ShowPrices();
}

void ArchiveOfferView::Offer(ArchiveDays days) {
  _days = std::move(days);
  ShowPrices();
}

/// Shows the price buttons. A player with too few gems gets a button that leads to the gem store; time sand is not for
/// sale there.
void ArchiveOfferView::ShowPrices() {
  const bool hasPrice = _days && _days->Price, hasSand = _days && _days->Item;
  const int gems = hasPrice ? _days->Price->TesselCoin : 0, sand = hasSand ? _days->Item->Value : 0;
  SetVisible(*_useGemButton, hasPrice && gems <= _tesselCoin);
  SetVisible(*_buyGemButton, hasPrice && gems > _tesselCoin);
  SetVisible(*_useTimeSandButton, hasSand);
  _useGemButton->SetPrice(gems);
  _useTimeSandButton->SetPrice(sand);
  sand <= _timeSand ? _useTimeSandButton->Enable() : _useTimeSandButton->Disable();
}

void ArchiveOfferView::ShowUIMotion() {
  using Screen = ViewConfiguration;
  Motion::Cancel(Host());
  SetPosition(0, -Screen::CanvasHeight());
  Show();
  Motion::MoveY(Host(), -0.1f * Screen::SafeAreaBottom() - 5, 0.6f).With(MotionParameter::Instance().UIPanelShowEase);
}

void ArchiveOfferView::HideUIMotion(bool doMotion) {
  Motion::Cancel(Host());
  if (!doMotion || !IsActive()) return Hide();
  Motion::MoveY(Host(), ViewConfiguration::CanvasHeight(), 0.4f)
      .Delay(0.1f)
      .With(MotionParameter::Instance().UIAreaListHideYEase)
      .OnEnd([this] { Hide(); });
}

// ---- Opening a past event

void ArchiveEntryView::Initialize() {
  ArchiveOfferView::Initialize();
  CloseButton().OnClick([this] { OnClose(); });
  _radioButtonsController->OnSelect = [this](const std::string& key) {
    for (auto* const choice : Choices()) {
      if (choice->Key() == key) Offer(choice->Data);
    }
  };
}

void ArchiveEntryView::UpdateData(const ArchiveConditionGetData& data) {
  const auto sale = data.Sale ? data.Sale : std::make_shared<ArchiveConditionSaleData>();
  _saleTimer.Cancel();
  if (sale->Term && sale->ExistSale()) _saleTimer = CallWhenEnded(*this, *sale->Term, [this] { OnClose(); });
  SetTitle(data.DisplayTitle());
  for (size_t i = 0; i < Choices().size(); ++i) {
    ArchiveRadioButton& choice = *Choices()[i];
    SetVisible(choice, i < sale->List.size());
    if (i >= sale->List.size()) continue;
    choice.UpdateData(sale->List[i]);
    const bool fits = i == 0 || !data.OpenTerm || choice.Data->Days <= DaysLeft(*data.OpenTerm);
    fits ? choice.Enable() : choice.Disable();
  }
  _radioButtonsController->SelectRadioButton(_radioButton1->Key());
  Offer(sale->List.empty() ? nullptr : sale->List.front());
}

// ---- Extending a past event

void ArchiveContinueView::Initialize() {
  ArchiveOfferView::Initialize();
  _stepper->OnChangeCount = [this](int count) { OnChangeMakeNum(count); };
}

void ArchiveContinueView::UpdateData(const ArchiveConditionGetData& data) {
  constexpr int SOON = 30;
  SetTitle(data.DisplayTitle() + "\nイベントが終了しました。延長しますか？");
  _sale = data.Sale ? data.Sale->List : DataList<ArchiveConditionSaleListData>();
  int max = int(_sale.size());
  if (data.Term) max = std::min(max, DaysLeft(*data.Term) + 1);
  _stepper->SetRange(1, std::max(1, max), true);
  _maxDaysText->SetText(StringUtility::join("最大", std::max(1, max), "日間延長可能"));
  const bool isSoon = data.Term && data.OpenTerm && DaysLeft(*data.OpenTerm) <= SOON;
  SetVisible(*_termEndText, isSoon);
  if (isSoon) _termEndText->SetText("浮島の終了時間" + DateUtility::EndTerm(data.Term->End, 8, "まで", true));
  OnChangeMakeNum(1);
}

void ArchiveContinueView::OnChangeMakeNum(int count) {
  Offer(size_t(count) <= _sale.size() ? _sale[size_t(count - 1)] : nullptr);
}

REGISTER_COMPONENT(ArchiveRadioButton);
REGISTER_COMPONENT(ArchiveStartButton);
REGISTER_COMPONENT(ArchiveEntryView);
REGISTER_COMPONENT(ArchiveContinueView);

}  // namespace Halvo
