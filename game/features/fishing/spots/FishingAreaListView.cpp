#include "game/features/fishing/spots/FishingAreaListView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/framework/ViewConfiguration.h"
#include "game/platform/AnalyticsManager.h"

namespace Halvo {

void FishingAreaListView::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  _head->SetPosition(ViewConfiguration::SafeAreaLeft(), 0);
}

void FishingAreaListView::UpdateData(const FishingAreaListData& spots) {
  _scrollContainer->ResetAll();
  _fishingAreaInformationViewList.clear();
  std::string lastOpen;
  for (auto& spot : spots.List) {
    Add(spot);
    if (!spot->IsLocked) lastOpen = spot->Name;
  }
  _scrollContainer->Refresh();
  _scroll->SetViewportSize(_scrollContainer->Width(), _scrollContainer->Height(), true);
  AnalyticsManager::Instance().SetUserProfile("つり場開放状況", lastOpen);
}

/// Adds a panel. The first one determines the vertical position of all.
void FishingAreaListView::Add(const std::shared_ptr<FishingAreaData>& spot) {
  constexpr float SIGN_HEIGHT = 33, MARGIN = 15, GAP = 20;
  using View = ViewConfiguration;
  auto& panel = *_fishingAreaInformationViewTemplate->Clone().Get<FishingAreaInformationView>();
  if (_fishingAreaInformationViewList.empty()) {
    _scrollContainer->SetPadding({.Left = View::SafeAreaLeft() + MARGIN,
                                  .Right = View::SafeAreaRight() + MARGIN,
                                  .Top = -SIGN_HEIGHT - (View::CanvasHeight() - SIGN_HEIGHT - panel.Height()) / 2,
                                  .Paddings = {GAP}});
  }
  panel.Initialize(_textureLoader);
  panel.UpdateData(*spot);
  panel.SubmitButton().OnClick([this, spot] { OnGotoArea(spot); });
  panel.FishInfoButton().OnClick([this, spot] { OnFishInfo(spot->Code); });
  panel.RewardsButton().OnClick([this, spot] { OnRewards(spot->Code); });
  _scrollContainer->AddTop(panel);
  _fishingAreaInformationViewList.push_back(panel);
}

void FishingAreaListView::ShowUnlockConditionBalloon(float delay) {
  for (auto& panel : _fishingAreaInformationViewList) panel->ShowUnlockConditionBalloon(delay);
}

REGISTER_COMPONENT(FishingAreaListView);

}  // namespace Halvo
