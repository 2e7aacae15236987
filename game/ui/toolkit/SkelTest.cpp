// Tests of skeletal animations among the controls.
#include "game/ui/toolkit/UITest.h"

using namespace Halvo;

using SkelTest = ControlTest;

TEST_F(SkelTest, AnimationsCanHaveFollowUps) {
  Files::Write(Folder + "/skeletons/gate.json", R"({"atlas": "animals", "bones": [{"name": "root"}],
    "slots": [{"name": "back_a", "bone": "root", "image": "a"}, {"name": "mid", "bone": "root"},
              {"name": "gide_c", "bone": "root", "image": "gide_c"}, {"name": "front_b", "bone": "root", "image": "a"}],
    "skins": {"default": {"back_a": {"a": {"sprite": "fish-tail"}}, "front_b": {"a": {"sprite": "fish-eye"}}}},
    "animations": {"show": {"length": 0.2, "events": [[0.1, "ding"]]}, "wait": {"length": 0.5}}})");
  Resources::AddFolder(Folder);

  auto& skel = Put(Factory().CreateSkel("gate", 1, 0, 0, false));
  EXPECT_EQ(skel.AnimationList, (std::vector<std::string>{"show", "wait"}));
  int rings = 0;
  skel.AddEvent("ding", [&] { rings += 10; });
  skel.AddEvent("ding", [&] { ++rings; });
  skel.SetAnimation("dance", true);
  EXPECT_NE(skel.Skeleton().Current(0).Name, "dance");
  skel.SetAnimation("show", false, "wait");
  EXPECT_EQ(skel.Skeleton().Current(0).Name, "show");
  Wait(2);
  EXPECT_EQ(skel.Skeleton().Current(0).Name, "wait");
  EXPECT_EQ(rings, 1);
  int passes = 0;
  skel.SetAnimation(0, "show", true, [&] { ++passes; });
  Wait(0.7);
  EXPECT_EQ(passes, 3);

  skel.Initialize();
  EXPECT_EQ(skel.Skeleton().Current(0).Name, "") << "the animation was reset";

  skel.RemoveGuideSlot();
  std::string seen;
  for (const auto* piece : skel.Host().FindAllInSubtree<SkeletonPiece>()) {
    if (piece->Host().Active()) seen += piece->Slot + " ";
  }
  EXPECT_EQ(seen, "back_a front_b ");

  auto& layered = Put(Factory().CreateLayeredSkel("gate", 1, {{"back", 11}, {"front", 13}}, 0, 0, true));
  std::string orders;
  for (const auto* piece : layered.Host().FindAllInSubtree<SkeletonPiece>()) {
    if (piece->Host().Active()) orders += piece->Slot + std::to_string(piece->Order) + " ";
  }
  EXPECT_EQ(orders, "back_a11 gide_c0 front_b13 ");
}

TEST_F(SkelTest, SkeletonsLoadTheSelectedSkin) {
  struct Skins final : Owner, ISkelLoader {
    AsyncResult<SkeletonRef> answer;
    Task<SkeletonRef> LoadSkel(std::string, std::string, bool) override { throw std::runtime_error("there is none"); }
    Task<SkeletonRef> GetSkel(std::string, std::string) override { co_return co_await answer; }
  } skins;
  YRSkel::SetContentLoader(skins);
  const YRSkinSkel* shown = nullptr;
  std::string events;
  Start(World::GlobalOwner(), [&]() -> Task<> {
    shown = co_await Factory().CreateSkinSkel("fish", 2, 5, 0, false);
    events += "shown ";
    const auto other = co_await Try(Factory().CreateSkel("npc", "fish", 0, 0, false, false));
    events += other ? "" : "missing";
  });
  RunFrames(2);
  EXPECT_FALSE(shown);
  skins.answer(Resources::Get<SkeletonData>("skeletons/fish"));
  RunFrames(2);
  EXPECT_EQ(events, "shown missing");
  EXPECT_FALSE(shown->AnimationList.empty());
}
