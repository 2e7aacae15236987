#pragma once
#include <bit>
#include <cstdint>

namespace TobuKit::Isometric {

namespace BitConvertUtility {
constexpr float UIntToSIngle(uint32_t bits) { return std::bit_cast<float>(bits); }
constexpr uint32_t SingleToUInt32(float value) { return std::bit_cast<uint32_t>(value); }
}  // namespace BitConvertUtility

namespace LocalZOrderUtility {
/// Returns the largest number with `bitWidth` bits.
constexpr uint32_t BinMax(int bitWidth) { return (1u << (bitWidth & 31)) - 1; }
}  // namespace LocalZOrderUtility

/// Packs a height, an object id and a depth within the object into a float that sorts in this order. The garden doesn't
/// use it; it sorts by AreaObjectSorting.
///
/// Most of these floats are subnormal, so the processor must not flush them to zero.
class LocalZOrder {
 public:
  static constexpr int OFFSET_BIT_WIDTH = 4, OBJECT_LOCAL_BIT_WIDTH = 7, OBJECT_ID_BIT_WIDTH = 3, Z_BIT_WIDTH = 11;
  static constexpr int OBJECT_LOCAL_BIT_SHIFT = OFFSET_BIT_WIDTH;
  static constexpr int OBJECT_ID_BIT_SHIFT = OBJECT_LOCAL_BIT_SHIFT + OBJECT_LOCAL_BIT_WIDTH;
  static constexpr int Z_BIT_SHIFT = OBJECT_ID_BIT_SHIFT + OBJECT_ID_BIT_WIDTH;
  static constexpr uint32_t OBJECT_LOCAL_MAX = LocalZOrderUtility::BinMax(OBJECT_LOCAL_BIT_WIDTH);
  static constexpr uint32_t OBJECT_ID_MAX = LocalZOrderUtility::BinMax(OBJECT_ID_BIT_WIDTH);
  static constexpr uint32_t Z_MAX = LocalZOrderUtility::BinMax(Z_BIT_WIDTH);
  static constexpr float LOCAL_Z_ORDER_MAX = BitConvertUtility::UIntToSIngle(
      Z_MAX << Z_BIT_SHIFT | OBJECT_ID_MAX << OBJECT_ID_BIT_SHIFT | OBJECT_LOCAL_MAX << OBJECT_LOCAL_BIT_SHIFT);
  static constexpr float LOCAL_Z_ORDER_MIN = 0;

  /// Parts that are too large are limited, and an error is logged.
  static float Calc(uint32_t coordZ, uint32_t objectId, uint32_t objectLocalDepth);
  static uint32_t CalcAsUint(uint32_t coordZ, uint32_t objectId, uint32_t objectLocalDepth);

  // Set one part, which must still be 0.
  static uint32_t UpdateObjectLocalDepthPart(uint32_t depth, uint32_t value);
  static uint32_t UpdateObjectIdPart(uint32_t id, uint32_t value);
  static uint32_t UpdateCoordZPart(uint32_t height, uint32_t value);
  static float UpdateObjectLocalDepthPart(uint32_t depth, float value);
  static float UpdateObjectIdPart(uint32_t id, float value);
  static float UpdateCoordZPart(uint32_t height, float value);
};

}  // namespace TobuKit::Isometric
