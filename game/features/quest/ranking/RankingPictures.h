#pragma once
#include <map>

#include "game/ui/toolkit/ItemThumbnail.h"

namespace Halvo {

/// Loads the portraits and reward pictures of the ranking's views.
class RankingPictures {
 public:
  using Item = std::shared_ptr<BaseItemData>;

  const WeakRef<ITextureLoader> Loader;
  const Callback<void(const Item&)> OnTappedReward;

  RankingPictures(WeakRef<ITextureLoader> loader, Callback<void(const Item&)> onTappedReward)
      : Loader(std::move(loader)), OnTappedReward(std::move(onTappedReward)) {}

  /// Loads a player's portrait and scales it to `width`. The image shows an empty face until then.
  void LoadPortrait(YRImage& image, const std::string& player, float width);

 private:
  std::map<std::string, std::string> _addresses;  // addresses of portraits by player, kept to reuse the portraits
};
using RankingPicturesRef = std::shared_ptr<RankingPictures>;

/// Pictures of up to two rewards. A single one is centred.
class RankingRewards final : public BaseUIComponent {
 public:
  /// Returns false if there are no rewards.
  bool UpdateData(const DataList<BaseItemData>& items, const RankingPicturesRef& pictures);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _reward0, _reward1, _left);
    field("emptyRewardImage", _emptyRewardImage, Optional);
  }

 private:
  WeakRef<ItemThumbnail> _reward0, _reward1;
  WeakRef<YRImage> _emptyRewardImage;
  float _left = 0;  // x position of the first of two rewards
  std::array<std::string, 2> _shown;
};

/// Returns a text like "1,205位".
std::string RankText(int32_t rank);
std::string PointText(int32_t points);

}  // namespace Halvo
