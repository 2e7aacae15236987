// Tests of places beside gardens: NPCs, music, films and downloads.
#include <gmock/gmock.h>

#include "game/features/area/AreaTest.h"
#include "game/framework/SceneCanvasManager.h"

using namespace Halvo;
using testing::Contains;
using testing::ElementsAre;

namespace {

class AreaPlacesTest : public AreaTest {
 protected:
  static constexpr const char* PORTAL = "furniture_portal_npc_minizou";

  static std::shared_ptr<AreaEnterData> Place(const std::string& code) {
    const auto entered = Garden("nobody", {"me"});
    entered->Area->AreaId = code;
    entered->Area->Soils.clear();
    Furnish(*entered, "2_2_0", PORTAL, 7);
    const auto bridge = entered->Area->Bridge[PORTAL] = std::make_shared<AreaBridgeData>();
    bridge->Npc = std::make_shared<NpcBridgeData>();
    bridge->Npc->Type = "spine";
    bridge->Npc->Resource = "spine_npc_non";
    return entered;
  }
  Vec3 Self() const { return area->View().SelfAvatarView->Coord(); }
};

/// Records the requested music and provides none.
struct Band final : Component, IBgmLoader {
  std::string Wanted;
  Task<ClipRef> LoadBGM(std::string code) override {
    Wanted = std::move(code);
    co_return nullptr;
  }
};

}  // namespace

TEST_F(AreaPlacesTest, TownspeopleAppearOnlyDuringTheirQuests) {
  const struct {
    const char *Area, *Base, *Event;
    bool IsLocked, IsThere;
  } cases[]{{"land-you", "", "", false, true},
            {"pinotown", "", "", false, false},
            {"pinotown", "pinotown", "", false, true},
            {"grandpaforest", "", "", false, true},
            {"event_fair", "", "event_fair", false, true},
            {"event_fair", "", "event_fair", true, false}};
  for (auto& one : cases) {
    SCOPED_TRACE(std::string(one.Area) + " " + one.Base + one.Event);
    root->answers["BaseQuestAreaCode"] = std::string(one.Base);
    root->answers["EventQuestAreaCode"] = std::string(one.Event);
    root->answers["IsEventLock"] = one.IsLocked;
    const auto entered = Place(one.Area);
    Enter(entered);
    EXPECT_EQ(entered->Area->Furnitures.Has("2_2_0"), one.IsThere);
    const char* const resident = *one.Event ? "spine_npc_non_rovuvuu" : "spine_npc_non_minizou";
    EXPECT_EQ(area->View().GardenAvatarDirector.GetAvatar(resident) != nullptr, one.IsThere);
  }
}

TEST_F(AreaPlacesTest, HaveTheirMusic) {
  Enter(Place("event_fair"));
  Resources::SetRoot("/nowhere");
  auto& band = Node::Create("band").Add<Band>();
  SoundManager::Instance().SetContentLoader(band);
  const auto play = [&](const char* code) {
    Call("PlayAreaBgm", code);
    RunUntil([&] { return !band.Wanted.empty(); });
    return std::exchange(band.Wanted, {});
  };
  EXPECT_EQ(play("land-me"), "yr_sound_userarea");
  Call("SetAbundance", true);
  EXPECT_EQ(play("land-me"), "yr_sound_abundance");
  EXPECT_EQ(play("land-you"), "yr_sound_userarea");
  EXPECT_EQ(play("pinotown"), "yr_sound_story_town");
  EXPECT_EQ(play("pinotown2"), "yr_sound_userarea");
  EXPECT_EQ(play("fishing_hill"), "yr_sound_fishing_bgm");
  EXPECT_EQ(play(""), "yr_sound_eventbgm");  // the music of the current area

  const auto endBoost = [&] {
    Call("AbundanceUpdate", area->View().AreaId);
    RunFrames(5);
    return std::exchange(band.Wanted, {});
  };
  play("fishing_hill");
  Call("SetHideUIMode");
  EXPECT_EQ(endBoost(), "") << "a page has music of its own";
  Call("EndHideUIMode");
  RunUntil([&] { return band.Wanted == "yr_sound_eventbgm"; });
  band.Wanted.clear();
  Call("SetHideUIMode");
  root->answers["IsOpen"] = true;  // the gacha stays open if the garden's owner ends this mode
  Call("EndHideUIMode");
  RunFrames(5);
  EXPECT_EQ(band.Wanted, "");
  Call("ResetGardenArea");  // the player goes fishing
  EXPECT_EQ(endBoost(), "");
}

