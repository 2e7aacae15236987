#pragma once
#include "game/framework/SceneCanvas.h"
#include "game/ui/windows/SelfUserThumbnail.h"

namespace Halvo {

/// The frame around somebody's face: the one that they have chosen. It lies partly behind the face and partly before
/// it, on canvases of its own.
class FriendFrame {
 public:
  FriendFrame(SceneCanvas::Friends back, SceneCanvas::Friends front) : _back(back), _front(front) {}

  void SetSkinset(SelfUserThumbnail& portrait, const std::string& skinset);
  /// Canvases change their order when scenes come and go.
  void UpdateLayer();

 private:
  Task<> Load(SelfUserThumbnail& portrait, std::string skinset);
  YRLayeredSkel::LayerDic Layers() const;

  SceneCanvas::Friends _back, _front;
  std::optional<std::string> _skinset;  // that is there or on its way
  WeakRef<YRSkinLayeredSkel> _skel;
  ScopedSubscription _loading;
};

}  // namespace Halvo
