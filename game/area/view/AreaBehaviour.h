#pragma once
#include "game/area/objects/AreaGardenView.h"
#include "game/area/objects/CellPositionIndicatorBehaviour.h"
#include "game/area/objects/FoundationBehaviour.h"
#include "game/area/objects/OuterAreaBehaviour.h"
#include "game/area/objects/SkyBehaviour.h"
#include "game/area/view/AreaCameraWork.h"
#include "game/area/view/AreaGestures.h"
#include "game/area/view/AreaMotions.h"
#include "game/area/view/AreaMultiSelect.h"
#include "game/area/view/AreaObjectManipulator.h"
#include "game/area/view/AreaObjectPlacement.h"
#include "game/area/view/AreaScripts.h"
#include "game/area/view/AreaWindows.h"
#include "game/area/view/EditGestures.h"
#include "game/area/view/EditMarks.h"
#include "game/area/view/SyncAreaAvatarManager.h"
#include "game/area/view/TapSelection.h"
#include "game/framework/BaseView.h"
#include "game/ui/effects/EffectBase.h"

namespace Halvo {

/// View of an area: its camera, two worlds of cells, and everything in them. World() holds the contents of the area,
/// SelectionWorld() only the objects being moved in edit mode. The members below each handle one part of the view.
///
/// This class sends nothing to the server; it reports user input as events.
class AreaBehaviour final : public BaseView {
 public:
  AreaBehaviour();
  /// Returns the instance in the open area scene, or null.
  static AreaBehaviour* Instance() { return _instance.Get(); }

  void Initialize(const std::string& sceneName, WeakRef<Halvo::ContentLoader> loader);
  void Close() { Host().SetActive(false); }
  /// Returns null if the scene runs without the game, for example in tests.
  Halvo::ContentLoader* ContentLoader() const { return _contentLoader.Get(); }

  // ---- Parts of the view
  AreaCameraWork CameraWork{*this};
  AreaGestures Gestures{*this};
  TapSelection Taps{*this};
  AreaWindows Windows{*this};
  AreaMotions Motions{*this};
  AreaMultiSelect MultiSelect{*this};
  AreaObjectPlacement Placement{*this};
  EditMarks Marks{*this};
  Halvo::EditGestures EditGestures{*this};
  AreaObjectManipulator Manipulator{*this};
  AreaScripts Scripts{*this};
  AvatarDirector GardenAvatarDirector{*this};
  SyncAreaAvatarManager GardenSyncAreaAvatarManager{GardenAvatarDirector};

  // ---- User input. Cells are those of the touched object.
  Event<Vec3> OnSoilSelected;
  Event<Vec3, std::string> OnPlantTapped;  // second argument: code of the plant
  Event<> OnClearSingleSelect;             // the ground was tapped
  Event<Vec3, const ProductionType*> OnProductionFurnitureSelected, OnOpenProductionWindow;
  Event<> OnBbsFurnitureSelected, OnOpenFishing;
  Event<std::string> OnGachaFurnitureSelected;
  Event<std::string, WeakRef<AreaAvatarView>> OnSelectExchangeNpc, OnSelectShopNpc, OnSelectGiveNpc, OnSelectSellNpc;
  Event<> OnHideAreaUI;                                               // a close-up begins
  Event<Vec3> OnWorkedPlantTapped, OnUpdateSelectedPlantInfoBalloon;  // only emitted in gardening modes
  Event<> OnHideSelectedPlantInfoBalloon;
  Event<> OnCloseMenuUI, OnCloseInfoUI, OnEndShowPlantList, OnEndShowFurnitureList, OnEndShowFriendsList, OnEndPullUpUI;
  Event<bool> OnEditViewRaycast;  // whether the buttons around the object being moved accept touches
  Event<> OnHideEditDescription;
  Event<std::string> OnEditFurniturePut;
  Event<CameraMove> OnMoveCamera;
  Event<std::string> RequestAvatarAction;  // an action of the own avatar that other players should see

