#include "game/ui/toolkit/ItemThumbnail.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/ResourceLoader.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/URLConfiguration.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

// ---- balloon

void ThumbnailBalloon::Initialize() {
  constexpr float WIDTH = 121, HEIGHT = 50;
  auto& factory = UIComponentFactory::Instance();
  _image = factory.CreateImage(WIDTH, HEIGHT, 0xFFFFFF, 1);
  _image->SetImage(ResourceLoader::LoadSprite("ThumbnailBalloon")).SetImageType(Fill::Sliced);
  _image->AddTo(*this);
  _text = factory.CreateText(WIDTH, 36, 10, UIConstant::FontNameHiragino, ToUInt(YRColor::Brown6D5738), 0.7f, 1);
  _text->SetAlignment(TextAnchor::Middle);
  _text->AddTo(*this);
  SetSize(WIDTH, HEIGHT);
}

// ---- picture

void ItemThumbnail::Initialize() {
  const SpriteRef plate = ResourceLoader::LoadSprite("ThumbnailBackground");
  _frameImage->SetYRColor(YRColor::BrownF0EADA).SetImage(plate).SetImageType(Fill::Sliced);
  _backgroundImage->SetImage(plate).SetImageType(Fill::Sliced).SetPosition(2, -2);
  _emptyImage->SetImage(ResourceLoader::LoadSprite("EmptyIcon"));
  _itemImage->SetImage(ResourceLoader::LoadSprite("Rect")).SetColor(0xFFFFFF, 0);
  if (_limitedRibbon) _limitedRibbon->Hide();
}

void ItemThumbnail::Reset() {
  _loading.Cancel();
  _nextTry.Cancel();
  _imageColor = 0xFFFFFF;
  _imageAlpha = 1;
  _emptyImage->Show();
  Initialize();
  SetValueText("");
  Unselect();
  SetFavorite(false);
  SetEnableColor();
  SetBalloonText("");
  HideBalloon();
}

void ItemThumbnail::SetTexture(const TextureRef& texture) {
  SetImage(texture ? Sprite::FromTexture(texture) : nullptr);
}

void ItemThumbnail::SetImage(SpriteRef sprite) {
  if (!sprite) return UnsetImage();
  _loading.Cancel();
  _nextTry.Cancel();
  _itemImage->SetImage(std::move(sprite));
  ShowItem();
}

void ItemThumbnail::SetTexture(Task<TextureRef> stream, Callback<void()> onError, std::string destroyTextureUrl,
                               WeakRef<ITextureLoader> loader) {
  UnsetImage();
  const TaskHandle flow =
      Start(*this, Fetch(std::move(stream), std::move(onError), std::move(destroyTextureUrl), loader));
  // A task that has already ended must not replace one that its error handler has started.
  if (flow.Active()) _loading = flow;
}

Task<> ItemThumbnail::Fetch(Task<TextureRef> stream, Callback<void()> onError, std::string url,
                            WeakRef<ITextureLoader> loader) {
  ScopedTextureReference claim(url, loader);
  const auto texture = co_await Try(std::move(stream));
  if (!texture || !*texture.Value) {
    onError();
    co_return;
  }
  claim.Release();
  _itemImage->SetImage(*texture.Value, url, loader);
  ShowItem();
}

void ItemThumbnail::LoadItem(const BaseItemData& item, WeakRef<ITextureLoader> loader) {
  _nextTry.Reset();
  Load(URLConfiguration::GetItemThumbnailURL(item, true), URLConfiguration::GetItemThumbnailURL(item, false), loader);
}

void ItemThumbnail::LoadItem(std::string_view code, WeakRef<ITextureLoader> loader) {
  _nextTry.Reset();
  Load(URLConfiguration::GetItemThumbnailURLByCode(code, true),
       URLConfiguration::GetItemThumbnailURLByCode(code, false), loader);
}

void ItemThumbnail::LoadPicture(std::string url, WeakRef<ITextureLoader> loader) {
  _nextTry.Reset();
  Load(std::move(url), "", std::move(loader));
}

void ItemThumbnail::Load(std::string large, std::string small, WeakRef<ITextureLoader> loader) {
  if (!loader || large.empty()) return UnsetImage();
  const auto retryLater = [=, this] { _nextTry.Schedule(*this, [=, this] { Load(large, small, loader); }); };
  const auto trySmall = [=, this] {
    if (small.empty()) return retryLater();
    SetTexture(loader->CreateLoadTask(small), {*this, retryLater}, small, loader);
  };
  SetTexture(loader->CreateLoadTask(large), {*this, trySmall}, large, loader);
}

void ItemThumbnail::UnsetImage() {
  _loading.Cancel();
  _nextTry.Cancel();
  _emptyImage->Show();
  _itemImage->SetColor(_imageColor, 0);
}

void ItemThumbnail::SetTextureColor(uint32_t color, float alpha) {
  _imageColor = color;
  _imageAlpha = alpha;
  _itemImage->SetColor(color, alpha);
}

ItemThumbnail& ItemThumbnail::SetBackgroundColor(uint32_t color, float alpha) {
  _backgroundImage->SetColor(color, alpha);
  return *this;
}

ItemThumbnail& ItemThumbnail::SetFrameColor(uint32_t color, float alpha) {
  _frameImage->SetColor(color, alpha);
  return *this;
}

