// The book of gardens when the line is bad.
#include "game/features/designs/AreaDesignPresenter.h"
#include "game/ui/toolkit/SceneTest.h"

using namespace Halvo;

TEST_F(SceneTest, TheBookOfGardensGoesOnWhateverTheLineDoes) {
  const std::string list = R"({"type":"user","page":1,"maxpage":2,"total":2,"list":[
      {"code":"a","storageCode":"design:1","title":"はるの にわ"},{"code":"b","storageCode":"design:2","isClear":true}]})";
  Replies["Area.CaptureAreaDesign"] = Texture::From(Picture(341, 128));
  const auto open = [&] {
    if (!Main->IsLoadedScene(ProjectScene::AreaDesign())) OpenBehindLoading("AreaDesign", "OpenAreaDesign");
  };
  EveryWaitEnds({{"design.list", open}});
  Answers["design.list"] = list;
  const auto press = [&](const char* button) {
    open();
    Wait(1);
    Tap(button);
  };
  EveryWaitEnds({
      {"design.preview", [&] { press("itemListButton"); }},
      {"design.remove", [&] { press("removeButton"), press("okButton"); }},
      {"design.save",
       [&] {
         open();
         Wait(1);
         Tap(*World::First<AreaDesignView>()->AreaDesignListView().Host().Below<AreaDesignListButton>(false)[1]);
         press("okButton");
         PlayUntil([&] { return !Waits.empty(); });  // the picture is packed beside the frames
       }},
  });
}
