#pragma once
#include <array>
#include <bitset>

#include "engine/async/Task.h"
#include "game/area/model/AreaTypes.h"
#include "game/core/names/EnumType.h"

namespace Halvo {

class ContentLoader;

/// What a piece of furniture is: which cells it fills and what can be done with it. From the member "properties" of its
/// description on the content host. All pieces of a code share one.
///
///   {"properties": {"direction": [1, 1, 0, 0], "mirrored": false, "production": {"type": "cooking"},
///                   "parts": [{"wall": [1, 1, 1, 1], "coordinate": {"x": 0, "y": 0}, "height": 40, "walk": false,
///                              "sit": true, "sitDirection": 0, "standDirection": 0, "attach": false}]},
///    "mc0.p0.front": {"x": -64, "y": -60, "width": 128, "height": 100, "offsetX": 0, "offsetY": 0}}
struct FurnitureMetadata {
  /// One cell, as it is when the furniture looks to the front left. Sides with a wall: south, east, north, west.
  struct PartProperty {
    std::optional<Direction> StandDirection, SitDirection;  // whoever stands or sits there looks that way
    bool Sittable = false;
    Isometric::Wall Wall;
    Coordinate Coord;  // from the furniture's own cell
    bool Walkable = false, Attachable = false;
    int32_t Height = 0;

    PartProperty() = default;
    explicit PartProperty(const Json& part);
  };

  struct FurnitureProperties {
    std::vector<PartProperty> Parts;
    std::bitset<4> Directions;  // the facings that it can have
    bool Mirrored = false;      // all other facings show the pictures of the front left, flipped
    const Halvo::ProductionType* ProductionType = nullptr;  // what it makes
    bool IsProduction() const { return ProductionType != nullptr; }
  } Properties;

  FurnitureMetadata() = default;
  /// Throws a JsonError if something is missing or makes no sense.
  explicit FurnitureMetadata(const Json& document);
};

/// The pictures of a piece of furniture: for each facing and each of its parts the layers that draw it. They are the
/// other members of the same document, "mc{facing}.p{part}.front" or ".back", and sprites of these names in its atlas.
struct FurnitureImageMetadata {
  struct PartImageMetadata {
    float X = 0, Y = 0;              // of the upper left corner, to the right and down from the middle of the cell
    float Width = 0, Height = 0;     // in the picture
    float OffsetX = 0, OffsetY = 0;  // its upper left corner there
    InnerOrder Order = InnerOrder::Front;
    std::string Key;  // "mc0.p0.front"
  };
  using Layers = std::vector<PartImageMetadata>;

  std::array<std::vector<Layers>, 4> ImageMetadata;  // by facing, then by part

  FurnitureImageMetadata() = default;
  FurnitureImageMetadata(const Json& document, size_t parts);
  /// The first words of the keys of a part's layers: "mc0.p0.".
  static std::string KeyFor(Direction direction, size_t part);
};

/// Both halves of a description.
struct FurnitureDescription {
  std::shared_ptr<const FurnitureMetadata> Meta;
  std::shared_ptr<const FurnitureImageMetadata> ImageMeta;

  /// Read once for each code. A fault in it throws.
  static Task<FurnitureDescription> Load(ContentLoader& loader, std::string code);
  /// Of what only keeps avatars from one cell.
  static const FurnitureDescription& Transparent();
};

/// A piece that the next touch puts into the garden. Soil has no description.
struct FurniturePrepareData {
  uint64_t Id = 0;
  std::string Code;
  Halvo::Direction Direction = Halvo::Direction::FrontLeft;
  FurnitureDescription Description;
};

}  // namespace Halvo
