#include "game/area/objects/FurnitureMetadata.h"

#include "engine/data/JsonSerialization.h"
#include "game/content/ContentLoader.h"
#include "game/core/services/DictionaryExtension.h"

namespace Halvo {
namespace {

using Dictionary = DictionaryExtension;

std::span<const Json> Need(const Json& map, std::string_view key) {
  const Json& list = map[key];
  if (list.GetKind() != Json::Kind::List) ThrowJsonError(list, "a list called " + std::string(key));
  return list.List();
}

}  // namespace

FurnitureMetadata::PartProperty::PartProperty(const Json& part)
    : SitDirection(Engine::EnumFromNumber<Direction>(Dictionary::GetInt32(part, "sitDirection"))),
      Sittable(Dictionary::GetBoolean(part, "sit")),
      Coord(Coordinate::From(part, "coordinate")),
      Walkable(Dictionary::GetBoolean(part, "walk")),
      Attachable(Dictionary::GetBoolean(part, "attach")),
      Height(Dictionary::GetInt32(part, "height")) {
  const auto sides = Need(part, "wall");
  if (sides.size() < 4) ThrowJsonError(part["wall"], "four sides");
  Wall =
      Isometric::Wall::From(ReadInteger(sides[0]), ReadInteger(sides[1]), ReadInteger(sides[2]), ReadInteger(sides[3]));
  if (!part["standDirection"].IsNull()) {
    StandDirection = Engine::EnumFromNumber<Direction>(Dictionary::GetInt32(part, "standDirection") & 3);
  }
}

FurnitureMetadata::FurnitureMetadata(const Json& document) {
  const Json& from = document["properties"];
  const auto facings = Need(from, "direction");
  for (size_t i = 0; i < std::min<size_t>(facings.size(), 4); ++i)
    Properties.Directions[i] = Dictionary::ToInt32(facings[i]) != 0;
  for (const Json& part : Need(from, "parts")) Properties.Parts.emplace_back(part);
  Properties.Mirrored = Dictionary::GetBoolean(from, "mirrored");
  const Json& production = from["production"];
  if (production.GetKind() == Json::Kind::Map) {
    Properties.ProductionType = &ProductionType::Parse(production["type"].Text());
  }
}

std::string FurnitureImageMetadata::KeyFor(Direction direction, size_t part) {
  return StringUtility::join("mc", int(direction), ".p", part, ".");
}

FurnitureImageMetadata::FurnitureImageMetadata(const Json& document, size_t parts) {
  for (size_t facing = 0; facing < ImageMetadata.size(); ++facing) {
    ImageMetadata[facing].resize(parts);
    for (size_t part = 0; part < parts; ++part) {
      const std::string begin = KeyFor(Direction(facing), part);
      for (auto& [key, layer] : document.Map()) {
        if (!key.starts_with(begin)) continue;
        const bool isBack = key.find("back") != key.npos;
        ImageMetadata[facing][part].push_back({.X = Dictionary::GetSingle(layer, "x"),
                                               .Y = Dictionary::GetSingle(layer, "y"),
                                               .Width = Dictionary::GetSingle(layer, "width"),
                                               .Height = Dictionary::GetSingle(layer, "height"),
                                               .OffsetX = Dictionary::GetSingle(layer, "offsetX"),
                                               .OffsetY = Dictionary::GetSingle(layer, "offsetY"),
                                               .Order = isBack ? InnerOrder::Back : InnerOrder::Front,
                                               .Key = begin + (isBack ? "back" : "front")});
      }
    }
  }
}

Task<FurnitureDescription> FurnitureDescription::Load(ContentLoader& loader, std::string code) {
  struct Known {
    std::weak_ptr<const Json> Source;
    FurnitureDescription Description;
  };
  static std::map<std::string, Known> all;
  const JsonRef json = co_await loader.LoadItemJson(code);
  if (!json) throw std::runtime_error("its description is no JSON object");
  Known& known = all[code];
  if (known.Source.lock() != json) {
    const auto meta = std::make_shared<const FurnitureMetadata>(*json);
    const auto pictures = std::make_shared<const FurnitureImageMetadata>(*json, meta->Properties.Parts.size());
    known = {json, {meta, pictures}};
  }
  co_return known.Description;
}

const FurnitureDescription& FurnitureDescription::Transparent() {
  static const FurnitureDescription description = [] {
    FurnitureMetadata::PartProperty part;
    part.Wall = {true, true, true, true};
    part.Height = 32;
    const auto meta = std::make_shared<FurnitureMetadata>();
    meta->Properties.Parts = {part};
    meta->Properties.Directions = 1;
    return FurnitureDescription{meta, std::make_shared<FurnitureImageMetadata>()};
  }();
  return description;
}

}  // namespace Halvo
