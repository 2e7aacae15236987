#pragma once
#include "game/area/model/AreaEditOperationRestriction.h"
#include "game/area/objects/AreaGardenView.h"
#include "game/area/objects/AreaObjectGroup.h"

namespace Halvo {

class AreaBehaviour;

/// Moves one piece at a time while the player furnishes: a new one, one that stood there, or a plot with its plant.
///
/// What is picked up leaves the committed layer for the selection layer. When it is put down it comes back at its new
/// place, or, if it doesn't fit there, at the old one; a new piece that doesn't fit is gone. While a finger drags it,
/// it moves only on the screen; each lifted finger registers it where it is then.
class AreaObjectManipulator {
 public:
  enum class SelectType { NewItem, OtherItem, Continue };
  enum class MoveMode { XY, Z, Free };

  Event<> OnStartManipulation, OnFinishManipulation;
  Event<SelectType, WeakRef<IFurniture>> OnEditFurnitureSelected;
  Event<std::string> OnEditFurnitureRemoved;         // the code, once for each piece
  Event<std::string> OnEditFurnitureRollbackRemove;  // a new piece that fits nowhere
  Event<> OnEditFurnitureRollbackMove;
  ObservableValue<AreaEditOperationRestriction> Restriction;

  explicit AreaObjectManipulator(AreaBehaviour& area) : _area(area) {}

  void SetMoveMode(MoveMode mode) {
    _mode = mode;
    if (_target) CheckRestriction();  // where no copy fits, there are no arrows until the piece in hand has moved
  }
  MoveMode Mode() const { return _mode; }

  // ---- fingers: a cell, and the point of the world under the finger
  void OnPointerDownPut(Vec3 cell, Vec3 point, IFurniture& furniture);
  /// False if the piece in hand is somewhere else.
  bool OnPointerDown(Vec3 cell, Vec3 point);
  /// False if nothing is being dragged.
  bool OnPointerMove(Vec3 cell, Vec3 point);
  void OnPointerUp() { Register(); }
  /// Puts down what is in hand, and picks up what stands there. False if there is nothing.
  bool OnTap(Vec3 cell, Vec3 point);

  // ---- buttons
  void MoveSelectionBy(int x, int y, int z);
  /// Lets the camera follow what buttons move or copy.
  void KeepInView();
  void RotateSelection();
  void RemoveSelection();

  /// Puts down what is in hand. The edit goes on.
  void End();
  void FinishManipulation();
  /// The area is emptied, with what is in hand.
  void DiscardSelection();

  /// The cell of the piece in hand.
  std::optional<Vec3> CurrentCoord() const;
  IFurniture* CurrentFurniture() const;
  /// Whether the piece in hand has its room at this point of the world, also beside its picture.
  bool IsInBox(Vec3 point) const;
  bool CanPlaceCurrentTarget() const { return _target && CanPlace(); }

 private:
  /// How far a piece reaches from its cell.
  struct Reach {
    float MinX = 0, MaxX = 0, MinY = 0, MaxY = 0, Height = 0;
  };
  void Begin(std::unique_ptr<AreaObjectGroup> target, std::optional<AreaObjectPosture> before);
  void MoveTo(Vec3 coord);
  Vec3 ToLimitedCoord(Vec3 coord) const;
  void Measure();
  /// In the selection layer, where the piece is now.
  void Register();
  void Transfer(AreaGardenView& from, AreaGardenView& to, Vec3 coord);
  void Rollback();
  void Drop();

  bool CanPlace() const;
  void Show();
  void CheckRestriction();
  bool Holds(auto&& is) const { return std::ranges::any_of(_target->Members(), is); }
  bool IsGrowthObject() const;
  bool IsPortal(std::string_view code) const;

  AreaBehaviour& _area;
  MoveMode _mode = MoveMode::XY;
  bool _isManipulating = false, _isSwipingObject = false;
  std::unique_ptr<AreaObjectGroup> _target;  // null once it is put down
  std::optional<AreaObjectPosture> _before;  // where it stood; a new piece stood nowhere
  Reach _reach;
  Vec3 _coord;                      // of the target
  Vec3 _pointOrigin, _coordOrigin;  // of the last press
  Vec3 _coordDiff;                  // from the pressed cell to the target's
};

}  // namespace Halvo
