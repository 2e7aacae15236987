#include "engine/motion/Skeleton.h"

#include <gmock/gmock.h>

#include "engine/base/Files.h"
#include "engine/data/JsonSerialization.h"
#include "engine/data/Resources.h"
#include "engine/motion/Motion.h"
#include "engine/render/Render.h"

namespace Engine {
namespace {

using testing::ElementsAre;

constexpr const char* FISH = R"({
  "atlas": "fish",
  "bones": [{"name": "root"}, {"name": "tail", "parent": "root", "at": [4, 0], "turn": 10}],
  "slots": [{"name": "back_tail", "bone": "tail", "image": "tail"}, {"name": "body", "bone": "root", "image": "body"},
            {"name": "gide_mouth", "bone": "root"}],
  "skins": {"default": {"back_tail": {"tail": {"sprite": "tail", "at": [1, 0], "size": [2, 1]}},
                        "body": {"body": {"size": [4, 2]}}},
            "gold": {"body": {"body": {"size": [6, 2]}}}},
  "animations": {
    "swim": {"length": 1, "bones": {"tail": {"turn": [[0, 0], [0.5, 20], [1, 0]]}, "root": {"at": [[0, 0, 8]]}},
             "events": [[0, "start"], [0.5, "splash"]]},
    "turn": {"length": 0.4, "bones": {"tail": {"turn": [[0, 80]]}}, "slots": {"body": {"image": [[0.2, null]]}},
             "order": [[0, ["body", "back_tail"]]]}},
  "mixes": [["swim", "turn", 0.2]]
})";

struct SkeletonTest : testing::Test {
  std::shared_ptr<SkeletonData> data = SkeletonData::Parse(FISH);
  Node& node = Node::Create("fish");
  Skeleton& fish = node.Add<Skeleton>();
  std::string trace;

  SkeletonTest() {
    data->Images = std::make_shared<Atlas>();
    for (const char* name : {"tail", "body"})
      data->Images->Add(std::make_shared<Sprite>(Sprite{.Pixels = {0, 0, 8, 8}, .Name = name}));
    fish.Show(data);
    fish.Started.Subscribe(node, [this](const Track& track) { trace += "+" + track.Name + " "; });
    fish.Completed.Subscribe(node, [this](const Track& track) { trace += "*" + track.Name + " "; });
    fish.Ended.Subscribe(node, [this](const Track& track) { trace += "-" + track.Name + " "; });
    fish.Signal.Subscribe(node, [this](const std::string& name) { trace += name + " "; });
  }
  ~SkeletonTest() override { node.DestroyNow(); }

  static void Frames(int count) {
    for (int i = 0; i < count; ++i) World::Step(0.05);
  }
  std::string Take() { return std::exchange(trace, {}); }
  /// Returns the angle between tail and body, in degrees.
  float Tail() {
    const auto bounds = fish.SplitIntoPieces()[0]->WorldBounds();  // a rotated rectangle of 2 x 1
    const float w = bounds.Size().x, h = bounds.Size().y;
    return std::atan2(2 * h - w, 2 * w - h) * 180 / 3.14159265f;
  }
};

TEST_F(SkeletonTest, PlaysQueuesAndRaisesEvents) {
  fish.Play(0, "swim", false);
  const Track turn = fish.Queue(0, "turn", true, 0);
  Frames(10);
  EXPECT_EQ(Take(), "+swim start splash ");
  Frames(10);
  EXPECT_EQ(Take(), "*swim -swim +turn ");
  EXPECT_FALSE(turn.Done());
  Frames(8);
  EXPECT_EQ(Take(), "*turn ");
  EXPECT_TRUE(turn.Done());
  fish.Speed = 0;
  Frames(8);
  EXPECT_EQ(Take(), "");
  fish.Speed = 1;
  node.SetActive(false);
  Frames(8);
  EXPECT_EQ(Take(), "");
  node.SetActive(true);

  fish.Play(0, "swim", true);  // a replaced animation never completes
  Frames(1);
  fish.ClearTrack(0);
  Frames(1);
  EXPECT_EQ(Take(), "-turn +swim start -swim ");
}

