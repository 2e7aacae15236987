#include "game/core/services/ResourceLoader.h"
#include "game/core/services/StringUtility.h"
#include "game/ui/toolkit/TextUtility.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

void DebugUtility::DrawSizeRectangle(BaseUIComponent& component, uint32_t color, float alpha, int fontSize,
                                     uint32_t fontColor) {
  auto& factory = UIComponentFactory::Instance();
  const float width = component.Width(), height = component.Height();
  auto& area = factory.CreateImage(width, height, color, alpha);
  area.SetImage(ResourceLoader::LoadSprite("Rect")).SetImageType(Fill::Sliced);
  area.AddTo(component);

  const auto write = [&](std::string text) -> YRText& {
    auto& label = factory.CreateText(width, height, fontSize, UIConstant::FontNameHiragino, fontColor, 0.7f, 1);
    label.SetText(std::move(text));
    label.AddTo(area);
    return label;
  };
  write(StringUtility::join(width, "x", height)).SetAlignment(TextAnchor::Middle);
  auto& place = write(StringUtility::join("x:", component.X(), "　\ny:", component.Y(), "　"));
  place.SetSize(100, 100);
  place.SetSize(place.TextPreferredWidth(), place.TextPreferredHeight());
  place.SetPosition(5, -5);
}

void DebugUtility::DrawSizeRectangleChildren(BaseUIComponent& component, bool isChildrenOnly, uint32_t color,
                                             float alpha, int fontSize, uint32_t fontColor) {
  for (auto* element : component.Host().FindAllInSubtree<BaseUIComponent>()) {
    if (element != &component || !isChildrenOnly) DrawSizeRectangle(*element, color, alpha, fontSize, fontColor);
  }
}

}  // namespace Halvo
