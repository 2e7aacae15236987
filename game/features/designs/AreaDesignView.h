#pragma once
#include "game/features/designs/AreaDesignItemListView.h"
#include "game/features/designs/AreaDesignListView.h"
#include "game/features/designs/AreaDesignPopupWindow.h"
#include "game/framework/BaseView.h"
#include "game/ui/toolkit/YRTabs.h"
#include "game/ui/windows/YRStatusBar.h"

namespace Halvo {

/// Saved gardens and ready-made ones.
class AreaDesignTabView final : public BaseUIComponent {
 public:
  Ref<YRTab> RecordsTab, BluePrintTab;

  void Select(bool records);
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, RecordsTab, BluePrintTab);
  }
};

/// Offers to buy a slot.
class AreaDesignAddSlotView final : public BaseUIComponent {
 public:
  Ref<YRThickButton> CancelButton, SubmitButton, GemPurchaseButton;

  const std::string& StorageCode() const { return _storageCode; }
  void UpdateData(const AreaDesignData& design);
  void UpdateGemBalance(int balance);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _gemText, _gemShortLabel, CancelButton, SubmitButton, GemPurchaseButton);
  }

 private:
  Ref<YRText> _gemText, _gemShortLabel;
  std::string _storageCode;
  std::optional<int> _price;
};

class AreaDesignCurrencyView final : public BaseUIComponent {
 public:
  Ref<YRStatusBar> GemBar;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, GemBar);
  }
};

/// The book of gardens: it swings in from below, with the column of designs and the chosen one.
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
  Ref<YRImage> _background, _footer;
  Ref<BaseUIComponent> _container;
  Ref<YRImage> _areaImageContainer, _areaImage, _areaImagelockContainer, _titleBackground;
  Ref<YRText> _areaTitle, _emptyText, _emptyHint;
  Ref<YRThickButton> _hintButton, _endButton, _decideButton, _removeButton;
  Ref<YRBaseButton> _itemListButton;
  Ref<Halvo::AreaDesignItemListView> _areaDesignItemListView;
  Ref<Halvo::AreaDesignListView> _areaDesignListView;
  Ref<AreaDesignPopupWindow> _areaDesignPopup;
  Ref<Halvo::AreaDesignTabView> _areaDesignTabView;
  Ref<Halvo::AreaDesignAddSlotView> _areaDesignAddSlotView;
  Ref<Halvo::AreaDesignCurrencyView> _areaDesignCurrencyView;
  std::string _type, _code, _storageCode;  // of the chosen one
  Vec2 _notePadding;                       // where the book rests
};

}  // namespace Halvo
