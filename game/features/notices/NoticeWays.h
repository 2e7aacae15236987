#pragma once
#include "game/features/notices/AppriseView.h"
#include "game/framework/SubPresenter.h"

namespace Halvo {

/// Opens what an announcement leads to: a web page, a gacha, a shop, or the gem store.
class NoticeWays final : public SubPresenter {
 public:
  Callback<void()> CloseView;

  void Initialize(IMainPresenter& main, AppriseView& view) {
    SubPresenter::Initialize(main, {});
    _view = view;
  }
  Task<> Open(NoticeAction action);

 private:
  Task<> EnterPromotion(std::string id);
  void OpenShop(const AnnounceItemButtonsData& shop);
  void OpenShopHere(const AnnounceItemButtonsData& shop);
  void OpenShopElsewhere(const std::string& area);

  WeakRef<AppriseView> _view;
};

}  // namespace Halvo
