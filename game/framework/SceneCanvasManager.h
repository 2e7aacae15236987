#pragma once
#include "engine/motion/Motion.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "game/core/names/ProjectScene.h"
#include "game/foundation/qnkit/ComponentSingleton.h"
#include "game/framework/SceneCanvas.h"

namespace Halvo {

/// Sorts the canvases of all scenes and locks touches on them.
///
/// The order of a canvas is the place of its scene times 10 plus its own index. A lock is an invisible image in front
/// of everything on its canvas. Only one of them is shown as a dim at a time.
class SceneCanvasManager final : public QNKit::ComponentSingleton<SceneCanvasManager> {
 public:
  static constexpr int SceneOrderGap = 10;
  Event<> OrderChanged;  // notified after canvases have been sorted, for renderers between them that must follow

  // ---- order, from back to front
  void ManageSortingOrder(const std::string& scene);
  void UnmanageSortingOrder(const std::string& scene) { UnmanageSortingOrders({scene}); }
  void UnmanageSortingOrders(const std::vector<std::string>& scenes);
  void SetSortingOrder(const std::string& scene, Canvas& canvas);
  void UpdateSortingOrderAll();
  /// Moves a scene just behind another one. Applied when the next scene opens or closes.
  void FrontToScene(const std::string& fromScene, const std::string& toScene);
  /// Swaps two canvases until the next scene opens or closes.
  template <class A, class B> void SwapCanvasIndex(A from, B to) {
    Swap(FindCanvas(SceneOf(from), int(from)), FindCanvas(SceneOf(to), int(to)));
  }
  int GetSortingOrder(const std::string& scene, int canvasIndex) const;

  // ---- locks
  void LockScreen(const std::string& scene, int canvasIndex, float alpha = 0, bool fixedAlpha = false);
  void LockScreen(const ProjectScene& scene, float alpha, bool fixedAlpha);  // locks the scene's front canvas
  /// Removes the scene's first lock at this canvas or in front of it, otherwise its first one.
  void UnlockScreen(const std::string& scene, int canvasIndex);
  void UnlockScreen(const std::string& scene);  // removes the front-most lock
  /// Locks a canvas with a black curtain that fades from one alpha to another.
  void LockFadeScreen(const std::string& scene, int canvasIndex, float duration, float fromAlpha, float toAlpha,
                      float delay = 0, Callback<void()> complete = nullptr);
  void UnlockFadeScreen(const std::string& scene, int canvasIndex, bool isImmediate = false,
                        Callback<void()> complete = nullptr);

  /// Returns whether any canvas of the scene is locked.
  bool IsLocked(std::string_view scene) const { return _lockDic.contains(scene); }

  // ---- locks with a key, which only Release() removes
  int Hold(const std::string& scene, int canvasIndex, float alpha, bool fixedAlpha);
  void Release(int key);

  // ---- debugging
  static std::string GetCanvasName(const std::string& scene, int index) {
    return std::string(SceneCanvas::NameOf(scene, index));
  }
  void OutputCanvasOrderList() const;
  void OutputLockScreen() const;

 private:
  struct LockInfo {
    int Index;  // index of the canvas
    float Alpha;
    bool FixedAlpha;
    WeakRef<Image> Layer;
    int Key = 0;          // key of the lock; 0: none
    bool Leaves = false;  // whether the lock is removed when its curtain has faded
    float Curtain = 0;    // alpha of the lock's curtain while no other window opens over it
  };
  using Locks = std::vector<LockInfo>;

  void Forget(const std::string& scene);
  void InsertInFront(std::string_view fromScene, int fromIndex, std::string_view toScene, int toIndex);
  Canvas* FindCanvas(std::string_view scene, int index) const;
  static void Swap(Canvas* a, Canvas* b);
  int PlaceOf(const std::string& scene) const;

  Image& MakeLayer();
  Image& TakeLayer();
  void PutAside(Image& layer);
  Image& Cover(const std::string& scene, int canvasIndex);
  /// Returns the first lock without key at this canvas or in front of it, otherwise the first one without key, or
  /// end().
  static Locks::iterator Fitting(Locks& locks, int canvasIndex);
  void Remove(const std::string& scene, Locks::iterator lock);
  void RefreshDim();
  void ShowDim(const WeakRef<Image>& layer, float alpha);
  void FinishFade();
  bool ReturnCurtain();
  void ClearCurtain(float duration, Callback<void()> cleared);

  std::vector<std::string> _sceneIndexList;
  std::map<std::string, std::vector<WeakRef<Canvas>>, std::less<>> _canvasDic;
  std::map<std::string, Locks, std::less<>> _lockDic;
  int _lastKey = 0;
  std::vector<WeakRef<Image>> _lockLayers;  // idle lock images
  WeakRef<Image> _dimmed;                   // lock image that is shown as the dim
  WeakRef<Node> _lockLayerContainer;
  WeakRef<Image> _entracteLayer;  // the curtain
  Tween _fadeTween;
};

}  // namespace Halvo
