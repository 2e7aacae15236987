#include "game/features/shop/BaseShopView.h"

#include "engine/scene/Kinds.h"

namespace Halvo {

void ShopView::Initialize(const std::string& sceneName) {
  BaseView::Initialize(sceneName);
  _itemDetail->Initialize(UITextureLoader());
  _popup->Initialize(UITextureLoader());
  _completePopup->Initialize(UITextureLoader());
  if (_itemsetInfoPopup) _itemsetInfoPopup->Initialize(UITextureLoader());
  _shop->Initialize(UITextureLoader());
  _shop->HideUIMotion(false);
}

LAYOUT_KIND(ShopView);

}  // namespace Halvo
