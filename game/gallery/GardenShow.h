#pragma once
// Gallery page with a garden that contains every kind of object.
#include "game/area/objects/AreaGardenView.h"
#include "game/area/objects/FoundationBehaviour.h"
#include "game/area/objects/FurnitureBehaviour.h"
#include "game/area/objects/OuterAreaBehaviour.h"
#include "game/area/objects/SkyBehaviour.h"

namespace Gallery {

using namespace Halvo;

/// Fills an area from the page's layout. Pictures come from the client's content host.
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
  /// One object, or a row of equal ones.
  struct Piece {
    std::string Code;
    Vec3 At;
    Vec2 To{-1, -1};  // other end of the row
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
  /// Marks a piece of furniture as if it were being moved, and plots as if they were selected.
  void Mark(FurnitureBehaviour& furniture, AreaConstant::ColorType color);

  WeakRef<Node> _ground, _things;
  WeakRef<OuterAreaBehaviour> _behind;
  WeakRef<ForegroundBehaviour> _before;
  std::string _scenery;  // last part of the scenery's codes
  std::vector<Piece> _pieces;
  bool _isNight = false;
  std::vector<std::string> _marked;  // codes of a piece that fits, one that doesn't fit, and one in use

  std::unique_ptr<ContentLoader> _loader;
  Isometric::World _world{Isometric::Grid({64, 32}, 2), 896, 96, 50};
  std::unique_ptr<AreaGardenView> _garden;
};

}  // namespace Gallery