TEST_F(AreaPlacesTest, DecliningADownloadLeadsHome) {
  PutBundles("furniture", {{"goods_big.ab", Bytes(size_t(3) << 20, 'x')}});
  Put("content/content.yr", List({}));
  for (const char* const owner : {"you", "me"}) {
    SCOPED_TRACE(owner);
    const auto entered = Garden(owner, {"me"});
    Furnish(*entered, "1_1_0", "furniture_goods_big", 7);
    BeginToEnter(entered);
    RunUntil([&] {
      return std::ranges::count(root->calls, "CommonUI.ShowResourceDownLoadConfirmWindow,3.00MB,AreaEnter") > 0;
    });
    TakeCalls();
    Call("CancelDownloadFurniture");
    RunFrames(2);
    const CallList calls = TakeCalls();
    EXPECT_THAT(calls, Contains("CommonUI.HideLoading,True"));
    if (owner == std::string("you")) EXPECT_THAT(root->Entered, ElementsAre("self"));
    else EXPECT_THAT(calls, Contains("Main.Restart,False"));
  }
}

TEST_F(AreaPlacesTest, DesignsAreDownloadedOnlyAfterAConfirmation) {
  PutBundles("furniture", {{"goods_big.ab", Bytes(size_t(3) << 20, 'x')}});
  Put("content/content.yr", List({}));
  Enter(Garden("me", {"me"}));
  const auto furnished = Garden("me", {"me"});
  Furnish(*furnished, "1_1_0", "furniture_goods_big", 7);
  const auto design = std::make_shared<DesignPreviewData>();
  design->Area = std::make_shared<AreaDesignAreaData>();
  design->Area->Size = furnished->Area->Size;
  design->Portal = furnished->Area->Portal;
  design->Furnitures = furnished->Area->Furnitures;
  const auto questions = [this] {
    return std::ranges::count(TakeCalls(), "CommonUI.ShowResourceDownLoadConfirmWindow,3.00MB,AreaEnter");
  };
  for (const bool agrees : {false, true}) {
    bool isLaidOut = false;
    Call("AskForDownload", design, Callback<void()>([&] { isLaidOut = true; }));
    EXPECT_EQ(questions(), 1);
    Call(agrees ? "ExcuteDownloadFurniture" : "CancelDownloadFurniture");
    RunFrames(2);
    EXPECT_EQ(isLaidOut, agrees);
  }
  EXPECT_TRUE(Wait(area->Entry.MayDownload(3 << 20)));
  EXPECT_EQ(questions(), 0) << "it was asked before";
}

TEST_F(AreaPlacesTest, LaterDownloadsAreConfirmedSeparately) {
  Put("content/content.yr", List({}));
  const auto garden = Garden("me", {"me"});
  Enter(garden);
  const auto design = std::make_shared<DesignPreviewData>();
  design->Area = std::make_shared<AreaDesignAreaData>();
  design->Area->Size = garden->Area->Size;
  design->Portal = garden->Area->Portal;
  bool isLaidOut = false;
  Call("AskForDownload", design, Callback<void()>([&] { isLaidOut = true; }));
  RunFrames(2);
  EXPECT_TRUE(isLaidOut);
  Enter(Garden("me", {"me"}));
  TakeCalls();
  const TaskHandle next =
      Start(World::GlobalOwner(), [this]() -> Task<> { co_await area->Entry.MayDownload(3 << 20); });
  RunFrames(2);
  EXPECT_THAT(TakeCalls(), Contains("CommonUI.ShowResourceDownLoadConfirmWindow,3.00MB,AreaEnter"));
}

