#pragma once
#include "engine/base/Geometry.h"
#include "engine/base/Random.h"
#include "game/core/Halvo.h"

/// Directions in the water, in degrees counterclockwise from the right.
namespace Halvo::Headings {

constexpr float DEGREES = 57.29577951308232f;

/// Returns the heading as a value from 0 to below 360.
inline float Normalize(float heading) { return heading - 360 * std::floor(heading / 360); }
inline float Between(Vec2 from, Vec2 to) { return Normalize(std::atan2(to.y - from.y, to.x - from.x) * DEGREES); }
inline Vec2 ToVector(float heading) { return {std::cos(heading / DEGREES), std::sin(heading / DEGREES)}; }
/// Returns the turn between two headings: up to 180 to the left, above that to the right.
inline float Turn(float from, float to) { return Normalize(to - from); }

inline float Random(float least, float most) { return least + (most - least) * Engine::Random::Fraction(); }

}  // namespace Halvo::Headings
