#pragma once
#include <array>

#include "engine/base/Geometry.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Sizes, colours and camera limits of areas. Heights are in units of an area's z axis.
struct AreaConstant {
  static constexpr float AvatarHeight = 96, AvatarMaxJump = 50;
  static constexpr uint32_t MaxAreaWidth = 28, MaxAreaDepth = 28, MaxAreaHeight = 896;
  static constexpr float MaxAreaWidthF = MaxAreaWidth, MaxAreaDepthF = MaxAreaDepth, MaxAreaHeightF = MaxAreaHeight;
  static constexpr float PixelRatio = 2;  // world units per unit of a cell's size
  static constexpr int LightPillarHeight = 800;
  static constexpr int MaxAvatar = 8;
  static constexpr Vec2 IsometricGridSize{64, 32};
  static constexpr float PlantHeight = 1;  // height of the cell that a soil or plant fills
  static constexpr int PlantMaxLevel = 4, PlantMinLevel = 1;
  static constexpr Vec2 Pivot{0, 1};

  // World positions. The scenery reaches 96 cells to the left and right.
  static inline const Vec3 IsometricCellUnitWidthVector{64, -32}, IsometricCellUnitDepthVector{-64, -32};
  static inline const Vec3 OuterAreaOriginVector, ForegroundOriginVector, SkyOriginVector;
  static inline const Vec3 OuterAreaLeftOuterEdgeVector{-64 * 96, -32 * 96},
      OuterAreaRightOuterEdgeVector{64 * 96, -32 * 96};
  static inline const Vec3 SkyLeftEdgeVector{-64 * 96, -32 * 96}, SkyRightEdgeVector{64 * 96, -32 * 96};
  static inline const Vec3 SkyHeightVector{0, 5332};

  // Colours of markers in edit mode
  enum class ColorType { Normal, Error, Info, InfoFloor };
  static constexpr Colour FurnituerSelectedGroundColor{1, 1, 1, 0.5f};
  static constexpr Colour FurnitureCanNotPutGroundColor{1, 0, 0, 0.25f};
  static constexpr Colour ObjectTopCellErrorRed{1, 0, 0, 0.45f};
  using LightWallColors = std::array<Colour, 2>;  // colours at the top and at the bottom
  static constexpr LightWallColors LightWallNormalColors{Colour{1, 1, 1, 0.3f}, Colour{0.8f, 0.8f, 0.8f, 0.6f}};
  static constexpr LightWallColors LightWallNormalHardColors{Colour{1, 1, 1, 0.12f}, Colour{0.8f, 0.8f, 0.8f, 0.45f}};
  static constexpr LightWallColors LightWallErrorColors{Colour{1, 0, 0, 0.16f}, Colour{0.8f, 0, 0, 0.5f}};
  static constexpr LightWallColors LightWallErrorHardColors{Colour{1, 0, 0, 0.28f}, Colour{1, 0, 0, 0.5f}};

  // Avatar movement
  static constexpr float MoveSpeedWalk = 240, MoveSpeedRun = 440;
  static constexpr float MoveRatio = IsometricGridSize.y / IsometricGridSize.x;
  static constexpr float MovementEpsilon = 0.001f;

  // Camera. Its zoom is half the visible height, so smaller values are closer.
  static inline const Vec3 InitialCamraPosition{0, -700};
  static constexpr float InitialFirstZoom = 1780, InitialZoom = 383;
  static constexpr float MinZoom = 200, MaxZoom = 2500;
  static constexpr float SymbolZoomIn = 215, SymbolZoomOut = 295;  // zooms for close-ups
  static constexpr float ZoomThreshold = 50, CameraZoomBound = 50;
  static constexpr float MovableCameraPositionMinXAtMaxZoom = 0, MovableCameraPositionMaxXAtMaxZoom = 0,
                         MovableCameraPositionMinYAtMaxZoom = -700, MovableCameraPositionMaxYAtMaxZoom = -700;
  static constexpr float MovableCameraPositionMinXAtMinZoom = -3350, MovableCameraPositionMaxXAtMinZoom = 3550,
                         MovableCameraPositionMinYAtMinZoom = -3000, MovableCameraPositionMaxYAtMinZoom = 1600;
  static constexpr float CameraPositionBound = 150;  // how far a drag may pull the camera beyond its limits
  static constexpr float MovableCameraPositionMinXRange =
      MovableCameraPositionMinXAtMaxZoom - MovableCameraPositionMinXAtMinZoom;
  static constexpr float MovableCameraPositionMaxXRange =
      MovableCameraPositionMaxXAtMinZoom - MovableCameraPositionMaxXAtMaxZoom;
  static constexpr float MovableCameraPositionMinYRange =
      MovableCameraPositionMinYAtMaxZoom - MovableCameraPositionMinYAtMinZoom;
  static constexpr float MovableCameraPositionMaxYRange =
      MovableCameraPositionMaxYAtMinZoom - MovableCameraPositionMaxYAtMaxZoom;
};

}  // namespace Halvo
