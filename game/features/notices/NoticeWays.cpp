#include "game/features/notices/NoticeWays.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/names/AreaAvatarStatus.h"
#include "game/framework/MotionParameter.h"
#include "game/platform/NativePlatformManager.h"

namespace Halvo {

/// Opens what an announcement leads to. During the guided tour it waits until the area has opened.
Task<> NoticeWays::Open(NoticeAction action) {
  const std::string& type = action->Type;
  if (type == "link") co_return _view->OpenLink(action->Url);
  if (type == "crossPromotion") co_return co_await EnterPromotion(action->PromId);
  if (type != "gacha" && type != "shop" && type != "tesselCoinShop") co_return;
  if (_view->IsGuiding()) {
    _view->SkipGuide();
    const auto isThere = [this] { return Ask(ProjectScene::Area(), "IsEndAreaEnterProcess", true); };
    co_await Until(isThere);
    const auto& motion = MotionParameter::Instance();
    co_await Seconds(double(motion.AreaShowDelay + motion.AreaShowDuration));
  } else {
    CloseView();
  }
  if (type == "gacha") Pipe(ProjectScene::GlobalUI(), "OnClickGachaButton", action->GachaCode, "");
  else if (type == "tesselCoinShop") Pipe(ProjectScene::GlobalUI(), "ShowGemShop");
  else OpenShop(*action);
}

Task<> NoticeWays::EnterPromotion(std::string id) {
  PromotionCrossInviteCommand command;
  command.PromId = std::move(id);
  const auto reply = co_await Send(std::move(command));
  _view->OpenLink(reply->Url);
}

// ---- Shops

void NoticeWays::OpenShop(const AnnounceItemButtonsData& shop) {
  if (shop.AreaCode.empty()) return OpenShopHere(shop);
  if (shop.AreaCode != Ask(ProjectScene::Area(), "GetAreaId", std::string())) return OpenShopElsewhere(shop.AreaCode);
  Pipe(ProjectScene::Area(), "SetForceSelfAreaAvatarStatus", AreaAvatarStatus::Shop);
  Pipe(ProjectScene::Area(), "TryAreaNpcTap", "shop");
}

/// Opens the gem shop, for which the account must be valid.
void NoticeWays::OpenShopHere(const AnnounceItemButtonsData& shop) {
  const auto open = [this, code = shop.ShopCode, type = shop.ShopType] {
    Pipe(ProjectScene::Area(), "SetForceSelfAreaAvatarStatus", AreaAvatarStatus::Shop);
    OpenBehindLoading(ProjectScene::DedazavShop(), "OpenShop", code, nullptr, type, "", "");
  };
  NativePlatformManager::Instance().CheckUserToken({*this, open}, {});
}

/// Travels to a shop in another area, which opens on arrival. Opens the map instead if the area is still locked.
void NoticeWays::OpenShopElsewhere(const std::string& area) {
  const bool isEvent = area.starts_with("event"),
             isLocked = isEvent && Ask(ProjectScene::InformationUI(), "IsEventLock", true);
  if (isLocked || (!isEvent && !Main().IsLoadedScene(ProjectScene::Quest()))) {
    return Pipe(ProjectScene::GlobalUI(), "OnClickAreaListButton");
  }
  const bool isOpen = isEvent ? Ask(ProjectScene::Quest(), "CheckEnableEventShortcut", false)
                              : Ask(ProjectScene::Quest(), "CheckEnableBaseShortcut", false);
  if (isOpen) Main().SetShortcut("shop");
  Main().RequestAreaEnter(area, false);
}

REGISTER_COMPONENT(NoticeWays);

}  // namespace Halvo
