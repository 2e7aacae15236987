#pragma once
#include "game/protocol/commands/ArchivedEvents.h"
#include "game/ui/toolkit/YRRadioButtons.h"
#include "game/ui/toolkit/YRStepper.h"
#include "game/ui/windows/YRStatusBar.h"

namespace Halvo {

using ArchiveDays = std::shared_ptr<ArchiveConditionSaleListData>;

/// Radio button for a number of days, with its price in gems and in time sand.
class ArchiveRadioButton final : public YRRadioButton {
 public:
  ArchiveDays Data;

  void UpdateData(ArchiveDays days);
  void Enable() override;
  void Disable() override;

  void Describe(auto& field) {
    YRRadioButton::Describe(field);
    FIELDS(field, _gemText, _gemOriginText, _gemStrikeoutUp, _gemStrikeoutDown, _timeSandText);
  }

 private:
  WeakRef<YRText> _gemText, _gemOriginText, _timeSandText;
  WeakRef<BaseUIComponent> _gemStrikeoutUp, _gemStrikeoutDown;
};

/// Button that shows the price.
class ArchiveStartButton final : public YRThickButton {
 public:
  void SetPrice(int price);
  void Enable() override;
  void Disable() override;

  void Describe(auto& field) {
    YRThickButton::Describe(field);
    FIELDS(field, _priceBackground, _price);
  }

 private:
  WeakRef<YRImage> _priceBackground;
  WeakRef<YRText> _price;
};

/// Dialog that sells days of a past event for gems or time sand. Slides in from below.
class ArchiveOfferView : public BaseUIComponent {
 public:
  Callback<void(const ArchiveDays&, bool isTesselCoin)> OnStart;

  YRStatusBar& GemBar() const { return *_gemBar; }
  YRStatusBar& TimeSandBar() const { return *_timeSandBar; }
  YRThickButton& BuyGemButton() const { return *_buyGemButton; }
  YRThickButton& CloseButton() const { return *_closeButton; }

  virtual void Initialize();
  void SetBalance(int gems, int timeSand);
  void ShowUIMotion();
  void HideUIMotion(bool doMotion);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _gemBar, _timeSandBar, _titleText, _useGemButton, _useTimeSandButton, _buyGemButton, _closeButton);
  }

 protected:
  void SetTitle(std::string title) { _titleText->SetText(std::move(title)); }
  /// Sets the days that are for sale. Null hides the buttons.
  void Offer(ArchiveDays days);

 private:
  void ShowPrices();

  WeakRef<YRStatusBar> _gemBar, _timeSandBar;
  WeakRef<YRText> _titleText;
  WeakRef<ArchiveStartButton> _useGemButton, _useTimeSandButton;
  WeakRef<YRThickButton> _buyGemButton, _closeButton;
  ArchiveDays _days;
  int _tesselCoin = 0, _timeSand = 0;
};

/// Dialog for opening a past event. Offers up to three numbers of days.
class ArchiveEntryView final : public ArchiveOfferView {
 public:
  Callback<void()> OnClose;  // also called when the sale ends

  void Initialize() override;
  void UpdateData(const ArchiveConditionGetData& data);

  void Describe(auto& field) {
    ArchiveOfferView::Describe(field);
    FIELDS(field, _radioButtonsController, _radioButton1, _radioButton2, _radioButton3);
  }

 private:
  std::array<ArchiveRadioButton*, 3> Choices() const {
    return {_radioButton1.Get(), _radioButton2.Get(), _radioButton3.Get()};
  }

  WeakRef<YRRadioButtonsController> _radioButtonsController;
  WeakRef<ArchiveRadioButton> _radioButton1, _radioButton2, _radioButton3;
  ScopedSubscription _saleTimer;
};

/// Dialog for extending a past event whose days are over.
class ArchiveContinueView final : public ArchiveOfferView {
 public:
  void Initialize() override;
  void UpdateData(const ArchiveConditionGetData& data);

  void Describe(auto& field) {
    ArchiveOfferView::Describe(field);
    FIELDS(field, _stepper, _maxDaysText, _termEndText);
  }

 private:
  void OnChangeMakeNum(int count);

  WeakRef<YRStepper> _stepper;
  WeakRef<YRText> _maxDaysText, _termEndText;
  DataList<ArchiveConditionSaleListData> _sale;
};

}  // namespace Halvo