TEST_F(AreaPlacesTest, ARestartClosesTheDownloadQuestion) {
  PutBundles("furniture", {{"goods_big.ab", Bytes(size_t(3) << 20, 'x')}});
  Put("content/content.yr", List({}));
  const auto entered = Garden("me", {"me"});
  Furnish(*entered, "1_1_0", "furniture_goods_big", 7);
  BeginToEnter(entered);
  RunUntil([&] {
    return std::ranges::count(root->calls, "CommonUI.ShowResourceDownLoadConfirmWindow,3.00MB,AreaEnter") > 0;
  });
  area->Loading.Stop();  // like a restart of the game
  EXPECT_TRUE(std::ranges::count(root->calls, "CommonUI.HideResourceDownLoadConfirmWindow") > 0);
}

TEST_F(AreaPlacesTest, PlayingAndPhotoModeGoOnAfterWhatCoversThem) {
  using enum SelectMode;
  constexpr std::pair<const char*, SelectMode> STEPS[]{
      {"StartSelectPlant", ShowPlantList}, {"SetHideUIMode", HideUI},
      {"EndHideUIMode", Normal},           {"SetPlayingMode", Playing},
      {"SetCameraMode", Camera},           {"SetHideUIMode", HideUI},
      {"SetNormalMode", HideUI},           {"EndHideUIMode", Camera},
      {"EndHideUIMode", Camera},           {"SetNormalMode", Playing},
      {"SetInformationMode", Information}, {"SetHideUIMode", HideUI},
      {"EndHideUIMode", Playing},          {"StartShowFriendsList", ShowFriendsList},
      {"EndShowFriendsList", Playing},     {"SetNormalMode", Normal}};
  for (auto& [call, mode] : STEPS) {
    Call(call);
    EXPECT_EQ(ModeUtility::CurrentAreaMode, mode) << call;
  }
}

TEST_F(AreaPlacesTest, ABoardThatFailsToOpenRestoresTheMode) {
  Enter(Garden("me", {"me"}));
  area->View().OnBbsFurnitureSelected();
  EXPECT_EQ(area->SelectMode.Get(), SelectMode::Information);
  RunUntil([&] { return area->SelectMode.Get() == SelectMode::Normal; });
}

TEST_F(AreaPlacesTest, UnusableWorkbenchesAreExplained) {
  const auto entered = Garden("me", {"me"});
  Put("content/item/furniture/json/furniture_production_bench.json",
      R"({"properties": {"direction": [1], "production": {"type": "craft"},
          "parts": [{"wall": [0, 0, 0, 0], "height": 20}]},
          "mc0.p0.front": {"x": -16, "y": -60, "width": 32, "height": 60}})");
  Put("content/item/furniture/object/2x/furniture_production_bench.png", Png(32, 60));
  Describe("furniture_goods_box");
  Furnish(*entered, "3_3_0", "furniture_production_bench", 1);
  int number = 2;
  for (const char* const cell : {"2_3_0", "4_3_0", "3_2_0", "3_4_0"}) {
    Furnish(*entered, cell, "furniture_goods_box", number++);
  }
  Enter(entered);
  RunFrames(100);  // waits until the arrival motion has ended
  const Vec2 table = area->View().CameraWork.CoordToPosition({3, 3}).Flat() + Vec2(0, 30);
  for (const bool isSoon : {false, true, false}) {
    TakeCalls();
    for (const auto what : {InputEvent::Press, InputEvent::Release}) {
      Input::QueueEvent({.Action = what, .Position = table});
      RunFrames(1);
    }
    RunFrames(isSoon ? 50 : 20);
    const auto calls = TakeCalls();
    EXPECT_EQ(std::ranges::count(calls, "CommonUI.ShowErrorToast,家具の前に立てるようにしてください"), !isSoon);
  }
  RunFrames(50);
  const ProductionType* const craft = &ProductionType::Craft();
  Call("OnSelectProductionFurniture", craft, "base", "craft", "furniture_goods_lamp");
  EXPECT_THAT(TakeCalls(), testing::IsSupersetOf(
                               {"CommonUI.ShowErrorToast,家具の前に立てるようにしてください", "Quest.TakeProduct"}))
      << "no recipe waits to be chosen";
}

