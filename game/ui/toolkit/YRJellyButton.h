#pragma once
#include "game/ui/toolkit/YRElastic.h"
#include "game/ui/toolkit/YRSimpleButton.h"

namespace Halvo {

/// A rounded button whose colours follow from two words of its style.
class YRJellyButton final : public YRImageButton {
 public:
  std::shared_ptr<JellyButtonStyle> ButtonStyle;

  YRJellyButton& Initialize(std::shared_ptr<JellyButtonStyle> style);
  YRImage& FaceImage() const { return *_faceImage; }
  /// Without a size the face keeps its own.
  YRJellyButton& SetFaceImage(SpriteRef sprite, float width = 0, float height = 0, float x = 0, float y = 0);
  YRJellyButton& SetFaceImagePosition(float x, float y);
  YRJellyButton& SetBaseImage(SpriteRef sprite);
  YRJellyButton& SetShadowImage(SpriteRef sprite);
  YRJellyButton& SetHighlightImage(SpriteRef sprite);
  YRJellyButton& SetFaceImageType(Fill::Kind type);
  YRJellyButton& SetBaseImageType(Fill::Kind type);
  YRJellyButton& SetShadowImageType(Fill::Kind type);
  YRJellyButton& SetHighlightImageType(Fill::Kind type);
  /// Throws: its thickness is the base.
  [[noreturn]] YRJellyButton& SetThickImage(SpriteRef sprite);
  YRJellyButton& SetText(std::string text);
  YRJellyButton& SetTextColor(uint32_t color, float alpha = 1);
  void SetFont();

  /// The colours of its words and its state.
  virtual void SetColor();
  void SetColor(uint32_t backgroundColor, uint32_t outlineColor, uint32_t thickColor, float backgroundAlpha = 1,
                float outlineAlpha = 1, float thickAlpha = 1);
  void SetEnableColor();
  void SetDisableColor();
  void SetDefaultPosition() { _baseImage->SetPosition(0, 0); }
  void SetTappedPosition() { _baseImage->SetPosition(0, _tappedY); }
  void SetTappedPosition(float y) { _tappedY = y; }

  void ApplyStyle() override;
  /// Also of its style.
  YRJellyButton& SetSize(float width, float height) override;
  YRJellyButton& AddContent(BaseUIComponent& content, float x = 0, float y = 0) override;
  void Enable() override;
  void Disable() override;
  void OnClick(const Pointer& pointer) override;
  void OnDown(const Pointer& pointer) override;
  void OnUp(const Pointer& pointer) override;
  void OnEnter(const Pointer& pointer) override;
  void OnExit(const Pointer& pointer) override;

  void Describe(auto& field) {
    YRImageButton::Describe(field);
    field("shadow", _shadowImage);
    field("thick", _baseImage);
    field("face", _faceImage);
    field("highlight", _highlightImage);
  }

 private:
  Ref<YRImage> _shadowImage, _baseImage, _faceImage, _highlightImage;
  Ref<YRElasticText> _titleText;
  float _tappedY = -2;
};

}  // namespace Halvo
