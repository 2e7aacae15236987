#pragma once
#include "engine/ui/Effects.h"
#include "game/ui/toolkit/ItemThumbnail.h"
#include "game/ui/toolkit/YRBaseButton.h"

namespace Halvo {

/// Window that presents an item received with a catch.
class FishingItemGetView final : public BaseUIComponent {
 public:
  Callback<void(bool isLastReward)> OnClose;

  YRImage& CloudImage() const { return *_cloudImage; }
  void Initialize(WeakRef<ITextureLoader> loader);
  /// Sets the look for "figure", "reward" or "surprise". Other types change nothing.
  void ApplyFormat(const std::string& type);
  void UpdateData(const BaseItemData& item, bool isLastReward);
  void UpdateImage(YRImage& image, const SpriteRef& picture, float x, float y);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _closeButton, _background, _titleBackground, _titleText, _cloudImage, _copyrightText, _thumbnail,
           _nameText);
    FIELDS(field, _decorations, _decoFigure, _decoReward, _decoSurprise, _figureHintText);
  }

 private:
  struct Look;

  WeakRef<ITextureLoader> _textureLoader;
  WeakRef<YRBaseButton> _closeButton;
  WeakRef<Gradient> _background;
  WeakRef<YRImage> _titleBackground, _cloudImage;
  WeakRef<YRText> _titleText, _copyrightText, _nameText, _figureHintText;
  WeakRef<ItemThumbnail> _thumbnail;
  std::vector<WeakRef<YRImage>> _decorations;                      // four pictures around the item
  std::vector<SpriteRef> _decoFigure, _decoReward, _decoSurprise;  // sprites of the decorations, by type
  std::string _type;
  bool _isLastReward = false;
};

}  // namespace Halvo
