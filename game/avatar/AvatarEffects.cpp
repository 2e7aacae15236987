// Effects of AvatarView.
#include "game/avatar/AvatarView.h"
#include "game/core/names/Constant.h"
#include "game/ui/effects/YREffectManager.h"

namespace Halvo {

static int OrderOf(const Node& avatar) {
  const auto* const group = avatar.Get<SortingGroup>();
  return group ? group->Order : 0;
}

/// The effect is a child of the area, so it stays when the avatar moves on.
void AvatarView::PlayRemainEffect(EffectType type, std::optional<Vec3> adjustPosition) {
  Node* const parent = Host().Parent();
  if (!parent) return;
  YREffectManager::Instance().Play(type, "Object", OrderOf(Host()), parent,
                                   Host().Position() + adjustPosition.value_or(Vec3()));
}

void AvatarView::PlayEffect(EffectType type, float scale, Vec3 position) {
  YREffectManager::Instance().Play(type, "Default", OrderOf(Host()), &Host(), position, {scale, scale});
}

Task<> AvatarView::LoadEffectSkel(std::vector<std::string> items) {
  constexpr std::string_view WORN = "cloth_other_", EFFECT = "cloth_other_avatareffect";
  if (!_avatarEffectManager) co_return;
  _avatarEffectManager->Clear();
  const auto effect = std::ranges::find_if(items.rbegin(), items.rend(),
                                           [&](const std::string& item) { return item.starts_with(EFFECT); });
  if (effect == items.rend()) co_return;
  co_await _avatarEffectManager->CreateEffect("spine_" + effect->substr(WORN.size()), GetLayerOrderDictionary());
}

YRLayeredSkel::LayerDic AvatarView::GetLayerOrderDictionary() const {
  const auto orderOf = [](AvatarBaseView* view, std::string_view layer) {
    const Node* const node = view ? view->GetRenderer(layer) : nullptr;
    return node ? node->Get<SpriteRenderer>()->Order + 1 : 0;
  };
  return {{"frontOver", orderOf(FrontLeft(), "f_layerFront")},
          {"frontUnder", orderOf(FrontLeft(), "f_layerBack")},
          {"backOver", orderOf(BackRight(), "b_layerBack")},
          {"backUnder", orderOf(BackRight(), "b_layerFront")}};
}

void AvatarView::ClearAvatarEffect() {
  if (_avatarEffectManager) _avatarEffectManager->Clear();
}

}  // namespace Halvo
