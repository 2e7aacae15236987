// Tests of earnings: how many icons fall and where, how they reach their counters, and which scenes are notified.
#include "game/ui/drops/DropEntries.h"

#include "engine/scene/Scenes.h"
#include "game/core/services/SoundManager.h"
#include "game/framework/MainPresenterMock.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/framework/ViewConfiguration.h"
#include "game/protocol/commands/Gardening.h"
#include "game/protocol/records/PlayerStatusData.h"
#include "game/ui/drops/DropCountView.h"
#include "game/ui/drops/DropItemManager.h"
#include "game/ui/effects/YREffectManager.h"
#include "game/ui/toolkit/UITest.h"
#include "game/ui/toolkit/UIUtility.h"
#include "tools/heap/Heap.h"

using namespace Halvo;

namespace {

std::shared_ptr<DropData> Drop(const char* type, const char* code, int value, const char* rare = "") {
  auto drop = std::make_shared<DropData>();
  drop->Type = type;
  drop->Code = code;
  drop->Value = value;
  drop->Rare = rare;
  return drop;
}

struct Root final : MainPresenterMock {
  std::string events;
  int counted = 0;  // drops that were added to the player's totals

  void PipeScene(PipeCommand command, bool) override {
    events += command.SceneName + "." + std::string(command.MethodName) + " ";
  }
  CallValue ReciprocateScene(const PipeCommand& command) override {
    return command.MethodName == "SelfAvatarUIPosition" ? Vec3{568, 200, 0} : CallValue();
  }
  void OnEndDropItem(const std::vector<std::shared_ptr<DropData>>& drops) override { counted += int(drops.size()); }
};

class DropsTest : public UITest {
 protected:
  void SetUp() override {
    UITest::SetUp();
    root = &Node::Create("root").Add<Root>();
    Node& canvas = Node::Create("canvas");
    canvas.Add<Canvas>();
    burst = &canvas.Add<DropBurst>();
    burst->Canvas = canvas;
    burst->CollectHandler = [this](DropGroup group, int amount, bool isLast) {
      sums[group] += amount;
      lasts[group] += isLast;
    };
    burst->CompleteDropAllHandler = [this] { ++completed; };
    DropItemManager::Instance().Initialize();
  }

  /// Returns type and value of each icon.
  std::string Icons() const {
    std::string icons;
    for (auto* icon : World::FindNode("canvas")->FindAllInSubtree<DropItemView>()) {
      icons += icon->Data().Type + std::to_string(icon->Plan().DispValue) + " ";
    }
    return icons;
  }

  Root* root = nullptr;
  DropBurst* burst = nullptr;
  std::map<DropGroup, int> sums, lasts;
  int completed = 0;
};

}  // namespace

TEST_F(DropsTest, ValuesAreSplitIntoCoinsOfTen) {
  std::vector<DropBurst::ValueData> parts;
  DropBurst::GetDivideDispValue(1234, parts);
  EXPECT_EQ(parts, (std::vector<DropBurst::ValueData>{{1, 4}, {10, 3}, {100, 2}, {1000, 1}}));
  DropBurst::GetDivideDispValue(20000, parts);
  EXPECT_EQ(parts, (std::vector<DropBurst::ValueData>{{10000, 2}}));
  DropBurst::GetDivideDispValue(-3, parts);
  EXPECT_TRUE(parts.empty());
}

TEST_F(DropsTest, EqualDropsAreGroupedAndFlyToTheirCounter) {
  const auto item = Drop("item", "material_harvest_turnip", 4);
  burst->ShowDropItem({item, Drop("item", "material_harvest_turnip", 7), Drop("coin", "", 1200), Drop("lost", "x", 9)},
                      10, 10, 0, false);
  EXPECT_EQ(Icons(), "coin100 coin100 coin1000 item1 item10 ");
  EXPECT_EQ(item->Value, 4);  // the caller's record isn't changed
  Wait(10);
  EXPECT_EQ(sums, (std::map<DropGroup, int>{{DropGroup::Coin, 1200}, {DropGroup::Item, 11}}));
  EXPECT_EQ(lasts, (std::map<DropGroup, int>{{DropGroup::Coin, 1}, {DropGroup::Item, 1}}));
  EXPECT_EQ(completed, 1);
}

