#include "game/features/gacha/GachaWindows.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/VeskClock.h"

namespace Halvo {

using Canvas = SceneCanvas::Gacha;

static constexpr double BALLOON_SECONDS = 7;

// ---- Confirmation

void GachaConfirmWindow::Initialize() {
  _cancelButton->OnClick([this] { OnClickCancel(); });
}

void GachaConfirmWindow::UpdateConfirm(const GachaListData& gacha, bool useLune, bool isConsecutive) {
  constexpr float WIDE = 92, X = 164, WIDE_X = 154, Y = 23.3f;
  const auto payment = isConsecutive ? gacha.ConsecutivePayment() : gacha.SinglePayment();
  const int times = payment ? payment->Times : 0, price = useLune ? 1 : payment ? payment->Price : 0;
  _labelBackground->SetColor(isConsecutive ? 0xB993F5 : 0xFD81A6);
  _label->SetText(isConsecutive ? StringUtility::join(times, "連ガチャ") : "2択ガチャ");
  _consecutiveGachaAttentionText->SetText(StringUtility::join("※", times, "連の場合は、2択機能はありません"));
  _consecutiveGachaAttentionText->Host().SetActive(isConsecutive);
  _consecutiveBonusBalloon->Hide();
  if (isConsecutive) {
    GachaUtility::ShowGuarantee(*_consecutiveBonusBalloon, *_consecutiveBonusBalloonText, gacha);
    _consecutiveBonusBalloon->SetPosition(_consecutiveBonusBalloon->Width() < WIDE ? X : WIDE_X, Y);
  }
  _titleText->SetText(gacha.Name);
  _confirmText->SetText(StringUtility::Digit3Separator(price) + (useLune ? "ルーン" : "ジェム") +
                        "で女神を召喚します\nよろしいですか？");
  _buyButton->OnClick([=, this] { OnClickBuy(useLune, isConsecutive); });
}

// ---- Balances

void GachaCurrencyView::UpdateData(const ICurrencyData& money) {
  const auto gems = money.GetTesselCoin();
  SetGem(gems ? gems->Balance : 0);
  _termBalloon->Hide();
  if (const auto lune = money.GetLune()) UpdateLuneData(*lune);
}

void GachaCurrencyView::SetGem(double balance) {
  _gem = balance;
  _gemBar->SetValueTextMessage(Format::N0(balance));
}

void GachaCurrencyView::SetLune(double balance) {
  _lune = balance;
  _luneBar->SetValueTextMessage(Format::N0(balance));
}

/// Shows the number of runes, and a notice about those that expire this month.
void GachaCurrencyView::UpdateLuneData(const GachaListLuneData& lune) {
  SetLune(lune.Balance);
  const Time::Parts now = Time::Split(DateTimeUtility::JSTNow());
  for (auto& lot : lune.Details) {
    const Time::Parts end = Time::Split(DateTimeUtility::ToJST(VeskClock::At(lot->Deadline)));
    if (lot->Value <= 0 || end.Month != now.Month || end.Year != now.Year) continue;
    _luneTermText->SetText("今月末失効する\nルーン：" + Format::Shortest(lot->Value));
    _termBalloon->Show();
    _termBalloonObserver = After(*this, BALLOON_SECONDS, [this] { _termBalloon->Hide(); });
  }
}

void GachaCurrencyView::UpdateLunePartData(const ExchangeLunepartDetailData& parts) {
  const bool isEnough = parts.LunePart >= parts.NeedParts;
  _lunePartBalloon->Host().SetActive(isEnough);
  _lunePartBalloonObserver.Cancel();
  if (isEnough) _lunePartBalloonObserver = After(*this, BALLOON_SECONDS, [this] { _lunePartBalloon->Hide(); });
}

void GachaCurrencyView::ShowLuneEffect() {
  constexpr float LARGE = 1.16f;
  Node& icon = _luneBar->IconImage().Host();
  GachaUtility::Play(EffectType::CommonGlittersmallyw, Canvas::FrontEffect, *_luneBar, icon.Position());
  Motion::Complete(icon);
  icon.SetScale({1, 1});
  Motion::Sequence(icon, {{Motion::Scale(icon, {LARGE, LARGE}, 0.1f).With(Ease::OutExpo)},
                          {Motion::Scale(icon, {1, 1}, 0.18f).With(Ease::OutBack)}});
}

// ---- Rune parts

void GachaLunePartView::Initialize() {
  _exchangeButton->OnClick([this] { OnExcute(_stepper->Count); });
  _closeButton->OnClick([this] { OnClose(); });
  _stepper->SetRange(1, 1, true);
  _stepper->OnChangeCount = [this](int count) { count < 1 ? _exchangeButton->Disable() : _exchangeButton->Enable(); };
  _exchangeButton->Disable();
}

void GachaLunePartView::UpdateData(int hasNum, int needNum) {
  _descriptionText->SetText(StringUtility::join("<color=#FF8877>ルーンのかけら", needNum,
                                                "個</color>で<color=#FF8877>ガチャルーン</color>に\n交換できます"));
  _needNumText->SetText(StringUtility::join("×<size=10>", needNum, "</size>"));
  _hasNumText->SetText(StringUtility::join("所持数", hasNum));
  const bool isEnough = needNum > 0 && hasNum >= needNum;
  isEnough ? _exchangeButton->Enable() : _exchangeButton->Disable();
  _stepper->SetRange(1, isEnough ? hasNum / needNum : 1, true);
}

REGISTER_COMPONENT(GachaConfirmWindow);
REGISTER_COMPONENT(GachaCurrencyView);
REGISTER_COMPONENT(GachaLunePartView);

}  // namespace Halvo