/// Repetitions that end exactly with a frame, or a rounding error later.
TEST_F(SkeletonTest, ReportsEachRepetitionOnce) {
  fish.Play(0, "swim", true);
  for (int i = 0; i < 8; ++i) fish.Advance(0.25f);
  Frames(1);
  EXPECT_EQ(Take(), "+swim start splash *swim start splash *swim start ");

  const Track turn = fish.Play(0, "turn", true);  // 0.4f is slightly more than 8 frames
  fish.Queue(0, "swim", false, 0);
  Frames(8);
  EXPECT_EQ(Take(), "-swim +turn *turn -turn +swim start ");
  EXPECT_TRUE(turn.Done());
}

TEST_F(SkeletonTest, AwaitingAlwaysEnds) {
  const auto flow = [&]() -> Task<> {
    const Track missing = fish.Play(0, "nothing", true), replaced = fish.Play(0, "swim", true);
    co_await missing;
    trace += "missing ";
    try {
      co_await replaced;
    } catch (const CancelledError&) {
      trace += "replaced ";
    }
    const Track played = fish.Play(0, "turn", false);
    co_await played;
    trace += "played";
  };
  Start(node, flow);
  Frames(2);
  fish.Play(0, "turn", false);
  Frames(20);
  EXPECT_EQ(trace, "*nothing -nothing +swim start missing replaced -swim +turn -turn +turn *turn -turn played");
}

TEST_F(SkeletonTest, MixesAnimationsAndTracks) {
  EXPECT_NEAR(Tail(), 10, 0.1);
  fish.Play(0, "swim", true);
  fish.Advance(0.25f);
  EXPECT_NEAR(Tail(), 20, 0.1);
  EXPECT_NEAR(fish.WorldBounds().Centre().y, 8, 1.5);
  fish.Play(0, "turn", true);
  fish.Advance(0.1f);
  EXPECT_NEAR(Tail(), 57, 0.1);                                               // halfway between 24 and 90
  EXPECT_NEAR(fish.SplitIntoPieces()[1]->WorldBounds().Centre().y, 4, 0.01);  // moved only by the previous animation
  fish.Advance(0.1f);
  EXPECT_NEAR(Tail(), 90, 0.1);

  fish.Play(1, "swim", true);
  EXPECT_NEAR(Tail(), 10, 0.1);
  fish.FadeOut(1, 0.2f);
  fish.Advance(0.3f);
  EXPECT_NEAR(Tail(), 90, 0.1);
  fish.ClearTrack(0);
  fish.ClearTrack(1);
  EXPECT_NEAR(Tail(), 90, 0.1);
  fish.ToSetupPose();
  EXPECT_NEAR(Tail(), 10, 0.1);
}

