#pragma once
#include "game/features/designs/AreaDesignItemListView.h"
#include "game/features/designs/AreaDesignListView.h"
#include "game/features/designs/AreaDesignPopupWindow.h"
#include "game/framework/BaseView.h"
#include "game/ui/toolkit/YRTabs.h"
#include "game/ui/windows/YRStatusBar.h"

namespace Halvo {

/// Tabs for the player's saved gardens and the official designs.
class AreaDesignTabView final : public BaseUIComponent {
 public:
  WeakRef<YRTab> RecordsTab, BluePrintTab;

  void Select(bool records);
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, RecordsTab, BluePrintTab);
  }
};

/// Window that offers to buy a slot.
class AreaDesignAddSlotView final : public BaseUIComponent {
 public:
  WeakRef<YRThickButton> CancelButton, SubmitButton, GemPurchaseButton;

  const std::string& StorageCode() const { return _storageCode; }
  void UpdateData(const AreaDesignData& design);
  void UpdateGemBalance(int balance);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _gemText, _gemShortLabel, CancelButton, SubmitButton, GemPurchaseButton);
  }

 private:
  WeakRef<YRText> _gemText, _gemShortLabel;
  std::string _storageCode;
  std::optional<int> _price;
};

class AreaDesignCurrencyView final : public BaseUIComponent {
 public:
  WeakRef<YRStatusBar> GemBar;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, GemBar);
  }
};

/// Book with the column of designs and the selected one. It swings in from below.
class AreaDesignView final : public BaseView {
 public:
  Callback<void(std::string type, std::string code)> RequestItemList, DecideAreaDesign;
  Callback<void(std::string storageCode, std::string title)> RemoveAreaDesign;

  YRThickButton& HintButton() const { return *_hintButton; }
  YRThickButton& EndButton() const { return *_endButton; }
  Halvo::AreaDesignItemListView& AreaDesignItemListView() const { return *_areaDesignItemListView; }
  Halvo::AreaDesignListView& AreaDesignListView() const { return *_areaDesignListView; }
  AreaDesignPopupWindow& AreaDesignPopup() const { return *_areaDesignPopup; }
  Halvo::AreaDesignTabView& AreaDesignTabView() const { return *_areaDesignTabView; }
  Halvo::AreaDesignAddSlotView& AreaDesignAddSlotView() const { return *_areaDesignAddSlotView; }
  Halvo::AreaDesignCurrencyView& AreaDesignCurrencyView() const { return *_areaDesignCurrencyView; }
  YRText& EmptyText() const { return *_emptyText; }
  YRText& EmptyHint() const { return *_emptyHint; }

  void Initialize(const std::string& sceneName) override;
  void ShowUIMotion();
  void HideUIMotion(bool doMotion);
  void Reset();
  void OnSelectAreaDesign(const std::string& type, const AreaDesignData& design, const std::string& userCode);
  void ShowPreviewArea();
  void HidePreviewArea();
  void ShowAddSlotView();
  void HideAddSlotView();
  void UpdateUserCoin(int gems);

  void Describe(auto& field) {
    BaseView::Describe(field);
    FIELDS(field, _background, _footer, _container, _areaImageContainer, _areaImage, _areaImagelockContainer,
           _titleBackground, _areaTitle, _hintButton, _itemListButton, _areaDesignItemListView, _endButton,
           _decideButton, _removeButton, _areaDesignListView, _areaDesignPopup, _areaDesignTabView,
           _areaDesignAddSlotView, _areaDesignCurrencyView, _emptyText, _emptyHint, _notePadding);
  }

 private:
  WeakRef<YRImage> _background, _footer;
  WeakRef<BaseUIComponent> _container;
  WeakRef<YRImage> _areaImageContainer, _areaImage, _areaImagelockContainer, _titleBackground;
  WeakRef<YRText> _areaTitle, _emptyText, _emptyHint;
  WeakRef<YRThickButton> _hintButton, _endButton, _decideButton, _removeButton;
  WeakRef<YRBaseButton> _itemListButton;
  WeakRef<Halvo::AreaDesignItemListView> _areaDesignItemListView;
  WeakRef<Halvo::AreaDesignListView> _areaDesignListView;
  WeakRef<AreaDesignPopupWindow> _areaDesignPopup;
  WeakRef<Halvo::AreaDesignTabView> _areaDesignTabView;
  WeakRef<Halvo::AreaDesignAddSlotView> _areaDesignAddSlotView;
  WeakRef<Halvo::AreaDesignCurrencyView> _areaDesignCurrencyView;
  std::string _type, _code, _storageCode;  // type, code and slot of the selected design
  Vec2 _notePadding;                       // position of the open book
};

}  // namespace Halvo
