#pragma once
#include "engine/scene/Layout.h"
#include "game/foundation/qnkit/ComponentSingleton.h"
#include "game/ui/toolkit/ItemThumbnail.h"
#include "game/ui/toolkit/LayoutContainers.h"
#include "game/ui/toolkit/YRArrow.h"
#include "game/ui/toolkit/YRBalloon.h"
#include "game/ui/toolkit/YRElastic.h"
#include "game/ui/toolkit/YRInputField.h"
#include "game/ui/toolkit/YRLayouts.h"
#include "game/ui/toolkit/YRRichButton.h"
#include "game/ui/toolkit/YRScroll.h"
#include "game/ui/toolkit/YRScrollPageViewController.h"
#include "game/ui/toolkit/YRSkel.h"
#include "game/ui/toolkit/YRThickButton.h"
#include "game/ui/toolkit/YRWindow.h"

namespace Halvo {

/// Creates controls from their templates, which are the layouts in "ui". The caller places and destroys them.
class UIComponentFactory final : public QNKit::ComponentSingleton<UIComponentFactory> {
 public:
  /// Creates a component from any template, also for controls of other folders.
  template <class T> static T& Make(const std::string& layout) {
    return *Template::Load(layout)->Clone().template Get<T>();
  }

  // ---- pictures, texts and containers
  YRImage& CreateImage(float width, float height, uint32_t color, float alpha);
  YRImage& CreateDotLine(int dotWidth) { return dotWidth == 8 ? _dotLine8.Make<YRImage>() : _dotLine5.Make<YRImage>(); }
  YRText& CreateText(float width, float height, int fontSize, std::string_view fontName, uint32_t color,
                     float lineSpacing, float alpha);
  YRElasticImage& CreateElasticImage(float width, float height, uint32_t color, float alpha);
  YRElasticText& CreateElasticText(float width, float height, int fontSize, std::string_view fontName, uint32_t color,
                                   float alpha, float lineSpacing);
  BaseUIComponent& CreateBaseComponent(float width, float height);
  InteractiveUIComponent& CreateInteractiveComponent(float width, float height);

  // ---- buttons
  YRBaseButton& CreateButton(float width, float height, uint32_t color, float alpha);
  /// The colour types "green", "pink", "transparent" and "wood" have templates of their own.
  YRThickButton& CreateThickButton(std::string title, float width, float height, std::string_view colorType,
                                   int fontSize);
  YRThickButton& CreateCancelButton(float size = 0, float outlineSize = 0, float thickSize = 0,
                                    float tappedThickSize = 0, std::string_view colorType = {});
  YRThickButton& CreateCircleButton(float size, std::string_view colorType = {});
  YRRichButton& CreateRichButton(const ImageButtonStyle& style);

  // ---- signs, fields and lists
  YRArrow& CreateArrow() { return _yrArrow.Make<YRArrow>(); }
  YRBalloon& CreateBalloon() { return _yrBalloon.Make<YRBalloon>(); }
  /// The template determines fonts, alignment and line breaks.
  YRInputField& CreateInputField(float width, float height, std::string placeholderText, int limit);
  YRScrollPageViewController& CreateYRScrollPageViewController(float width, float height, int column, int row,
                                                               Vec2 itemSize, Margins padding, Vec2 spacing,
                                                               Callback<void(int page)> preparePage);
  ItemThumbnail& CreateItemThumbnail(float size, float thumbnailSize, bool showValue);

  // ---- windows
  YRWindow& CreateWindow() { return _yrWindow.Make<YRWindow>(); }
  YRWindow& CreateWindowCloth();
  YRWindow& CreateWindowWood();
  YRScroll& CreateScroll(float width, float height, float scrollSize, std::string direction);

  // ---- layouts
  /// `padding` is shared, not copied.
  VeskAutoLayoutContainerBehaviour& CreateAutoLayoutContainer(Vec2 itemSize, std::shared_ptr<Margins> padding,
                                                              Vec2 spacing, float maxWidth);
  YRHorizontalLayout& CreateHorizontalLayout(YRAlignment align, bool isImmediate, bool isReverse);
  YRVerticalLayout& CreateVerticalLayout(YRAlignment align, bool isImmediate, bool isReverse);
  YRGridLayout& CreateGridLayout(int maxColumn, float gridItemWidth, float gridItemHeight);

  // ---- skeletons. The functions that return a task load the skeleton's data first
  YRSkel& CreateSkel(std::string_view key, float scale, int posX, int posY, bool flipX);
  Task<YRSkel*> CreateSkel(std::string category, std::string key, int posX, int posY, bool flipX,
                           bool useUpdateAddByte);
  Task<YRSkinSkel*> CreateSkinSkel(std::string key, float scale, int posX, int posY, bool flipX);
  YRLayeredSkel& CreateLayeredSkel(std::string_view key, int scale, YRLayeredSkel::LayerDic layerDic, int posX,
                                   int posY, bool flipX);
  Task<YRSkinLayeredSkel*> CreateSkinLayeredSkel(std::string key, int scale, YRLayeredSkel::LayerDic layerDic, int posX,
                                                 int posY, bool flipX);

 private:
  /// Template that is loaded when it is first used.
  class CachedLayout {
   public:
    explicit CachedLayout(const char* layout) : _layout(layout) {}
    template <class T> T& Make() {
      if (!_template) _template = Template::Load(_layout);
      return *_template->Clone().template Get<T>();
    }

   private:
    const char* _layout;
    std::shared_ptr<const Template> _template;
  };

  CachedLayout _dotLine5{"ui/DotLine5"}, _dotLine8{"ui/DotLine8"}, _baseUIComponent{"ui/Base"},
      _interactiveUIComponent{"ui/Interactive"}, _yrImage{"ui/Image"}, _yrText{"ui/Text"},
      _yrElasticImage{"ui/ElasticImage"}, _yrElasticText{"ui/ElasticText"},
      _veskAutoLayoutContainerBehaviour{"ui/AutoLayoutContainer"}, _jellyButton{"ui/JellyButton"},
      _submitButton{"ui/SubmitButton"}, _cancelButton{"ui/CancelButton"},
      _transparentThickButton{"ui/TransparentButton"}, _woodButton{"ui/WoodButton"}, _circleButton{"ui/CircleButton"},
      _yrBaseButton{"ui/Button"}, _itemThumbnail{"ui/ItemThumbnail"}, _yrWindow{"ui/Window"}, _yrScroll{"ui/Scroll"},
      _yrHorizontalLayout{"ui/HorizontalLayout"}, _yrVerticalLayout{"ui/VerticalLayout"},
      _yrGridLayout{"ui/GridLayout"}, _yrSkel{"ui/Skel"}, _yrSkinSkel{"ui/SkinSkel"}, _yrLayeredSkel{"ui/LayeredSkel"},
      _yrSkinLayeredSkel{"ui/SkinLayeredSkel"}, _yrRichButton{"ui/RichButton"}, _yrArrow{"ui/Arrow"},
      _yrBalloon{"ui/Balloon"}, _yrInputField{"ui/InputField"},
      _yrScrollPageViewController{"ui/ScrollPageViewController"};
};

}  // namespace Halvo