TEST_F(SkeletonTest, SkinsFlipsAndPieces) {
  const auto width = [&] { return fish.SplitIntoPieces()[1]->WorldBounds().Size().x; };
  EXPECT_EQ(width(), 4);
  EXPECT_FALSE(fish.SetSkin("silver"));
  EXPECT_TRUE(fish.SetSkin("gold"));
  EXPECT_EQ(width(), 6);
  EXPECT_GT(fish.SplitIntoPieces()[0]->WorldBounds().Centre().x, 0);
  fish.FlipX = true;
  const auto pieces = fish.SplitIntoPieces();
  EXPECT_LT(pieces[0]->WorldBounds().Centre().x, 0);
  EXPECT_EQ(pieces[2]->Slot, "gide_mouth");
  EXPECT_EQ(pieces[2]->RestImage, "");
  EXPECT_EQ(node.Children().size(), 3);

  auto& copy = Clone(fish, &node);  // the clone copies data, skin and flips, and has pieces of its own
  Node& tail = *copy.Host().Find("back_tail");
  EXPECT_EQ(copy.Host().Children().size(), 3);
  tail.SetParent(nullptr);
  tail.SetPosition({100, 0});
  EXPECT_LT(tail.Get<SkeletonPiece>()->WorldBounds().Centre().x, 100);
  EXPECT_GT(tail.Get<SkeletonPiece>()->WorldBounds().Centre().x, 90);
  EXPECT_LT(pieces[0]->WorldBounds().Centre().x, 0);
  tail.Destroy();

  fish.Play(0, "turn", false);
  fish.Advance(0.3f);
  EXPECT_EQ(pieces[1]->WorldBounds().Size().x, 0);  // the animation has removed the piece's picture
  Frames(1);
  EXPECT_LT(pieces[1]->Host().TreeIndex(), pieces[0]->Host().TreeIndex()) << "the tail covers the body";
  fish.Play(0, "swim", false);
  Frames(1);
  EXPECT_GT(pieces[1]->Host().TreeIndex(), pieces[0]->Host().TreeIndex());
}

TEST(SkeletonDataTest, ErrorsNameTheirPlace) {
  struct {
    const char *text, *fault;
  } const cases[]{
      {R"({"bones": [{"name": "a", "parent": "a"}]})", "no earlier bone \"a\""},
      {R"({"slots": [{"name": "a", "bone": "b"}]})", "no bone \"b\""},
      {R"({"animations": {"a": {"bones": {"b": {}}}}})", "no bone \"b\""},
      {R"({"bones": [{"name": "b"}], "animations": {"a": {"bones": {"b": {"turn": [[1, 0], [0, 0]]}}}}})",
       "times must rise"},
      {R"({"animations": {"a": {"bones": {"b": {"turn": [[0, 0, "soft"]]}}}}})", "an ease"},
      {R"({"animations": {"a": {"bones": {"b": {"at": [[0, 0]]}}}}})", "a time, 2 numbers"},
      {R"({"bones": )", ""},
  };
  for (auto& [text, fault] : cases) {
    try {
      SkeletonData::Parse(text);
      ADD_FAILURE() << text;
    } catch (const JsonError& error) {
      EXPECT_THAT(error.what(), testing::HasSubstr(fault));
    }
  }
  EXPECT_THAT(SkeletonData::Parse(FISH)->Animations(), ElementsAre("swim", "turn"));

  std::string slots, orders;  // each order stores an index for every slot
  for (int i = 0; i < 1100; ++i) {
    slots += (i ? "," : "") + std::string(R"({"name": ")") + std::to_string(i) + R"(", "bone": "b"})";
    orders += i ? ",[0, []]" : "[0, []]";
  }
  EXPECT_THROW(SkeletonData::Parse(R"({"bones": [{"name": "b"}], "slots": [)" + slots +
                                   R"(], "animations": {"a": {"order": [)" + orders + "]}}}"),
               JsonError);
}

TEST(SkeletonDataTest, ShippedSkeletonsHaveAllPictures) {
  const char* const assets = std::getenv("TOBUVESK_ASSETS");
  if (!assets) GTEST_SKIP() << "needs the built assets";
  Resources::SetRoot(assets);
  RegisterRenderTypes(ComponentRegistry::Instance());
  RegisterMotionTypes(ComponentRegistry::Instance());
  const auto files = Files::List(std::string(assets) + "/skeletons", "*.json");
  EXPECT_FALSE(files.empty());
  for (auto& file : files) {
    const auto data = Resources::Get<SkeletonData>("skeletons/" + file.substr(0, file.rfind('.')));
    ASSERT_TRUE(data && data->Images) << file;
    for (auto& skin : data->Skins) {
      for (auto& one : skin.Attachments) EXPECT_TRUE(data->Images->Get(one.Sprite)) << file << ": " << one.Sprite;
    }
  }
}

}  // namespace
}  // namespace Engine
