#include "game/features/shop/BaseShopView.h"

#include "engine/scene/ComponentRegistry.h"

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

REGISTER_COMPONENT(ShopView);

}  // namespace Halvo
