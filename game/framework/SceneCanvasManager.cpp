#include "game/framework/SceneCanvasManager.h"

#include "game/core/services/Logger.h"

namespace Halvo {
namespace {

constexpr float CLEAR_SECONDS = 0.4f;

void Paint(Image& layer, float alpha) { layer.Tint = {0, 0, 0, alpha}; }

}  // namespace

// ---- order

int SceneCanvasManager::PlaceOf(const std::string& scene) const {
  return int(std::ranges::find(_sceneIndexList, scene) - _sceneIndexList.begin());
}

void SceneCanvasManager::ManageSortingOrder(const std::string& scene) {
  Forget(scene);
  _sceneIndexList.push_back(scene);
  const auto& ordered = SceneCanvas::ConcreteSceneOrders;
  const auto concrete = std::ranges::find(ordered, scene);
  for (auto next = concrete; next != ordered.end(); ++next) {
    if (next == concrete || std::ranges::find(_sceneIndexList, *next) == _sceneIndexList.end()) continue;
    FrontToScene(scene, *next);
    break;
  }
  for (const std::string front : SceneCanvas::ForefrontSceneOrders) {
    if (std::erase(_sceneIndexList, front)) _sceneIndexList.push_back(front);
  }
  RefreshDim();
  UpdateSortingOrderAll();
}

void SceneCanvasManager::UnmanageSortingOrders(const std::vector<std::string>& scenes) {
  for (auto& scene : scenes) Forget(scene);
  RefreshDim();
  UpdateSortingOrderAll();
}

void SceneCanvasManager::Forget(const std::string& scene) {
  if (!std::erase(_sceneIndexList, scene)) return;
  _canvasDic.erase(scene);
  const auto locks = _lockDic.extract(scene);
  if (locks.empty()) return;
  for (auto& lock : locks.mapped()) {
    if (lock.Layer) PutAside(*lock.Layer);
  }
}

void SceneCanvasManager::FrontToScene(const std::string& fromScene, const std::string& toScene) {
  std::erase(_sceneIndexList, fromScene);
  _sceneIndexList.insert(std::ranges::find(_sceneIndexList, toScene), fromScene);
}

void SceneCanvasManager::SetSortingOrder(const std::string& scene, Canvas& canvas) {
  auto& canvases = _canvasDic[scene];
  canvas.Order = int(canvases.size()) + PlaceOf(scene) * SceneOrderGap;
  canvases.push_back(canvas);
}

void SceneCanvasManager::UpdateSortingOrderAll() {
  for (size_t place = 0; place < _sceneIndexList.size(); ++place) {
    const auto canvases = _canvasDic.find(_sceneIndexList[place]);
    if (canvases == _canvasDic.end()) continue;
    for (size_t i = 0; i < canvases->second.size(); ++i) {
      if (canvases->second[i]) canvases->second[i]->Order = int(place) * SceneOrderGap + int(i);
    }
  }
  InsertInFront("AreaUI", int(SceneCanvas::AreaUI::Middle), "GlobalUI", int(SceneCanvas::GlobalUI::Front));
  OrderChanged();
}

/// Moves a scene's canvases, from `fromIndex` on, in front of a canvas of another scene. That scene's canvases further
/// in front stay there.
void SceneCanvasManager::InsertInFront(std::string_view fromScene, int fromIndex, std::string_view toScene,
                                       int toIndex) {
  const Canvas* const to = FindCanvas(toScene, toIndex);
  if (!to) return;
  int order = to->Order;
  for (int i = fromIndex; Canvas* canvas = FindCanvas(fromScene, i); ++i) canvas->Order = ++order;
  for (int i = toIndex + 1; Canvas* canvas = FindCanvas(toScene, i); ++i) canvas->Order = ++order;
}

Canvas* SceneCanvasManager::FindCanvas(std::string_view scene, int index) const {
  const auto canvases = _canvasDic.find(scene);
  const bool there = canvases != _canvasDic.end() && index >= 0 && size_t(index) < canvases->second.size();
  return there ? canvases->second[size_t(index)].Get() : nullptr;
}

void SceneCanvasManager::Swap(Canvas* a, Canvas* b) {
  if (a && b) std::swap(a->Order, b->Order);
}

int SceneCanvasManager::GetSortingOrder(const std::string& scene, int canvasIndex) const {
  const Canvas* const canvas = FindCanvas(scene, canvasIndex);
  return canvas ? canvas->Order : 0;
}

// ---- lock images

Image& SceneCanvasManager::MakeLayer() {
  if (!_lockLayerContainer) {
    _lockLayerContainer = Node::Create("PoolingLockLayerContainer");
    _lockLayerContainer->Rectangle();
  }
  auto& layer = Node::Create("lockLayer", _lockLayerContainer.Get()).Add<Image>();
  layer.Host().SetPosition({0, 0, -1});
  layer.Host().Rectangle().SetAnchors({0, 0}, {1, 1});
  layer.Host().Rectangle().SetOffsets({}, {});
  layer.Host().SetActive(false);
  Paint(layer, 0);
  return layer;
}

Image& SceneCanvasManager::TakeLayer() {
  std::erase(_lockLayers, nullptr);  // removes images that were destroyed with their scenes
  if (_lockLayers.empty()) return MakeLayer();
  const WeakRef<Image> layer = _lockLayers.front();
  _lockLayers.erase(_lockLayers.begin());
  return *layer;
}

void SceneCanvasManager::PutAside(Image& layer) {
  Paint(layer, 0);
  layer.Host().SetParent(_lockLayerContainer.Get());
  layer.Host().SetActive(false);
  _lockLayers.push_back(layer);
}

static void CoverWith(Image& layer, Canvas& canvas) {
  layer.Host().SetParent(&canvas.Host());
  layer.Host().ToFront();
  layer.Host().SetActive(true);
}

// ---- locks

Image& SceneCanvasManager::Cover(const std::string& scene, int canvasIndex) {
  Canvas* const canvas = FindCanvas(scene, canvasIndex);
  if (!canvas) throw std::out_of_range(scene + " has no canvas " + std::to_string(canvasIndex) + " to lock");
  Image& layer = TakeLayer();
  CoverWith(layer, *canvas);
  for (int front = canvasIndex + 1; Canvas* const window = FindCanvas(scene, front); ++front)
    window->BlockInputBriefly();
  return layer;
}

void SceneCanvasManager::LockScreen(const std::string& scene, int canvasIndex, float alpha, bool fixedAlpha) {
  const auto isIt = [&](const LockInfo& lock) { return lock.Index == canvasIndex && !lock.Key; };
  const auto known = _lockDic.find(scene);
  const auto lock = known == _lockDic.end() ? Locks::iterator() : std::ranges::find_if(known->second, isIt);
  if (known != _lockDic.end() && lock != known->second.end()) {
    *lock = {canvasIndex, alpha, fixedAlpha, lock->Layer};
  } else {
    Image& layer = Cover(scene, canvasIndex);
    _lockDic[scene].push_back({canvasIndex, alpha, fixedAlpha, layer});
  }
  RefreshDim();
}

void SceneCanvasManager::LockScreen(const ProjectScene& scene, float alpha, bool fixedAlpha) {
  const auto canvases = _canvasDic.find(scene.ToString());
  const int front = canvases == _canvasDic.end() ? 0 : int(canvases->second.size()) - 1;
  LockScreen(scene.ToString(), front, alpha, fixedAlpha);
}

void SceneCanvasManager::UnlockScreen(const std::string& scene, int canvasIndex) {
  const auto found = _lockDic.find(scene);
  if (found != _lockDic.end()) Remove(scene, Fitting(found->second, canvasIndex));
}

SceneCanvasManager::Locks::iterator SceneCanvasManager::Fitting(Locks& locks, int canvasIndex) {
  const auto fits = std::ranges::find_if(locks, [&](auto& lock) { return !lock.Key && lock.Index >= canvasIndex; });
  return fits == locks.end() ? std::ranges::find(locks, 0, &LockInfo::Key) : fits;
}

void SceneCanvasManager::UnlockScreen(const std::string& scene) {
  const auto found = _lockDic.find(scene);
  if (found == _lockDic.end()) return;
  const auto place = [](const LockInfo& lock) { return lock.Key ? -1 : lock.Index; };
  const auto front = std::ranges::max_element(found->second, {}, place);
  if (!front->Key) Remove(scene, front);
}

int SceneCanvasManager::Hold(const std::string& scene, int canvasIndex, float alpha, bool fixedAlpha) {
  Image& layer = Cover(scene, canvasIndex);
  _lockDic[scene].push_back({canvasIndex, alpha, fixedAlpha, layer, ++_lastKey});
  RefreshDim();
  return _lastKey;
}

void SceneCanvasManager::Release(int key) {
  for (auto& [scene, locks] : _lockDic) {
    const auto lock = std::ranges::find(locks, key, &LockInfo::Key);
    if (lock != locks.end()) return Remove(std::string(scene), lock);
  }
}

void SceneCanvasManager::Remove(const std::string& scene, Locks::iterator lock) {
  Locks& locks = _lockDic[scene];
  if (lock == locks.end()) return;
  if (lock->Layer) PutAside(*lock->Layer);
  locks.erase(lock);
  if (locks.empty()) _lockDic.erase(scene);
  RefreshDim();
}

/// Shows the dim: the front lock's image gets the darkest alpha of all locks. If the front lock's own alpha is fixed,
/// the next lock behind it is dimmed instead.
void SceneCanvasManager::RefreshDim() {
  const LockInfo *top = nullptr, *free = nullptr;
  float alpha = 0;
  for (auto scene = _sceneIndexList.rbegin(); scene != _sceneIndexList.rend(); ++scene) {
    const auto locks = _lockDic.find(*scene);
    if (locks == _lockDic.end()) continue;
    if (!top) {
      top = &locks->second.back();
      alpha = top->Alpha;
    }
    for (auto& lock : locks->second) {
      if (lock.Alpha > top->Alpha) alpha = lock.Alpha;
      if (!lock.FixedAlpha && !free) free = &lock;
    }
  }
  ShowDim(!top ? nullptr : top->FixedAlpha && free ? free->Layer : top->Layer, alpha);
}

void SceneCanvasManager::ShowDim(const WeakRef<Image>& layer, float alpha) {
  if (_dimmed) Paint(*_dimmed, 0);
  _dimmed = layer;
  if (layer) Paint(*layer, alpha);
}

// ---- curtain

/// Completes the current fade, and those that its callback starts, since there is only one curtain.
void SceneCanvasManager::FinishFade() {
  while (_fadeTween.Playing()) std::exchange(_fadeTween, {}).Complete();
}

void SceneCanvasManager::LockFadeScreen(const std::string& scene, int canvasIndex, float duration, float fromAlpha,
                                        float toAlpha, float delay, Callback<void()> complete) {
  LockScreen(scene, canvasIndex);
  FinishFade();
  Canvas* const canvas = FindCanvas(scene, canvasIndex);
  if (!canvas) return complete();  // the callback of the last fade has closed the scene
  if (!_entracteLayer) _entracteLayer = MakeLayer();
  // The lock is missing if the callback of the last fade has removed it.
  if (const auto found = _lockDic.find(scene); found != _lockDic.end()) {
    const auto lock = Fitting(found->second, canvasIndex);
    if (lock != found->second.end()) lock->Curtain = toAlpha;
  }
  Paint(*_entracteLayer, fromAlpha);
  CoverWith(*_entracteLayer, *canvas);
  if (duration == 0) return complete();
  _fadeTween = Motion::Fade(*_entracteLayer, toAlpha, duration).Delay(delay).With(Ease::OutSine).OnEnd(complete);
}

void SceneCanvasManager::UnlockFadeScreen(const std::string& scene, int canvasIndex, bool isImmediate,
                                          Callback<void()> complete) {
  // Marks this lock, so that another one that is added during the fade stays.
  if (const auto found = _lockDic.find(scene); found != _lockDic.end()) {
    const auto lock = Fitting(found->second, canvasIndex);
    if (lock != found->second.end()) lock->Leaves = true;
  }
  const auto end = [this, scene, complete = std::move(complete)] {
    if (const auto found = _lockDic.find(scene); found != _lockDic.end()) {
      const auto lock = std::ranges::find(found->second, true, &LockInfo::Leaves);
      if (lock != found->second.end()) Remove(scene, lock);
    }
    complete();
  };
  FinishFade();
  if (ReturnCurtain()) end();
  else ClearCurtain(isImmediate ? 0 : CLEAR_SECONDS, end);
}

/// Returns the curtain to the window behind, over which another window had opened. Returns false if there is none.
bool SceneCanvasManager::ReturnCurtain() {
  for (auto scene = _sceneIndexList.rbegin(); scene != _sceneIndexList.rend(); ++scene) {
    const auto locks = _lockDic.find(*scene);
    if (locks == _lockDic.end()) continue;
    for (const LockInfo& lock : std::views::reverse(locks->second)) {
      Canvas* const canvas = FindCanvas(*scene, lock.Index);
      if (lock.Curtain == 0 || lock.Leaves || !canvas || !_entracteLayer) continue;
      CoverWith(*_entracteLayer, *canvas);
      Paint(*_entracteLayer, lock.Curtain);
      return true;
    }
  }
  return false;
}

void SceneCanvasManager::ClearCurtain(float duration, Callback<void()> cleared) {
  FinishFade();
  if (!_entracteLayer) return cleared();
  const auto clear = [this, cleared = std::move(cleared)] {
    if (_entracteLayer) {
      _entracteLayer->Host().SetActive(false);
      _entracteLayer->Host().SetParent(_lockLayerContainer.Get());
    }
    cleared();
  };
  if (duration == 0) {
    Paint(*_entracteLayer, 0);
    clear();
  } else {
    _fadeTween = Motion::Fade(*_entracteLayer, 0, duration).With(Ease::InOutSine).OnEnd(clear);
  }
}

// ---- debugging

void SceneCanvasManager::OutputCanvasOrderList() const {
  std::string scenes;
  for (auto& scene : _sceneIndexList) scenes += (scenes.empty() ? "" : " < ") + scene;
  Log::Debug("<color=lime>CanvasOrder: \n", scenes, "</color>");
}

void SceneCanvasManager::OutputLockScreen() const {
  std::string text;
  for (auto& [scene, locks] : _lockDic) {
    text += "    " + scene + "\n";
    for (auto& lock : locks) {
      text +=
          StringUtility::join("        ", GetCanvasName(scene, lock.Index),
                              "(Order: ", lock.Index + PlaceOf(scene) * SceneOrderGap, ", Alpha: ", lock.Alpha, ")\n");
    }
  }
  Log::Debug("<color=lime>LockScreenList: \n", text.empty() ? "none." : text, "</color>");
}

}  // namespace Halvo
