#pragma once
#include "game/features/gacha/GachaDetailWindow.h"
#include "game/features/gacha/GachaListView.h"
#include "game/features/gacha/GachaResultViews.h"
#include "game/features/gacha/GachaSelectView.h"
#include "game/features/gacha/GachaStage.h"
#include "game/features/gacha/GachaTopView.h"
#include "game/features/gacha/GachaWindows.h"
#include "game/framework/BaseView.h"
#include "game/ui/windows/FittingView.h"
#include "game/ui/windows/MistCurtain.h"

namespace Halvo {

/// View of the gacha. Switches between the panel, a draw and its result. Its GachaStage is a component of the same
/// node.
class GachaView final : public BaseView {
 public:
  using Draw = std::shared_ptr<GachaExchangeData>;

  YRThickButton& CloseButton() const { return *_closeButton; }
  YRThickButton& FaqButton() const { return *_faqButton; }
  GachaTopView& CurrentGachaView() const { return *_currentGachaView; }
  Halvo::GachaListView& GachaListView() const { return *_gachaListView; }
  GachaSelectView& SelectView() const { return *_selectView; }
  GachaResultView& ResultView() const { return *_resultView; }
  ConsecutiveGachaResultView& ConsecutiveResultView() const { return *_consecutiveResultView; }
  GachaCurrencyView& CurrencyView() const { return *_currencyView; }
  GachaConfirmWindow& ConfirmView() const { return *_confirmView; }
  GachaRetryWindow& RetryView() const { return *_retryView; }
  GachaLunePartView& LunePartView() const { return *_lunePartView; }
  GachaDetailWindow& DetailView() const { return *_detailView; }
  GachaItemWindow& ItemWindow() const { return *_itemWindow; }
  YRImage& DetailLockLayer() const { return *_detailLockLayer; }

  void Initialize(const std::string& sceneName, GachaTopView::PictureLoader loader);
  /// Returns whether a draw, an open choice or a result is visible.
  bool IsShowingDraw() const {
    return _selectView->IsActive() || _resultView->IsActive() || _consecutiveResultView->IsActive();
  }
  /// Shows all gachas. Gives each of them the player's balances.
  void UpdateTopData(const GachaTopData& data, const std::string& currentCode);
  void UpdateData(const std::shared_ptr<GachaListData>& gacha);
  /// Opens the scene behind mist, with the panel or only the stage.
  Task<> ShowUIMotion(bool hasPanel);
  Task<> HideUIMotion();
  void ShowTop();
  /// Hides everything except the close button.
  void HidePanel();
  void HideResults();
  void ShowBonusDetailUIMotion();
  void ShowDetail(bool isSeekItemList);
  void HideItemWindow();
  void TryOn(const BaseItemData& item, const AvatarData& dressed);

  // ---- Draws
  /// Ends when the player can choose, or has seen all items.
  Task<> ShowDrawingView(Draw draw, bool isConsecutive);
  void OnChoiceThumbnail(int index);
  /// Marks the choice as made. Returns false if it was made before.
  bool Decide(int index);
  void TakeBackDecision(int index);
  Task<> ShowChosen(int index, std::shared_ptr<GachaItemData> item, std::shared_ptr<GachaListData> gacha);

  void Describe(auto& field) {
    BaseView::Describe(field);
    FIELDS(field, _closeButton, _faqButton, _title, _currentGachaView, _gachaListView, _selectView, _resultView,
           _consecutiveResultView, _currencyView, _confirmView, _retryView, _lunePartView, _detailView,
           _detailLockLayer, _itemWindow, _fittingView, _frontEffect);
  }

 private:
  void FollowCanvases();

  GachaStage& Stage() const { return *Host().Get<GachaStage>(); }
  MistCurtain& Curtain() const { return *_frontEffect->Get<MistCurtain>(); }
  FittingView& Mirror() const { return *_fittingView->Host().Find("mirror")->Get<FittingView>(); }
  void ShowPanel();

  WeakRef<YRThickButton> _closeButton, _faqButton;
  WeakRef<Node> _title, _frontEffect;
  WeakRef<GachaTopView> _currentGachaView;
  WeakRef<Halvo::GachaListView> _gachaListView;
  WeakRef<GachaSelectView> _selectView;
  WeakRef<GachaResultView> _resultView;
  WeakRef<ConsecutiveGachaResultView> _consecutiveResultView;
  WeakRef<GachaCurrencyView> _currencyView;
  WeakRef<GachaConfirmWindow> _confirmView;
  WeakRef<GachaRetryWindow> _retryView;
  WeakRef<GachaLunePartView> _lunePartView;
  WeakRef<GachaDetailWindow> _detailView;
  WeakRef<YRImage> _detailLockLayer;
  WeakRef<GachaItemWindow> _itemWindow;
  WeakRef<BaseUIComponent> _fittingView;
  bool _hasGachaList = false, _isDecided = false;
  int _spiritDir = -1;  // item that the goddess looks at; -1: none
};

}  // namespace Halvo
