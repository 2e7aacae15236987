#pragma once
#include "engine/render/Camera.h"
#include "game/area/model/AreaConstant.h"
#include "game/area/model/AreaTypes.h"
#include "game/content/ContentLoader.h"
#include "game/core/records/Fields.h"
#include "game/foundation/isometric/World.h"
#include "game/framework/BaseView.h"

namespace Halvo {

/// What the player sees of an area: its camera, two worlds of cells, and all that stands in them. The committed world is
/// what the area holds; the selection world has only what is being moved. One topic after the other has its own class
/// beside this one, which holds them and what they share.
///
/// It sends nothing to the server. What a finger does leaves it as an event.
class AreaBehaviour final : public BaseView {
 public:
  AreaBehaviour();
  /// The one of the open area scene, or null.
  static AreaBehaviour* Instance() { return _instance.Get(); }

  void Initialize(const std::string& sceneName, Ref<Halvo::ContentLoader> loader);
  void Close() { Host().SetActive(false); }
  /// Null in a scene that runs without the game.
  Halvo::ContentLoader* ContentLoader() const { return _contentLoader.Get(); }

  // ---- the worlds
  static Isometric::World InitWorld(int height, Vec3 offset);
  static void UpdateWorldSize(Isometric::World& world, int width = AreaConstant::MaxAreaWidth,
                              int depth = AreaConstant::MaxAreaDepth);
  Isometric::World& World() { return _world; }
  Isometric::World& SelectionWorld() { return _selectionWorld; }
  const Isometric::Grid& Grid() const { return _world.Grid(); }

  // ---- its nodes, all at the origin
  Camera& Eye() const { return *_mainCamera; }
  Node& Background() const { return *_background; }    // grid lines, walls of light, marks and labels
  Node& SoilLayer() const { return *_soilLayer; }      // plots of both worlds
  Node& ObjectsLayer() const { return *_objectsLayer; }  // furniture, plants and avatars of both worlds
  Node& OuterAreaLayer() const { return *_outerAreaLayer; }

  // ---- the area that is shown
  std::string AreaId, OwnerUserCode;
  Halvo::Portal Portal;
  std::optional<Halvo::Portal> OtherPortal;

  void OnWake() override;
  void Describe(auto& field) {
    BaseView::Describe(field);
    FIELDS(field, _mainCamera, _background, _soilLayer, _objectsLayer, _outerAreaLayer);
  }

 private:
  static inline Ref<AreaBehaviour> _instance;
  Ref<Halvo::ContentLoader> _contentLoader;
  Ref<Camera> _mainCamera;
  Ref<Node> _background, _soilLayer, _objectsLayer, _outerAreaLayer;
  Isometric::World _world, _selectionWorld;
};

}  // namespace Halvo
