#pragma once
#include <bitset>

#include "engine/render/Renderer.h"
#include "game/area/model/AreaObjectVolume.h"
#include "game/area/model/AreaTypes.h"
#include "game/foundation/isometric/IsometricWorld.h"

namespace Halvo {

/// Codes of the entrances for the garden's owner and for visitors.
inline constexpr const char *PORTAL = "furniture_portal_garden", *OTHER_PORTAL = "furniture_otherportal_garden";

/// Highlight of an object while the player selects or moves objects.
enum class DisplayState { Normal, Selectable, Selected, CanNotPut };

/// Base of all objects on the grid of an area: furniture, soils and plants. An object covers one or more cells. Its
/// cells only block avatars while an AreaGardenView contains it.
class IPlaceChangableObject : public Component {
 public:
  /// Cell of the object in its AreaGardenView. While the object is dragged, it is drawn at LocalCoord() instead.
  Vec3 LogicalCoord;

  uint64_t Id() const { return _id; }
  const std::string& Code() const { return _code; }
  virtual CellType Kind() const = 0;
  bool IsSoilOrPlant() const { return Kind() != CellType::FurniturePart; }

  // ---- Position
  Vec3 LocalCoord() const { return _localCoord; }
  void SetLocalCoord(Vec3 coord);
  /// Cells relative to the object's own cell.
  const std::vector<Isometric::CellRef>& Cells() const { return _cells; }
  Vec3 DisplayCoord(const Isometric::Cell& cell) const { return _localCoord + cell.Coord; }
  AreaObjectVolume Volume() const;
  /// Moves the sprites to their places and cancels running animations of the object.
  virtual void AdjustPosition() = 0;
  /// Draws the object in front of everything in the garden while the player drags it.
  void SetHeld(bool held);

  // ---- Direction
  std::bitset<4> Directions{0b1111};  // directions that the object can face
  Halvo::Direction Direction() const { return _direction; }
  void SetDirection(Halvo::Direction direction);
  bool HasDirection(Halvo::Direction direction) const { return Directions[size_t(direction)]; }

  // ---- Appearance
  Halvo::DisplayState DisplayState() const { return _displayState; }
  void SetDisplayState(Halvo::DisplayState state);
  /// Plays the short hop for a selected object.
  virtual void ApplySelectEffect() = 0;
  void Show() { Host().SetActive(true); }
  void Hide() { Host().SetActive(false); }
  /// Destroys the node of the object.
  void Destroy() { Host().Destroy(); }

 protected:
  void Initialize(uint64_t id, std::string code, const Isometric::Grid& grid);
  const Isometric::Grid& Grid() const { return *_grid; }
  /// Sets layer and order of a sprite on this cell. Flat sprites on the ground (`isFlat`) are drawn below everything
  /// that stands.
  void Sort(Visual& picture, Vec3 cell, InnerOrder innerOrder, bool isFlat = false) const;
  virtual void OnDirectionChanged() {}
  virtual void OnDisplayStateChanged() = 0;
  /// Returns whether the player is in edit mode, where selectable objects are highlighted less.
  static bool IsFurnishing();
  /// Scales the node up to `size`, lifts it by `rise` units, and lets it return. The node must be at rest.
  static void PlayHop(Node& node, float size, float rise);
  void PlaySparkles(Vec3 place) const;  // `place` is relative to the object's node

  std::vector<Isometric::CellRef> _cells;
  Halvo::Direction _direction = Halvo::Direction::FrontLeft;

 private:
  uint64_t _id = 0;
  std::string _code;
  const Isometric::Grid* _grid = nullptr;  // grid of the Isometric::World, which outlives its objects
  Vec3 _localCoord;
  bool _isHeld = false;
  Halvo::DisplayState _displayState = Halvo::DisplayState::Normal;
};

/// Objects that players can place in edit mode: furniture and soils.
class IFurniture : public IPlaceChangableObject {
 public:
  /// Returns the front corner of the object, relative to its node. Edit handles are placed there.
  virtual Vec3 GetHandlePosition() const = 0;
};

}  // namespace Halvo
