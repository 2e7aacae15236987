#pragma once
#include "game/area/objects/CounterPresenter.h"
#include "game/features/shop/ExchangeViews.h"
#include "game/framework/BaseView.h"
#include "game/framework/ExpiryTimer.h"
#include "game/framework/PagedSource.h"
#include "game/ui/toolkit/VirtualGrid.h"
#include "game/ui/toolkit/YRItemWindow.h"
#include "game/ui/toolkit/YRWindow.h"
#include "game/ui/windows/YRStatusBar.h"

namespace Halvo {

/// View in which items are exchanged for other items, or for drops of kindness.
class ExchangeView final : public BaseView {
 public:
  VirtualGrid<ExchangeListItemView, ExchangeListItemData> Goods;

  YRWindow& Window() const { return *_window; }
  YRThickButton& ModeHintButton() const { return *_modeHintButton; }
  ExchangeExcuteView& ExcutePopup() const { return *_excutePopup; }
  ExchangeHintView& Hint() const { return *_hintView; }
  ExchangeFittingView& Fitting() const { return *_fittingView; }
  ExchangeConfirmPopup& ConfirmPopup() const { return *_confirmPopup; }
  ExchangeCompleteWindow& CompleteWindow() const { return *_completeWindow; }
  YRItemWindow& DetailWindow() const { return *_detailWindow; }
  using BaseView::UITextureLoader;

  void Initialize(const std::string& sceneName) override;
  void SetMode(bool isKind);
  void UpdateKindPossessionNumber(int count);
  void ShowUIMotion();
  void HideUIMotion(bool doMotion);

  void Describe(auto& field) {
    BaseView::Describe(field);
    FIELDS(field, _window, _titleBackground, _titleText, _scroll, _modeTitlePanel, _modeHintButton, _kindPossessionBar,
           _excutePopup, _hintView, _fittingView, _confirmPopup, _detailWindow, _completeWindow);
  }

 private:
  WeakRef<YRWindow> _window;
  WeakRef<YRImage> _titleBackground, _modeTitlePanel;
  WeakRef<YRText> _titleText;
  WeakRef<YRFixedItemHScrollView> _scroll;
  WeakRef<YRThickButton> _modeHintButton;
  WeakRef<YRStatusBar> _kindPossessionBar;
  WeakRef<ExchangeExcuteView> _excutePopup;
  WeakRef<ExchangeHintView> _hintView;
  WeakRef<ExchangeFittingView> _fittingView;
  WeakRef<ExchangeConfirmPopup> _confirmPopup;
  WeakRef<YRItemWindow> _detailWindow;
  WeakRef<ExchangeCompleteWindow> _completeWindow;
  float _modeTitlePanelY = 0;
};

class ExchangePresenter final : public CounterPresenter {
 public:
  std::string SceneName() const override { return "Exchange"; }
  void OnInitialize() override;
  void Close() override;
  void AdjustSafeArea() override { _view->AdjustSafeArea(); }

  // ---- Called by other scenes
  void OpenExchange(std::string exchange, WeakRef<AreaAvatarView> npc);
  void ResetExchangeRepetition() { _hasData = false; }

  void Publish(MethodTable& methods) override;
  void Describe(auto& field) {
    CounterPresenter::Describe(field);
    FIELDS(field, _view);
  }

 private:
  using Page = std::shared_ptr<ExchangeListData>;

  void ShowView() override { _view->ShowUIMotion(); }
  void HideView() override;
  Task<Page> RequestPage(int page, int size) const;
  void SelectItem(const ExchangeEntry& entry);
  void ShowItem(const ExchangeEntry& entry);
  void ConfirmExchange(int count);
  void HideConfirmView();
  Task<> RequestExchange(ExchangeEntry entry, int count);
  Task<> UpdateKindPossessionNumber();

  WeakRef<ExchangeView> _view;
  PagedSource<ExchangeListData> _goods{*this, 20};
  ExpiryTimer _terms{*this};
  std::string _exchange;
  ExchangeEntry _selected;
  bool _isKind = false, _hasData = false;
  ModalOpener _excute, _hint, _fitting, _confirm, _detail, _complete;
  ScopedSubscription _counting;
};

}  // namespace Halvo
