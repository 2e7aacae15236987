#pragma once
// The small values of an area: what stands there, where, and what was done to it.
#include "game/core/records/Coordinate.h"

namespace Halvo {

using Isometric::InnerOrder;

enum class CellType { Empty, Soil, Plant, FurniturePart };
enum class AreaObjectType { Empty, Plant, Soil, Furniture };  // in another order

/// Where avatars come in, and which way they look then.
struct Portal {
  int32_t X = 0, Y = 0, Z = 0;
  Halvo::Direction Direction = Halvo::Direction::FrontLeft;

  Vec3 ToVector3() const { return {float(X), float(Y), float(Z)}; }
};

/// Where an object stands, and which way it looks.
struct AreaObjectPosture {
  Vec3 Coord;
  Halvo::Direction Direction = Halvo::Direction::FrontLeft;
};

enum class EditOperationType { Noop, Add, Remove, Change };

/// What the player did to one object while furnishing.
struct EditOperation {
  EditOperationType OperationType = EditOperationType::Noop;
  std::optional<AreaObjectPosture> Current;  // after it; none if the object was removed

  static EditOperation CreateNoopOperation(AreaObjectPosture current) { return {EditOperationType::Noop, current}; }
  static EditOperation CreateAddOperation(AreaObjectPosture current) { return {EditOperationType::Add, current}; }
  static EditOperation CreateRemoveOperation() { return {EditOperationType::Remove, {}}; }
  static EditOperation CreateChangeOperation(AreaObjectPosture next) { return {EditOperationType::Change, next}; }
};

/// Numbers for objects, from 1. None comes twice in a run.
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
