#pragma once
#include "game/ui/toolkit/PresentchanceItemThumbnail.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Cloud above the pages that shows one bonus reward: in full on the page of its step, and as a short preview on the
/// pages before.
class QuestPresentchanceView final : public BaseUIComponent {
 public:
  /// Position of the bonus among the pages; steps count from 1. `IsLast` and `HasPlayable` decide which text is shown
  /// once the bonus is gone.
  struct StepState {
    int PlayingStep = 0, PresentStep = 0, CurrentStep = 0;
    bool IsLast = false, HasPlayable = false;
  };
  Callback<void(const std::shared_ptr<BaseItemData>&)> OnTappedRewardItem;

  YRThickButton& FaqButton() const { return *_faqButton; }
  void Initialize(WeakRef<ITextureLoader> loader);
  /// Hides the view if `chance` is null.
  void UpdateData(const std::shared_ptr<PresentchanceData>& chance, const StepState& place, bool doMotion);
  void DoPopMotion();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _itemThumbnail1, _itemThumbnail2, _stepText, _valueText, _endText, _faqButton, _boxImage,
           _cloudImage);
  }

 private:
  void ShowPreview(const PresentchanceData& chance, int step);
  void ShowAll(const PresentchanceData& chance, const StepState& place);
  void ShowRewards(const PresentchanceData& chance);
  void ShowStatus(const PresentchanceData& chance, const StepState& place);
  void ShowEnded(const PresentchanceData& chance, const StepState& place);
  void SetThumbnail(PresentchanceItemThumbnail& thumbnail, const std::shared_ptr<QuestRewardData>& reward);
  void ShowValue(std::string text, float spacing = -2);

  WeakRef<PresentchanceItemThumbnail> _itemThumbnail1, _itemThumbnail2;
  WeakRef<YRText> _stepText, _valueText, _endText;
  WeakRef<YRThickButton> _faqButton;
  WeakRef<YRImage> _boxImage, _cloudImage;
  WeakRef<ITextureLoader> _textureLoader;
  std::string _questId, _status;
  bool _isPresentIndex = false;  // the page of the bonus' own step is shown
  bool _isPreview = false;
};

}  // namespace Halvo
