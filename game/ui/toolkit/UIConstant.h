#pragma once
#include <map>

#include "engine/render/Material.h"
#include "engine/render/text/Font.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Names, fonts and materials that all controls share.
class UIConstant {
 public:
  static constexpr std::string_view ColorTypePink = "pink", ColorTypeYellow = "yellow", ColorTypeGreen = "green",
                                    ColorTypeWood = "wood", ColorTypeTransparent = "transparent",
                                    ShapeTypeRoundRect = "roundRect", ShapeTypeCircle = "circle";
  static constexpr std::string_view FontNameArial = "Arial", FontNameHiragino = "A-OTF-UDShinMGoPr6N-DeBold",
                                    FontNameHiraginoBold = "A-OTF-UDShinMGoPr6N-Bold", FontNameVesk = "vesk";
  static constexpr std::string_view CurrencyStrFormat = "{0:N0}";  // format of amounts, for example "1,234"

  /// Returns whether the font has materials for outlines and shadows, which are sharp at any size.
  static bool IsHouseFont(std::string_view name) { return name == FontNameHiragino || name == FontNameHiraginoBold; }
  /// Loads the font before its first use.
  static void LoadFont(std::string_view path);
  /// Returns null if the font hasn't been loaded.
  static const Font* GetFont(std::string_view path);
  // Throw if the font hasn't been loaded.
  static const Font& FontArial() { return Loaded(FontNameArial); }
  static const Font& FontHiragino() { return Loaded(FontNameHiragino); }
  static const Font& FontHiraginoBold() { return Loaded(FontNameHiraginoBold); }
  static const Font& FontVesk() { return Loaded(FontNameVesk); }

  static const MaterialRef& GetDefaultFontMaterial(bool isBold);
  static MaterialRef GetShadowFontMaterial(bool isBold);
  /// Returns the material for this weight, size and colour, which all texts share. It is never destroyed.
  static MaterialRef GetOutlineFontMaterial(int fontSize, uint32_t color, bool isBold);
  using OutlineFontMaterialDic = std::map<int, std::map<uint32_t, MaterialRef>>;  // materials by size, then by colour
  static OutlineFontMaterialDic& GetOutlineFontMaterialDic(bool isBold);
  static MaterialRef CreateOutlineFontMaterial(int fontSize, uint32_t color, bool isBold);

 private:
  static const Font& Loaded(std::string_view name);
};

}  // namespace Halvo
