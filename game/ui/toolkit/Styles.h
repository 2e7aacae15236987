#pragma once
// Styles: sizes, colours and texts that controls read when they are initialised. Several controls can share a style;
// changing it then affects all of them.
#include "engine/render/text/TextLayout.h"
#include "game/core/names/Constant.h"
#include "game/framework/LayoutUtility.h"
#include "game/ui/toolkit/UIConstant.h"

namespace Halvo {

enum class YRDirectionAlignment { Horizontal, Vertical };
enum class UIPattern { Wood, DarkWood, Stripe };

struct BaseStyle {
  float Width = 0, Height = 0;
};

struct InteractiveStyle : BaseStyle {
  std::string TapSound;
};

struct SimpleButtonStyle : InteractiveStyle {
  bool EnableShadow = false;
  Vec2 LockIconPosition, LockIconSize;
  std::shared_ptr<SimpleButtonStyle> Clone() const { return std::make_shared<SimpleButtonStyle>(*this); }
};

struct ImageButtonStyle : SimpleButtonStyle {
  uint32_t EnableColor = 0xFFFFFF, DisableColor = 0xC4C4C4;
  float EnableAlpha = 1, DisableAlpha = 1;
  std::shared_ptr<ImageButtonStyle> Clone() const { return std::make_shared<ImageButtonStyle>(*this); }
};

struct ButtonStyle : ImageButtonStyle {
  float ThickSize = 4, TappedThickSize = 1, OutlineSize = 0;
  uint32_t EnableOutlineColor = 0xFFFFFF, DisableOutlineColor = 0xC4C4C4;
  float EnableOutlineAlpha = 1, DisableOutlineAlpha = 1;
  uint32_t EnableThickColor = 0xFFFFFF, DisableThickColor = 0xC4C4C4;
  float EnableThickAlpha = 1, DisableThickAlpha = 1;
  std::shared_ptr<ButtonStyle> Clone() const { return std::make_shared<ButtonStyle>(*this); }
};

/// Style of thick and jelly buttons.
struct ThickButtonStyle {
  std::string ColorType{UIConstant::ColorTypePink}, ShapeType{UIConstant::ShapeTypeRoundRect};
  float ButtonWidth = 96, ButtonHeight = 28, ThickSize = 4, TappedThickSize = 1, OutlineSize = 4;
  int FontSize = 14;
  std::string FontFamily{UIConstant::FontNameHiragino};
  std::string TapSound;
  std::shared_ptr<ThickButtonStyle> Clone() const { return std::make_shared<ThickButtonStyle>(*this); }
};

/// Has sizes and a tap sound of its own beside the inherited ones with the same names.
struct JellyButtonStyle : ButtonStyle {
  std::string ColorType{UIConstant::ColorTypePink}, ShapeType{UIConstant::ShapeTypeRoundRect};
  float ButtonWidth = 96, ButtonHeight = 28, ThickSize = 4, TappedThickSize = 1, OutlineSize = 4;
  int FontSize = 14;
  std::string FontFamily{UIConstant::FontNameHiragino};
  std::string TapSound;
  /// Copies only the fields that this class declares.
  std::shared_ptr<JellyButtonStyle> Clone() const;
};

struct AnchorLayoutStyle : BaseStyle {
  YRDirectionAlignment TopLeftDirectionAlign{}, BottomLeftDirectionAlign{}, TopRightDirectionAlign{},
      BottomRightDirectionAlign{}, TopCenterDirectionAlign{}, MiddleCenterDirectionAlign{},
      BottomCenterDirectionAlign{};
  bool IsImmediate = false;
  bool EnableContainer = true;  // whether added components become children
};

struct WindowStyle : AnchorLayoutStyle {
  std::string Title;
  bool EnableCloseButton = true, EnableBackButton = false, EnableDotLine = true;
  UIPattern Pattern = UIPattern::Wood;
};

struct PopupWindowStyle : WindowStyle {
  bool EnableSubmitButton = true;
  std::string SubmitButtonLabel = "はい";
  bool EnableCancelButton = true;
  std::string CancelButtonLabel = "いいえ";
};

struct AutoLayoutStyle : BaseStyle {
  float MaxWidth = 0;
  Vec2 ItemSize;
  std::shared_ptr<Margins> Padding;  // these margins are shared with clones and with the caller
  Vec2 Spacing;
  std::shared_ptr<AutoLayoutStyle> Clone() const { return std::make_shared<AutoLayoutStyle>(*this); }
};

struct HorizontalLayoutStyle : BaseStyle {
  YRAlignment Align = YRAlignment::Top;
  bool IsImmediate = false, IsReverse = false;
};

struct VerticalLayoutStyle : HorizontalLayoutStyle {
  VerticalLayoutStyle() { Align = YRAlignment::Left; }
};

struct GridLayoutStyle {
  int MaxColumn = 0;
  float GridItemWidth = 0, GridItemHeight = 0;
  bool IsImmediate = false;
};

struct JumpTextStyle : BaseStyle {
  int FontSize = 14;
  uint32_t FontColor = 0xFFFFFF;
  std::string FontFamily{UIConstant::FontNameHiragino};
  TextAnchor Alignment = TextAnchor::UpperLeft;
  std::optional<uint32_t> OutlineColor;
  /// Returns a copy without the size.
  std::shared_ptr<JumpTextStyle> Clone() const;
};

struct ProgressBarStyle : BaseStyle {
  YRColor BarColor = YRColor::Green78DBAD, BackgroundColor = YRColor::BrownA9895D;
  Engine::TextAnchor TextAnchor = Engine::TextAnchor::Middle;
  YRColor TextColor = YRColor::WhiteFFFFFF;
  std::string FontFamily{UIConstant::FontNameHiragino};
  int FontSize = 10;
  float TimerIconSize = 12;
  YRColor TextDisableColor = YRColor::BlackA8A8A8;
};

struct RibbonLabelStyle : BaseStyle {
  std::string RibbonImageCategory, RibbonImageCode;
  YRColor TextColor = YRColor::WhiteFFFFFF;
  int FontSize = 22;
  std::string Label;
  float LabelPositionY = 0;
};

struct IconBarStyle {
  bool ShowBar = true;
  int BarWidth = 0, IconDiffX = 0;
  Colour BarFillColor{0, 0, 0, 0};
  std::string Description;
  bool ShowDescription = true;
};

struct ItemThumbnailStyle {
  float Size = 96, ThumbnailSize = 96;
  bool ShowValue = true;
};

struct SwitchStyle {
  int SwitchWidth = 80, SwitchHeight = 32, OutlineSize = 3, FontSize = 12;
  uint32_t FontColor = 0xFFFFFF;
  std::string FontFamily{UIConstant::FontNameHiragino};
  uint32_t LeftBackgroundColor = 0x78DBAD, RightBackgroundColor = 0xFF7C79;
  std::shared_ptr<SwitchStyle> Clone() const { return std::make_shared<SwitchStyle>(*this); }
};

struct ThickSwitchStyle {
  std::string ColorType{UIConstant::ColorTypeWood};
  int SwitchWidth = 84, SwitchHeight = 41, ThickSize = 4, OutlineSize = 4, FontSize = 22;
  std::string FontFamily{UIConstant::FontNameVesk};
  std::shared_ptr<ThickSwitchStyle> Clone() const { return std::make_shared<ThickSwitchStyle>(*this); }
};

/// Creates styles for buttons.
class UIStyleFactory {
 public:
  static std::shared_ptr<BaseStyle> CreateBaseStyle(float width, float height);
  static std::shared_ptr<InteractiveStyle> CreateInteractiveStyle(float width, float height, std::string tapSound);
  static std::shared_ptr<SimpleButtonStyle> CreateSimpleButtonStyle(float width, float height, Vec2 lockIconPosition,
                                                                    Vec2 lockIconSize, std::string tapSound,
                                                                    bool enableShadow);
  static std::shared_ptr<ImageButtonStyle> CreateImageButtonStyle(float width, float height, uint32_t enableColor,
                                                                  float enableAlpha, uint32_t disableColor,
                                                                  float disableAlpha, Vec2 lockIconPosition,
                                                                  Vec2 lockIconSize, std::string tapSound,
                                                                  bool enableShadow);
  static std::shared_ptr<ButtonStyle> CreateButtonStyle(
      float width, float height, float thickSize, float tappedThickSize, float outlineSize, uint32_t enableColor,
      float enableAlpha, uint32_t disableColor, float disableAlpha, uint32_t enableOutlineColor,
      float enableOutlineAlpha, uint32_t disableOutlineColor, float disableOutlineAlpha, uint32_t enableThickColor,
      float enableThickAlpha, uint32_t disableThickColor, float disableThickAlpha, Vec2 lockIconPosition,
      Vec2 lockIconSize, std::string tapSound, bool enableShadow);

  static std::shared_ptr<ButtonStyle> CreateGreenRoundRectButtonStyle(float width, float height);
  static std::shared_ptr<ButtonStyle> CreatePinkRoundRectButtonStyle(float width, float height);
  static std::shared_ptr<ButtonStyle> CreateWoodRoundRectButtonStyle(float width, float height);
  static std::shared_ptr<ButtonStyle> CreateGreenCircleButtonStyle(float size);
  static std::shared_ptr<ButtonStyle> CreateWoodGreenCircleButtonStyle(float size);
  static std::shared_ptr<ButtonStyle> CreatePinkCircleButtonStyle(float size);
  static std::shared_ptr<ButtonStyle> CreateWoodPinkCircleButtonStyle(float size);
  static std::shared_ptr<ButtonStyle> CreateWoodCircleButtonStyle(float size);
};

}  // namespace Halvo
