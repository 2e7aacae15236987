#include "game/features/profile/HonorItemView.h"

#include "engine/data/Resources.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/URLConfiguration.h"
#include "game/ui/toolkit/Pictures.h"

namespace Halvo {

HonorItemView::Title HonorItemView::EmptyTitle() {
  const auto none = std::make_shared<UserTrophyData>();
  none->Name = "称号なし";
  return none;
}

void HonorItemView::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  Unselect();
}

void HonorItemView::UpdateData(Title data) {
  _data = std::move(data);
  const std::string badge = _data->IsLocked ? "" : _data->Badge;
  _nameText->SupportRichText(false).SetText(_data->IsLocked ? "？？？？？？？？？？" : _data->Name);
  SetStyle(badge);
  constexpr float EDGE = 10, BESIDE_THE_BADGE = 46;
  _nameText->UIRect().SetOffsets({badge.empty() ? EDGE : BESIDE_THE_BADGE, 3}, {-EDGE, -1});
  if (badge.empty()) {
    Pictures::Cancel(*_badgeFront);
    _badgeFront->Hide();
  } else {
    _badgeFront->Show();
    Pictures::Show(*_badgeFront, {URLConfiguration::GetTrophyIconURL(badge)}, _textureLoader);
  }
  if (_data->IsLocked) Disable();
  if (_data->IsSetting) Select();
}

void HonorItemView::SetStyle(std::string_view badge) {
  static constexpr struct {
    std::string_view Metal;
    uint32_t Colour;
  } STYLES[]{{"gold", 0xA0820B}, {"silver", 0x8D99AD}, {"bronze", 0xB67445}, {"green", 0x17A319}, {"none", 0x93959A}};
  const auto* const fits = std::ranges::find_if(
      STYLES, [badge](auto& style) { return style.Metal == "none" || badge.find(style.Metal) != badge.npos; });
  _badgeBackground->SetImage(Resources::Get<Sprite>("social/honor-" + std::string(fits->Metal)));
  _nameText->SetColor(fits->Colour);
}

void HonorItemView::Select() {
  YRBaseButton::Select();
  _selectedBackground->Show();
}

void HonorItemView::Unselect() {
  YRBaseButton::Unselect();
  _selectedBackground->Hide();
}

REGISTER_COMPONENT(HonorItemView);

}  // namespace Halvo
