#pragma once
#include <map>

#include "engine/data/Json.h"
#include "engine/render/Sprite.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// What a sheet of parts says about itself. Each kind of sheet has a class of its own.
class ITextureMetadata {
 public:
  virtual ~ITextureMetadata() = default;
  /// None if the sheet says nothing. Then the record stays blank.
  virtual void Parse(const std::string& code, const Json& data) = 0;
};

/// Makes the records. Who has a kind of sheet adds it: "avatar" and "animalavatar".
class TextureMetaDataFactory {
 public:
  using Make = std::shared_ptr<ITextureMetadata> (*)();
  static void Add(std::string type, Make make);
  /// Null for kinds that nobody has.
  static std::shared_ptr<ITextureMetadata> Create(std::string_view type);
};

struct MetaTexture {
  std::shared_ptr<ITextureMetadata> Metadata;
  TextureRef Texture;
};

/// Sheets that carry their own description in the colours of their last pixels, and other cuts of pictures.
class TextureUtility {
 public:
  /// Counted back from the lower right corner, blue before green before red: "EMB", the text's length in two bytes, the
  /// text. None without that mark. Where the picture is too small for the text, that begins with zeros.
  static std::optional<std::string> ReadTextureMetaData(const Picture& picture);
  /// Reads each sheet once.
  static MetaTexture CreateMetaTexture(std::string_view type, const std::string& code, TextureRef texture);
  static void MemCachePurge();

  /// The middle of the picture at the ratio w:h, as high as before. Where it is too narrow it gets clear margins.
  static TextureRef ClipTexture(const TextureRef& texture, int w, int h, bool isDestroyDefaultTex);
  /// The cells of a sheet that was drawn at three times their size, row by row from the top. At most `most`, if it is
  /// not negative.
  static std::vector<SpriteRef> SplitSpriteSheet(const TextureRef& sheet, int splitWidth, int splitHeight, int most = -1);
};

}  // namespace Halvo
