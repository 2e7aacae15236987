#include "game/area/view/AreaBehaviour.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/area/objects/AreaObjectSorting.h"
#include "game/core/services/LocalPreferences.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/framework/SharedCamera.h"
#include "game/protocol/FilmCalls.h"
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

void AreaBehaviour::Initialize(const std::string& sceneName, WeakRef<Halvo::ContentLoader> loader) {
  BaseView::Initialize(sceneName);
  AreaId = "mock";
  _contentLoader = std::move(loader);
  _skyObject = SkyBehaviour::Create(_contentLoader);
  _skyObject->Host().SetParent(_outerAreaLayer.Get());
  _outerAreaObject->SetLoader(_contentLoader);
  _foregroundObject->SetLoader(_contentLoader);
  _foundationObject = FoundationBehaviour::Create(_contentLoader);
  _foundationObject->Host().SetParent(_outerAreaLayer.Get());
  CameraWork.InitCameraPosition();
}

// ---- Worlds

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
  Manipulator.DiscardSelection();
  _gardenView->ResetObjects(isResetAvatar);
  _selectionGardenView->ResetObjects(true);
  MultiSelect.ResetMultiSelector();
  MultiSelect.EndSequences();
}

int AreaBehaviour::CanvasOrder() const { return SceneCanvasManager::Instance().GetSortingOrder(_sceneName, 0); }

// ---- Scenery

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

// ---- Debugging

void AreaBehaviour::IsAvatarRouteLinesActive(bool on) {
  _isAvatarRouteLinesActive = on;
  if (on) _gardenView->EnablePathLineRendering();
  else _gardenView->DisablePathLineRendering();
}

// ---- Functions for scripts

