#pragma once
// Window with the details of an item, and small labelled pictures.
#include "game/core/records/SharedData.h"
#include "game/ui/toolkit/ItemThumbnail.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Explains an item. The window can be reused for other items.
class YRItemWindow : public BaseUIComponent {
 public:
  Callback<void()> OnCloseHandler;

  virtual void Initialize(WeakRef<ITextureLoader> textureLoader);
  virtual void SetData(const BaseItemData& data);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _thumbnailImage, _nameText, _descriptionText, _copyrightText, _closeButton);
  }

 protected:
  WeakRef<ItemThumbnail> _thumbnailImage;
  WeakRef<YRText> _nameText, _descriptionText, _copyrightText;
  WeakRef<YRThickButton> _closeButton;
  WeakRef<ITextureLoader> _textureLoader;
};

/// Picture of an item with its quantity.
class YRItemThumbnail final : public BaseUIComponent {
 public:
  WeakRef<YRImage> Image;
  WeakRef<YRText> Quantity;

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, Image, Quantity);
  }
};

/// Text on a coloured plate.
class YRLabelImage final : public BaseUIComponent {
 public:
  YRText& LabelText() const { return *_labelText; }
  YRLabelImage& Initialize(std::string text, uint32_t imageColor = 0xFFFFFF, int fontSize = 10,
                           uint32_t labelColor = 0xFFFFFF, float imageAlpha = 1);
  YRLabelImage& SetLabelImage(SpriteRef sprite) { return _image->SetImage(std::move(sprite)), *this; }
  YRLabelImage& UpdateLabelSetting(float x = 7, float y = -2, float labelWidth = 55, float labelHeight = 12,
                                   TextAnchor labelTextAnchor = TextAnchor::Middle);
  YRLabelImage& SetLabelText(std::string text) { return _labelText->SetText(std::move(text)), *this; }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _image, _labelText);
  }

 private:
  WeakRef<YRImage> _image;
  WeakRef<YRText> _labelText;
};

/// Sign of the icon font with a text beside it.
class YRIconLabel final : public BaseUIComponent {
 public:
  YRIconLabel& Initialize() { return *this; }
  YRIconLabel& SetLabelOutline(uint32_t color = 0xC49E6B, float offsetX = 1, float offsetY = 1, float alpha = 1) {
    return _labelText->SetOutline(color, offsetX, offsetY, alpha), *this;
  }
  YRIconLabel& SetIconColor(uint32_t color) { return _iconText->SetColor(color), *this; }
  YRIconLabel& SetLabelColor(uint32_t color) { return _labelText->SetColor(color), *this; }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _iconText, _labelText);
  }

 private:
  WeakRef<YRText> _iconText, _labelText;
};

}  // namespace Halvo
