#pragma once
#include "game/features/gacha/GachaView.h"
#include "game/framework/BasePresenter.h"
#include "game/framework/ModalOpener.h"

namespace Halvo {

/// Presenter of the gacha. For gems or runes, players choose one of two drawn items, or draw several at once.
class GachaPresenter final : public BasePresenter {
 public:
  std::string SceneName() const override { return "Gacha"; }
  void OnInitialize() override;
  void Close() override;
  void AdjustSafeArea() override { _view->AdjustSafeArea(); }
  /// Opens the gacha after the account check. Called when a push from the server has opened this scene.
  void WaitToRequest() override;

  /// Opens the gacha `code`, or all of them if that is empty. `selectTargetGachaCode`: beginning of the code of the
  /// gacha to select.
  void Open(const std::string& code, bool hasNewLune, const std::string& selectTargetGachaCode);

  void Publish(MethodTable& methods) override;
  void Describe(auto& field) {
    BasePresenter::Describe(field);
    FIELDS(field, _view);
  }

 private:
  using Gacha = std::shared_ptr<GachaListData>;
  using Draw = GachaView::Draw;

  void ConnectPanel();
  void ConnectResults();
  void ConnectWindows();

  // ---- Opening and closing
  Task<> ShowGachas(std::string code, std::string target);
  /// Loads the data. Returns the earlier draw from which the player has yet to choose, or null.
  Task<Draw> Load(std::string code, std::string target);
  Task<Gacha> LoadTop(std::string target);
  void OnClickClose();
  Task<> Leave();

  // ---- Browsing
  void ChangeGacha(int index);
  void CheckBonusDetail();
  void CountDown();
  bool HasEnded() const;
  bool IsOnlyLookedAt() const;
  void Confirm(bool useLune, bool isConsecutive);
  void ShowRetry();
  void ShowDetail(bool isSeekItemList);
  void HideDetail(bool isUIMotion);
  void CoverMoney();
  void ShowItemInformation(const std::shared_ptr<BaseItemData>& item);
  void HideWindows();
  void ShowGemShop();
  void OnBindUpdateUserStatus(const std::shared_ptr<UserStatusData>& status);

  // ---- Payments, see GachaDraws.cpp
  void RequestDraw(bool useLune, bool isConsecutive);
  Task<> DoDraw(bool useLune, bool isConsecutive);
  Task<> Choose(int index);
  void Reward(const DataList<BaseItemData>& items);
  void Adopt(const GachaExchangeData& draw);
  Task<> AskLunePart();
  Task<> ShowLunePart();
  Task<> ExchangeLunePart(int count);
  void SetLune(const std::shared_ptr<GachaListLuneData>& lune);
  /// Sends a command that costs something. Remembers if its outcome is unknown, so that the data is loaded again.
  template <class T> Task<std::shared_ptr<typename T::ReplyData>> Spend(T command) {
    auto answer = co_await Try(Send(std::move(command)));
    if (answer.Error) NoteLost(answer.Error);
    co_return answer.Take();
  }
  void NoteLost(const std::exception_ptr& error);
  void Reload();

  WeakRef<GachaView> _view;
  GachaModel _model;
  std::vector<std::string> _lookedDetailWindowList;  // gachas whose bonuses have opened automatically
  bool _hasNewLune = false, _isLost = false, _hidesMoney = false;
  ScreenLock _below;
  ModalOpener _confirm, _retry, _detail, _itemInformation, _lunePart;
  ScopedSubscription _opening, _closing, _countdown, _drawing, _choosing, _trading;
};

}  // namespace Halvo
