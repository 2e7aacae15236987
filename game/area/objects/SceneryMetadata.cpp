#include "game/area/objects/SceneryMetadata.h"

#include "game/core/services/DictionaryExtension.h"

namespace Halvo {

/// Returns nullopt if the member is missing.
template <class T> static std::optional<T> Part(const Json& document, std::string_view key) {
  const Json& part = document[key];
  return part.IsNull() ? std::nullopt : std::optional<T>(part);
}

ReplaceFurnitureImageMetadata::ReplaceFurnitureImageMetadata(const Json& rectangle)
    : X(DictionaryExtension::GetInt32(rectangle, "x")), Y(DictionaryExtension::GetInt32(rectangle, "y")) {}

FoundationMetadata::FoundationMetadata(const Json& document)
    : Base(Part<ReplaceFurnitureImageMetadata>(document, "base")),
      Front(Part<ReplaceFurnitureImageMetadata>(document, "front")) {}

SkyMetadata::SkyTimeMetadata::SkyTimeMetadata(const Json& slot) : ReplaceFurnitureImageMetadata(slot) {
  for (const Json& stop : slot["color"].List()) {
    ColorList.push_back({DictionaryExtension::GetSingle(stop, "r"), DictionaryExtension::GetSingle(stop, "g"),
                         DictionaryExtension::GetSingle(stop, "b"), DictionaryExtension::GetSingle(stop, "rampPoint")});
  }
}

SkyMetadata::SkyMetadata(const Json& document)
    : Am(Part<SkyTimeMetadata>(document, "am")), Pm(Part<SkyTimeMetadata>(document, "pm")) {}

}  // namespace Halvo
