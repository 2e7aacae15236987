#pragma once
// Helpers for the gallery pages that show the toolkit.
#include "game/core/services/ResourceLoader.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Gallery {

using namespace Halvo;

constexpr auto BOLD = UIConstant::FontNameHiraginoBold, PLAIN = UIConstant::FontNameHiragino;

inline UIComponentFactory& Factory() { return UIComponentFactory::Instance(); }
template <class T> T& FromLayout(const char* layout) { return UIComponentFactory::Make<T>(layout); }

template <class T> T& Put(const BaseUIComponent& on, T& what, float x, float y) {
  what.AddTo(on);
  what.SetPosition(x, y);
  return what;
}

inline YRText& AddText(const BaseUIComponent& on, std::string words, Box place, int size = 10,
                       TextAnchor align = TextAnchor::Left) {
  YRText& text = Factory().CreateText(place.w, place.h, size, PLAIN, 0x99784C, 1, 1);
  text.SetText(std::move(words)).SetAlignment(align).ApplyResizeTextForBestFit();
  return Put(on, text, place.x, place.y);
}

/// Adds a plate with a heading.
inline BaseUIComponent& AddPanel(const BaseUIComponent& on, const char* title, Box place) {
  auto& card = Factory().CreateImage(place.w, place.h, 0xFFFDF6, 1);
  card.SetImage(ResourceLoader::LoadSprite("row")).SetImageType(Fill::Sliced);
  Put(on, card, place.x, place.y);
  AddText(card, title, {8, -4, place.w - 16, 12}, 9);
  return card;
}

}  // namespace Gallery
