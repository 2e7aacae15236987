#pragma once
#include <array>
#include <bitset>

#include "engine/async/Task.h"
#include "game/area/model/AreaTypes.h"
#include "game/core/names/EnumType.h"

namespace Halvo {

class ContentLoader;

/// Cells and functions of a kind of furniture, read from the member "properties" of its description on the content
/// host. Shared by all pieces with the same code.
///
///   {"properties": {"direction": [1, 1, 0, 0], "mirrored": false, "production": {"type": "cooking"},
///                   "parts": [{"wall": [1, 1, 1, 1], "coordinate": {"x": 0, "y": 0}, "height": 40, "walk": false,
///                              "sit": true, "sitDirection": 0, "standDirection": 0, "attach": false}]},
///    "mc0.p0.front": {"x": -64, "y": -60, "width": 128, "height": 100, "offsetX": 0, "offsetY": 0}}
struct FurnitureMetadata {
  /// One cell of furniture that faces FrontLeft. "wall" lists the blocked sides: south, east, north, west.
  struct PartProperty {
    std::optional<Direction> StandDirection, SitDirection;  // directions of avatars that stand or sit there
    bool Sittable = false;
    Isometric::Wall Wall;
    Coordinate Coord;  // cell relative to the furniture's own cell
    bool Walkable = false, Attachable = false;
    int32_t Height = 0;

    PartProperty() = default;
    explicit PartProperty(const Json& part);
  };

  struct FurnitureProperties {
    std::vector<PartProperty> Parts;
    std::bitset<4> Directions;  // directions that the furniture can face
    bool Mirrored = false;      // FrontRight, BackRight and BackLeft reuse the pictures of FrontLeft, flipped
    const Halvo::ProductionType* ProductionType = nullptr;  // null unless players can cook or craft here
    bool IsProduction() const { return ProductionType != nullptr; }
  } Properties;

  FurnitureMetadata() = default;
  /// Throws JsonError if a required member is missing or invalid.
  explicit FurnitureMetadata(const Json& document);
};

/// Layers of all pictures of a kind of furniture, by direction and part. They are the members
/// "mc{direction}.p{part}.front" and ".back" of the same document, and the atlas has sprites of these names.
struct FurnitureImageMetadata {
  struct PartImageMetadata {
    float X = 0, Y = 0;              // upper left corner of the picture, right of and below the centre of the cell
    float Width = 0, Height = 0;     // size of the picture in the texture
    float OffsetX = 0, OffsetY = 0;  // upper left corner of the picture in the texture
    InnerOrder Order = InnerOrder::Front;
    std::string Key;  // name of the sprite, for example "mc0.p0.front"
  };
  using Layers = std::vector<PartImageMetadata>;

  std::array<std::vector<Layers>, 4> ImageMetadata;  // layers by direction, then by part

  FurnitureImageMetadata() = default;
  FurnitureImageMetadata(const Json& document, size_t parts);
  /// Returns the common prefix of the keys of a part's layers, for example "mc0.p0.".
  static std::string KeyFor(Direction direction, size_t part);
};

/// Complete description of a kind of furniture.
struct FurnitureDescription {
  std::shared_ptr<const FurnitureMetadata> Meta;
  std::shared_ptr<const FurnitureImageMetadata> ImageMeta;

  /// Parses each description only once. Throws if it is missing or invalid.
  static Task<FurnitureDescription> Load(ContentLoader& loader, std::string code);
  /// Returns the description of an invisible obstacle that blocks one cell.
  static const FurnitureDescription& Transparent();
};

/// Furniture or soil that the next touch places in the garden. Soil has no description.
struct FurniturePrepareData {
  uint64_t Id = 0;
  std::string Code;
  Halvo::Direction Direction = Halvo::Direction::FrontLeft;
  FurnitureDescription Description;
};

}  // namespace Halvo
