#pragma once
// Confirmation of a draw, and the player's balances.
#include "game/features/gacha/GachaUtility.h"
#include "game/ui/toolkit/YRStepper.h"
#include "game/ui/windows/YRStatusBar.h"

namespace Halvo {

/// Asks before a draw.
class GachaConfirmWindow final : public BaseUIComponent {
 public:
  Callback<void(bool useLune, bool isConsecutive)> OnClickBuy;
  Callback<void()> OnClickCancel;

  void Initialize();
  void UpdateConfirm(const GachaListData& gacha, bool useLune, bool isConsecutive);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _titleText, _cancelButton, _buyButton, _confirmText, _labelBackground, _label,
           _consecutiveGachaAttentionText, _consecutiveBonusBalloon, _consecutiveBonusBalloonText);
  }

 private:
  WeakRef<YRText> _titleText, _confirmText, _label, _consecutiveGachaAttentionText, _consecutiveBonusBalloonText;
  WeakRef<YRThickButton> _cancelButton, _buyButton;
  WeakRef<YRImage> _labelBackground, _consecutiveBonusBalloon;
};

/// Balances of gems and runes.
class GachaCurrencyView final : public BaseUIComponent {
 public:
  YRStatusBar& GemBar() const { return *_gemBar; }
  YRThickButton& LunePartButton() const { return *_lunePartButton; }

  void UpdateData(const ICurrencyData& money);
  void UpdateLuneData(const GachaListLuneData& lune);
  void UpdateLunePartData(const ExchangeLunepartDetailData& parts);
  void SetGem(double balance);
  void SubtractGem(int amount) { SetGem(std::max(0., _gem - amount)); }
  void SubtractLune(int amount) { SetLune(std::max(0., _lune - amount)); }
  double GetGem() const { return _gem; }
  double GetLune() const { return _lune; }
  void ShowLuneEffect();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _gemBar, _luneBar, _termBalloon, _luneTermText, _lunePartButton, _lunePartBalloon);
  }

 private:
  void SetLune(double balance);

  WeakRef<YRStatusBar> _gemBar, _luneBar;
  WeakRef<YRImage> _termBalloon, _lunePartBalloon;
  WeakRef<YRText> _luneTermText;
  WeakRef<YRThickButton> _lunePartButton;
  double _gem = 0, _lune = 0;
  ScopedSubscription _termBalloonObserver, _lunePartBalloonObserver;
};

/// Window that exchanges rune parts for runes.
class GachaLunePartView final : public BaseUIComponent {
 public:
  Callback<void(int count)> OnExcute;
  Callback<void()> OnClose;

  YRThickButton& FaqButton() const { return *_faqButton; }
  void Initialize();
  void UpdateData(int hasNum, int needNum);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _descriptionText, _closeButton, _exchangeButton, _hasNumText, _needNumText, _stepper, _faqButton);
  }

 private:
  WeakRef<YRText> _descriptionText, _hasNumText, _needNumText;
  WeakRef<YRThickButton> _closeButton, _exchangeButton, _faqButton;
  WeakRef<YRStepper> _stepper;
};

}  // namespace Halvo
