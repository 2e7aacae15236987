#pragma once
#include "game/area/model/AreaEditOperationRestriction.h"
#include "game/area/objects/AreaGardenView.h"
#include "game/area/objects/AreaObjectGroup.h"

namespace Halvo {

class AreaBehaviour;

/// Moves one object at a time in edit mode: new furniture, existing furniture, or a soil with its plant.
///
/// Picking an object up moves it from Garden() to SelectionGarden(). Putting it down moves it back, or returns it to
/// its old cell if it doesn't fit; a new object is destroyed then. A drag only moves the picture: the cells in
/// SelectionGarden() follow when the finger is lifted.
class AreaObjectManipulator {
 public:
  enum class SelectType { NewItem, OtherItem, Continue };
  enum class MoveMode { XY, Z, Free };

  Event<> OnStartManipulation, OnFinishManipulation;
  Event<SelectType, WeakRef<IFurniture>> OnEditFurnitureSelected;
  Event<std::string> OnEditFurnitureRemoved;         // emitted once for each furniture or soil, with its code
  Event<std::string> OnEditFurnitureRollbackRemove;  // emitted when a new object did not fit
  Event<> OnEditFurnitureRollbackMove;
  ObservableValue<AreaEditOperationRestriction> Restriction;
  /// Cells of furniture that could not be loaded. Nothing else can be placed there.
  std::vector<Vec3> ReservedCells;

  explicit AreaObjectManipulator(AreaBehaviour& area) : _area(area) {}

  void SetMoveMode(MoveMode mode) {
    _mode = mode;
    if (_target) CheckRestriction();  // in copy mode the arrows depend on whether a copy would fit
  }
  MoveMode Mode() const { return _mode; }

  // ---- Touches: a cell, and the world position of the finger
  void OnPointerDownPut(Vec3 cell, Vec3 point, IFurniture& furniture);
  /// Returns false if the selected object is not on this cell.
  bool OnPointerDown(Vec3 cell, Vec3 point);
  /// Returns false if nothing is being dragged.
  bool OnPointerMove(Vec3 cell, Vec3 point);
  void OnPointerUp() { Register(); }
  /// Puts the selected object down and picks up the one on this cell. Returns false if there is none.
  bool OnTap(Vec3 cell, Vec3 point);

  // ---- Buttons
  void MoveSelectionBy(int x, int y, int z);
  /// Moves the camera if the selected object is about to leave the screen.
  void KeepInView();
  void RotateSelection();
  void RemoveSelection();
  /// Puts the selected object down and selects a copy of it, which is placed `x` and `y` times its own size away.
  /// Returns false, without changing anything, if the copy doesn't fit there.
  bool CopySelection(int x, int y);

  /// Puts the selected object down without leaving edit mode.
  void End();
  void FinishManipulation();
  /// Drops all state, for an area that is being cleared.
  void DiscardSelection();

  /// Returns the cell of the selected object, or nullopt.
  std::optional<Vec3> CurrentCoord() const;
  IFurniture* CurrentFurniture() const;
  /// Returns whether this world position lies in the space above the cells of the selected object, even beside its
  /// picture.
  bool IsInBox(Vec3 point) const;
  bool CanPlaceCurrentTarget() const { return _target && CanPlace(*_target); }

 private:
  /// Extent of an object, relative to its cell.
  struct Extent {
    float MinX = 0, MaxX = 0, MinY = 0, MaxY = 0, Height = 0;
  };
  void Begin(std::unique_ptr<AreaObjectGroup> target, std::optional<AreaObjectPosture> before);
  void MoveTo(Vec3 coord);
  Vec3 ToLimitedCoord(Vec3 coord) const;
  void UpdateExtent();
  /// Moves the cells in SelectionGarden() to the object's current position.
  void Register();
  void Transfer(AreaGardenView& from, AreaGardenView& to, Vec3 coord);
  void Rollback();
  void DestroyTarget();

  bool CanPlace(const AreaObjectGroup& target) const;
  void Show();
  void CheckRestriction();
  bool HasMember(auto&& is) const { return std::ranges::any_of(_target->Members(), is); }
  bool IsGrowthObject() const;
  bool IsPortal(std::string_view code) const;

  AreaBehaviour& _area;
  MoveMode _mode = MoveMode::XY;
  bool _isManipulating = false, _isSwipingObject = false;
  std::unique_ptr<AreaObjectGroup> _target;  // selected object, or null
  std::optional<AreaObjectPosture> _before;  // former cell and direction; nullopt for a new object
  Extent _extent;
  Vec3 _coord;                      // cell of `_target`
  Vec3 _pointOrigin, _coordOrigin;  // touched position, and cell of the object, at the last press
  Vec3 _coordDiff;                  // offset from the pressed cell to that of `_target`
};

}  // namespace Halvo
