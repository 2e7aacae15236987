#pragma once
#include "game/features/gacha/GachaView.h"
#include "game/framework/BasePresenter.h"
#include "game/framework/ModalOpener.h"

namespace Halvo {

/// The tree with the lucky balls: for gems or runes it gives one of two things, or several at once.
class GachaPresenter final : public BasePresenter {
 public:
  std::string SceneName() const override { return "Gacha"; }
  void OnInitialize() override;
  void Close() override;
  void AdjustSafeArea() override { _view->AdjustSafeArea(); }
  /// What has called the player here may be waiting for its moment.
  void WaitToRequest() override;

  /// One gacha alone, or without a code all, beginning with the offer whose code begins like the last word.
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

  // ---- opening and closing
  Task<> ShowGachas(std::string code, std::string target);
  /// What was drawn before and waits for the player's choice, or null.
  Task<Draw> Load(std::string code, std::string target);
  Task<Gacha> LoadTop(std::string target);
  void OnClickClose();
  Task<> Leave();

  // ---- looking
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

  // ---- what costs something: GachaDraws.cpp
  void RequestDraw(bool useLune, bool isConsecutive);
  Task<> DoDraw(bool useLune, bool isConsecutive);
  Task<> Choose(int index);
  void Reward(const DataList<BaseItemData>& items);
  void Adopt(const GachaExchangeData& draw);
  Task<> AskLunePart();
  Task<> ShowLunePart();
  Task<> ExchangeLunePart(int count);
  void SetLune(const std::shared_ptr<GachaListLuneData>& lune);
  /// Without an answer nobody knows whether it has happened. Then all is shown anew, as the server has it.
  template <class T> Task<std::shared_ptr<typename T::ReplyData>> Spend(T command) {
    auto answer = co_await Try(Send(std::move(command)));
    if (answer.Error) NoteLost(answer.Error);
    co_return answer.Take();
  }
  void NoteLost(const std::exception_ptr& error);
  void ShowAnew();

  WeakRef<GachaView> _view;
  GachaModel _model;
  std::vector<std::string> _lookedDetailWindowList;  // codes whose steps have been shown
  bool _hasNewLune = false, _isLost = false, _hidesMoney = false;
  bool _isFromMenu = false;  // which has put the garden's buttons away; the server calls without it
  ScreenLock _below;
  ModalOpener _confirm, _retry, _detail, _itemInformation, _lunePart;
  ScopedSubscription _opening, _closing, _countdown, _drawing, _choosing, _trading;
};

}  // namespace Halvo