  // ---- Worlds
  static Isometric::World InitWorld(int height, Vec3 offset);
  static void UpdateWorldSize(Isometric::World& world, int width = AreaConstant::MaxAreaWidth,
                              int depth = AreaConstant::MaxAreaDepth);
  Isometric::World& World() { return _world; }
  Isometric::World& SelectionWorld() { return _selectionWorld; }
  AreaGardenView& Garden() { return *_gardenView; }
  AreaGardenView& SelectionGarden() { return *_selectionGardenView; }
  const Isometric::Grid& Grid() const { return _world.Grid(); }
  /// Call before filling the area. Sets the size of both worlds and draws the grid.
  void Prepare();
  /// Call after adding or removing objects, so that avatars find their paths. The first call also enables gestures.
  void ConnectWorld();
  void ResetArea(bool isResetAvatar);

  // ---- Nodes, all at the origin
  Camera& MainCamera() const { return *_mainCamera; }
  Node& Background() const { return *_background; }      // grid lines, light walls, markers and labels
  Node& ObjectsLayer() const { return *_objectsLayer; }  // furniture, plants and avatars of both worlds
  /// Returns the draw order for effects in front of the whole area.
  int CanvasOrder() const;

  // ---- Scenery
  SkyBehaviour& SkyView() const { return *_skyObject; }
  OuterAreaBehaviour& OuterBackgroundView() const { return *_outerAreaObject; }
  ForegroundBehaviour& OuterForegroundView() const { return *_foregroundObject; }
  FoundationBehaviour& FoundationView() const { return *_foundationObject; }
  void ReplaceFurnitureReset();
  void PauseOuterAreaSkel();
  void ResumeOuterAreaSkel();
  void ApplyAreaEffect(EffectType type);
  void KillAreaEffect();
  void PauseAreaEffect();
  void ResumeAreaEffect();

  // ---- Current area
  std::string AreaId, OwnerUserCode;
  Halvo::Portal Portal;
  std::optional<Halvo::Portal> OtherPortal;
  OrderedMap<std::shared_ptr<AreaBridgeData>> BridgeDic;  // bridges by furniture code
  WeakRef<AreaAvatarView> SelfAvatarView;

  // ---- Debugging
  bool IsAvatarRouteLinesActive() const { return _isAvatarRouteLinesActive; }
  void IsAvatarRouteLinesActive(bool on);
  CellPositionIndicatorBehaviour& CellPositionIndicator() const { return *_cellPositionIndicator; }
  bool IsCellPositionIndicatorActive() const { return _cellPositionIndicator->Host().Active(); }
  void IsCellPositionIndicatorActive(bool on) { _cellPositionIndicator->Host().SetActive(on); }

  void OnWake() override;
  /// Publishes the functions that film scripts call by name.
  void Publish(MethodTable& methods) override;
  void Describe(auto& field) {
    BaseView::Describe(field);
    FIELDS(field, _mainCamera, _background, _soilLayer, _objectsLayer, _outerAreaLayer, _outerAreaObject,
           _foregroundObject);
  }

 private:
  static inline WeakRef<AreaBehaviour> _instance;
  WeakRef<Halvo::ContentLoader> _contentLoader;
  WeakRef<Camera> _mainCamera;
  WeakRef<Node> _background, _soilLayer, _objectsLayer, _outerAreaLayer;
  WeakRef<SkyBehaviour> _skyObject;
  WeakRef<FoundationBehaviour> _foundationObject;
  WeakRef<OuterAreaBehaviour> _outerAreaObject;
  WeakRef<ForegroundBehaviour> _foregroundObject;
  WeakRef<EffectBase> _currentAreaEffect;
  WeakRef<CellPositionIndicatorBehaviour> _cellPositionIndicator;
  bool _isAvatarRouteLinesActive = false;
  Isometric::World _world, _selectionWorld;
  std::unique_ptr<AreaGardenView> _gardenView, _selectionGardenView;
};

}  // namespace Halvo
