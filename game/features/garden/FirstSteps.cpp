#include "game/features/garden/FirstSteps.h"

#include "engine/scene/Kinds.h"
#include "engine/ui/Image.h"
#include "game/features/garden/AreaUIPresenter.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/ui/windows/TutorialHelper.h"

namespace Halvo {

YRRichButton* FirstSteps::NextTool() const {
  const auto& menu = View().GardeningMenu();
  const bool hasRoom = Reciprocate(ProjectScene::Area(), "GetPlantableSoilNum").Or(0) > 0;
  if (hasRoom && !Model().IsShowedPlantTutorial) return &menu.PlantButton();
  if (!Model().IsShowedWaterTutorial) return &menu.WaterButton();
  return Model().IsShowedHarvestTutorial ? nullptr : &menu.HarvestButton();
}

void FirstSteps::WillEnterArea() { TutorialHelper::Instance().HideTapIcon(); }

void FirstSteps::Point(bool isMenuOpen) const {
  auto& guide = TutorialHelper::Instance();
  const bool isIdle = View().GardeningUI().GardeningMode() == SelectMode::Normal;  // else the button is put away
  YRRichButton* const tool = isIdle && Main().IsTutorial() && Main().IsSelfArea() ? NextTool() : nullptr;
  if (!tool) return guide.HideTapIcon();
  const auto& button = isMenuOpen ? *tool : View().GardeningMenu().GardeningMenuButton();
  auto& finger = guide.Tap("right", -24, 62);
  for (auto* picture : finger.Host().Below<Image>()) picture->Touchable = false;  // the button is what counts
  finger.AddTo(button);
  finger.SetAnchor({0.5f, 0.5f}, {0.5f, 0.5f});
  finger.SetPosition(-8, -8);
  finger.Show();
  // The circle glows behind the button, which is an animation and on no canvas. The finger points at it from the front.
  Node& pointer = guide.GetPointer("tap")->Host();
  Canvas& place = pointer.Get<Canvas>() ? *pointer.Get<Canvas>() : pointer.Add<Canvas>();
  place.SortingLayer = SortingLayerDefine::BaseUI;
  place.Order = SceneCanvasManager::Instance().GetSortingOrder(ProjectScene::AreaUI().ToString(),
                                                               int(SceneCanvas::AreaUI::BaseSkel));
}

LAYOUT_KIND(FirstSteps);

}  // namespace Halvo
