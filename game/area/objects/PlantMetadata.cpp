#include "game/area/objects/PlantMetadata.h"

#include "engine/data/JsonSerialization.h"
#include "game/area/model/AreaConstant.h"
#include "game/core/services/DictionaryExtension.h"
#include "game/core/services/StringUtility.h"

namespace Halvo {

PlantMetadata::PlantMetadata(const Json& document) {
  for (int i = AreaConstant::PlantMinLevel; i <= AreaConstant::PlantMaxLevel; ++i) {
    const Json& picture = document[StringUtility::join("level", i)];
    if (picture.IsNull()) continue;
    ImageMetadata[i] = {DictionaryExtension::GetSingle(picture, "x"), DictionaryExtension::GetSingle(picture, "y"),
                        DictionaryExtension::GetSingle(picture, "width"),
                        DictionaryExtension::GetSingle(picture, "height")};
  }
}

const PlantMetadata::PlantImageMetadata& PlantMetadata::GetImageMetadataForLevel(int level) const {
  static constexpr PlantImageMetadata SPROUTS[]{{0, -37, 57, 44}, {0, -62, 77, 71}};
  if (level <= 2) return SPROUTS[level - 1];
  const auto found = ImageMetadata.find(level - 1);
  if (found == ImageMetadata.end()) throw JsonError(StringUtility::join("it has no level", level - 1));
  return found->second;
}

}  // namespace Halvo