/// Once, some icons were counted in one group when they fell and in another when they landed, so that the basket never
/// disappeared.
TEST_F(DropsTest, NothingIsLeftAfterManyDrops) {
  DropBurst::Drops drops;
  for (const char* type :
       {"stamina", "coin", "garden", "rankingPoint", "lunepart", "lune", "tesselCoin", "skinset", "design",
        "pcfarmanimal", "cloth", "item", "faceparts", "furniture", "itemset", "unheard-of"}) {
    for (const char* code : {"soil_x", "furniture_x", "fishing_x", "material_crystal_x", "lune_x", "cooking_x", ""}) {
      for (const char* rare : {"", "rare"}) drops.push_back(Drop(type, code, 2, rare));
    }
  }
  burst->ShowDropItem(drops, 10, 10, 0, true);
  burst->ShowDropItem(drops, 10, 10, 500, false);
  EXPECT_GT(burst->DropCount(), 150);
  Wait(30);
  EXPECT_EQ(burst->DropCount(), 0);
  for (int group = 0; group <= int(DropGroup::Fishing); ++group)
    EXPECT_EQ(burst->RemainingCount(DropGroup(group)), 0) << group;
  EXPECT_EQ(completed, 1);
}

TEST_F(DropsTest, HalfOfTheRareItemsDropLaterDuringAnAbundance) {
  for (const auto& [value, icons] : {std::pair{6, 6}, {5, 4}, {1, 1}}) {
    burst->ShowDropItem({Drop("item", "material_harvest_star", value, "rare")}, 10, 10, 0, true);
    EXPECT_EQ(burst->DropCount(), icons);
    Wait(12);
  }
}

TEST_F(DropsTest, IconsHaveTheSizeOfTheirKind) {
  struct Case {
    const char *type, *code;
    int value;
    float size;
    std::string_view target;
  };
  for (const Case& one : std::initializer_list<Case>{{"coin", "", 100, 63, "chip"},
                                                     {"coin", "", 1000, 73, "chip"},
                                                     {"item", "furniture_other_fence", 1, 72, "furnitureBasket"},
                                                     {"item", "fishing_bait_2010", 1, 43, "fishing"},
                                                     {"item", "material_crystal_dew", 1, 56, "basket"},
                                                     {"design", "design_fair", 1, 43, "furnitureBasket"},
                                                     {"lune", "", 1, 56, "basket"}}) {
    burst->ShowDropItem({Drop(one.type, one.code, one.value)}, 10, 10, 0, false);
    const auto& icon = *World::FindNode("canvas")->FindAllInSubtree<DropItemView>()[0];
    EXPECT_EQ(icon.Width(), one.size) << one.type << one.code;
    EXPECT_EQ(DropItemView::FlightTarget(one.type, one.code), one.target);
    Wait(9);
  }
}

TEST_F(DropsTest, DropsAreCollectedByTouchOrWhenTheAreaCloses) {
  burst->ShowDropItem({Drop("coin", "", 3)}, 568, 200, 0, false);
  Wait(1.5);
  const auto icons = World::FindNode("canvas")->FindAllInSubtree<DropItemView>();
  SendTouch(InputEvent::Press, *icons[0]);
  SendTouch(InputEvent::Release, *icons[0]);
  Wait(2);
  EXPECT_LT(burst->DropCount(), 3);
  EXPECT_GT(burst->DropCount(), 0);
  burst->CollectAllDrops();
  Wait(2);
  EXPECT_EQ(burst->DropCount(), 0);
}

TEST_F(DropsTest, IconsMoveWithTheGarden) {
  burst->OnMoveCamera({0, 0}, {0, 0, 0}, 320, {});
  burst->ShowDropItem({Drop("coin", "", 1)}, 200, 100, 0, false);
  Wait(1.5);
  const auto& icon = *World::FindNode("canvas")->FindAllInSubtree<DropItemView>()[0];
  const Vec2 home = icon.DefaultPosition(), place = icon.UIRect().Position();
  const float unit = ViewConfiguration::CanvasHeight() / 640;
  burst->OnMoveCamera({0, 0}, {100, 40, 0}, 320, {});
  EXPECT_EQ(icon.UIRect().Position(), place - Vec2(100, 40) * unit);
  burst->OnMoveCamera({0, 0}, {0, 0, 0}, 320, {});
  // Zooms around the upper left corner.
  burst->OnMoveCamera({0, ViewConfiguration::ScreenHeight()}, {0, 0, 0}, 160, {});
  EXPECT_EQ(icon.DefaultPosition(), home * 2);
}

