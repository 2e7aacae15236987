#pragma once
#include "engine/render/Sprite.h"
#include "game/core/services/ITextureLoader.h"
#include "game/core/services/MetaTexture.h"

namespace Halvo {

struct TextureMetaDataFactory {
  /// Creates empty metadata for one of the two types in TextureUtility. Returns null for other types.
  static std::shared_ptr<ITextureMetadata> Create(std::string_view type);
};

/// Reads the metadata that sheets contain in the colours of their last pixels, and cuts pictures.
class TextureUtility {
 public:
  static constexpr std::string_view MetaTypeAvatar = "avatar", MetaTypeAnimalAvatar = "animalavatar";

  /// Returns the metadata text of a sheet, or none if there isn't any. It is stored backwards from the lower right
  /// corner, as blue, green and red components: "EMB", the length of the text in two bytes, the text. Bytes that don't
  /// fit into the picture are read as zeros.
  static std::optional<std::string> ReadTextureMetaData(const Picture& picture);
  /// Caches the metadata of each sheet. Throws if it is invalid.
  static MetaTexture CreateMetaTexture(std::string_view type, const std::string& code, TextureRef texture);
  static void MemCachePurge();

  /// Returns the middle of the picture at the aspect ratio w:h with the same height. A picture that is too narrow gets
  /// transparent margins.
  static TextureRef ClipTexture(const TextureRef& texture, int w, int h, bool isDestroyDefaultTex);

  using Sprites = std::vector<SpriteRef>;
  /// Returns the cells of a sheet that was drawn at three times their size, row by row from the top. Returns at most
  /// `forceSplitSize` cells, unless that is negative.
  static Sprites SplitSpriteSheet(const TextureRef& sheet, int splitWidth, int splitHeight, int forceSplitSize = -1);
  /// Loads the sheet first. `completeHandler` isn't called if loading fails or `owner` has been destroyed.
  static void SplitSpriteSheet(Owner& owner, ITextureLoader& loader, std::string path, int splitWidth, int splitHeight,
                               Callback<void(Sprites)> completeHandler, int forceSplitSize = -1);
};

}  // namespace Halvo
