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

/// All of the gacha screen, and when what of it is seen. Its stage lies beside it.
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
  /// What a draw has brought, or the choice that is still to be made.
  bool IsShowingDraw() const {
    return _selectView->IsActive() || _resultView->IsActive() || _consecutiveResultView->IsActive();
  }
  /// All that there are. Their balances are shared.
  void UpdateTopData(const GachaTopData& data, const std::string& currentCode);
  void UpdateData(const std::shared_ptr<GachaListData>& gacha);
  /// Behind the mist: the panel, or only the tree.
  Task<> ShowUIMotion(bool hasPanel);
  Task<> HideUIMotion();
  void ShowTop();
  /// All but the way out.
  void HidePanel();
  void HideResults();
  void ShowBonusDetailUIMotion();
  void ShowDetail(bool isSeekItemList);
  void HideItemWindow();
  void TryOn(const BaseItemData& item, const AvatarData& dressed);

  // ---- a draw
  /// Ends when the player can choose, or has seen all.
  Task<> ShowDrawingView(Draw draw, bool isConsecutive);
  void OnChoiceThumbnail(int index);
  /// False if it is decided already.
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
  int _spiritDir = -1;  // whom the goddess looks at
};

}  // namespace Halvo
