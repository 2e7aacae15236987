#pragma once
#include "game/features/notices/AppriseView.h"
#include "game/framework/SceneTopic.h"

namespace Halvo {

/// Where announcements lead: to a web page, a gacha, a shop here or in another place, or the shop for gems.
class NoticeWays final : public SceneTopic {
 public:
  Callback<void()> CloseView;

  void Initialize(IMainPresenter& main, AppriseView& view) {
    SceneTopic::Initialize(main, {});
    _view = view;
  }
  Task<> Follow(NoticeAction action);

 private:
  Task<> EnterPromotion(std::string id);
  void OpenShop(const AnnounceItemButtonsData& shop);
  void OpenShopHere(const AnnounceItemButtonsData& shop);
  void OpenShopElsewhere(const std::string& area);

  Ref<AppriseView> _view;
};

}  // namespace Halvo
