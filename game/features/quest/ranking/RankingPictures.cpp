#include "game/features/quest/ranking/RankingPictures.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/ResourceLoader.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/URLConfiguration.h"
#include "game/ui/toolkit/Pictures.h"
#include "game/ui/toolkit/YRBaseButton.h"

namespace Halvo {

std::string RankText(int32_t rank) { return StringUtility::Digit3Separator(rank) + "位"; }
std::string PointText(int32_t points) { return StringUtility::Digit3Separator(points) + " pt"; }

void RankingPictures::LoadPortrait(YRImage& image, const std::string& player, float width) {
  image.SetImage(ResourceLoader::LoadSprite("UserEmptyIcon")).SetColor(0xF0EADA).PreserveAspect(true);
  image.SetSize(width, width);
  if (!Loader) return;
  std::string& address = _addresses[player];
  if (address.empty()) address = URLConfiguration::GetUserThumbnailURL(player, "left");
  Pictures::Replace(image, {address}, Loader, [&image, width] {
    const Vec2 pixels = image.ImageComponent().Picture->Pixels.Size();
    image.SetSize(width, pixels.y * width / pixels.x);
  });
}

bool RankingRewards::UpdateData(const DataList<BaseItemData>& items, const RankingPicturesRef& pictures) {
  constexpr int FONT_SIZE = 8;
  const std::array places{_reward0, _reward1};
  for (size_t i = 0; i < places.size(); ++i) {
    ItemThumbnail& place = *places[i];
    if (i >= items.size()) {
      place.Hide();
      continue;
    }
    place.Show();
    if (std::exchange(_shown[i], items[i]->Code) != items[i]->Code) place.LoadItem(*items[i], pictures->Loader);
    place.SetValueText(items[i]->Value, TextAnchor::LowerRight, FONT_SIZE, false, UIConstant::FontNameHiragino);
    place.Host().Find("button")->Get<YRBaseButton>()->OnClick(
        [pictures, item = items[i]] { pictures->OnTappedReward(item); });
  }
  _reward0->SetPosition(items.size() == 1 ? 0 : _left, _reward0->Y());
  if (_emptyRewardImage) items.empty() ? _emptyRewardImage->Show() : _emptyRewardImage->Hide();
  return !items.empty();
}

REGISTER_COMPONENT(RankingRewards);

}  // namespace Halvo
