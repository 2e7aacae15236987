#pragma once
#include "game/framework/SceneCanvas.h"
#include "game/ui/windows/SelfUserThumbnail.h"

namespace Halvo {

/// Shows the frame that a player has chosen around their portrait. Parts of it lie behind and in front of the portrait,
/// on separate canvases.
class FriendFrame {
 public:
  FriendFrame(SceneCanvas::Friends back, SceneCanvas::Friends front) : _back(back), _front(front) {}

  void SetSkinset(SelfUserThumbnail& portrait, const std::string& skinset);
  /// Moves the frame to the current sorting orders of its canvases, which change when scenes open or close.
  void UpdateLayer();

 private:
  Task<> Load(SelfUserThumbnail& portrait, std::string skinset);
  YRLayeredSkel::LayerDic Layers() const;

  SceneCanvas::Friends _back, _front;
  std::optional<std::string> _skinset;  // the frame that is shown or loading
  WeakRef<YRSkinLayeredSkel> _skel;
  ScopedSubscription _loading;
};

}  // namespace Halvo
