#include "game/core/services/TextureUtility.h"

#include "engine/async/AsyncResult.h"
#include "engine/data/Pixels.h"
#include "engine/render/TextureSource.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/StringUtility.h"

namespace Halvo {

std::shared_ptr<ITextureMetadata> TextureMetaDataFactory::Create(std::string_view type) {
  if (type == TextureUtility::MetaTypeAvatar) return std::make_shared<AvatarTextureMetadata>();
  if (type == TextureUtility::MetaTypeAnimalAvatar) return std::make_shared<AnimalAvatarTextureMetadata>();
  return nullptr;
}

// ---- metadata in pictures

namespace {

std::map<std::string, JsonRef> metas;  // null for sheets without metadata

JsonRef ReadMeta(const Texture& texture) {
  auto text = TextOf(texture);
  const JsonRef json = text ? Json::Parse(std::move(*text)) : nullptr;
  return json && json->GetKind() == Json::Kind::Map ? json : nullptr;
}

}  // namespace

std::optional<std::string> TextureUtility::ReadTextureMetaData(const Picture& picture) {
  return Pixels::EmbeddedText(picture);
}

MetaTexture TextureUtility::CreateMetaTexture(std::string_view type, const std::string& code, TextureRef texture) {
  if (!texture) throw std::invalid_argument("no image of " + code);
  MetaTexture sheet{TextureMetaDataFactory::Create(type), std::move(texture)};
  const int quality = LocalPreferences::LowAvatarQuality.Get() ? 2 : 3;
  const auto [meta, isNew] =
      metas.try_emplace(StringUtility::join(type, "_", code, "_", sheet.Texture->Name, "_", quality));
  if (isNew) meta->second = ReadMeta(*sheet.Texture);
  if (sheet.Metadata) sheet.Metadata->Parse(code, meta->second ? *meta->second : Json());
  return sheet;
}

void TextureUtility::MemCachePurge() { metas.clear(); }

// ---- cutting

TextureRef TextureUtility::ClipTexture(const TextureRef& texture, int w, int h, bool isDestroyDefaultTex) {
  const Picture read = texture->Pixels().Empty() ? texture->Read() : Picture();
  const Picture& source = read.Empty() ? texture->Pixels() : read;  // avoids a copy of a large picture
  const float scale = float(source.Height) / float(h);
  const int width = int(scale * float(w)), height = int(scale * float(h));
  const auto half = [](int length) { return length >> 1; };  // rounds down, also if negative
  Picture clipped;
  if (float(w) / float(h) > float(source.Width) / float(source.Height)) {
    clipped = Picture(width, height);
    clipped.Paste(half(width - source.Width), half(height - source.Height), source);
  } else {
    clipped = source.Crop(half(source.Width - width), half(source.Height - height), width, height);
  }
  if (isDestroyDefaultTex) texture->Destroy();
  return Texture::From(std::move(clipped));
}

TextureUtility::Sprites TextureUtility::SplitSpriteSheet(const TextureRef& sheet, int splitWidth, int splitHeight,
                                                         int forceSplitSize) {
  constexpr int DENSITY = 3;
  const int width = splitWidth * DENSITY, height = std::min(splitHeight * DENSITY, sheet->Height());
  Sprites cells;
  for (int top = sheet->Height(); height > 0 && top >= height; top -= height) {
    for (int x = 0; x + width <= sheet->Width(); x += width) {
      if (forceSplitSize >= 0 && cells.size() == size_t(forceSplitSize)) return cells;
      Sprite cell{
          .Source = sheet, .Pixels = {float(x), float(top - height), float(width), float(height)}, .Pivot = {0, 1}};
      cells.push_back(std::make_shared<const Sprite>(std::move(cell)));
    }
  }
  return cells;
}

static Task<> SplitWhenLoaded(Task<TextureRef> load, int splitWidth, int splitHeight,
                              Callback<void(TextureUtility::Sprites)> completeHandler, int forceSplitSize) {
  const auto sheet = co_await Try(std::move(load));
  if (!sheet || !*sheet.Value) co_return;
  completeHandler(TextureUtility::SplitSpriteSheet(*sheet.Value, splitWidth, splitHeight, forceSplitSize));
}

void TextureUtility::SplitSpriteSheet(Owner& owner, ITextureLoader& loader, std::string path, int splitWidth,
                                      int splitHeight, Callback<void(Sprites)> completeHandler, int forceSplitSize) {
  auto load = loader.CreateLoadTask(std::move(path));
  Start(owner, SplitWhenLoaded(std::move(load), splitWidth, splitHeight, std::move(completeHandler), forceSplitSize));
}

}  // namespace Halvo
