#pragma once
// A garden with all that can stand in one, as players see it.
#include "game/area/objects/AreaGardenView.h"
#include "game/area/objects/FoundationBehaviour.h"
#include "game/area/objects/FurnitureBehaviour.h"
#include "game/area/objects/OuterAreaBehaviour.h"
#include "game/area/objects/SkyBehaviour.h"

namespace Gallery {

using namespace Halvo;

/// Fills the area from its layout. The pictures come from the content host that the client plays with.
class GardenShow final : public Component {
 public:
  void OnStart() override;
  void Describe(auto& field) {
    Component::Describe(field);
    field("ground", _ground);
    field("things", _things);
    field("behind", _behind);
    field("before", _before);
    field("scenery", _scenery);
    field("pieces", _pieces);
    field("night", _isNight, Optional);
    field("marked", _marked, Optional);
  }

 private:
  /// One thing, or a row of them.
  struct Piece {
    std::string Code;
    Vec3 At;
    Vec2 To{-1, -1};  // the other end of the row
    int Facing = 0, Level = 4;

    void Describe(auto& field) {
      field("code", Code);
      field("at", At);
      field("to", To, Optional);
      field("facing", Facing, Optional);
      field("level", Level, Optional);
    }
  };
  void Put(const Piece& piece, Vec3 cell);
  Task<> PutFurniture(FurnitureBehaviour& furniture, Vec3 cell);
  /// As if somebody moved this piece, and chose the plots.
  void Mark(FurnitureBehaviour& furniture, AreaConstant::ColorType color);

  WeakRef<Node> _ground, _things;
  WeakRef<OuterAreaBehaviour> _behind;
  WeakRef<ForegroundBehaviour> _before;
  std::string _scenery;  // the end of the codes
  std::vector<Piece> _pieces;
  bool _isNight = false;
  std::vector<std::string> _marked;  // the codes of a piece that fits, one that doesn't, and one where somebody works

  std::unique_ptr<ContentLoader> _loader;
  Isometric::World _world{Isometric::Grid({64, 32}, 2), 896, 96, 50};
  std::unique_ptr<AreaGardenView> _garden;
};

}  // namespace Gallery
