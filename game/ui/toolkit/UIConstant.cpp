#include "game/ui/toolkit/UIConstant.h"

namespace Halvo {
namespace {

std::map<std::string, const Font*, std::less<>>& Fonts() {
  static std::map<std::string, const Font*, std::less<>> fonts;
  return fonts;
}

}  // namespace

void UIConstant::LoadFont(std::string_view path) {
  if (!Fonts().contains(path)) Fonts().emplace(path, &Font::Named(path));
}

const Font* UIConstant::GetFont(std::string_view path) {
  const auto found = Fonts().find(path);
  return found == Fonts().end() ? nullptr : found->second;
}

const Font& UIConstant::Loaded(std::string_view name) {
  if (const Font* font = GetFont(name)) return *font;
  throw std::out_of_range("the font " + std::string(name) + " is not loaded");
}

const MaterialRef& UIConstant::GetDefaultFontMaterial(bool isBold) {
  static const std::array MATERIALS{Material::Of("Text"), Material::Of("Text")};
  return MATERIALS[isBold];
}

MaterialRef UIConstant::GetShadowFontMaterial(bool isBold) {
  static const std::array MATERIALS{Material::Of("ShadowText"), Material::Of("ShadowText")};
  return MATERIALS[isBold];
}

UIConstant::OutlineFontMaterialDic& UIConstant::GetOutlineFontMaterialDic(bool isBold) {
  static std::array<OutlineFontMaterialDic, 2> materials;
  return materials[isBold];
}

MaterialRef UIConstant::GetOutlineFontMaterial(int fontSize, uint32_t color, bool isBold) {
  const auto& known = GetOutlineFontMaterialDic(isBold)[fontSize];
  const auto found = known.find(color);
  return found == known.end() ? CreateOutlineFontMaterial(fontSize, color, isBold) : found->second;
}

MaterialRef UIConstant::CreateOutlineFontMaterial(int fontSize, uint32_t color, bool isBold) {
  MaterialRef material = GetDefaultFontMaterial(isBold)->Copy();
  material->Values.Set("_FaceDilate", 0.f);
  material->Values.Set("_OutlineWidth", 0.2f);
  material->Values.Set("_OutlineColor", Colour::Rgb(color));
  return GetOutlineFontMaterialDic(isBold)[fontSize][color] = material;
}

}  // namespace Halvo
