#pragma once
#include "engine/motion/Motion.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "game/core/names/ProjectScene.h"
#include "game/foundation/qnkit/ComponentSingleton.h"
#include "game/framework/SceneCanvas.h"

namespace Halvo {

/// Decides which canvas is drawn over which, and keeps touches from what a screen has locked.
///
/// A canvas's order is its scene's place times 10 plus its own index. A lock lies over all that its canvas holds; only
/// one of them shows a dim.
class SceneCanvasManager final : public QNKit::ComponentSingleton<SceneCanvasManager> {
 public:
  static constexpr int SceneOrderGap = 10;
  Event<> OrderChanged;  // for what stands between the canvases: its order must change with theirs

  // ---- order, back to front
  void ManageSortingOrder(const std::string& scene);
  void UnmanageSortingOrder(const std::string& scene) { UnmanageSortingOrders({scene}); }
  void UnmanageSortingOrders(const std::vector<std::string>& scenes);
  void SetSortingOrder(const std::string& scene, Canvas& canvas);
  void UpdateSortingOrderAll();
  /// Just behind the other one. Counts from the next scene on that comes or goes.
  void FrontToScene(const std::string& fromScene, const std::string& toScene);
  /// Until the next scene comes or goes.
  template <class A, class B> void SwapCanvasIndex(A from, B to) {
    Swap(FindCanvas(SceneOf(from), int(from)), FindCanvas(SceneOf(to), int(to)));
  }
  int GetSortingOrder(const std::string& scene, int canvasIndex) const;

  // ---- locks
  void LockScreen(const std::string& scene, int canvasIndex, float alpha = 0, bool fixedAlpha = false);
  void LockScreen(const ProjectScene& scene, float alpha, bool fixedAlpha);  // its front canvas
  /// The first lock of the scene on that canvas or one before it, else its first.
  void UnlockScreen(const std::string& scene, int canvasIndex);
  void UnlockScreen(const std::string& scene);  // the front one
  /// A lock with a curtain that goes from one alpha to another.
  void LockFadeScreen(const std::string& scene, int canvasIndex, float duration, float fromAlpha, float toAlpha,
                      float delay = 0, Callback<void()> complete = nullptr);
  void UnlockFadeScreen(const std::string& scene, int canvasIndex, bool isImmediate = false,
                        Callback<void()> complete = nullptr);

  /// Whether something keeps touches from one of its canvases.
  bool IsLocked(std::string_view scene) const { return _lockDic.contains(scene); }

  // ---- locks of somebody's own, which only their key takes away
  int Hold(const std::string& scene, int canvasIndex, float alpha, bool fixedAlpha);
  void Release(int key);

  // ---- for developers
  static std::string GetCanvasName(const std::string& scene, int index) {
    return std::string(SceneCanvas::NameOf(scene, index));
  }
  void OutputCanvasOrderList() const;
  void OutputLockScreen() const;

 private:
  struct LockInfo {
    int Index;  // of the canvas
    float Alpha;
    bool FixedAlpha;
    WeakRef<Image> Layer;
    int Key = 0;          // 0: anybody's
    bool Leaves = false;  // with the curtain
    float Curtain = 0;    // as dark as it is while nothing opens over it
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
  /// The first lock on that canvas or one before it, else the first one. The end if there are only locks with a key.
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
  std::vector<WeakRef<Image>> _lockLayers;  // not in use
  WeakRef<Image> _dimmed;                   // the layer that shows the dim
  WeakRef<Node> _lockLayerContainer;
  WeakRef<Image> _entracteLayer;  // the curtain
  Tween _fadeTween;
};

}  // namespace Halvo