void ItemThumbnail::SetStyle(const ItemThumbnailStyle& style) {
  SetSize(style.Size, style.Size);
  const auto inset = [&](YRImage& image, float size) {
    const float edge = (style.Size - size) / 2;
    image.SetOffsetMin(edge, edge).SetOffsetMax(-edge, -edge);
  };
  inset(*_itemImage, style.ThumbnailSize);
  inset(*_emptyImage, style.Size * 56 / 96);
  if (style.ShowValue) ValueText().Show();
  else HideValue();
}

// ---- texts

YRText& ItemThumbnail::MakeText() {
  auto& text = UIComponentFactory::Instance().CreateText(100, 100, 12, UIConstant::FontNameHiragino,
                                                         ToUInt(YRColor::Brown99784C), 0.7f, 1);
  text.AddTo(*this);
  return text;
}

YRText& ItemThumbnail::ValueText() {
  if (_valueText) return *_valueText;
  _valueText = MakeText();
  _valueText->SetFontSize(_valueFontSize).SetOutline(0xFFFFFF, 1, 1).SetAlignment(TextAnchor::LowerRight);
  _valueText->ApplyResizeTextForBestFit().SetRaycastTarget(false);
  _valueText->SetSize(Width() - 12, 16);
  _valueText->SetPosition(6, _valueText->Height() - Height() + 3);
  return *_valueText;
}

void ItemThumbnail::SetValueText(std::string text, TextAnchor anchor, std::string_view fontFamily) {
  ValueText().SetText(std::move(text)).SetAlignment(anchor).SetFontFamily(fontFamily);
}

void ItemThumbnail::SetValueText(int value, TextAnchor anchor, std::optional<int> fontSize, bool isHaveText,
                                 std::string_view fontFamily) {
  if (fontSize) _valueFontSize = *fontSize;
  const auto text = isHaveText ? StringUtility::join("所持数", value, "個") : StringUtility::join("x", value);
  SetValueText(value < 0 ? "" : text, anchor, fontFamily);
}

void ItemThumbnail::UpdateValueTextWidth(float width) {
  if (!_valueText) return;
  _valueText->SetSize(width, _valueText->Height());
  _valueText->SetPosition((Width() - width) / 2, _valueText->Height() - Height() + 3);
}

void ItemThumbnail::UpdateValueTextPosition(Vec2 position) {
  if (_valueText) _valueText->SetPosition(position);
}

void ItemThumbnail::ShowValue() {
  if (_valueText) _valueText->Show();
}

void ItemThumbnail::HideValue() {
  if (_valueText) _valueText->Hide();
}

void ItemThumbnail::SetEnableValueTextColor() {
  if (_valueText) _valueText->SetYRColor(YRColor::Brown6D5738).SetOutline(0xFFFFFF, 1, 1);
}

void ItemThumbnail::SetDisableValueTextColor() {
  if (_valueText) _valueText->SetYRColor(YRColor::PinkFF7C79).SetOutline(ToUInt(YRColor::BlackE7E7E7), 1, 1);
}

// ---- marks and balloon

YRText& ItemThumbnail::MakeMark(std::string_view sign, YRColor color, int fontSize, float size) {
  auto& mark = MakeText();
  mark.SetFontFamily(UIConstant::FontNameVesk).SetFontSize(fontSize).SetYRColor(color).SetText(std::string(sign));
  mark.SetSize(size, size);
  return mark;
}

void ItemThumbnail::Select() {
  if (!_selectedMarkText) {
    _selectedMarkText = MakeMark("V", YRColor::Green78DBAD, 28, 30);
    _isMarkOwn = true;
  }
  if (_isMarkOwn) _selectedMarkText->SetPosition(Width() + 4 - _selectedMarkText->Width(), 6);
  _selectedMarkText->Show();
}

void ItemThumbnail::Unselect() {
  if (_selectedMarkText) _selectedMarkText->Hide();
}

void ItemThumbnail::SetFavorite(bool isFavorite) {
  if (isFavorite) {
    if (!_favoriteMark) {
      _favoriteMark = MakeMark("f", YRColor::YellowFCB828, 14, 16);
      _favoriteMark->SetAlignment(TextAnchor::LowerLeft);
    }
    _favoriteMark->SetPosition(4, _favoriteMark->Height() - Height() + 4);
    _favoriteMark->Show();
  } else if (_favoriteMark) {
    _favoriteMark->Hide();
  }
}

void ItemThumbnail::EnableBalloon() {
  _balloon = Node::Create("ThumbnailBalloon").Add<ThumbnailBalloon>();
  _balloon->Initialize();
  _balloon->AddTo(*this);
  _balloon->SetPosition((Width() - _balloon->Width()) / 2, _balloon->Height() - 10);
  HideBalloon();
}

void ItemThumbnail::SetBalloonText(std::string text) {
  if (_balloon) _balloon->UpdateText(std::move(text));
}

void ItemThumbnail::ShowBalloon() {
  if (!_balloon) return;
  _balloon->Show();
  IsShowBalloon = true;
}

void ItemThumbnail::HideBalloon() {
  if (!_balloon) return;
  _balloon->Hide();
  IsShowBalloon = false;
}

REGISTER_COMPONENT(ItemThumbnail);

}  // namespace Halvo
