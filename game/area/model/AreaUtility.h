#pragma once
#include <span>

#include "engine/render/Camera.h"
#include "game/area/model/AreaTypes.h"

namespace Halvo {

/// Reckons with cells, facings and the zoom of the area's camera, and takes pictures of the area.
class AreaUtility {
 public:
  static Vec3 IsometricToDisplayUnit(Vec3 v);
  /// What a plot and its plant stand on: free ground, one unit high.
  static Isometric::Cell CellForPlant();
  /// Whether two columns of these heights share some room, or begin at the same place.
  static bool IsVolumeIntersected(Vec3 coordA, Vec3 coordB, float heightA, float heightB);
  /// The sides of a cell drawn for FrontLeft, when its object looks elsewhere.
  static Isometric::Wall RotateWall(Isometric::Wall baseWall, Direction direction);

  /// None if no area reaches so far. Where somebody stands, others tell.
  static std::optional<Vec3> PlaceAt(int32_t x, int32_t y, int32_t z);
  static Direction DirectionToward(Vec3 from, Vec3 to);
  static Direction DirectionToward(Coordinate from, Coordinate to) {
    return DirectionToward(from.ToVector3(), to.ToVector3());
  }
  static Coordinate InFrontOf(Coordinate coord, Direction direction);
  static int ManhattanDistance(Coordinate a, Coordinate b);
  static float ManhattanDistance(Vec3 a, Vec3 b);

  static float Mean(float a, float b);
  /// Of the box around all of them; the origin if there are none. Rounded, halves go to the even neighbour.
  static Vec3 GetCenterOfBounding(std::span<const Vec3> list, bool round);
  static Coordinate GetCenterOfBounding(std::span<const Coordinate> list);

  // 0 or 1 at the closest zoom.
  static float GetCameraNormalizedZoomRatio(const Camera& cam);
  static float GetCameraZoomRatio(const Camera& cam);          // 1 to 12.5
  static float GetCameraInvertedZoomRatio(const Camera& cam);  // 12.5 to 1

  /// The whole garden, as designs are stored, which takes longer than a frame. The camera is as before afterwards.
  static TextureRef CaptureAreaDesign(Camera& camera);
  static Picture DrawAreaDesign(Camera& camera);  // the same, for who doesn't show it
  /// What the screen shows after this frame. The texture keeps what it had if there is no picture.
  static Task<> CaptureAreaRawForLocalSave(TextureRef texture);
  /// Fills the texture with the middle of a larger one.
  static void ClipAreaForLocalSave(const Texture& raw, Texture& texture);
};

}  // namespace Halvo
