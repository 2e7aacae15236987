#include "game/features/friends/FriendFrame.h"

#include "game/framework/SceneCanvasManager.h"
#include "game/ui/toolkit/UIComponentFactory.h"
#include "game/ui/windows/SkinUIFactory.h"

namespace Halvo {

YRLayeredSkel::LayerDic FriendFrame::Layers() const {
  const auto order = [](SceneCanvas::Friends canvas) {
    return SceneCanvasManager::Instance().GetSortingOrder(ProjectScene::Friends().ToString(), int(canvas));
  };
  return {{"back", order(_back)}, {"front", order(_front)}};
}

void FriendFrame::UpdateLayer() {
  if (_skel) _skel->UpdateLayer(Layers());
}

void FriendFrame::SetSkinset(SelfUserThumbnail& portrait, const std::string& skinset) {
  if (_skinset == skinset) return;
  _skinset = skinset;
  _loading = Start(portrait, Load(portrait, skinset));
}

Task<> FriendFrame::Load(SelfUserThumbnail& portrait, std::string skinset) {
  const auto masta = co_await SkinUIFactory::Instance().GetMasta(skinset);
  if (masta->UserThumbnailSkelKey.empty()) co_return portrait.SetBackSkel(nullptr);
  YRSkinLayeredSkel* const skel = co_await UIComponentFactory::Instance().CreateSkinLayeredSkel(
      masta->UserThumbnailSkelKey, 1, Layers(), 0, 0, false);
  skel->ClearTrack(0);
  skel->SetAnimation("waiting_0", true);
  portrait.SetBackSkel(skel);
  _skel = skel;
  UpdateLayer();
}

}  // namespace Halvo
