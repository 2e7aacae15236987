#pragma once
#include "game/framework/IPresenter.h"
#include "game/framework/ModalOpener.h"
#include "game/ui/toolkit/YRBaseButton.h"

namespace Halvo {

/// The "?" button of a screen, which glitters and opens a help page.
///
///   Hints::Connect(_view->HintButton(), Main(), "gardenbook", SceneCanvas::AreaDesign::Popup);
class Hints {
 public:
  /// `canvas`: the glitter appears in front of this canvas.
  static void Connect(YRBaseButton& button, IMainPresenter& main, std::string page, const CanvasId& canvas);
  /// Opens a page of the illustrated manual.
  static void Open(IMainPresenter& main, const std::string& page);

  /// Plays a glitter on a button that was touched.
  static void Glitter(Node& button, int order, Vec3 offset = {-7, 10, 0});
  static void Glitter(Node& button, const CanvasId& canvas, Vec3 offset = {-7, 10, 0});
};

}  // namespace Halvo