TEST_F(DropsTest, DropsBehindAScreenWaitUntilItCloses) {
  Node& node = Node::Create("entries");
  auto& boxes = node.Add<GiftBoxes>();
  auto& entries = node.Add<DropEntries>();
  entries.Burst = *burst;
  entries.Boxes = boxes;
  entries.Initialize(*root, {});
  const auto call = [&]<class... A>(std::string_view name, A... with) {
    return entries.Call(name, PipeCommand::List(std::move(with)...));
  };
  DropBurst::Drops drops{Drop("garden", "", 12), Drop("rankingPoint", "", 1)};
  call("ReservationDropItem", drops);
  EXPECT_TRUE(call("HasReservationDropItem").template As<bool>());
  EXPECT_EQ(burst->DropCount(), 0);
  call("StartReservationDropItem", 0.12f);
  EXPECT_FALSE(call("HasReservationDropItem").template As<bool>());
  EXPECT_EQ(burst->DropCount(), 4);
  Wait(1.8);
  EXPECT_EQ(root->counted, 2);
  EXPECT_EQ(root->events, "Quest.EnableUpdateRanking ");
}

TEST_F(DropsTest, CountersCountUpAndFade) {
  auto& counter = *Template::Load("hud/DropCount")->Clone(World::FindNode("canvas")).Get<DropCountView>();
  const auto text = [&] { return counter.Host().Find("valueText")->Get<YRText>()->Text(); };
  counter.Initialize({10, -20}, "item", true);
  counter.AddValue(1, false);
  EXPECT_EQ(text(), "+レア 1");
  counter.AddValue(200, true);
  Wait(0.25);
  EXPECT_NE(text(), "+レア 201");
  Wait(0.3);
  EXPECT_EQ(text(), "+レア 201");
  Wait(1);
  counter.AddValue(1, true);  // another coin arrives before the counter disappears
  Wait(2.4);
  EXPECT_EQ(text(), "+レア 202");
  Wait(0.6);
  EXPECT_EQ(text(), "");
}

TEST_F(DropsTest, ThePoolKeepsTwentyIcons) {
  burst->ShowDropItem({Drop("coin", "", 99999)}, 10, 10, 0, false);  // shows 45 icons
  Wait(12);
  auto& manager = DropItemManager::Instance();
  EXPECT_EQ(manager.DropCount(), 45);
  manager.Shrink();
  EXPECT_EQ(manager.DropCount(), 22);
  manager.Shrink();
  EXPECT_EQ(manager.DropCount(), 20);
}

TEST_F(DropsTest, FailedImagesAreRequestedAgain) {
  struct Loader final : Owner, ITextureLoader {
    bool HasLine = false;
    Task<TextureRef> CreateLoadTask(std::string url) override {
      const bool isStandIn = url.ends_with("missing.png");  // this picture is packaged with the client
      if (!HasLine && !isStandIn) throw std::runtime_error("no line");
      co_return Texture::From(Picture(isStandIn ? 1 : 2, 2));
    }
    bool ClearCacheFile(std::string_view) override { return false; }
  } loader;
  DropPictures pictures;
  const auto drop = Drop("item", "material_harvest_turnip", 1);
  const auto width = [&] {
    const auto picture = pictures.Get(*drop, loader);
    RunUntil([&] { return picture->IsReady; });
    return picture->Shown->Pixels.w;
  };
  EXPECT_EQ(width(), 1);
  loader.HasLine = true;
  EXPECT_EQ(width(), 2);
}

TEST_F(DropsTest, RepeatedDropsAllocateNothing) {
  const DropBurst::Drops drops{Drop("coin", "", 99999), Drop("tesselCoin", "", 99999), Drop("garden", "", 99999),
                               Drop("item", "material_harvest_turnip", 999, "rare")};
  burst->CollectHandler = [](DropGroup, int, bool) {};
  auto& effects = YREffectManager::Instance();
  effects.Initialize();
  Start(effects, [&effects]() -> Task<> { co_await effects.Load(); });
  RunUntil([&] { return effects.IsLoaded(); });
  // Loads the sounds first, since decoding them would allocate memory at a random time.
  std::vector<ClipRef> sounds;
  using Sounds = SoundConstant;
  for (const char* const code : {Sounds::SoundSorceStartDrop, Sounds::SoundSorceMoveDrop, Sounds::SoundSorceEndDrop}) {
    sounds.push_back(Resources::Get<Clip>(std::string("sounds/") + code));
  }
  for (int i = 0; i < 3; ++i) {
    burst->ShowDropItem(drops, 568, 200, 0, false);
    Wait(14);
  }
  const size_t before = CountHeapAllocations();
  burst->ShowDropItem(drops, 568, 200, 0, false);
  Wait(14);
  EXPECT_EQ(CountHeapAllocations() - before, 0u);
}
