#pragma once
#include <span>

#include "engine/render/Camera.h"
#include "game/area/model/AreaTypes.h"

namespace Halvo {

/// Helpers for cells, directions, camera zoom and pictures of the area.
class AreaUtility {
 public:
  static Vec3 IsometricToDisplayUnit(Vec3 v);
  /// Returns the cell that a soil with its plant occupies: walkable, one unit high.
  static Isometric::Cell CellForPlant();
  /// Returns whether two columns are above the same cell and either overlap or start at the same height.
  static bool IsVolumeIntersected(Vec3 coordA, Vec3 coordB, float heightA, float heightB);
  /// Rotates the walls of a cell, given for an object facing FrontLeft, to another direction.
  static Isometric::Wall RotateWall(Isometric::Wall baseWall, Direction direction);

  /// Returns nullopt if the cell is outside the largest possible area. Use it for cells that the server sends.
  static std::optional<Vec3> PlaceAt(int32_t x, int32_t y, int32_t z);
  static Direction DirectionToward(Vec3 from, Vec3 to);
  static Direction DirectionToward(Coordinate from, Coordinate to) {
    return DirectionToward(from.ToVector3(), to.ToVector3());
  }
  static Coordinate InFrontOf(Coordinate coord, Direction direction);
  static int ManhattanDistance(Coordinate a, Coordinate b);
  static float ManhattanDistance(Vec3 a, Vec3 b);

  static float Mean(float a, float b);
  /// Returns the centre of the bounding box, or the origin if `list` is empty. Rounding halves to even.
  static Vec3 GetCenterOfBounding(std::span<const Vec3> list, bool round);
  static Coordinate GetCenterOfBounding(std::span<const Coordinate> list);

  // 0 at the closest zoom, 1 at the farthest.
  static float GetCameraNormalizedZoomRatio(const Camera& cam);
  static float GetCameraZoomRatio(const Camera& cam);          // ratio from 1 (closest) to 12.5 (farthest)
  static float GetCameraInvertedZoomRatio(const Camera& cam);  // ratio from 1 (farthest) to 12.5 (closest)

  /// Renders the whole garden as a picture for a saved design. Slow: takes longer than a frame.
  static TextureRef CaptureAreaDesign(Camera& camera);
  static Picture DrawAreaDesign(Camera& camera);  // like CaptureAreaDesign(), without creating a texture
  /// Copies the screen into `texture` after this frame. Leaves the texture unchanged if there is no picture.
  static Task<> CaptureAreaRawForLocalSave(TextureRef texture);
  /// Copies the centre of `raw` into the smaller `texture`.
  static void ClipAreaForLocalSave(const Texture& raw, Texture& texture);
};

}  // namespace Halvo
