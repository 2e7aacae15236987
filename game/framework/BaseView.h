#pragma once
#include "game/core/services/ITextureLoader.h"
#include "game/framework/YRCanvas.h"

namespace Halvo {

/// Base class of a scene's view, which has the scene's canvases.
class BaseView : public Component {
 public:
  bool IsActive = false;  // whether the canvases are shown
  bool IsShow = false;    // flag for derived views

  /// Registers the canvases with SceneCanvasManager, in front of all other scenes. Must be called for the scene "Main"
  /// first, which provides the UI camera.
  virtual void Initialize(const std::string& sceneName);
  /// Sets ViewConfiguration's canvas sizes to those of this view's system canvas.
  void SetCanvasSize();
  void AdjustSafeArea();

  /// Adds the child to a canvas, in front of its other children. `toSafeArea`: within the part that no notch covers.
  void AddCanvas(int index, BaseUIComponent& child, bool toSafeArea);

  void OnStart() override;
  void Describe(auto& field) {
    field("canvases", _canvasList);
    field("camera", _camera, Optional);
    field("systemCanvas", _systemBaseCanvas, Optional);
  }

 protected:
  void ShowCanvas() { SetCanvasesActive(true); }
  void HideCanvas() { SetCanvasesActive(false); }
  YRCanvas& GetCanvas(int index) const { return *_canvasList.at(size_t(index)); }

  /// Returns the loader for pictures that this scene shows. Null in scenes that run without the rest of the game.
  WeakRef<ITextureLoader> UITextureLoader() const { return _uiTextureLoader.get(); }

  std::string _sceneName;

 private:
  void SetCanvasesActive(bool on);
  std::vector<WeakRef<YRCanvas>> _canvasList;  // canvases by their index in the scene's enum of SceneCanvas
  WeakRef<Camera> _camera;
  WeakRef<Canvas> _systemBaseCanvas;
  std::unique_ptr<ITextureLoader> _uiTextureLoader;
};

}  // namespace Halvo
