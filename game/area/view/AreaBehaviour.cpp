#include "game/area/view/AreaBehaviour.h"

#include "engine/scene/Kinds.h"
#include "game/area/objects/AreaObjectSorting.h"
#include "game/area/objects/DaylightBehaviour.h"
#include "game/core/services/LocalPreferences.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/framework/SharedCamera.h"
#include "game/ui/effects/YREffectManager.h"

namespace Halvo {

AreaBehaviour::AreaBehaviour()
    : _world(InitWorld(AreaConstant::MaxAreaHeight, {})), _selectionWorld(InitWorld(AreaConstant::MaxAreaHeight, {})) {}

void AreaBehaviour::OnWake() {
  _instance = this;
  AreaCamera::Set(_mainCamera);
  _mainCamera->HalfHeight = AreaConstant::InitialZoom;
  _mainCamera->Near = AreaObjectSorting::CameraConfig::PreferedNearClipPlane;
  _mainCamera->Far = AreaObjectSorting::CameraConfig::PreferedFarClipPlane;
  _gardenView = std::make_unique<AreaGardenView>(_world, *_soilLayer, *_objectsLayer);
  _selectionGardenView = std::make_unique<AreaGardenView>(_selectionWorld, *_soilLayer, *_objectsLayer);
  Marks.Create();
  _cellPositionIndicator = CellPositionIndicatorBehaviour::Create(*_mainCamera);
  _cellPositionIndicator->Host().SetParent(&Host());
}

void AreaBehaviour::Initialize(const std::string& sceneName, Ref<Halvo::ContentLoader> loader) {
  BaseView::Initialize(sceneName);
  AreaId = "mock";
  _contentLoader = std::move(loader);
  _skyObject = SkyBehaviour::Create(_contentLoader);
  _skyObject->Host().SetParent(_outerAreaLayer.Get());
  DaylightBehaviour::Create(*_skyObject).Host().SetParent(_outerAreaLayer.Get());
  _outerAreaObject->SetLoader(_contentLoader);
  _foregroundObject->SetLoader(_contentLoader);
  _foundationObject = FoundationBehaviour::Create(_contentLoader);
  _foundationObject->Host().SetParent(_outerAreaLayer.Get());
  CameraWork.InitCameraPosition();
}

// ---- the worlds

Isometric::World AreaBehaviour::InitWorld(int height, Vec3 offset) {
  const Isometric::Grid grid(AreaConstant::IsometricGridSize, AreaConstant::PixelRatio, offset);
  return {grid, float(height), AreaConstant::AvatarHeight, AreaConstant::AvatarMaxJump};
}

void AreaBehaviour::UpdateWorldSize(Isometric::World& world, int width, int depth) {
  std::vector<Vec2> footprints;
  for (int i = 0; i < width; ++i) {
    for (int j = 0; j < depth; ++j) footprints.push_back({float(i), float(j)});
  }
  world.UpdateAreaSize(footprints);
}

void AreaBehaviour::Prepare() {
  UpdateWorldSize(_world);
  UpdateWorldSize(_selectionWorld);
  Marks.GridLines().Draw(_world);
}

void AreaBehaviour::ConnectWorld() {
  _world.Connect();
  _selectionWorld.Connect();
  if (!Host().Get<GestureDetectorBehaviour>()) Gestures.ListenTo(Host().Add<GestureDetectorBehaviour>());
}

void AreaBehaviour::ResetArea(bool isResetAvatar) {
  Manipulator.Forget();
  _gardenView->ResetObjects(isResetAvatar);
  _selectionGardenView->ResetObjects(true);
  MultiSelect.ResetMultiSelector();
  MultiSelect.EndSequences();
}

int AreaBehaviour::CanvasOrder() const { return SceneCanvasManager::Instance().GetSortingOrder(_sceneName, 0); }

// ---- scenery

void AreaBehaviour::ReplaceFurnitureReset() {
  _outerAreaObject->Reset();
  _foregroundObject->Reset();
  _foundationObject->Reset();
  _skyObject->Reset();
  KillAreaEffect();
}

void AreaBehaviour::PauseOuterAreaSkel() {
  _outerAreaObject->PauseAnimation();
  _foregroundObject->PauseAnimation();
}

void AreaBehaviour::ResumeOuterAreaSkel() {
  _outerAreaObject->ResumeAnimation();
  _foregroundObject->ResumeAnimation();
}

void AreaBehaviour::ApplyAreaEffect(EffectType type) {
  KillAreaEffect();
  if (LocalPreferences::StopEffect.Get()) return;
  const Vec3 front =
      Grid().CoordToPositionOfTopVertex(AreaConstant::MaxAreaWidthF - 1, AreaConstant::MaxAreaDepthF - 1);
  _currentAreaEffect = YREffectManager::Instance().Play(type, SortingLayerDefine::Foreground, CanvasOrder(),
                                                        _objectsLayer.Get(), front, Vec2{1, 1});
}

void AreaBehaviour::KillAreaEffect() {
  if (_currentAreaEffect) _currentAreaEffect->Stop(true);
  _currentAreaEffect = nullptr;
}

void AreaBehaviour::PauseAreaEffect() {
  if (auto* const loop = dynamic_cast<ParticleLoopEffect*>(_currentAreaEffect.Get())) loop->Pause();
}

void AreaBehaviour::ResumeAreaEffect() {
  if (auto* const loop = dynamic_cast<ParticleLoopEffect*>(_currentAreaEffect.Get())) loop->Resume();
}

// ---- for developers

void AreaBehaviour::IsAvatarRouteLinesActive(bool on) {
  _isAvatarRouteLinesActive = on;
  if (on) _gardenView->EnablePathLineRendering();
  else _gardenView->DisablePathLineRendering();
}

// ---- for scripts

void AreaBehaviour::Publish(Calls& calls) {
  BaseView::Publish(calls);
  calls.Add("InitCameraPosition", CameraWork, &AreaCameraWork::InitCameraPosition);
  calls.Add("ZoomInToInitialZoom", CameraWork, &AreaCameraWork::ZoomInToInitialZoom);
  calls.Add("ZoomCamera", [this](float zoom, Callback<void()> done, float duration, int easing, float delay) {
    CameraWork.ZoomCamera(zoom, std::move(done), duration, easing, delay);
  });
  calls.Add("MoveCamera", [this](Vec3 position, Callback<void()> done, float duration, int easing, float delay) {
    CameraWork.MoveCamera(position, std::move(done), duration, easing, delay);
  });
  calls.Add("MoveCameraByGrid", [this](int x, int y, float diffX, float diffY, Callback<void()> done, float duration,
                                       int easing, float delay) {
    CameraWork.MoveCameraByGrid(x, y, diffX, diffY, std::move(done), duration, easing, delay);
  });
  calls.Add("ZoomOutMoveCamera", [this](float adjust, float duration, int easing, float delay) {
    CameraWork.ZoomOutMoveCamera(adjust, duration, easing, delay);
  });
  calls.Add("BackToZoomOutAvatar", CameraWork, &AreaCameraWork::BackToZoomOutAvatar);
  calls.Add("SymblZoomOutMotion", CameraWork, &AreaCameraWork::SymblZoomOutMotion);
  calls.Add("StartCameraPosition", CameraWork, &AreaCameraWork::StartCameraPosition);
  calls.Add("DefaultCameraPosition", CameraWork, &AreaCameraWork::DefaultCameraPosition);
  calls.Add("UpdateCameraPosition", CameraWork, &AreaCameraWork::UpdateCameraPosition);
  calls.Add("MoveCameraScale", CameraWork, &AreaCameraWork::MoveCameraScale);
  calls.Add("MoveCameraCoordPosition", CameraWork, &AreaCameraWork::MoveCameraCoordPosition);
  calls.Add("MoveCameraCoordPosition", [this](std::string code, float startX, float startY, Vec3 goal, float distX,
                                              float distY, float size, float delay, float time) {
    const Vec3 place = Grid().CoordToPosition(goal);
    CameraWork.MoveCameraCoordPosition(std::move(code), startX, startY, place.x, place.y, distX, distY, size, delay,
                                       time);
  });
  calls.Add("QuestmotionLockScreen", Gestures, &AreaGestures::QuestmotionLockScreen);
  calls.Add("QuestmotionUnLockScreen", Gestures, &AreaGestures::QuestmotionUnLockScreen);
  calls.Add("WaitingMotionLockScreen", Gestures, &AreaGestures::WaitingMotionLockScreen);
  calls.Add("WaitingMotionUnLockScreen", Gestures, &AreaGestures::WaitingMotionUnLockScreen);
  calls.Add("MoveSelfAvatar", Taps, &TapSelection::MoveSelfAvatar);
  calls.Add("MoveSelfAvatarNearGrowthTarget", Taps, &TapSelection::MoveSelfAvatarNearGrowthTarget);
  calls.Add("TryAreaNpcTap", Windows, &AreaWindows::TryAreaNpcTap);
  calls.Add("OpenFishing", Windows, &AreaWindows::OpenFishing);
  calls.Add("StartAbundance", Motions, &AreaMotions::StartAbundance);
  calls.Add("QuestArchiveOpen", Motions, &AreaMotions::QuestArchiveOpen);
  calls.Add("QuestStepClear", Motions, &AreaMotions::QuestStepClear);
  calls.Add("QuestAllClear", Motions, &AreaMotions::QuestAllClear);
  calls.Add("OnTutorial", Motions, &AreaMotions::OnTutorial);
  calls.Add("MakeFurnitureSelectedToEditAt", EditGestures, &Halvo::EditGestures::MakeFurnitureSelectedToEditAt);
  calls.Add("HideAllNpcNameLabel", GardenAvatarDirector, &AvatarDirector::HideAllNpcNameLabel);
  calls.Add("ShowAllNpcNameLabel", GardenAvatarDirector, &AvatarDirector::ShowAllNpcNameLabel);
  calls.Add("PauseOuterAreaSkel", *this, &AreaBehaviour::PauseOuterAreaSkel);
  calls.Add("ResumeOuterAreaSkel", *this, &AreaBehaviour::ResumeOuterAreaSkel);
  calls.Add("KillAreaEffect", *this, &AreaBehaviour::KillAreaEffect);
  calls.Add("PauseAreaEffect", *this, &AreaBehaviour::PauseAreaEffect);
  calls.Add("ResumeAreaEffect", *this, &AreaBehaviour::ResumeAreaEffect);
}

LAYOUT_KIND(AreaBehaviour);

}  // namespace Halvo
