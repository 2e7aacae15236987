#include "game/features/fishing/water/FishingBucketView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/features/fishing/FishingPictures.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

static void Toggle(BaseUIComponent& mark, bool on) { on ? mark.Show() : mark.Hide(); }

void FishingBucketItem::UpdateData(const FishingFishSumData& fish) {
  constexpr float ALONE = -9, OVER_THE_OTHER = 10;
  FishingPictures::LoadFish(*_thumbnail, fish.Code, _textureLoader);
  _sumText->SetText(StringUtility::join("<color=#C49E6B>×</color> ", Format::N0(fish.Sum)));
  _newRecordBalloon->SetPosition(0, fish.IsKingSize ? OVER_THE_OTHER : ALONE);
  Toggle(*_newRecordBalloon, fish.IsOverSize);
  Toggle(*_kingSizeBalloon, fish.IsKingSize);
  Toggle(*_newIcon, fish.IsNew);
  _maxSizeText->SetText(fish.GetFishCurrentSizeTxt());
  Toggle(*_maxSizeContainer, fish.Type == "fish");  // other things have no size
}

void FishingBucketView::Initialize(WeakRef<ITextureLoader> loader) {
  constexpr float WIDTH = 265, MARGIN = 33;
  _textureLoader = std::move(loader);
  SetOffsetMin(ViewConfiguration::SafeAreaLeft(), 0);
  SetOffsetMax(-ViewConfiguration::SafeAreaRight(), 0);
  _listContainer->SetSize(WIDTH, ViewConfiguration::CanvasHeight() - MARGIN);
  _scroll->SetContent(*_scrollContainer);
  _scrollContainer->SetPadding({.Left = 3, .Top = 15, .Bottom = 15, .Paddings = {29}});
}

void FishingBucketView::UpdateData(int todaySum, int currentSum, const Catches& catches) {
  _scrollContainer->ResetAll();
  for (auto& [code, fish] : std::views::reverse(catches)) {
    auto& item = UIComponentFactory::Make<FishingBucketItem>("fishing/BucketItem");
    item.Initialize(_textureLoader);
    item.UpdateData(*fish);
    item.Button().OnClick([this, fish = fish] { OnTappedFish(fish); });
    _scrollContainer->AddLeft(item);
  }
  _scrollContainer->Refresh();
  _scroll->SetViewportSize(_scrollContainer->Width(), _scrollContainer->Height(), true);
  _todaySumText->SetText(Format::N0(todaySum));
  _currentSumText->SetText(Format::N0(currentSum));
  Toggle(*_emptyContainer, catches.empty());
}

REGISTER_COMPONENT(FishingBucketItem);
REGISTER_COMPONENT(FishingBucketView);

}  // namespace Halvo
