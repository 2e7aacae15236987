#include "game/features/fishing/dialogs/FishingItemGetView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/features/fishing/FishingPictures.h"

namespace Halvo {

struct FishingItemGetView::Look {
  std::string_view Type;
  uint32_t TitleColor;
  const char* Title;
  uint32_t Top, Bottom, NameColor;
  float NameY, CloudY;
  std::vector<SpriteRef> FishingItemGetView::*Pictures;
  std::array<Vec2, 4> Places;
};

void FishingItemGetView::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  _closeButton->OnClick([this] { OnClose(_isLastReward); });
}

void FishingItemGetView::ApplyFormat(const std::string& type) {
  using View = FishingItemGetView;
  // clang-format off
  static const std::array<Look, 3> LOOKS{{
      {"figure", 0xFFB519, "フィギュアGET!", 0x46FFD3, 0x227DF6, 0x469DF6, -29, -31,
       &View::_decoFigure, {{{6, -86}, {-2, -89}, {5, 32}, {-8, 18}}}},
      {"reward", 0xFF7C79, "ごほうびGET!", 0xFFFD77, 0xFE5686, 0xFF7C79, -24, -10,
       &View::_decoReward, {{{5, -56}, {-6, -68}, {5, 49}, {-15, 65}}}},
      {"surprise", 0x6B60FF, "サプライズ!", 0xEC9FFF, 0x717CFF, 0x7970F4, -24, -10,
       &View::_decoSurprise, {{{5, -66}, {-3, -81}, {10, 49}, {-15, 77}}}},
  }};
  // clang-format on
  _type = type;
  const auto look = std::ranges::find(LOOKS, type, &Look::Type);
  if (look == LOOKS.end()) return;
  _titleBackground->SetColor(look->TitleColor);
  _titleText->SetText(look->Title);
  _background->From = Colour::Rgb(look->Top);
  _background->To = Colour::Rgb(look->Bottom);
  _nameText->SetColor(look->NameColor).SetPosition(0, look->NameY);
  _cloudImage->SetPosition(0, look->CloudY);
  const auto& pictures = this->*look->Pictures;
  for (size_t i = 0; i < std::min(_decorations.size(), pictures.size()); ++i) {
    UpdateImage(*_decorations[i], pictures[i], look->Places[i].x, look->Places[i].y);
  }
  SetVisible(*_figureHintText, type == "figure");
}

void FishingItemGetView::UpdateImage(YRImage& image, const SpriteRef& picture, float x, float y) {
  FishingPictures::SetPicture(image, picture, 2 / 3.f);
  image.SetPosition(x, y);
}

void FishingItemGetView::UpdateData(const BaseItemData& item, bool isLastReward) {
  _isLastReward = isLastReward;
  _thumbnail->LoadItem(item, _textureLoader);
  _copyrightText->SetText(item.Copyright);
  SetVisible(*_copyrightText, !item.Copyright.empty());
  _nameText->SetText(item.Name);
}

REGISTER_COMPONENT(FishingItemGetView);

}  // namespace Halvo
