#include "game/area/model/AreaUtility.h"

#include "game/area/model/AreaConstant.h"
#include "game/foundation/isometric/IsometricGrid.h"

namespace Halvo {

Vec3 AreaUtility::IsometricToDisplayUnit(Vec3 v) {
  constexpr Vec2 HALF{AreaConstant::IsometricGridSize.x / 2, AreaConstant::IsometricGridSize.y / 2};
  return {(v.x - v.y) * HALF.x, -(v.x + v.y) * HALF.y, v.z};
}

Isometric::Cell AreaUtility::CellForPlant() { return {.Height = AreaConstant::PlantHeight, .Walkable = true}; }

bool AreaUtility::IsVolumeIntersected(Vec3 coordA, Vec3 coordB, float heightA, float heightB) {
  using Isometric::Approximately;
  if (!Approximately(coordA.x, coordB.x) || !Approximately(coordA.y, coordB.y)) return false;
  return (coordA.z < coordB.z + heightB && coordB.z < coordA.z + heightA) || Approximately(coordA.z, coordB.z);
}

Isometric::Wall AreaUtility::RotateWall(Isometric::Wall base, Direction direction) {
  switch (direction) {
    case Direction::FrontRight: return {base.West, base.South, base.East, base.North};
    case Direction::BackRight: return {base.North, base.West, base.South, base.East};
    case Direction::BackLeft: return {base.East, base.North, base.West, base.South};
    default: return base;
  }
}

std::optional<Vec3> AreaUtility::PlaceAt(int32_t x, int32_t y, int32_t z) {
  const auto isWithin = [](int32_t value, uint32_t end) { return value >= 0 && uint32_t(value) < end; };
  const bool isPlace = isWithin(x, AreaConstant::MaxAreaWidth) && isWithin(y, AreaConstant::MaxAreaDepth) &&
                       isWithin(z, AreaConstant::MaxAreaHeight + 1);
  return isPlace ? std::optional(Coordinate(x, y, z).ToVector3()) : std::nullopt;
}

Direction AreaUtility::DirectionToward(Vec3 from, Vec3 to) {
  const float degrees = std::atan2(to.y - from.y, to.x - from.x) * 57.29578f;
  if (degrees > -135 && degrees < -45) return Direction::BackRight;
  if (degrees >= -45 && degrees < 45) return Direction::FrontRight;
  return degrees >= 45 && degrees <= 135 ? Direction::FrontLeft : Direction::BackLeft;
}

Coordinate AreaUtility::InFrontOf(Coordinate coord, Direction direction) {
  switch (direction) {
    case Direction::FrontLeft: ++coord.Y; break;
    case Direction::FrontRight: ++coord.X; break;
    case Direction::BackRight: --coord.Y; break;
    case Direction::BackLeft: --coord.X; break;
  }
  return coord;
}

int AreaUtility::ManhattanDistance(Coordinate a, Coordinate b) {
  return std::abs(a.X - b.X) + std::abs(a.Y - b.Y) + std::abs(a.Z - b.Z);
}
float AreaUtility::ManhattanDistance(Vec3 a, Vec3 b) {
  return std::abs(a.x - b.x) + std::abs(a.y - b.y) + std::abs(a.z - b.z);
}

float AreaUtility::Mean(float a, float b) { return std::abs(a - b) * 0.5f + std::min(a, b); }

Vec3 AreaUtility::GetCenterOfBounding(std::span<const Vec3> list, bool round) {
  if (list.empty()) return {};
  Vec3 min = list.front(), max = min;
  for (const Vec3 v : list) {
    min = {std::min(min.x, v.x), std::min(min.y, v.y), std::min(min.z, v.z)};
    max = {std::max(max.x, v.x), std::max(max.y, v.y), std::max(max.z, v.z)};
  }
  const Vec3 centre(Mean(min.x, max.x), Mean(min.y, max.y), Mean(min.z, max.z));
  return round ? Vec3(std::nearbyint(centre.x), std::nearbyint(centre.y), std::nearbyint(centre.z)) : centre;
}
Coordinate AreaUtility::GetCenterOfBounding(std::span<const Coordinate> list) {
  std::vector<Vec3> points;
  for (const Coordinate coord : list) points.push_back(coord.ToVector3());
  return Coordinate::From(GetCenterOfBounding(points, true));
}

float AreaUtility::GetCameraNormalizedZoomRatio(const Camera& cam) {
  return (cam.HalfHeight - AreaConstant::MinZoom) / (AreaConstant::MaxZoom - AreaConstant::MinZoom);
}
float AreaUtility::GetCameraZoomRatio(const Camera& cam) { return cam.HalfHeight / AreaConstant::MinZoom; }
float AreaUtility::GetCameraInvertedZoomRatio(const Camera& cam) {
  return (AreaConstant::MaxZoom / AreaConstant::MinZoom - 1) * (1 - GetCameraNormalizedZoomRatio(cam)) + 1;
}

TextureRef AreaUtility::CaptureAreaDesign(Camera& camera) { return Texture::From(DrawAreaDesign(camera)); }

Picture AreaUtility::DrawAreaDesign(Camera& camera) {
  const float zoom = std::exchange(camera.HalfHeight, 2000);
  const Vec3 position = camera.Host().WorldPosition();
  camera.Host().SetWorldPosition({0, -450});
  Picture picture = camera.Render(1705, 640);
  camera.HalfHeight = zoom;
  camera.Host().SetWorldPosition(position);
  return picture;
}

Task<> AreaUtility::CaptureAreaRawForLocalSave(TextureRef texture) {
  const Picture picture = co_await CaptureScreen();
  if (picture.Width > 0) texture->Set(picture);
}

void AreaUtility::ClipAreaForLocalSave(const Texture& raw, Texture& texture) {
  const int x = (raw.Width() - texture.Width()) / 2, y = (raw.Height() - texture.Height()) / 2;
  texture.Set(raw.Read().Crop(x, y, texture.Width(), texture.Height()));
}

}  // namespace Halvo
