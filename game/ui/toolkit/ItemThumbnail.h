#pragma once
#include "engine/async/Task.h"
#include "game/core/records/SharedData.h"
#include "game/framework/RetryTimer.h"
#include "game/ui/toolkit/Styles.h"
#include "game/ui/toolkit/YRImage.h"
#include "game/ui/toolkit/YRText.h"

namespace Halvo {

/// A small speech balloon with one line.
class ThumbnailBalloon final : public BaseUIComponent {
 public:
  void Initialize();
  void UpdateText(std::string text) { _text->SetText(std::move(text)); }

 private:
  WeakRef<YRImage> _image;
  WeakRef<YRText> _text;
};

/// The picture of an item in its frame, with its number, marks and a balloon, which are made when they are first
/// needed. While the picture is missing or on its way an icon stands for it.
class ItemThumbnail : public BaseUIComponent {
 public:
  bool IsShowBalloon = false;

  virtual void Initialize();
  /// As new, for another item.
  void Reset();

  void SetTexture(const TextureRef& texture);
  void SetImage(SpriteRef sprite);
  /// Shows what is downloaded as soon as it is there, unless it has got another picture meanwhile.
  void SetTexture(Task<TextureRef> stream, Callback<void()> onError = nullptr, std::string destroyTextureUrl = {},
                  WeakRef<ITextureLoader> loader = {});
  /// Its large picture, or else the small one.
  void LoadItem(const BaseItemData& item, WeakRef<ITextureLoader> loader);
  void LoadItem(std::string_view code, WeakRef<ITextureLoader> loader);
  void UnsetImage();
  void SetTextureColor(uint32_t color, float alpha);
  void SetEnableColor() { _backgroundImage->SetColor(0xFFFFFF); }
  void SetDisableColor() { _backgroundImage->SetYRColor(YRColor::BlackDCDCDC); }
  ItemThumbnail& SetBackgroundColor(uint32_t color, float alpha = 1);
  ItemThumbnail& SetFrameColor(uint32_t color, float alpha = 1);
  void ShowLimitedRibbon() { _limitedRibbon->Show(); }
  void HideLimitedRibbon() { _limitedRibbon->Hide(); }

  void SetStyle(const ItemThumbnailStyle& style);

  // ---- how many there are
  void SetValueText(std::string text, TextAnchor anchor = TextAnchor::LowerRight,
                    std::string_view fontFamily = UIConstant::FontNameHiragino);
  /// "x3", or how many the player has. Nothing for less than none.
  void SetValueText(int value, TextAnchor anchor = TextAnchor::LowerRight, std::optional<int> fontSize = {},
                    bool isHaveText = false, std::string_view fontFamily = UIConstant::FontNameHiragino);
  /// Counts for a text that is still to be made.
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
  bool _isMarkOwn = false;  // made here, not by the template
  ScopedSubscription _loading;
  RetryTimer _nextTry;
};

}  // namespace Halvo
