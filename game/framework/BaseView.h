#pragma once
#include "game/core/services/ITextureLoader.h"
#include "game/framework/YRCanvas.h"

namespace Halvo {

/// The canvases of one scene.
class BaseView : public Component {
 public:
  bool IsActive = false;  // whether its canvases are shown
  bool IsShow = false;    // for derived views

  /// Puts the scene in front and its canvases in order. The one of the scene "Main" comes first of all.
  virtual void Initialize(const std::string& sceneName);
  /// Tells the whole game how large its canvases have become.
  void SetCanvasSize();
  void AdjustSafeArea();

  /// Into the safe area, or over all of the canvas. What is there already comes to the front.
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

  /// For what this scene shows and what must be downloaded for it. None in scenes that run without the game.
  WeakRef<ITextureLoader> UITextureLoader() const { return _uiTextureLoader.get(); }

  std::string _sceneName;

 private:
  void SetCanvasesActive(bool on);
  std::vector<WeakRef<YRCanvas>> _canvasList;  // by index
  WeakRef<Camera> _camera;
  WeakRef<Canvas> _systemBaseCanvas;
  std::unique_ptr<ITextureLoader> _uiTextureLoader;
};

}  // namespace Halvo
