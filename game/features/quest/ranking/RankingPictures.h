#pragma once
#include <map>

#include "game/ui/toolkit/ItemThumbnail.h"

namespace Halvo {

/// What all views of the ranking need for players and rewards.
class RankingPictures {
 public:
  using Item = std::shared_ptr<BaseItemData>;

  const WeakRef<ITextureLoader> Loader;
  const Callback<void(const Item&)> OnTappedReward;

  RankingPictures(WeakRef<ITextureLoader> loader, Callback<void(const Item&)> onTappedReward)
      : Loader(std::move(loader)), OnTappedReward(std::move(onTappedReward)) {}

  /// As wide as this. The image is an empty face until the player is there.
  void LoadPortrait(YRImage& image, const std::string& player, float width);

 private:
  std::map<std::string, std::string> _addresses;  // each stays the same, or standings that come anew bring all anew
};
using RankingPicturesRef = std::shared_ptr<RankingPictures>;

/// One reward in the middle of its place, or two beside each other.
class RankingRewards final : public BaseUIComponent {
 public:
  /// False if there are none.
  bool UpdateData(const DataList<BaseItemData>& items, const RankingPicturesRef& pictures);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _reward0, _reward1, _left);
    field("emptyRewardImage", _emptyRewardImage, Optional);
  }

 private:
  WeakRef<ItemThumbnail> _reward0, _reward1;
  WeakRef<YRImage> _emptyRewardImage;
  float _left = 0;  // the first of two
  std::array<std::string, 2> _shown;
};

/// "1,205位".
std::string RankText(int32_t rank);
std::string PointText(int32_t points);

}  // namespace Halvo
