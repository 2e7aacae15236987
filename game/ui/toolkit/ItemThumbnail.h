#pragma once
#include "engine/async/Task.h"
#include "game/core/records/SharedData.h"
#include "game/framework/RetryTimer.h"
#include "game/ui/toolkit/Styles.h"
#include "game/ui/toolkit/YRImage.h"
#include "game/ui/toolkit/YRText.h"

namespace Halvo {

/// Small speech balloon with one line of text.
class ThumbnailBalloon final : public BaseUIComponent {
 public:
  void Initialize();
  void UpdateText(std::string text) { _text->SetText(std::move(text)); }

 private:
  WeakRef<YRImage> _image;
  WeakRef<YRText> _text;
};

/// Picture of an item in a frame, with quantity, marks and a balloon, which are created when first needed. An icon is
/// shown while the picture is loading or missing.
class ItemThumbnail : public BaseUIComponent {
 public:
  bool IsShowBalloon = false;

  virtual void Initialize();
  /// Restores the initial state before showing another item.
  void Reset();

  void SetTexture(const TextureRef& texture);
  void SetImage(SpriteRef sprite);
  /// Shows a picture as soon as it has been downloaded, unless another one has been set in the meantime.
  void SetTexture(Task<TextureRef> stream, Callback<void()> onError = nullptr, std::string destroyTextureUrl = {},
                  WeakRef<ITextureLoader> loader = {});
  /// Loads the item's large picture, or the small one if that fails.
  void LoadItem(const BaseItemData& item, WeakRef<ITextureLoader> loader);
  void LoadItem(std::string_view code, WeakRef<ITextureLoader> loader);
  /// Loads any picture of the content host. Like the picture of an item, it is requested until it arrives.
  void LoadPicture(std::string url, WeakRef<ITextureLoader> loader);
  void UnsetImage();
  void SetTextureColor(uint32_t color, float alpha);
  void SetEnableColor() { _backgroundImage->SetColor(0xFFFFFF); }
  void SetDisableColor() { _backgroundImage->SetYRColor(YRColor::BlackDCDCDC); }
  ItemThumbnail& SetBackgroundColor(uint32_t color, float alpha = 1);
  ItemThumbnail& SetFrameColor(uint32_t color, float alpha = 1);
  void ShowLimitedRibbon() { _limitedRibbon->Show(); }
  void HideLimitedRibbon() { _limitedRibbon->Hide(); }

  void SetStyle(const ItemThumbnailStyle& style);

  // ---- quantity
  void SetValueText(std::string text, TextAnchor anchor = TextAnchor::LowerRight,
                    std::string_view fontFamily = UIConstant::FontNameHiragino);
  /// Shows "x3", or with `isHaveText` the number that the player has. Negative values show nothing.
  void SetValueText(int value, TextAnchor anchor = TextAnchor::LowerRight, std::optional<int> fontSize = {},
                    bool isHaveText = false, std::string_view fontFamily = UIConstant::FontNameHiragino);
  /// Sets the font size, also for a text that is created later.
  void SetValueFontSize(int size) { _valueFontSize = size; }
  void UpdateValueTextWidth(float width);
  void UpdateValueTextPosition(Vec2 position);
  void UpdateValueTextPivot(Vec2 pivot) { _valueText->SetPivot(pivot); }
  void UpdateValueTextAnchor(Vec2 min, Vec2 max) { _valueText->SetAnchor(min, max); }
  void ShowValue();
  void HideValue();
  void SetEnableValueTextColor();
  void SetDisableValueTextColor();

  // ---- marks and balloon
  void Select();
  void Unselect();
  bool IsSelected() const { return _selectedMarkText && _selectedMarkText->IsActive(); }
  void SetFavorite(bool isFavorite);
  bool IsFavorite() const { return _favoriteMark && _favoriteMark->IsActive(); }
  void EnableBalloon();
  void SetBalloonText(std::string text);
  void ShowBalloon();
  void HideBalloon();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    field("frame", _frameImage);
    field("background", _backgroundImage);
    field("empty", _emptyImage);
    field("item", _itemImage);
    field("limitedRibbon", _limitedRibbon, Optional);
    field("selectedMark", _selectedMarkText, Optional);
  }

 protected:
  WeakRef<YRImage> _frameImage, _backgroundImage, _emptyImage, _itemImage, _limitedRibbon;

 private:
  void Load(std::string large, std::string small, WeakRef<ITextureLoader> loader);
  Task<> Fetch(Task<TextureRef> stream, Callback<void()> onError, std::string url, WeakRef<ITextureLoader> loader);
  void ShowItem() { _emptyImage->Hide(), _itemImage->SetColor(_imageColor, _imageAlpha); }
  YRText& MakeText();
  YRText& MakeMark(std::string_view sign, YRColor color, int fontSize, float size);
  YRText& ValueText();

  WeakRef<YRText> _valueText, _selectedMarkText, _favoriteMark;
  int _valueFontSize = 10;
  uint32_t _imageColor = 0xFFFFFF;
  float _imageAlpha = 1;
  WeakRef<ThumbnailBalloon> _balloon;
  bool _isMarkOwn = false;  // whether this class has created the mark, not the template
  ScopedSubscription _loading;
  RetryTimer _nextTry;
};

}  // namespace Halvo
