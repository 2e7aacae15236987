#include "game/features/fishing/rod/FishingShareView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/URLConfiguration.h"
#include "game/features/fishing/FishingPictures.h"
#include "game/ui/toolkit/Pictures.h"

namespace Halvo {

void FishingShareView::UpdateData(const FishingFishData& fish) {
  _thumbnail->SetTextureColor(0xFFFFFF, 1);
  FishingPictures::LoadFish(*_thumbnail, fish.Code, _textureLoader);
  _nameText->SetText(fish.Name);
  _sizeText->SetText(fish.Type == "fish" ? fish.GetFishSizeTxt() : std::string());

  FishingPictures::SetStars(*_rareIcon, fish.Rarity, {19, 23});
  SetVisible(*_newRecordLabel, fish.IsOverSize);
  SetVisible(*_kingSizeLabel, fish.IsKingSize);
}

void FishingShareView::CreateAvatar(const std::string& code) {
  constexpr float UNITS_PER_PIXEL = 0.35f;
  const std::string url = URLConfiguration::GetUserThumbnailURL(code, "left");
  Pictures::Show(*_avatarContainer, {url}, _textureLoader, [this] {
    const Vec2 size = _avatarContainer->ImageComponent().Picture->Pixels.Size() * UNITS_PER_PIXEL;
    _avatarContainer->SetSize(size.x, size.y);
  });
}

void FishingShareView::OnSavePhotoImage() {
  constexpr Vec2 MIDDLE{0.5f, 0.5f};
  _photoImage->AddTo(*_frameImage);
  _photoImage->SetAnchor(MIDDLE, MIDDLE).SetPivot(MIDDLE).SetPosition(0, 0);
  _photoImage->Host().SetScale({1, 1});
}

REGISTER_COMPONENT(FishingShareView);

}  // namespace Halvo
