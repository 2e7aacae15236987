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

/// What the player sees of an area: its camera, two worlds of cells, and all that stands in them. The committed world
/// is what the area holds; the selection world has only what is being moved. Each topic has its own class, which stands
/// here with the others.
///
/// It sends nothing to the server. What a finger does leaves it as an event.
class AreaBehaviour final : public BaseView {
 public:
  AreaBehaviour();
  /// The one of the open area scene, or null.
  static AreaBehaviour* Instance() { return _instance.Get(); }

  void Initialize(const std::string& sceneName, WeakRef<Halvo::ContentLoader> loader);
  void Close() { Host().SetActive(false); }
  /// Null in a scene that runs without the game.
  Halvo::ContentLoader* ContentLoader() const { return _contentLoader.Get(); }

  // ---- topics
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

  // ---- what fingers mean for the game. Cells are those of the thing that was touched.
  Event<Vec3> OnSoilSelected;
  Event<Vec3, std::string> OnPlantTapped;  // with its code
  Event<> OnClearSingleSelect;             // the ground
  Event<Vec3, const ProductionType*> OnProductionFurnitureSelected, OnOpenProductionWindow;
  Event<> OnBbsFurnitureSelected, OnOpenFishing;
  Event<std::string> OnGachaFurnitureSelected;
  Event<std::string, WeakRef<AreaAvatarView>> OnSelectExchangeNpc, OnSelectShopNpc, OnSelectGiveNpc, OnSelectSellNpc;
  Event<> OnHideAreaUI;                                               // something comes close
  Event<Vec3> OnWorkedPlantTapped, OnUpdateSelectedPlantInfoBalloon;  // while plants are looked after
  Event<> OnHideSelectedPlantInfoBalloon;
  Event<> OnCloseMenuUI, OnCloseInfoUI, OnEndShowPlantList, OnEndShowFurnitureList, OnEndShowFriendsList, OnEndPullUpUI;
  Event<bool> OnEditViewRaycast;  // whether the tools beside a piece take touches
  Event<> OnHideEditDescription;
  Event<std::string> OnEditFurniturePut;
  Event<CameraMove> OnMoveCamera;
  Event<std::string> RequestAvatarAction;  // the own avatar does something that others should see

  // ---- the worlds
  static Isometric::World InitWorld(int height, Vec3 offset);
  static void UpdateWorldSize(Isometric::World& world, int width = AreaConstant::MaxAreaWidth,
                              int depth = AreaConstant::MaxAreaDepth);
  Isometric::World& World() { return _world; }
  Isometric::World& SelectionWorld() { return _selectionWorld; }
  AreaGardenView& Garden() { return *_gardenView; }
  AreaGardenView& SelectionGarden() { return *_selectionGardenView; }
  const Isometric::Grid& Grid() const { return _world.Grid(); }
  /// Before an area is filled. It always has all its cells.
  void Prepare();
  /// After something has been put or taken away, so that avatars find their ways. From the first time on fingers count.
  void ConnectWorld();
  void ResetArea(bool isResetAvatar);

  // ---- its nodes, all at the origin
  Camera& MainCamera() const { return *_mainCamera; }
  Node& Background() const { return *_background; }      // grid lines, walls of light, marks and labels
  Node& ObjectsLayer() const { return *_objectsLayer; }  // furniture, plants and avatars of both worlds
  /// Where effects over everything in the area lie.
  int CanvasOrder() const;

  // ---- scenery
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

  // ---- the area that is shown
  std::string AreaId, OwnerUserCode;
  Halvo::Portal Portal;
  std::optional<Halvo::Portal> OtherPortal;
  OrderedMap<std::shared_ptr<AreaBridgeData>> BridgeDic;  // by the code of the furniture
  WeakRef<AreaAvatarView> SelfAvatarView;

  // ---- for developers
  bool IsAvatarRouteLinesActive() const { return _isAvatarRouteLinesActive; }
  void IsAvatarRouteLinesActive(bool on);
  CellPositionIndicatorBehaviour& CellPositionIndicator() const { return *_cellPositionIndicator; }
  bool IsCellPositionIndicatorActive() const { return _cellPositionIndicator->Host().Active(); }
  void IsCellPositionIndicatorActive(bool on) { _cellPositionIndicator->Host().SetActive(on); }

  void OnWake() override;
  /// What steps of scripts may call. The names stand in the scripts.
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