void AreaBehaviour::Publish(MethodTable& methods) {
  BaseView::Publish(methods);
  const auto offer = [&methods](FilmCall name, auto&&... call) {
    methods.Add(name.Name, std::forward<decltype(call)>(call)...);
  };
  offer("InitCameraPosition", CameraWork, &AreaCameraWork::InitCameraPosition);
  offer("ZoomInToInitialZoom", CameraWork, &AreaCameraWork::ZoomInToInitialZoom);
  offer("ZoomCamera", [this](float zoom, Callback<void()> done, float duration, int easing, float delay) {
    CameraWork.ZoomCamera(zoom, std::move(done), duration, easing, delay);
  });
  offer("MoveCamera", [this](Vec3 position, Callback<void()> done, float duration, int easing, float delay) {
    CameraWork.MoveCamera(position, std::move(done), duration, easing, delay);
  });
  offer("MoveCameraByGrid",
        [this](int x, int y, float diffX, float diffY, Callback<void()> done, float duration, int easing, float delay) {
          CameraWork.MoveCameraByGrid(x, y, diffX, diffY, std::move(done), duration, easing, delay);
        });
  offer("ZoomOutMoveCamera", [this](float adjust, float duration, int easing, float delay) {
    CameraWork.ZoomOutMoveCamera(adjust, duration, easing, delay);
  });
  offer("BackToZoomOutAvatar", CameraWork, &AreaCameraWork::BackToZoomOutAvatar);
  offer("SymblZoomOutMotion", CameraWork, &AreaCameraWork::SymblZoomOutMotion);
  offer("StartCameraPosition", CameraWork, &AreaCameraWork::StartCameraPosition);
  offer("DefaultCameraPosition", CameraWork, &AreaCameraWork::DefaultCameraPosition);
  offer("UpdateCameraPosition", CameraWork, &AreaCameraWork::UpdateCameraPosition);
  offer("MoveCameraScale", CameraWork, &AreaCameraWork::MoveCameraScale);
  offer("MoveCameraCoordPosition", CameraWork, &AreaCameraWork::MoveCameraCoordPosition);
  offer("MoveCameraCoordPosition", [this](std::string code, float startX, float startY, Vec3 goal, float distX,
                                          float distY, float size, float delay, float time) {
    const Vec3 place = Grid().CoordToPosition(goal);
    CameraWork.MoveCameraCoordPosition(std::move(code), startX, startY, place.x, place.y, distX, distY, size, delay,
                                       time);
  });
  offer("QuestmotionLockScreen", Gestures, &AreaGestures::QuestmotionLockScreen);
  offer("QuestmotionUnLockScreen", Gestures, &AreaGestures::QuestmotionUnLockScreen);
  offer("WaitingMotionLockScreen", Gestures, &AreaGestures::WaitingMotionLockScreen);
  offer("WaitingMotionUnLockScreen", Gestures, &AreaGestures::WaitingMotionUnLockScreen);
  offer("MoveSelfAvatar", Taps, &TapSelection::MoveSelfAvatar);
  offer("DisposeSelfAvatarMove", Taps, &TapSelection::DisposeSelfAvatarMove);
  offer("MoveSelfAvatarNearGrowthTarget", Taps, &TapSelection::MoveSelfAvatarNearGrowthTarget);
  offer("TryAreaNpcTap", Windows, &AreaWindows::TryAreaNpcTap);
  offer("OpenProductionWindow", [this](Vec3 furniture, const std::string& type, Vec3 stand) {
    Windows.OpenProductionWindow(furniture, ProductionType::Parse(type), stand);
  });
  offer("OpenFishing",
        [this](Vec3 furniture, const std::string&, Vec3 stand) { Windows.OpenFishing(furniture, stand); });
  offer("SelectProductionFurniture", [this](Vec3 cell, const std::string& type) {
    Windows.SelectProductionFurniture(cell, ProductionType::Parse(type));
  });
  offer("SelectGachaFurniture", Windows, &AreaWindows::SelectGachaFurniture);
  offer("SelectBbsFurniture", Windows, &AreaWindows::SelectBbsFurniture);
  offer("GetCameraGatherFrontCoord", Windows, &AreaWindows::GetCameraGatherFrontCoord);
  offer("StartAbundance", Motions, &AreaMotions::StartAbundance);
  offer("QuestArchiveOpen", Motions, &AreaMotions::QuestArchiveOpen);
  offer("QuestStepClear", Motions, &AreaMotions::QuestStepClear);
  offer("QuestAllClear", Motions, &AreaMotions::QuestAllClear);
  offer("OnTutorial", Motions, &AreaMotions::OnTutorial);
  offer("ResetAllCinemaAvatarInfo", Motions, &AreaMotions::ResetAllCinemaAvatarInfo);
  offer("MakeFurnitureSelectedToEditAt", EditGestures, &Halvo::EditGestures::MakeFurnitureSelectedToEditAt);
  offer("SetGroundSelected", [this](Vec3 cell, AreaConstant::ColorType color) { Marks.Tiles().Select(cell, color); });
  offer("SetGroundDeselected", [this](Vec3 cell) { Marks.Tiles().Deselect(cell); });
  offer("HideAllNpcNameLabel", GardenAvatarDirector, &AvatarDirector::HideAllNpcNameLabel);
  offer("ShowAllNpcNameLabel", GardenAvatarDirector, &AvatarDirector::ShowAllNpcNameLabel);
  offer("UpdateSky", *_skyObject, &SkyBehaviour::UpdateSky);
  offer("UpdateSkyTimeSlot", *_skyObject, &SkyBehaviour::UpdateTimeSlot);
  offer("UpdateBackground", *_outerAreaObject, &OuterAreaBehaviour::UpdateOuterAreaTexture);
  offer("UpdateForeground", *_foregroundObject, &ForegroundBehaviour::UpdateForeground);
  offer("UpdateFoundation", *_foundationObject, &FoundationBehaviour::UpdateFoundationTexture);
  offer("PauseOuterAreaSkel", *this, &AreaBehaviour::PauseOuterAreaSkel);
  offer("ResumeOuterAreaSkel", *this, &AreaBehaviour::ResumeOuterAreaSkel);
  offer("ApplyAreaEffect", *this, &AreaBehaviour::ApplyAreaEffect);
  offer("KillAreaEffect", *this, &AreaBehaviour::KillAreaEffect);
  offer("PauseAreaEffect", *this, &AreaBehaviour::PauseAreaEffect);
  offer("ResumeAreaEffect", *this, &AreaBehaviour::ResumeAreaEffect);
}

REGISTER_COMPONENT(AreaBehaviour);

}  // namespace Halvo
