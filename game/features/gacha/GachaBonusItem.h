#pragma once
// Labels for the bonuses of repeated draws.
#include "game/features/gacha/GachaUtility.h"

namespace Halvo {

/// Bonus that comes with the n-th draw.
class GachaBonusItem final : public InteractiveUIComponent {
 public:
  void Initialize(WeakRef<ITextureLoader> loader, bool isTapMotion);
  void UpdateData(const GachaBonusRewardData& bonus, int playedCount, bool isArrow);
  /// Shows the next bonus. Hides itself if there is none.
  void ShowNext(const GachaListData& gacha);
  using InteractiveUIComponent::OnClick;
  void OnClick(Callback<void()> action);

  void Describe(auto& field) {
    InteractiveUIComponent::Describe(field);
    FIELDS(field, _thumbnail, _rareLabel, _highRareLabel, _countContainer, _countText, _getLabel, _arrow);
  }

 private:
  void Swell(bool isPressed);

  WeakRef<YRImage> _thumbnail, _rareLabel, _highRareLabel, _countContainer, _getLabel, _arrow;
  WeakRef<YRText> _countText;
  WeakRef<ITextureLoader> _textureLoader;
};

/// Price of the n-th draw.
class GachaBonusPrice final : public BaseUIComponent {
 public:
  void UpdateText(int count, int price);
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _countText, _priceText);
  }

 private:
  WeakRef<YRText> _countText, _priceText;
};

/// Label of items that include a crystal.
class GachaCrystalUpIcon final : public BaseUIComponent {
 public:
  /// Hides the label if the item includes no crystal.
  void UpdateData(const std::string& crystalCode, std::string_view rarity, WeakRef<ITextureLoader> loader);
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _thumbnail, _highRare, _superRare);
  }

 private:
  WeakRef<YRImage> _thumbnail, _highRare, _superRare;
  std::string _crystalCode;
};

}  // namespace Halvo
