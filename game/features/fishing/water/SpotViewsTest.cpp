// Tests of the scenery and of the bucket.
#include "game/features/fishing/water/FishingBucketView.h"
#include "game/features/fishing/water/FishingGroundView.h"
#include "game/features/fishing/water/TestPond.h"
#include "game/ui/toolkit/UITest.h"

using namespace Halvo;
using testing::ElementsAre;

using SpotViewsTest = ControlTest;

static std::string Words(const Node& in, const char* path) { return in.Find(path)->Get<YRText>()->Text(); }

TEST_F(SpotViewsTest, TheGroundHasLayersAndReportsTouches) {
  Files::Write(Folder + "/layouts/Ground.xml",
               R"(<template anchor="0.5,0.5" pivot="0.5,0.5" size="0,0"><FishingGroundView/>
    <node id="tapArea" anchor="0.5,0.5" pivot="0.5,0.5" size="10,10"><YRImage/><Image/></node>
    <node id="areaRulerImage" anchor="0.5,0.5" pivot="0.5,0.5" size="100,100"><YRImage/><Image touchable="false"/></node>
  </template>)");
  Resources::AddFolder(Folder);
  HostSkelLoader skels;
  YRSkel::SetContentLoader(skels);
  auto& ground = UIComponentFactory::Make<FishingGroundView>("Ground");
  ground.Host().SetParent(&canvas);
  ground.Initialize();
  std::vector<Vec2> touches;
  ground.PointerClick = [&](Vec2 place) { touches.push_back(place); };
  RunFrames(1);
  SendTouch(InputEvent::Press, ground.TapArea());
  EXPECT_THAT(touches, ElementsAre(Vec2{}));
  SendTouch(InputEvent::Release, ground.TapArea());
  EXPECT_EQ(touches.size(), 1u) << "only the press is reported";

  const TaskHandle loading = Start(ground, [&]() -> Task<> {
    co_await ground.LoadBackgroundSkel("fishing_1_background");
    co_await ground.LoadWaterFrontSkel("fishing_1_over");
    co_await ground.LoadAvatarFrontSkel("fishing_1_front");
  });
  ASSERT_TRUE(RunUntilLoaded([&] { return !loading.Active(); }));
  ground.SetupBackgroundSkel();
  ground.SetupWaterFrontSkel();
  ground.SetupAvatarFrontSkel();
  ground.UpdateScale(2);
  ground.UpdateScale(0.25f);
  ground.StartAnimation();
  RunFrames(1);
  const WeakRef<YRSkel> front = ground.AvatarFrontSkel();
  EXPECT_EQ(front->Host().Scale(), (Vec2{0.5f, 0.5f}));
  EXPECT_EQ(front->Skeleton().Current(0).Name, "waiting_0");

  ground.RestartPreparation();
  EXPECT_FALSE(front || ground.BackgroundSkel() || ground.WaterFrontSkel()) << "removed before another spot is loaded";
  EXPECT_EQ(ground.AreaRulerImage().Width(), 387.5f);
}

TEST_F(SpotViewsTest, TheBucketListsEachCatch) {
  struct NoPictures final : Owner, ITextureLoader {
    Task<TextureRef> CreateLoadTask(std::string) override { co_return nullptr; }
    bool ClearCacheFile(std::string_view) override { return false; }
  } loader;
  const auto fish = [](const char* code, double size, bool isKing, bool isRecord) {
    FishingFishData fish;
    fish.Code = code;
    fish.Type = *code == 'b' ? "other" : "fish";
    fish.Size = size;
    fish.IsKingSize = isKing;
    fish.IsOverSize = isRecord;
    return std::make_shared<FishingFishSumData>(fish);
  };
  auto& bucket = FromLayout<FishingBucketView>("fishing/Bucket");
  std::string tapped;
  bucket.OnTappedFish = [&](auto& one) { tapped += one->Code; };
  bucket.Initialize(loader);
  bucket.Show();
  const auto rows = [&] { return bucket.Host().FindAllInSubtree<FishingBucketItem>(); };

  bucket.UpdateData(1200, 0, {});
  RunFrames(2);
  EXPECT_TRUE(bucket.Host().Find("listContainer/emptyContainer")->Active());
  EXPECT_EQ(Words(bucket.Host(), "listContainer/sums/todaySumText"), "1,200");

  bucket.UpdateData(1203, 3,
                    {{"a", fish("a", 12.5, false, true)},
                     {"boot", fish("boot", 0, false, false)},
                     {"c", fish("c", 250, true, true)}});
  RunFrames(2);
  EXPECT_FALSE(bucket.Host().Find("listContainer/emptyContainer")->Active());
  std::vector<std::string> seen;
  for (auto* row : rows()) {
    Node& node = row->Host();
    std::string text = Words(node, "sumText");
    if (node.Find("maxSizeContainer")->Active()) text += " " + Words(node, "maxSizeContainer/maxSizeText");
    if (node.Find("ribbons/kingSizeBalloon")->Active()) text += " king";
    const auto* record = node.Find("ribbons/newRecordBalloon")->Get<YRImage>();
    if (record->IsActive()) text += " record " + std::to_string(int(record->Y()));
    seen.push_back(text);
    row->Button().OnClick(Pointer());
  }
  const std::string ONE = "<color=#C49E6B>×</color> 1";
  EXPECT_THAT(seen, ElementsAre(ONE + " 2m 50cm king record 10", ONE, ONE + " 12.50cm record -9"));
  EXPECT_EQ(tapped, "cboota") << "listed from the latest catch";
}
