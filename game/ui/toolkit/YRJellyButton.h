#pragma once
#include "game/ui/toolkit/YRElastic.h"
#include "game/ui/toolkit/YRSimpleButton.h"

namespace Halvo {

/// Rounded button whose colours are determined by the colour type and shape type of its style.
class YRJellyButton final : public YRImageButton {
 public:
  std::shared_ptr<JellyButtonStyle> ButtonStyle;

  YRJellyButton& Initialize(std::shared_ptr<JellyButtonStyle> style);
  YRImage& FaceImage() const { return *_faceImage; }
  /// Shows a picture on the face. Without a size the face keeps its own.
  YRJellyButton& SetFaceImage(SpriteRef sprite, float width = 0, float height = 0, float x = 0, float y = 0);
  YRJellyButton& SetFaceImagePosition(float x, float y) { return _faceImage->SetPosition(x, y), *this; }
  YRJellyButton& SetBaseImage(SpriteRef sprite) { return _baseImage->SetImage(std::move(sprite)), *this; }
  YRJellyButton& SetShadowImage(SpriteRef sprite) { return _shadowImage->SetImage(std::move(sprite)), *this; }
  YRJellyButton& SetHighlightImage(SpriteRef sprite);
  YRJellyButton& SetFaceImageType(Fill::Kind type) { return _faceImage->SetImageType(type), *this; }
  YRJellyButton& SetBaseImageType(Fill::Kind type) { return _baseImage->SetImageType(type), *this; }
  YRJellyButton& SetShadowImageType(Fill::Kind type) { return _shadowImage->SetImageType(type), *this; }
  YRJellyButton& SetHighlightImageType(Fill::Kind type) { return _highlightImage->SetImageType(type), *this; }
  /// Always throws, since the base image shows the thickness.
  [[noreturn]] YRJellyButton& SetThickImage(SpriteRef sprite);
  YRJellyButton& SetText(std::string text) { return _titleText->SetText(std::move(text)), *this; }
  YRJellyButton& SetTextColor(uint32_t color, float alpha = 1) { return _titleText->SetColor(color, alpha), *this; }
  void SetFont();

  /// Sets the colours for the style's colour type and the current state.
  virtual void SetColor();
  void SetColor(uint32_t backgroundColor, uint32_t outlineColor, uint32_t thickColor, float backgroundAlpha = 1,
                float outlineAlpha = 1, float thickAlpha = 1);
  void SetEnableColor();
  void SetDisableColor();
  void SetDefaultPosition() override { _baseImage->SetPosition(0, 0); }
  /// A button that is hidden under a finger isn't notified when the finger is released.
  void OnDisable() override {
    if (_baseImage) SetDefaultPosition();
  }
  void SetTappedPosition() override { _baseImage->SetPosition(0, _tappedY); }
  void SetTappedPosition(float y) { _tappedY = y; }

  void ApplyStyle() override;
  /// Changes the size in the style, too, which other buttons may share.
  YRJellyButton& SetSize(float width, float height) override;
  YRJellyButton& AddContent(BaseUIComponent& content, float x = 0, float y = 0) override;
  void Enable() override;
  void Disable() override;

  void Describe(auto& field) {
    YRImageButton::Describe(field);
    field("shadow", _shadowImage);
    field("thick", _baseImage);
    field("face", _faceImage);
    field("highlight", _highlightImage);
  }

 private:
  WeakRef<YRImage> _shadowImage, _baseImage, _faceImage, _highlightImage;
  WeakRef<YRElasticText> _titleText;
  float _tappedY = -2;
};

}  // namespace Halvo