TEST_F(AreaPlacesTest, FilmsRestoreTheAreaWhenTheyEnd) {
  Enter(Garden("me", {"me"}));
  const Vec3 before = Self();
  TakeCalls();
  Call("StartCinema", "lost", "");  // this film does not exist
  RunUntil([&] { return !area->Films.IsPlaying(); });
  EXPECT_THAT(TakeCalls(), testing::IsSupersetOf({"Quest.OnEndCinema", "CommonUI.UnlockScreen"}));

  root->hasCinema = true;
  Call("StartCinema", "walk", R"({"title":"","scenes":[
      [{"behavior":"info","type":"addAvatarCinemaInfo","isSelf":true}],
      [{"behavior":"warp","isSelf":true,"x":9,"y":9,"z":0,"direction":2}],
      [{"behavior":"wait","duration":600000}]]})");
  RunUntil([&] { return Self() == Vec3(9, 9); });
  EXPECT_THAT(TakeCalls(), testing::IsSupersetOf({"CommonUI.LockScreen,0", "AreaUI.StartCinemaMode"}));
  Call("SkipWaitInitialize");
  EXPECT_EQ(Self(), before);
  Call("SkipEndCinema", "walk");
  EXPECT_FALSE(area->Films.IsPlaying());
  EXPECT_THAT(TakeCalls(), testing::IsSupersetOf({"AreaUI.EndCinemaMode,True", "CommonUI.UnlockScreen"}));
}

TEST_F(AreaPlacesTest, TheCameraReturnsAfterACloseUp) {
  Enter(Garden("me", {"me"}));
  RunFrames(100);  // waits until the arrival motion has ended
  AreaCameraWork& camera = area->View().CameraWork;
  const Vec3 before{-176, -102};  // camera position centred on the player and the soils
  camera.Jump(before, 400);
  const float zoom = camera.CurrentCameraZoomRatio();
  for (const char* const closeUp : {"QuestArchiveOpen", "QuestAllClear", "StartAbundance"}) {
    SCOPED_TRACE(closeUp);
    Call(closeUp);
    RunFrames(60);
    EXPECT_GT(camera.CurrentCameraZoomRatio(), zoom);
    Call("QuestClearZoomOutAvatar");
    RunFrames(60);
    EXPECT_LT((camera.GetCurrentCameraPosition() - before).Flat().Length(), 1);
    EXPECT_EQ(camera.CurrentCameraZoomRatio(), zoom);
  }
}

TEST_F(AreaPlacesTest, AShortcutIsFollowedAfterTheFilmOnArrival) {
  Enter(Garden("me", {"me"}));
  auto& canvases = SceneCanvasManager::Instance();
  canvases.ManageSortingOrder("Quest");
  canvases.SetSortingOrder("Quest", Node::Create("quests").Add<Canvas>());
  root->Model.ShortcutType = "shop";
  root->answers["IsPlayingQuestClearAnimation"] = true;
  Call("ApplyShortcut");
  RunFrames(150);
  EXPECT_TRUE(root->HasShortcut());
  root->answers["IsPlayingQuestClearAnimation"] = false;
  RunFrames(150);
  EXPECT_FALSE(root->HasShortcut());
}
