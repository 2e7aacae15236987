#pragma once
#include "engine/ui/Effects.h"
#include "engine/ui/Image.h"
#include "game/core/names/Constant.h"
#include "game/core/services/ITextureLoader.h"
#include "game/framework/BaseUIComponent.h"

namespace Halvo {

/// Draws the shape of the node's picture behind it, in one colour and with a size of its own.
class PictureOutline final : public Effect {
 public:
  Colour Tint;
  Vec2 Size;

  void Describe(auto& field) {
    Effect::Describe(field);
    field("tint", Tint);
    field("size", Size);
  }
  void PaintBehind(Painter& painter, Graphic& graphic, const Brush& brush) const override;
};

/// Shows a picture. Releases downloaded pictures when it shows another one or is destroyed.
///
/// Without a picture it is a plain area in its colour. If a picture can't be found, nothing is visible.
class YRImage : public BaseUIComponent {
 public:
  Image& ImageComponent() const { return GetOrAdd<Image>(); }
  bool IsMask() const { return _isMask; }
  Colour Color() const { return ImageComponent().Tint; }

  YRImage& SetImage(SpriteRef sprite, std::string destroyTextureUrl = {}, WeakRef<ITextureLoader> loader = {});
  YRImage& SetSprite(SpriteRef sprite, std::string destroyTextureUrl = {}, WeakRef<ITextureLoader> loader = {}) {
    return SetImage(std::move(sprite), std::move(destroyTextureUrl), loader);
  }
  YRImage& SetImage(const TextureRef& texture, std::string destroyTextureUrl = {}, WeakRef<ITextureLoader> loader = {});
  YRImage& SetImage(std::nullptr_t) { return SetImage(SpriteRef()); }
  /// Releases the downloaded picture, which stays visible until another one is set.
  void DestroyTexture();
  YRImage& UnsetImage(bool isDestroy = false);

  YRImage& SetImageType(Fill::Kind type);
  YRImage& PreserveAspect(bool on);
  YRImage& SetColor(Colour color);
  YRImage& SetColor(uint32_t color, float alpha = 1) { return SetColor(Colour::Rgb(color, alpha)); }
  /// Throws std::invalid_argument if the colour isn't in the palette.
  YRImage& SetYRColor(YRColor color, float alpha = 1);
  YRImage& SetShadow(Colour color, Vec2 distance);
  YRImage& EnableHorizontalFlip() { return Flip(true); }
  YRImage& DisableHorizontalFlip() { return Flip(false); }
  /// Turns the picture counterclockwise by this many more degrees.
  YRImage& Rotate(float rotation);
  /// Clips all descendants to the shape of the picture.
  YRImage& ApplyMask();

  /// Shows the picture's shape in one colour behind it, centred. Without a size it is as large as the picture.
  YRImage& ShowOutline(uint32_t color = 0xFFFFFF, float width = 0, float height = 0);
  YRImage& HideOutline();

  void OnWake() override;
  void OnDestroy() override { DestroyTexture(); }

 private:
  YRImage& Flip(bool on);

  bool _isMask = false;
  std::string _destroyTextureUrl;
  WeakRef<ITextureLoader> _destroyTextureLoader;
};

}  // namespace Halvo
