#pragma once
// Small value types of areas: cell types, portals, postures, edit operations and object ids.
#include "game/core/records/Coordinate.h"

namespace Halvo {

using Isometric::InnerOrder;

enum class CellType { Empty, Soil, Plant, FurniturePart };
enum class AreaObjectType { Empty, Plant, Soil, Furniture };  // The order differs from CellType.

/// Cell where avatars enter the area, and the direction they then face.
struct Portal {
  int32_t X = 0, Y = 0, Z = 0;
  Halvo::Direction Direction = Halvo::Direction::FrontLeft;

  Vec3 ToVector3() const { return {float(X), float(Y), float(Z)}; }
};

/// Cell and direction of an object.
struct AreaObjectPosture {
  Vec3 Coord;
  Halvo::Direction Direction = Halvo::Direction::FrontLeft;
};

enum class EditOperationType { Noop, Add, Remove, Change };

/// Change that the player made to one object in edit mode.
struct EditOperation {
  EditOperationType OperationType = EditOperationType::Noop;
  std::optional<AreaObjectPosture> Current;  // posture after the change; nullopt if the object was removed

  static EditOperation CreateNoopOperation(AreaObjectPosture current) { return {EditOperationType::Noop, current}; }
  static EditOperation CreateAddOperation(AreaObjectPosture current) { return {EditOperationType::Add, current}; }
  static EditOperation CreateRemoveOperation() { return {EditOperationType::Remove, {}}; }
  static EditOperation CreateChangeOperation(AreaObjectPosture next) { return {EditOperationType::Change, next}; }
};

/// Generates unique object ids, starting at 1.
struct UniqueId {
  static constexpr uint64_t NONE = ~uint64_t(0);

  static uint64_t Next() {
    if (++_last == NONE) _last = 0;
    return _last;
  }

 private:
  static inline uint64_t _last = 0;
};

}  // namespace Halvo
