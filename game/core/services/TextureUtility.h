#pragma once
#include "engine/render/Sprite.h"
#include "game/core/services/ITextureLoader.h"
#include "game/core/services/MetaTexture.h"

namespace Halvo {

struct TextureMetaDataFactory {
  /// Blank, for one of the two kinds below. Null for others.
  static std::shared_ptr<ITextureMetadata> Create(std::string_view type);
};

/// Sheets that carry their own description in the colours of their last pixels, and other cuts of pictures.
class TextureUtility {
 public:
  static constexpr std::string_view MetaTypeAvatar = "avatar", MetaTypeAnimalAvatar = "animalavatar";

  /// Counted back from the lower right corner, blue before green before red: "EMB", the text's length in two bytes, the
  /// text. None without that mark. Where the picture is too small for the text, that begins with zeros.
  static std::optional<std::string> ReadTextureMetaData(const Picture& picture);
  /// Reads each sheet once. Throws if its description is bad.
  static MetaTexture CreateMetaTexture(std::string_view type, const std::string& code, TextureRef texture);
  static void MemCachePurge();

  /// The middle of the picture at the ratio w:h, as high as before. Where it is too narrow it gets clear margins.
  static TextureRef ClipTexture(const TextureRef& texture, int w, int h, bool isDestroyDefaultTex);

  using Sprites = std::vector<SpriteRef>;
  /// The cells of a sheet that was drawn at three times their size, row by row from the top. At most so many as
  /// `forceSplitSize`, if that is not negative.
  static Sprites SplitSpriteSheet(const TextureRef& sheet, int splitWidth, int splitHeight, int forceSplitSize = -1);
  /// Loads the sheet first. The handler is not called if that fails or its owner is gone.
  static void SplitSpriteSheet(Owner& owner, ITextureLoader& loader, std::string path, int splitWidth, int splitHeight,
                               Callback<void(Sprites)> completeHandler, int forceSplitSize = -1);
};

}  // namespace Halvo
