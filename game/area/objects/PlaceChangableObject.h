#pragma once
#include <bitset>

#include "engine/render/Renderer.h"
#include "game/area/model/AreaObjectVolume.h"
#include "game/area/model/AreaTypes.h"
#include "game/foundation/isometric/IsometricWorld.h"

namespace Halvo {

/// Where the owner comes in, and where guests do.
inline constexpr const char *PORTAL = "furniture_portal_garden", *OTHER_PORTAL = "furniture_otherportal_garden";

/// How a thing looks while the player chooses among things or moves one.
enum class DisplayState { Normal, Selectable, Selected, CanNotPut };

/// A thing that stands on the grid of an area: furniture, a plot or a plant. It fills one or more cells, and its
/// pictures go where these are drawn. It is in the walkable world only while a layer has it there.
class IPlaceChangableObject : public Component {
 public:
  /// Where its layer has it. While a finger drags it, it is drawn elsewhere.
  Vec3 LogicalCoord;

  uint64_t Id() const { return _id; }
  const std::string& Code() const { return _code; }
  virtual CellType Kind() const = 0;
  bool IsSoilOrPlant() const { return Kind() != CellType::FurniturePart; }

  // ---- where it is drawn
  Vec3 LocalCoord() const { return _localCoord; }
  void SetLocalCoord(Vec3 coord);
  /// Their coordinates count from that of the thing.
  const std::vector<Isometric::CellRef>& Cells() const { return _cells; }
  Vec3 DisplayCoord(const Isometric::Cell& cell) const { return _localCoord + cell.Coord; }
  AreaObjectVolume Volume() const;
  /// Its pictures go to their places. What moved them ends.
  virtual void AdjustPosition() = 0;
  /// In the player's hand: nothing that stands in the garden covers it.
  void SetHeld(bool held);

  // ---- where it looks
  std::bitset<4> Directions{0b1111};  // the facings that it can have
  Halvo::Direction Direction() const { return _direction; }
  void SetDirection(Halvo::Direction direction);
  bool HasDirection(Halvo::Direction direction) const { return Directions[size_t(direction)]; }

  // ---- how it looks
  Halvo::DisplayState DisplayState() const { return _displayState; }
  void SetDisplayState(Halvo::DisplayState state);
  /// It leaps up a little.
  virtual void ApplySelectEffect() = 0;
  void Show() { Host().SetActive(true); }
  void Hide() { Host().SetActive(false); }
  /// With its node.
  void Destroy() { Host().Destroy(); }

 protected:
  void Initialize(uint64_t id, std::string code, const Isometric::Grid& grid);
  const Isometric::Grid& Grid() const { return *_grid; }
  /// What its picture on a cell covers. What is flat and on the ground never covers what stands beside it.
  void Sort(Visual& picture, Vec3 cell, InnerOrder innerOrder, bool isFlat = false) const;
  virtual void OnDirectionChanged() {}
  virtual void OnDisplayStateChanged() = 0;
  /// While the player rearranges the garden, what can be chosen looks calmer.
  static bool IsFurnishing();
  /// The node swells for a moment, and rises by so much. It begins at rest.
  static void PlayHop(Node& node, float size, float rise);
  void PlaySparkles(Vec3 place) const;  // beside its node

  std::vector<Isometric::CellRef> _cells;
  Halvo::Direction _direction = Halvo::Direction::FrontLeft;

 private:
  uint64_t _id = 0;
  std::string _code;
  const Isometric::Grid* _grid = nullptr;  // of the world, which outlives what stands in it
  Vec3 _localCoord;
  bool _isHeld = false;
  Halvo::DisplayState _displayState = Halvo::DisplayState::Normal;
};

/// What players furnish with: furniture and plots.
class IFurniture : public IPlaceChangableObject {
 public:
  /// Its front corner, from its node, for what is shown beside it.
  virtual Vec3 GetHandlePosition() const = 0;
};

}  // namespace Halvo
