// Checks that the garden's tools stay usable after refused, lost and unanswered commands.
#include "game/core/services/ModeUtility.h"
#include "game/features/garden/AreaUIPresenter.h"
#include "game/features/garden/EditModeView.h"
#include "game/ui/toolkit/SceneTest.h"

using namespace Halvo;

TEST_F(SceneTest, GardenToolsSurviveFailedCommands) {
  Replies["Area.GetPlantHistory"] = std::vector<std::string>{"plant_tomato"};
  Open("AreaUI", "DidEnterArea");
  Wait(2);
  const GardeningMenuView& menu = World::FindComponent<AreaUIPresenter>()->View().GardeningMenu();
  const auto choose = [&](YRRichButton& (GardeningMenuView::*button)() const) {
    Call("DidEnterArea");
    Wait(1);
    Tap(menu.GardeningMenuButton());
    Wait(1);
    Tap((menu.*button)());
  };
  CheckAllOutcomes({
      {"item.garden.recommend.list", [&] { choose(&GardeningMenuView::PlantButton); }},
      {"item.garden.list", [&] { Call("RequestPlantList", "vegetable", 1); }},
      {"item.garden.target.list", [&] { Call("RequestPlantList", "history", 1); }},
      {"user.item.list", [&] { choose(&GardeningMenuView::WaterButton); }},
      {"area.soilmix.check",
       [&] {
         if (const auto* const edit = World::FindComponent<EditModeView>()) Tap(edit->SubmitButton());
         choose(&GardeningMenuView::EditButton);
       }},
      {"abundance.status", [&] { Call("RequestAbundanceStatus", false); }},
  });
  ModeUtility::CurrentAreaMode = SelectMode::Normal;
}
