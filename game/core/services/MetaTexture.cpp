#include "game/core/services/MetaTexture.h"

#include "engine/data/Flat.h"

namespace Halvo {
namespace {

using PixelsFBS = flatbuffers::Vector<uint8_t>;

TextureRef ReadPixels(const PixelsFBS* png) {
  const auto& bytes = FlatList(png);
  return Texture::From(
      Picture::FromPng({reinterpret_cast<const char*>(bytes.data()), bytes.size()}).value_or(Picture()));
}

flatbuffers::Offset<PixelsFBS> WritePixels(flatbuffers::FlatBufferBuilder& builder, const TextureRef& texture) {
  if (!texture) throw std::invalid_argument("a texture with metadata has no image");
  const Bytes png = texture->Read().ToPng();
  return builder.CreateVector(reinterpret_cast<const uint8_t*>(png.data()), png.size());
}

template <class Kind> const Kind& As(const std::shared_ptr<ITextureMetadata>& metadata) {
  const auto* const kind = dynamic_cast<const Kind*>(metadata.get());
  if (!kind) throw std::invalid_argument("unknown kind of texture");
  return *kind;
}

}  // namespace

void MetaTexture::ImportFBS(const FbsData::AvatarMetaTextureFBS& record) {
  const auto metadata = std::make_shared<AvatarTextureMetadata>();
  metadata->ImportFBS(record.AvatarTextureMetadata());
  *this = {metadata, ReadPixels(record.Texture())};
}

void MetaTexture::ImportFBSToAnimalAvatar(const FbsData::AnimalAvatarMetaTextureFBS& record) {
  const auto metadata = std::make_shared<AnimalAvatarTextureMetadata>();
  metadata->ImportFBS(record.AnimalAvatarTextureMetadata());
  *this = {metadata, ReadPixels(record.Texture())};
}

flatbuffers::Offset<FbsData::AvatarMetaTextureFBS> MetaTexture::ExportFBS(
    flatbuffers::FlatBufferBuilder& builder) const {
  const auto pixels = WritePixels(builder, Texture);
  const auto metadata = As<AvatarTextureMetadata>(Metadata).ExportFBS(builder);
  return FbsData::CreateAvatarMetaTextureFBS(builder, metadata, pixels);
}

flatbuffers::Offset<FbsData::AnimalAvatarMetaTextureFBS> MetaTexture::ExportFBSFromAnimalAvatar(
    flatbuffers::FlatBufferBuilder& builder) const {
  const auto pixels = WritePixels(builder, Texture);
  const auto metadata = As<AnimalAvatarTextureMetadata>(Metadata).ExportFBS(builder);
  return FbsData::CreateAnimalAvatarMetaTextureFBS(builder, metadata, pixels);
}

}  // namespace Halvo
