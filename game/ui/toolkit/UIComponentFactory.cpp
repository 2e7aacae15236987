#include "game/ui/toolkit/UIComponentFactory.h"

#include "game/core/services/ResourceLoader.h"

namespace Halvo {

// ---- pictures, texts and containers

YRImage& UIComponentFactory::CreateImage(float width, float height, uint32_t color, float alpha) {
  auto& image = _yrImage.Make<YRImage>();
  image.SetColor(color, alpha);
  image.SetSize(width, height);
  return image;
}

YRText& UIComponentFactory::CreateText(float width, float height, int fontSize, std::string_view fontName,
                                       uint32_t color, float lineSpacing, float alpha) {
  auto& text = _yrText.Make<YRText>();
  text.SetFontSize(fontSize).SetFontFamily(fontName).SetColor(color, alpha).SetLineSpacing(lineSpacing);
  text.SetSize(width, height);
  return text;
}

YRElasticImage& UIComponentFactory::CreateElasticImage(float width, float height, uint32_t color, float alpha) {
  return _yrElasticImage.Make<YRElasticImage>().SetColor(color, alpha).SetSize(width, height);
}

YRElasticText& UIComponentFactory::CreateElasticText(float width, float height, int fontSize, std::string_view fontName,
                                                     uint32_t color, float alpha, float lineSpacing) {
  auto& text = _yrElasticText.Make<YRElasticText>();
  text.SetFontSize(fontSize).SetFontFamily(fontName).SetColor(color, alpha).SetLineSpacing(lineSpacing);
  return text.SetSize(width, height);
}

BaseUIComponent& UIComponentFactory::CreateBaseComponent(float width, float height) {
  return _baseUIComponent.Make<BaseUIComponent>().SetSize(width, height);
}

InteractiveUIComponent& UIComponentFactory::CreateInteractiveComponent(float width, float height) {
  auto& component = _interactiveUIComponent.Make<InteractiveUIComponent>();
  component.SetSize(width, height);
  return component;
}

// ---- buttons

YRBaseButton& UIComponentFactory::CreateButton(float width, float height, uint32_t color, float alpha) {
  auto& button = _yrBaseButton.Make<YRBaseButton>();
  button.Initialize().SetColor(color, alpha).SetSize(width, height);
  return button;
}

YRThickButton& UIComponentFactory::CreateThickButton(std::string title, float width, float height,
                                                     std::string_view colorType, int fontSize) {
  CachedLayout& cached = colorType == UIConstant::ColorTypeGreen         ? _submitButton
                         : colorType == UIConstant::ColorTypePink        ? _cancelButton
                         : colorType == UIConstant::ColorTypeTransparent ? _transparentThickButton
                         : colorType == UIConstant::ColorTypeWood        ? _woodButton
                                                                         : _jellyButton;
  auto& button = cached.Make<YRThickButton>();
  button.SetSize(width, height);
  return button.SetText(std::move(title)).SetFontSize(fontSize);
}

YRThickButton& UIComponentFactory::CreateCancelButton(float, float, float, float, std::string_view) {
  return _cancelButton.Make<YRThickButton>();
}

YRThickButton& UIComponentFactory::CreateCircleButton(float size, std::string_view) {
  auto& button = _circleButton.Make<YRThickButton>();
  button.SetSize(size, size);
  return button;
}

YRRichButton& UIComponentFactory::CreateRichButton(const ImageButtonStyle& style) {
  return _yrRichButton.Make<YRRichButton>().Initialize(style);
}

// ---- signs, fields and lists

YRInputField& UIComponentFactory::CreateInputField(float width, float height, std::string placeholderText, int limit) {
  auto& field = _yrInputField.Make<YRInputField>();
  field.SetSize(width, height);
  return field.SetPlaceholderText(std::move(placeholderText))
      .SetCharacterLimit(limit)
      .SetFontColor(ToUInt(YRColor::Brown99784C), ToUInt(YRColor::BlackDCDCDC));
}

YRScrollPageViewController& UIComponentFactory::CreateYRScrollPageViewController(float width, float height, int column,
                                                                                 int row, Vec2 itemSize,
                                                                                 Margins padding, Vec2 spacing,
                                                                                 Callback<void(int page)> preparePage) {
  return _yrScrollPageViewController.Make<YRScrollPageViewController>().Initialize(
      width, height, column, row, itemSize, padding, spacing, std::move(preparePage));
}

ItemThumbnail& UIComponentFactory::CreateItemThumbnail(float size, float thumbnailSize, bool showValue) {
  auto& thumbnail = _itemThumbnail.Make<ItemThumbnail>();
  thumbnail.Initialize();
  thumbnail.SetStyle({size, thumbnailSize, showValue});
  return thumbnail;
}

// ---- windows

YRWindow& UIComponentFactory::CreateWindowCloth() {
  auto& window = CreateWindow();
  window.SetWindowImage(ResourceLoader::LoadSprite("WindowCloth"));
  return window;
}

YRWindow& UIComponentFactory::CreateWindowWood() {
  auto& window = CreateWindow();
  window.SetWindowImage(ResourceLoader::LoadSprite("WindowWood"));
  return window;
}

YRScroll& UIComponentFactory::CreateScroll(float width, float height, float scrollSize, std::string direction) {
  auto& scroll = _yrScroll.Make<YRScroll>();
  scroll.SetDirection(std::move(direction));
  return scroll.SetSize(width, height, scrollSize);
}

// ---- layouts

VeskAutoLayoutContainerBehaviour& UIComponentFactory::CreateAutoLayoutContainer(Vec2 itemSize,
                                                                                std::shared_ptr<Margins> padding,
                                                                                Vec2 spacing, float maxWidth) {
  auto style = std::make_shared<AutoLayoutStyle>();
  style->ItemSize = itemSize;
  style->Padding = std::move(padding);
  style->Spacing = spacing;
  style->MaxWidth = maxWidth;
  return _veskAutoLayoutContainerBehaviour.Make<VeskAutoLayoutContainerBehaviour>().SetLayoutStyle(std::move(style));
}

YRHorizontalLayout& UIComponentFactory::CreateHorizontalLayout(YRAlignment align, bool isImmediate, bool isReverse) {
  auto style = std::make_shared<HorizontalLayoutStyle>();
  style->Align = align;
  style->IsImmediate = isImmediate;
  style->IsReverse = isReverse;
  auto& layout = _yrHorizontalLayout.Make<YRHorizontalLayout>();
  layout.Initialize(std::move(style));
  return layout;
}

YRVerticalLayout& UIComponentFactory::CreateVerticalLayout(YRAlignment align, bool isImmediate, bool isReverse) {
  auto& layout = _yrVerticalLayout.Make<YRVerticalLayout>();
  layout.Initialize(align, isImmediate, isReverse);
  return layout;
}

YRGridLayout& UIComponentFactory::CreateGridLayout(int maxColumn, float gridItemWidth, float gridItemHeight) {
  auto& layout = _yrGridLayout.Make<YRGridLayout>();
  layout.Initialize(std::make_shared<GridLayoutStyle>(GridLayoutStyle{maxColumn, gridItemWidth, gridItemHeight}));
  return layout;
}

// ---- skeletons

/// Destroys a component unless it was returned to the caller, since the caller's screen may have closed while it
/// loaded.
template <class T> class DestroyUnlessReleased {
 public:
  explicit DestroyUnlessReleased(T& component) : _component(component) {}
  DestroyUnlessReleased(const DestroyUnlessReleased&) = delete;
  ~DestroyUnlessReleased() {
    if (_component) _component->Host().Destroy();
  }
  T& operator*() const { return *_component; }
  T* Release() { return std::exchange(_component, nullptr).Get(); }

 private:
  WeakRef<T> _component;
};

YRSkel& UIComponentFactory::CreateSkel(std::string_view key, float scale, int posX, int posY, bool flipX) {
  auto& skel = _yrSkel.Make<YRSkel>();
  skel.Initialize(key, scale, posX, posY, flipX);
  return skel;
}

Task<YRSkel*> UIComponentFactory::CreateSkel(std::string category, std::string key, int posX, int posY, bool flipX,
                                             bool useUpdateAddByte) {
  DestroyUnlessReleased skel(_yrSkel.Make<YRSkel>());
  co_await (*skel).Initialize(category, key, posX, posY, flipX, useUpdateAddByte);
  co_return skel.Release();
}

Task<YRSkinSkel*> UIComponentFactory::CreateSkinSkel(std::string key, float scale, int posX, int posY, bool flipX) {
  DestroyUnlessReleased skel(_yrSkinSkel.Make<YRSkinSkel>());
  co_await (*skel).Initialize(key, scale, posX, posY, flipX);
  co_return skel.Release();
}

YRLayeredSkel& UIComponentFactory::CreateLayeredSkel(std::string_view key, int scale, YRLayeredSkel::LayerDic layerDic,
                                                     int posX, int posY, bool flipX) {
  auto& skel = _yrLayeredSkel.Make<YRLayeredSkel>();
  skel.Initialize(key, scale, std::move(layerDic), posX, posY, flipX);
  return skel;
}

Task<YRSkinLayeredSkel*> UIComponentFactory::CreateSkinLayeredSkel(std::string key, int scale,
                                                                   YRLayeredSkel::LayerDic layerDic, int posX, int posY,
                                                                   bool flipX) {
  DestroyUnlessReleased skel(_yrSkinLayeredSkel.Make<YRSkinLayeredSkel>());
  co_await (*skel).Initialize(key, scale, layerDic, posX, posY, flipX);
  co_return skel.Release();
}

}  // namespace Halvo
