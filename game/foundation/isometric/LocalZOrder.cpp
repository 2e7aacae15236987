#include "game/foundation/isometric/LocalZOrder.h"

#include <fmt/format.h>

#include "engine/base/Format.h"
#include "engine/base/Log.h"

namespace TobuKit::Isometric {

using namespace BitConvertUtility;

namespace {

uint32_t Limited(uint32_t part, uint32_t largest, const char* name) {
  if (part <= largest) return part;
  Engine::Log::Error(fmt::format("{} > {} (0x{:X})", name, largest, largest));
  return largest;
}

}  // namespace

uint32_t LocalZOrder::UpdateObjectLocalDepthPart(uint32_t depth, uint32_t value) {
  return value | Limited(depth, OBJECT_LOCAL_MAX, "objectLocalDepth") << OBJECT_LOCAL_BIT_SHIFT;
}
uint32_t LocalZOrder::UpdateObjectIdPart(uint32_t id, uint32_t value) {
  return value | Limited(id, OBJECT_ID_MAX, "objectId") << OBJECT_ID_BIT_SHIFT;
}
uint32_t LocalZOrder::UpdateCoordZPart(uint32_t height, uint32_t value) {
  return value | Limited(height, Z_MAX, "coordZ") << Z_BIT_SHIFT;
}

float LocalZOrder::UpdateObjectLocalDepthPart(uint32_t depth, float value) {
  return UIntToSIngle(UpdateObjectLocalDepthPart(depth, SingleToUInt32(value)));
}
float LocalZOrder::UpdateObjectIdPart(uint32_t id, float value) {
  return UIntToSIngle(UpdateObjectIdPart(id, SingleToUInt32(value)));
}
float LocalZOrder::UpdateCoordZPart(uint32_t height, float value) {
  return UIntToSIngle(UpdateCoordZPart(height, SingleToUInt32(value)));
}

uint32_t LocalZOrder::CalcAsUint(uint32_t coordZ, uint32_t objectId, uint32_t objectLocalDepth) {
  static const bool isRangeLogged = [] {
    Engine::Log::Info("LocalZOrder Max: " + Engine::Format::Shortest(LOCAL_Z_ORDER_MAX));
    Engine::Log::Info("LocalZOrder Min: " + Engine::Format::Shortest(LOCAL_Z_ORDER_MIN));
    return true;
  }();
  (void)isRangeLogged;
  return UpdateCoordZPart(coordZ, UpdateObjectIdPart(objectId, UpdateObjectLocalDepthPart(objectLocalDepth, 0u)));
}

float LocalZOrder::Calc(uint32_t coordZ, uint32_t objectId, uint32_t objectLocalDepth) {
  return UIntToSIngle(CalcAsUint(coordZ, objectId, objectLocalDepth));
}

}  // namespace TobuKit::Isometric
