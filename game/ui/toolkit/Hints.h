#pragma once
#include "game/framework/IPresenter.h"
#include "game/framework/ModalOpener.h"
#include "game/ui/toolkit/YRBaseButton.h"

namespace Halvo {

/// The "?" of a screen: it glitters, and opens its page of the help.
///
///   Hints::Connect(_view->HintButton(), Main(), "gardenbook", SceneCanvas::AreaDesign::Popup);
class Hints {
 public:
  /// The canvas is the one before which it glitters.
  static void Connect(YRBaseButton& button, IMainPresenter& main, std::string page, const CanvasId& canvas);
  /// A page of the picture book.
  static void Open(IMainPresenter& main, const std::string& page);

  /// In answer to a touch.
  static void Glitter(Node& button, int order, Vec3 offset = {-7, 10, 0});
  static void Glitter(Node& button, const CanvasId& canvas, Vec3 offset = {-7, 10, 0});
};

}  // namespace Halvo
