// Checks that the list of designs stays usable after refused, lost and unanswered commands.
#include "game/features/designs/AreaDesignPresenter.h"
#include "game/ui/toolkit/SceneTest.h"

using namespace Halvo;

TEST_F(SceneTest, DesignsSurviveFailedCommands) {
  const std::string list = R"({"type":"user","page":1,"maxpage":2,"total":2,"list":[
      {"code":"a","storageCode":"design:1","title":"はるの にわ"},{"code":"b","storageCode":"design:2","isClear":true},
      {"code":"c","storageCode":"design:3","isClear":true,"isLocked":true,"tesselCoin":3}]})";
  Replies["Area.CaptureAreaDesign"] = Texture::From(Picture(341, 128));
  const auto open = [&] {
    if (!Main->IsLoadedScene(ProjectScene::AreaDesign())) OpenBehindLoading("AreaDesign", "OpenAreaDesign");
  };
  CheckAllOutcomes({{"design.list", open}});
  Answers["design.list"] = list;
  Main->Model.UserStatus->TesselCoin->Balance = 99;
  const auto press = [&](const char* button) {
    open();
    Wait(1);
    Tap(button);
  };
  CheckAllOutcomes({
      {"design.preview", [&] { press("itemListButton"); }},
      {"design.remove", [&] { press("removeButton"), press("okButton"); }},
      {"design.storage.expand",
       [&] {
         open();
         Wait(1);
         if (Node* const asks = World::FindNode("areaDesignAddSlotView")) Tap(*asks->Find("cancelButton"));
         Wait(1);
         Tap(*World::FindComponent<AreaDesignView>()
                  ->AreaDesignListView()
                  .Host()
                  .FindAllInSubtree<AreaDesignListButton>(false)[2]);
         Wait(1);
         Tap("submitButton");
       }},
      {"design.save",
       [&] {
         open();
         Wait(1);
         Tap(*World::FindComponent<AreaDesignView>()
                  ->AreaDesignListView()
                  .Host()
                  .FindAllInSubtree<AreaDesignListButton>(false)[1]);
         press("okButton");
         RunUntil([&] { return !PendingCommands.empty(); });  // the PNG is encoded in another thread
       }},
  });
}
