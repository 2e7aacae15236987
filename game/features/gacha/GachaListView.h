#pragma once
#include "game/features/gacha/GachaUtility.h"
#include "game/ui/toolkit/YRLayouts.h"
#include "game/ui/toolkit/YRScroll.h"

namespace Halvo {

/// Banner of a gacha, with a label for its best offer.
class GachaListBanner final : public YRBaseButton {
 public:
  void UpdateData(const GachaListData& gacha, WeakRef<ITextureLoader> loader);
  /// Shows a balloon with `text`, or hides it if that is empty.
  void ShowRemainingTime(std::string text);
  void Select() override;
  void Unselect() override;

  void Describe(auto& field) {
    YRBaseButton::Describe(field);
    FIELDS(field, _outline, _bannerImage, _newIcon, _balloonImage, _countText, _labelBackground, _label,
           _targetLabelBackground, _targetLabel);
  }

 private:
  void ShowLabel(const GachaListData& gacha);
  void SetSaleLabel(const GachaListPaymentData& payment, bool isFirst);
  void SetRarityFixedLabel(const std::string& rarity, int times);
  void SetLabel(const std::string& text, bool isForSeveral = false);
  void SetTargetLabel(const char* text, float x, const char* ribbon);

  WeakRef<YRImage> _outline, _bannerImage, _newIcon, _balloonImage, _labelBackground, _targetLabelBackground;
  WeakRef<YRText> _countText, _label, _targetLabel;
  std::string _bannerCode;
};

/// List of the current gachas.
class GachaListView final : public BaseUIComponent {
 public:
  Callback<void(int index)> OnChangeGachaHandler;

  void Initialize(WeakRef<ITextureLoader> loader);
  void UpdateData(const DataList<GachaListData>& list, const std::string& currentCode);
  /// Updates the remaining times. Returns whether all gachas with an end are over.
  bool UpdateCountText(const DataList<GachaListData>& list);
  /// Returns the text for the remaining time. Empty if that is a day or more. Sets `isEnd` to false if `end` is in the
  /// future.
  static std::string GetRestTime(double end, bool& isEnd);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _scroll, _scrollContainer);
  }

 private:
  void Select(size_t index);

  WeakRef<YRScroll> _scroll;
  WeakRef<YRVerticalLayout> _scrollContainer;
  WeakRef<ITextureLoader> _textureLoader;
  std::vector<WeakRef<GachaListBanner>> _bannerList;
};

}  // namespace Halvo
