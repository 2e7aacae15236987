#include "game/ui/toolkit/YRImage.h"

#include "engine/scene/ComponentRegistry.h"
#include "engine/ui/Effects.h"
#include "engine/ui/GraphicGroup.h"
#include "game/ui/toolkit/Pictures.h"

namespace Halvo {

/// Stands for pictures that don't exist, since an image without a sprite would be a plain area.
static const SpriteRef& NoPicture() {
  static const SpriteRef EMPTY = std::make_shared<Sprite>();
  return EMPTY;
}

void PictureOutline::PaintBehind(Painter& painter, Graphic& graphic, const Brush& brush) const {
  const Box area = graphic.Host().Rectangle().Area();
  if (area.w <= 0 || area.h <= 0) return;
  const Vec2 middle = area.Centre();
  Brush copy = brush;
  copy.World = brush.World * Affine::From(middle, Size / area.Size(), 0) * Affine::From(-middle, {1, 1}, 0);
  copy.Tint = Tint.WithAlpha(brush.Tint.a);
  copy.GradientVector = {};
  copy.Silhouette = true;
  graphic.Paint(painter, copy);
}

void YRImage::OnWake() {
  BaseUIComponent::OnWake();
  GetOrAdd<Image>();
}

YRImage& YRImage::SetImage(SpriteRef sprite, std::string destroyTextureUrl, WeakRef<ITextureLoader> loader) {
  Pictures::Cancel(*this);
  DestroyTexture();
  _destroyTextureUrl = std::move(destroyTextureUrl);
  _destroyTextureLoader = loader;
  ImageComponent().Picture = sprite ? std::move(sprite) : NoPicture();
  return *this;
}

YRImage& YRImage::SetImage(const TextureRef& texture, std::string destroyTextureUrl, WeakRef<ITextureLoader> loader) {
  return SetImage(texture ? Sprite::FromTexture(texture) : nullptr, std::move(destroyTextureUrl), loader);
}

void YRImage::DestroyTexture() {
  if (_destroyTextureUrl.empty()) return;
  const std::string url = std::exchange(_destroyTextureUrl, {});
  if (_destroyTextureLoader) _destroyTextureLoader->ClearCacheFile(url);
}

YRImage& YRImage::UnsetImage(bool) {
  Pictures::Cancel(*this);
  ImageComponent().Picture = NoPicture();  // the texture is destroyed with its last reference
  return *this;
}

YRImage& YRImage::SetImageType(Fill::Kind type) {
  ImageComponent().Draw.Mode = type;
  return *this;
}

YRImage& YRImage::PreserveAspect(bool on) {
  ImageComponent().KeepAspect = on;
  return *this;
}

YRImage& YRImage::SetColor(Colour color) {
  ImageComponent().Tint = color;
  return *this;
}

YRImage& YRImage::SetYRColor(YRColor color, float alpha) {
  if (!IsInPalette(color)) throw std::invalid_argument("YRColor");
  return SetColor(ToUInt(color), alpha);
}

YRImage& YRImage::SetShadow(Colour color, Vec2 distance) {
  auto& shadow = GetOrAdd<Shadow>();
  shadow.Tint = color;
  shadow.Distance = distance;
  return *this;
}

YRImage& YRImage::Flip(bool on) {
  ImageComponent().FlipX = on;
  return *this;
}

YRImage& YRImage::Rotate(float rotation) {
  ImageComponent().Rotation += rotation;
  return *this;
}

YRImage& YRImage::ApplyMask() {
  _isMask = true;
  GetOrAdd<Mask>();
  return *this;
}

YRImage& YRImage::ShowOutline(uint32_t color, float width, float height) {
  auto& outline = GetOrAdd<PictureOutline>();
  outline.Tint = Colour::Rgb(color);
  outline.Size = {width > 0 ? width : Width(), height > 0 ? height : Height()};
  outline.SetEnabled(true);
  return *this;
}

YRImage& YRImage::HideOutline() {
  if (auto* outline = Host().Get<PictureOutline>()) outline->SetEnabled(false);
  return *this;
}

REGISTER_COMPONENT(PictureOutline);
REGISTER_COMPONENT(YRImage);

}  // namespace Halvo
