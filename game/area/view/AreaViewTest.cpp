// Tests of AreaBehaviour: gestures, camera, avatars and edit mode.
#include "engine/base/Log.h"
#include "engine/ui/HitShape.h"
#include "engine/ui/Ui.h"
#include "game/area/view/BareArea.h"
#include "game/avatar/compose/AvatarCreator.h"
#include "game/avatar/compose/FolderAvatarLoader.h"
#include "game/avatar/npc/NPCView.h"
#include "game/avatar/npc/SkelNPCView.h"
#include "game/content/ContentTest.h"
#include "game/core/services/ModeUtility.h"
#include "game/protocol/FilmCalls.h"

using namespace Halvo;
using testing::ElementsAre;

namespace {

class AreaView : public ContentTest {
 protected:
  void SetUp() override {
    const char* const assets = std::getenv("TOBUVESK_ASSETS");
    if (!assets) GTEST_SKIP() << "there are no built assets";
    RegisterUiTypes(ComponentRegistry::Instance());
    Resources::SetRoot(assets);
    AvatarCreator::SetLoader(&sheets);
    Describe("furniture_goods_box", R"({"wall": [0, 0, 0, 0], "height": 20})");
    Describe("furniture_goods_step", R"({"wall": [0, 0, 0, 0], "height": 20, "walk": true, "attach": true})");
    Describe("furniture_goods_bench", R"({"wall": [0, 0, 0, 0], "height": 16, "sit": true, "sitDirection": 0},
                                         {"wall": [0, 0, 0, 0], "height": 16, "coordinate": {"x": 1}})");
    loader = std::make_unique<ContentLoader>();
    area = OpenBareArea(Folder, *loader);
  }
  ~AreaView() override {
    SetMode(SelectMode::Normal);
    AvatarCreator::SetLoader(nullptr);
  }

  void Describe(const std::string& code, const std::string& parts) {
    Put("content/item/furniture/json/" + code + ".json",
        R"({"properties": {"direction": [1, 1, 1, 1], "parts": [)" + parts + "]}}");
    Put("content/item/furniture/object/2x/" + code + ".png", Png(8));
  }
  uint64_t Furnish(const std::string& code, Vec3 cell, Direction direction = Direction::FrontLeft) {
    const uint64_t id = UniqueId::Next();
    EXPECT_EQ(Wait(area->Placement.PutFurniture(id, cell, "furniture_goods_" + code, direction, false)).Value, true);
    area->ConnectWorld();
    return id;
  }
  AreaAvatarView& Invite(const std::string& code, Vec3 cell, bool isSelf = false) {
    const auto data = std::make_shared<AvatarData>();
    data->Code = code;
    data->IsSelf = isSelf;
    data->Body = std::make_shared<BodyData>();
    data->Body->Color = std::make_shared<ColorData>();
    AvatarCreator::SetDefaultBody(*data);
    return **Wait(area->GardenAvatarDirector.AddAvatar(data, cell, false, false)).Value;
  }
  /// Runs one step of a film for a second.
  void PlayStep(const std::string& json) {
    const auto step = ReadResponse<ScenarioStep>(*Json::Parse(json));
    VeskJobQueue film;
    film.Register(area->Scripts.RegistAreaJob(*step));
    film.Execute();
    RunFrames(30);
  }
  void SetMode(SelectMode mode) {
    ModeUtility::CurrentAreaMode = mode;
    if (area) area->Gestures.ChangeSelectMode();
  }

  // ---- Input
  Vec2 On(Vec3 cell) const { return area->CameraWork.CoordToPosition(cell).Flat(); }
  static void Finger(InputEvent::Kind what, Vec2 pixel, int finger = 0) {
    Input::QueueEvent({.Action = what, .Finger = finger, .Position = pixel});
    RunFrames(1);
  }
  void Tap(Vec3 cell) const {
    Finger(InputEvent::Press, On(cell));
    Finger(InputEvent::Release, On(cell));
  }
  void Drag(Vec3 from, Vec3 to, bool lifts = true) const {
    const Vec2 start = On(from), end = On(to);  // calculated first, since the camera may move
    Finger(InputEvent::Press, start);
    for (int i = 1; i <= 8; ++i) Finger(InputEvent::Move, start + (end - start) * (float(i) / 8));
    if (lifts) Finger(InputEvent::Release, end);
  }

  // ---- Objects
  Vec3 PlaceOf(uint64_t id) const {
    const auto* const object = area->Garden().GetObjectById(id);
    return object ? object->LogicalCoord : Vec3(-1, -1, -1);
  }
  /// Checks that both worlds contain exactly the cells of their objects.
  void ExpectNoGhosts(size_t inHand = 0) const {
    EXPECT_EQ(CellMismatches(area->Garden()), "");
    EXPECT_EQ(CellMismatches(area->SelectionGarden()), "");
    EXPECT_EQ(area->SelectionGarden().All().size(), inHand);
  }

  FolderAvatarLoader sheets;
  std::unique_ptr<ContentLoader> loader;
  WeakRef<AreaBehaviour> area;
};

// ---- Camera

TEST_F(AreaView, TheCameraFollowsFingersWithoutDelay) {
  const auto under = [&](Vec2 pixel) { return area->MainCamera().ToWorld(pixel).Flat(); };
  const auto isNear = [](Vec2 a, Vec2 b) { return (a - b).Length() < 0.05f; };
  Finger(InputEvent::Press, {500, 300});
  Finger(InputEvent::Move, {530, 300});
  const Vec2 held = under({530, 300});
  Finger(InputEvent::Move, {560, 340});
  EXPECT_TRUE(isNear(under({560, 340}), held));

  const float size = area->MainCamera().HalfHeight;
  Finger(InputEvent::Press, {700, 340}, 1);
  const Vec2 between = under({560, 340});
  Finger(InputEvent::Move, {770, 340}, 1);
  EXPECT_FLOAT_EQ(area->MainCamera().HalfHeight, size * 140 / 210);
  EXPECT_TRUE(isNear(under({560, 340}), between));
  for (int x = 800; x < 1130; x += 30) Finger(InputEvent::Move, {float(x), 340}, 1);
  EXPECT_LT(area->MainCamera().HalfHeight, AreaConstant::MinZoom);
  Finger(InputEvent::Cancel, {}, 1);
  Finger(InputEvent::Cancel, {});  // ends the touch as if another window had taken it
  RunFrames(20);
  EXPECT_EQ(area->MainCamera().HalfHeight, AreaConstant::MinZoom);
}

TEST_F(AreaView, TheCameraKeepsMovingAfterAFlick) {
  const auto flick = [&] {
    Finger(InputEvent::Press, {500, 300});
    for (const float x : {540.f, 600.f}) Finger(InputEvent::Move, {x, 300});
    Finger(InputEvent::Release, {600, 300});
    const Vec3 before = area->MainCamera().Host().Position();
    RunFrames(4);
    return (area->MainCamera().Host().Position() - before).Flat().Length();
  };
  EXPECT_GT(flick(), 10);
  Finger(InputEvent::Press, {500, 300});
  const Vec3 held = area->MainCamera().Host().Position();
  RunFrames(5);
  EXPECT_EQ(area->MainCamera().Host().Position(), held);
  Finger(InputEvent::Release, {500, 300});

  area->Gestures.QuestmotionLockScreen();
  EXPECT_EQ(flick(), 0);
  area->Gestures.QuestmotionUnLockScreen();
  EXPECT_GT(flick(), 10);
}

TEST_F(AreaView, TheCameraFollowsTheSecondFingerAfterAPinch) {
  Finger(InputEvent::Press, {500, 300});
  Finger(InputEvent::Press, {700, 300}, 1);
  Finger(InputEvent::Move, {720, 300}, 1);
  Finger(InputEvent::Release, {500, 300});
  const Vec3 zoomed = area->MainCamera().Host().Position();
  Finger(InputEvent::Move, {730, 300}, 1);
  EXPECT_EQ(area->MainCamera().Host().Position(), zoomed) << "the second finger may just be lifting, too";
  Finger(InputEvent::Move, {760, 300}, 1);
  const Vec3 held = area->MainCamera().ToWorld({760, 300, 0});
  Finger(InputEvent::Move, {800, 340}, 1);
  EXPECT_LT((area->MainCamera().ToWorld({800, 340, 0}) - held).Flat().Length(), 0.05f);
  Finger(InputEvent::Release, {800, 340}, 1);
  const Vec3 left = area->MainCamera().Host().Position();
  RunFrames(5);
  EXPECT_EQ(area->MainCamera().Host().Position(), left);
}

TEST_F(AreaView, TheCameraRestoresTheViewOfEachArea) {
  AreaCameraWork& camera = area->CameraWork;
  const auto look = [&] { return std::pair(area->MainCamera().Host().Position(), area->MainCamera().HalfHeight); };
  camera.Jump({900, -400}, 500);
  camera.SaveFraming();
  camera.InitCameraPosition();  // the player enters another garden
  camera.ZoomInToInitialZoom(false);
  RunFrames(12);
  camera.BackToZoomOutAvatar();
  camera.SaveFraming();  // saves the framing while the arrival motion is running
  camera.Jump({}, 220);
  camera.BackToZoomOutAvatar();
  const auto arrived = look();
  EXPECT_EQ(arrived.second, AreaConstant::InitialZoom);
  camera.InitCameraPosition();
  camera.ZoomInToInitialZoom(false);
  RunFrames(60);
  EXPECT_EQ(look(), arrived);
  camera.Jump({100, 50}, 300);
  camera.BackToZoomOutAvatar();
  EXPECT_EQ(look(), std::pair(Vec3(100, 50), 300.f)) << "the saved view was already restored";
}

TEST_F(AreaView, TheCameraReturnsFromTheLandscape) {
  const auto seen = [&] { return std::pair(area->MainCamera().Host().Position(), area->MainCamera().HalfHeight); };
  area->CameraWork.Jump({100, 50, 0}, 300);
  const auto before = seen();
  area->CameraWork.ShowLandscape();
  RunFrames(20);
  area->CameraWork.ShowLandscape();  // shows the garden for choosing the next sky
  RunFrames(20);
  EXPECT_EQ(area->MainCamera().HalfHeight, AreaConstant::MaxZoom);
  area->CameraWork.LeaveLandscape();
  RunFrames(20);
  EXPECT_EQ(seen(), before);
  area->CameraWork.Jump({0, 0, 0}, 400);
  area->CameraWork.LeaveLandscape();
  RunFrames(20);
  EXPECT_EQ(area->MainCamera().HalfHeight, 400);
}

TEST_F(AreaView, ANewCameraMotionReplacesTheArrivalMotion) {
  area->CameraWork.InitCameraPosition();
  area->CameraWork.ZoomInToInitialZoom(false);
  RunFrames(12);
  area->CameraWork.Approach({700, -900}, AreaConstant::SymbolZoomIn, 0.4f);
  RunFrames(60);
  EXPECT_EQ(area->MainCamera().Host().Position(), Vec3(700, -900));
  EXPECT_EQ(area->MainCamera().HalfHeight, AreaConstant::SymbolZoomIn);
}

// ---- Avatars

TEST_F(AreaView, TheOwnAvatarWalksToTappedCells) {
  Furnish("bench", {8, 5});
  for (const Vec3 cell : {Vec3(1, 0), Vec3(1, 1), Vec3(0, 1)}) Furnish("box", cell);
  AreaAvatarView& self = Invite("me", {5, 5}, true);
  const auto arrives = [&] { return !self.Moving().IsMoving(); };
  Tap({5, 9});
  EXPECT_FALSE(arrives());
  RunUntil(arrives);
  EXPECT_EQ(self.Coord(), Vec3(5, 9));

  Tap({8, 5, 16});
  RunUntil(arrives);
  EXPECT_EQ(self.Coord(), Vec3(8, 5, 16));
  EXPECT_TRUE(self.Avatar().IsSit());

  Tap({0, 0});
  EXPECT_TRUE(arrives()) << "the cell can't be reached";
  area->Gestures.WaitingMotionLockScreen(0.3f);
  Tap({5, 5});
  EXPECT_TRUE(arrives()) << "taps wait for a motion";
  RunFrames(15);
  Tap({5, 5});
  EXPECT_FALSE(arrives());

  std::string greeted;
  area->Taps.OnTappedAvatar = [&](const std::string& code) { greeted = code; };
  const AreaAvatarView& guest = Invite("guest", {12, 12});
  area->CameraWork.Jump(guest.Host().Position() + Vec3(0, 250), AreaConstant::InitialZoom);
  Finger(InputEvent::Press, On(guest.Coord()) + Vec2{0, 30});
  Finger(InputEvent::Release, On(guest.Coord()) + Vec2{0, 30});
  EXPECT_EQ(greeted, "guest");
  RunFrames(30);
  EXPECT_TRUE(area->CameraWork.IsInView(guest.Host().Position(), 0.5f))
      << "the camera keeps the avatar above the profile card";
}

TEST_F(AreaView, WalksReportTheirResult) {
  using WalkResult = AvatarDirector::WalkResult;
  AvatarDirector& director = area->GardenAvatarDirector;
  Invite("guest", {5, 5});
  const auto first = director.MoveAvatar("guest", {9, 9});
  const auto second = director.MoveAvatar("guest", {5, 8});
  ASSERT_TRUE(first.Ready());
  EXPECT_EQ(first.Result(), WalkResult::Stopped);
  RunUntil([&] { return second.Ready(); });
  EXPECT_EQ(second.Result(), WalkResult::Arrived);
  director.MoveAvatar("guest", {9, 9});
  RunFrames(3);
  director.WarpAvatar(*director.GetAvatar("guest"), {2, 2}, Direction::FrontLeft);
  RunFrames(60);
  EXPECT_EQ(director.GetAvatar("guest")->Coord(), Vec3(2, 2)) << "warping ends the walk";
  const auto last = director.MoveAvatar("guest", {9, 9});
  RunFrames(3);
  director.RemoveAvatar("guest", true);
  RunFrames(2);
  EXPECT_TRUE(last.Ready());
  EXPECT_EQ(director.MoveAvatar("guest", {9, 9}).Result(), WalkResult::NoPath);
}

TEST_F(AreaView, ANewTapReplacesTheOwnWalk) {
  const AreaAvatarView& self = Invite("me", {5, 5}, true);
  const auto arrives = [&] { return !self.Moving().IsMoving(); };
  int greeted = 0;
  const auto greet = [&] { ++greeted; };
  area->Taps.MoveSelfAvatar({5, 9}, greet);
  RunFrames(3);
  Tap({9, 5});  // cancels the first walk
  RunUntil(arrives);
  EXPECT_EQ(self.Coord(), Vec3(9, 5));
  EXPECT_EQ(greeted, 0);
  Tap({5, 5});
  RunFrames(3);
  area->Taps.MoveSelfAvatar({5, 5}, greet);  // as if the player had tapped somebody beside that cell
  RunUntil(arrives);
  EXPECT_EQ(greeted, 1);

  std::vector<Vec3> stops;
  area->GardenAvatarDirector.StopMoveAvatar.Subscribe(
      *area, [&](const std::string&, Vec3 cell, Direction) { stops.push_back(cell); });
  Tap({5, 9});
  RunFrames(3);
  const Vec3 next = *self.Moving().NextCoord();
  Tap(next);
  RunUntil(arrives);
  EXPECT_EQ(self.Coord(), next);
  EXPECT_THAT(stops, ElementsAre(next)) << "other players need the position where it stops";
}

TEST_F(AreaView, AvatarsSitDownAgainAfterActions) {
  Furnish("bench", {8, 5});
  AreaAvatarView& self = Invite("me", {8, 5, 16}, true);
  AvatarDirector& director = area->GardenAvatarDirector;
  const auto sits = [&] { return self.Avatar().IsSit(); };
  EXPECT_TRUE(sits());
  self.Avatar().PlayAction("joy", false);
  EXPECT_FALSE(sits());
  RunUntil(sits);
  const auto said = self.Avatar().Talk("かぶ！", "normal", 100);
  RunUntil([&] { return said.Ready(); });
  EXPECT_TRUE(sits());
  area->GardenSyncAreaAvatarManager.AddSyncData("user-me", std::make_shared<AvatarData>()).AvatarView = self;
  area->GardenSyncAreaAvatarManager.CancelAllAvatarMove();
  EXPECT_TRUE(sits());

  area->Motions.AddCinemaAvatarInfo("me", self, false);
  director.WarpAvatar(self, {3, 3}, Direction::FrontLeft);
  EXPECT_FALSE(sits());
  area->Motions.ResetAllCinemaAvatarInfo();
  EXPECT_TRUE(sits());
}

TEST_F(AreaView, VisitorsFollowTheServersPositions) {
  SyncAreaAvatarManager& players = area->GardenSyncAreaAvatarManager;
  const auto data = std::make_shared<AvatarData>();
  data->Code = "guest";
  auto& guest = players.AddSyncData("user-guest", data);
  guest.Position = {7, 7};
  players.UpdateSyncPosition("user-guest");
  EXPECT_TRUE(guest.Position) << "kept until the avatar is in the garden";
  ASSERT_EQ(players.GetWaitPutAvatar().get(), &guest);
  AreaAvatarView& view = Invite("guest", {5, 5});
  players.SetAreaAvataView("user-guest", view);
  EXPECT_FALSE(players.HasWaitPutAvatar());
  players.UpdateSyncPosition("user-guest");
  RunFrames(3);
  EXPECT_EQ(view.Moving().CurrentTo(), Vec3(7, 7));
  guest.Position = {2, 2};
  guest.Direction = Direction::FrontRight;
  players.UpdateSyncWarp("user-guest");
  EXPECT_EQ(view.Coord(), Vec3(2, 2));
  EXPECT_EQ(view.Avatar().GetDirection(), 1);
  EXPECT_FALSE(view.Moving().IsMoving());
  players.RemoveSyncData("user-guest");
  EXPECT_EQ(players.UserCount(), 0);
}

TEST_F(AreaView, SkippingAFilmRestoresFaces) {
  AvatarDirector& director = area->GardenAvatarDirector;
  const WeakRef<AreaAvatarView> emily = *Wait(director.AddNPC("npc_emily", {}, {5, 5}, Direction::FrontLeft)).Value;
  const auto face = [&] {
    return emily->Host().FindAllInSubtree<NPCFrontView>()[0]->GetRenderer("f_aspect")->Get<SpriteRenderer>()->Image;
  };
  emily->Avatar().EndExpression({});
  const SpriteRef calm = face();
  ScenarioStep step;
  step.Behavior = "changeFace";
  step.Code = "npc_emily";
  step.ExpressionCode = "smile2";
  step.DisplayMs = 300;
  VeskJobQueue film;
  film.Register(area->Scripts.RegistAreaJob(step));
  film.Execute();
  RunFrames(2);
  EXPECT_NE(face(), calm);
  film.CancelAll();  // as if the player had skipped the film
  RunUntil([&] { return face() == calm; });

  const auto add = [&] { return *Wait(director.AddSkelNPC("spine_npc_pixy_dividud", "", {7, 7}, {}, false)).Value; };
  const WeakRef<AreaAvatarView> pixy = add();
  auto& view = *pixy->Host().Get<SkelNPCView>();
  const Node& label = *pixy->Host().Find("npcIcon");
  view.SetNameLabel(calm->Source);
  view.ShowNameLabel();
  director.RemoveAvatar(pixy->Code(), false);
  EXPECT_EQ(add(), pixy) << "the avatar is reused";
  EXPECT_FALSE(label.Active()) << "films show no names";
}

TEST_F(AreaView, ThePlayersAvatarTalksInFilms) {
  area->SelfAvatarView = Invite("me", {5, 5}, true);
  const auto words = [&] {
    for (const auto* const balloon : area->ObjectsLayer().FindAllInSubtree<BalloonView>()) {
      if (balloon->Host().ActiveInTree()) return true;
    }
    return false;
  };
  EXPECT_FALSE(words());
  PlayStep(R"({"behavior":"talk","isSelf":true,"message":"やあ"})");
  EXPECT_TRUE(words());
}

TEST_F(AreaView, FilmsCanCallOnlyDocumentedMethods) {
  for (const std::string_view name : FILM_CALLS) EXPECT_TRUE(area->Published().Find(name)) << name;
  EXPECT_FALSE(area->Published().Find(EMPTY_FILM_CALL));
  PlayStep(R"({"behavior":"event","actionCode":"MoveCamera","params":[[110,-50],null,0,1,0]})");
  EXPECT_EQ(area->CameraWork.GetCurrentCameraPosition(), Vec3(110, -50));
  PlayStep(R"({"behavior":"event","actionCode":"MoveCamera","params":["there",null,0,1,0]})");
  PlayStep(R"({"behavior":"event","actionCode":"MoveCamera","params":[[0,0]]})");
  PlayStep(R"({"behavior":"event","actionCode":"Destroy"})");
  EXPECT_EQ(area->CameraWork.GetCurrentCameraPosition(), Vec3(110, -50));
}

/// Calls every function with the expected number of arguments of the right types, but extreme values.
TEST_F(AreaView, FilmCallsWithExtremeArgumentsAreSafe) {
  area->SelfAvatarView = Invite("me", {5, 5}, true);
  Furnish("box", {8, 8});
  for (const double number : {0., -1., 2147483647., -2147483648., 1e300}) {
    const float place = float(std::clamp(number, -1e5, 1e5));  // limited like positions in film steps
    const std::pair<std::string_view, CallValue> kinds[]{{"integer", std::clamp(number, -2147483648., 2147483647.)},
                                                         {"number", number},
                                                         {"vector", Vec3(place, place, place)},
                                                         {"text", std::string("?")},
                                                         {"bool", number > 0}};
    for (const std::string_view name : FILM_CALLS) {
      SCOPED_TRACE(std::string(name) + " with " + std::to_string(number));
      int calls = 0;
      for (size_t count = 0; count <= 10; ++count) {
        std::vector<CallValue> with(count);
        for (size_t tries = 0; tries <= count; ++tries) {
          try {
            (*area->Published().Find(name))(with);
            ++calls;
            break;
          } catch (const CallError& e) {
            const std::string why = e.what();
            if (!why.starts_with("argument ")) break;  // the function takes fewer arguments
            for (auto& [kind, value] : kinds) {
              if (why.find("expected " + std::string(kind)) != why.npos) with.at(std::stoul(why.substr(9)) - 1) = value;
            }
          }
        }
      }
      EXPECT_GT(calls, 0);
      RunFrames(3);
      const Vec3 eye = area->CameraWork.GetCurrentCameraPosition();
      ASSERT_TRUE(std::isfinite(eye.x) && std::isfinite(eye.y) && std::isfinite(area->MainCamera().HalfHeight));
      ASSERT_GT(area->MainCamera().HalfHeight, 0);
    }
  }
}

TEST_F(AreaView, AnimalsEnterAtAFreeCell) {
  const Vec3 first = area->Scripts.FindFarmAnimalPortal();
  Invite("guest", first);
  const Vec3 next = area->Scripts.FindFarmAnimalPortal();
  EXPECT_NE(next, first);
  EXPECT_NE(next, area->Portal.ToVector3());
}

// ---- Edit mode

TEST_F(AreaView, FurnitureWithoutValidDescriptionIsLeftOut) {
  Put("content/item/furniture/json/furniture_goods_damaged.json", R"({"properties": {"parts": [3]}})");
  std::map<std::string, int> lines;
  const auto listening = Engine::Log::Listen([&](auto& entry) {
    if (entry.Level != LogLevel::Error) return;
    for (const char* const code : {"damaged", "unknown"}) lines[code] += entry.Text.find(code) != entry.Text.npos;
  });
  auto piece = [id = 1ull](const char* code, Vec3 cell) mutable {
    return AreaObjectPlacement::Furniture{id++, cell, std::string("furniture_goods_") + code, Direction::FrontLeft};
  };
  int shown = 0;
  const auto filled = Wait(area->Placement.PutFurnitures(
      {piece("box", {5, 5}), piece("damaged", {6, 6}), piece("unknown", {7, 7}), piece("bench", {4, 5}),
       piece("bench", {27, 27}), piece("box", {9, 9})},
      [&] { ++shown; }, false));
  area->ConnectWorld();
  EXPECT_TRUE(filled);
  EXPECT_EQ(shown, 4);
  EXPECT_EQ(lines["damaged"], 1);
  EXPECT_EQ(lines["unknown"], 1);
  EXPECT_EQ(area->Garden().All().size(), 4u) << "also what overlaps or reaches out of the garden";
  EXPECT_EQ(PlaceOf(4), Vec3(4, 5));
  SetMode(SelectMode::EditMoveFree);
  Tap({4, 5});
  Drag({4, 5}, {12, 12});
  Tap({14, 14});
  EXPECT_EQ(PlaceOf(4), Vec3(12, 12)) << "it can be put right";
  ExpectNoGhosts();
}

TEST_F(AreaView, FurnitureIsMovedByDragging) {
  const uint64_t box = Furnish("box", {5, 5}), step = Furnish("step", {8, 5}), other = Furnish("box", {5, 9});
  int rolledBack = 0;
  area->Manipulator.OnEditFurnitureRollbackMove.Subscribe(*area, [&] { ++rolledBack; });
  SetMode(SelectMode::EditMoveFree);
  Tap({5, 5});
  ExpectNoGhosts(1);
  EXPECT_TRUE(area->Marks.IsGridLinesActive());
  Drag({5, 5}, {9, 8});
  EXPECT_EQ(area->Manipulator.CurrentCoord(), Vec3(9, 8));
  ExpectNoGhosts(1);
  Tap({14, 14});  // puts the object down
  EXPECT_EQ(PlaceOf(box), Vec3(9, 8));
  EXPECT_FALSE(area->Marks.IsGridLinesActive());
  ExpectNoGhosts();

  Tap({9, 8});
  Drag({9, 8}, {5, 9});
  EXPECT_FALSE(area->Manipulator.CanPlaceCurrentTarget()) << "something stands there";
  Tap({14, 14});
  EXPECT_EQ(rolledBack, 1);
  EXPECT_EQ(PlaceOf(box), Vec3(9, 8));
  ExpectNoGhosts();

  Tap({9, 8});
  Drag({9, 8}, {8, 5, 20});
  Tap({5, 9});  // picks up another object instead
  EXPECT_EQ(PlaceOf(box), Vec3(8, 5, 20)) << "on the step";
  EXPECT_EQ(area->Manipulator.CurrentFurniture()->Id(), other);
  std::string removed;
  area->Manipulator.OnEditFurnitureRemoved.Subscribe(*area, [&](const std::string& code) { removed += code; });
  area->Manipulator.RemoveSelection();
  area->Manipulator.FinishManipulation();
  EXPECT_EQ(removed, "furniture_goods_box");
  ExpectNoGhosts();
  EXPECT_EQ(area->Garden().All().size(), 2u);
  EXPECT_EQ(PlaceOf(step), Vec3(8, 5));
}

TEST_F(AreaView, RotatedFurnitureStaysInTheGarden) {
  const uint64_t bench = Furnish("bench", {5, 5});
  SetMode(SelectMode::EditMoveXY);
  Tap({6, 5});
  area->Manipulator.RotateSelection();
  ExpectNoGhosts(1);
  Drag({5, 5}, {0, 9});
  EXPECT_EQ(area->Manipulator.CurrentCoord(), Vec3(0, 9));
  area->Manipulator.RotateSelection();  // the bench would extend beyond the garden
  EXPECT_GE(area->Manipulator.CurrentCoord()->x, 1);
  area->Manipulator.FinishManipulation();
  ExpectNoGhosts();
  EXPECT_EQ(area->Garden().GetObjectById(bench)->Direction(), Direction::BackRight);

  // Buttons that move the bench keep it visible, and don't cover it.
  Tap(PlaceOf(bench));
  area->Manipulator.MoveSelectionBy(9, 0, 0);
  RunFrames(20);
  EXPECT_TRUE(area->CameraWork.IsInView(area->Grid().CoordToPosition(*area->Manipulator.CurrentCoord()), 0.26f));
  area->Manipulator.MoveSelectionBy(-9, 0, 0);
  area->Manipulator.FinishManipulation();
  RunFrames(20);  // waits until the camera has stopped

  // An object that doesn't fit returns to its old cell and direction.
  Furnish("box", {9, 9});
  Tap(PlaceOf(bench));
  const Vec3 before = *area->Manipulator.CurrentCoord();
  area->Manipulator.RotateSelection();
  const Vec3 offset = Vec3(9, 9) - *area->Manipulator.CurrentCoord();
  area->Manipulator.MoveSelectionBy(int(offset.x), int(offset.y), 0);
  area->Manipulator.FinishManipulation();
  EXPECT_EQ(PlaceOf(bench), before);
  EXPECT_EQ(area->Garden().GetObjectById(bench)->Direction(), Direction::BackRight);
  ExpectNoGhosts();
}

TEST_F(AreaView, NewFurnitureIsDraggedOutOfTheList) {
  Furnish("box", {5, 5});
  const auto description = Wait(FurnitureDescription::Load(*loader, "furniture_goods_box"));
  area->Placement.PrepareFurniture({UniqueId::Next(), "furniture_goods_box", Direction::FrontLeft, *description.Value});
  SetMode(SelectMode::EditPut);
  area->EditGestures.StartPutPreparedFurniture(On({7, 7}));
  EXPECT_EQ(area->Manipulator.CurrentCoord(), Vec3(7, 7));
  SetMode(SelectMode::EditMoveFree);
  area->EditGestures.StartPutPreparedFurniture(On({5, 5}));  // puts the first box down; the second one doesn't fit
  std::string returned;
  area->Manipulator.OnEditFurnitureRollbackRemove.Subscribe(*area, [&](const std::string& code) { returned += code; });
  area->Manipulator.FinishManipulation();
  RunFrames(1);
  EXPECT_EQ(returned, "furniture_goods_box");
  EXPECT_EQ(area->Garden().GetCellType({7, 7}), CellType::FurniturePart);
  EXPECT_EQ(area->Garden().All().size(), 2u);
  ExpectNoGhosts();
}

TEST_F(AreaView, SoilsMoveWithTheirPlants) {
  area->Placement.PutSoil(1, {5, 5}, "", false);
  Wait(area->Placement.PutPlant(2, {5, 5}, "plant_flower_x", 1, false));
  area->ConnectWorld();
  SetMode(SelectMode::EditMoveFree);
  Tap({5, 5});
  ExpectNoGhosts(2);
  Drag({5, 5}, {7, 7});
  area->Manipulator.FinishManipulation();
  EXPECT_EQ(PlaceOf(1), Vec3(7, 7));
  EXPECT_EQ(PlaceOf(2), Vec3(7, 7));
  ExpectNoGhosts();
}

TEST_F(AreaView, PlantsAreFoundByTheirPictures) {
  std::optional<Vec3> tapped;
  area->OnPlantTapped.Subscribe(*area, [&](Vec3 cell, const std::string&) { tapped = cell; });
  uint64_t id = 1;
  for (const Vec3 cell : {Vec3(5, 5), Vec3(0, 0)}) {  // the second plant extends beyond the garden
    Wait(area->Placement.PutPlant(++id, cell, "plant_flower_x", 4, false));
    const auto& plant = *area->Garden().GetObjectById(id);
    plant.Host().Add<HitShape>().Box({80, 140}, {0, 70});
    const Vec3 foot = plant.Host().WorldPosition();
    EXPECT_EQ(area->Gestures.ToCellCoord(foot + Vec3(0, 120)), cell);
    EXPECT_NE(area->Gestures.ToCellCoord(foot + Vec3(0, 160)), cell);
    area->Taps.SmartSelect(foot + Vec3(0, 120));
    EXPECT_EQ(tapped, cell);
  }
}

TEST_F(AreaView, FurnitureIsPickedUpByItsPicture) {
  Put("content/item/furniture/json/furniture_goods_post.json", R"({"properties": {"direction": [1, 1, 1, 1], "parts": [
      {"wall": [0, 0, 0, 0], "height": 20}]}, "mc0.p0.front": {"x": -16, "y": -240, "width": 32, "height": 240}})");
  Put("content/item/furniture/object/2x/furniture_goods_post.png", Png(32, 240));
  Furnish("post", {4, 4});  // a post behind the next one
  const uint64_t post = Furnish("post", {5, 5});
  const auto head = [&](Vec3 cell) {
    return area->MainCamera().ToScreen(area->Grid().CoordToPosition(cell) + Vec3(0, 200)).Flat();
  };
  RunUntil([&] { return area->Garden().GetObjectByPosition(area->MainCamera().ToWorld(head({5, 5}))); });
  SetMode(SelectMode::EditMoveFree);
  for (int i = 0; i < 2; ++i) {
    Finger(InputEvent::Press, head({5, 5}));
    Finger(InputEvent::Release, head({5, 5}));
    ASSERT_TRUE(area->Manipulator.CurrentFurniture());
    EXPECT_EQ(area->Manipulator.CurrentFurniture()->Id(), post);
  }

  Finger(InputEvent::Press, head({5, 5}));
  Finger(InputEvent::Move, head({6, 6}));
  Finger(InputEvent::Move, head({7, 8}));
  EXPECT_EQ(area->Manipulator.CurrentCoord(), Vec3(7, 8)) << "it stays below the finger";
  Finger(InputEvent::Release, head({7, 8}));

  const Vec2 offset = On({9, 8}) - On({7, 8});
  const Vec2 beside = area->MainCamera().ToScreen(area->Grid().CoordToPosition({7, 8}) + Vec3(38, 30)).Flat();
  Finger(InputEvent::Press, beside);
  Finger(InputEvent::Move, beside + offset / 2);
  Finger(InputEvent::Move, beside + offset);
  Finger(InputEvent::Release, beside + offset);
  area->Manipulator.FinishManipulation();
  EXPECT_EQ(PlaceOf(post), Vec3(9, 8)) << "its box holds it, too";
  ExpectNoGhosts();
}

TEST_F(AreaView, WindowsOpenAgainIfTheClockIsSetBack) {
  int opened = 0;
  area->OnBbsFurnitureSelected.Subscribe(*area, [&] { ++opened; });
  DateTime now = Time::UtcNow();
  Time::SetClock([&] { return now; });
  area->Windows.SelectBbsFurniture();
  area->Windows.SelectBbsFurniture();
  EXPECT_EQ(opened, 1);
  now -= std::chrono::hours(1);
  RunFrames(130);  // waits more than two seconds
  area->Windows.SelectBbsFurniture();
  EXPECT_EQ(opened, 2);
  Time::SetClock(nullptr);
}

TEST_F(AreaView, InterruptedGesturesLeaveNoState) {
  const uint64_t box = Furnish("box", {5, 5});
  bool toolsTakeTouches = true;
  area->OnEditViewRaycast.Subscribe(*area, [&](bool on) { toolsTakeTouches = on; });
  SetMode(SelectMode::EditMoveFree);
  Tap({5, 5});
  Drag({5, 5}, {7, 7}, false);
  EXPECT_FALSE(toolsTakeTouches);
  Finger(InputEvent::Cancel, {});
  RunFrames(2);
  EXPECT_TRUE(toolsTakeTouches);
  ExpectNoGhosts(1);

  Drag({7, 7}, {9, 7}, false);
  area->Manipulator.FinishManipulation();  // as if the player had left edit mode with another finger
  SetMode(SelectMode::Normal);
  Finger(InputEvent::Release, On({9, 9}));
  EXPECT_EQ(PlaceOf(box), Vec3(9, 7));
  ExpectNoGhosts();

  SetMode(SelectMode::EditMoveFree);
  Tap({9, 7});
  Drag({9, 7}, {3, 3}, false);
  area->ResetArea(true);  // the player enters another garden
  Finger(InputEvent::Release, On({3, 3}));
  RunFrames(2);
  EXPECT_FALSE(area->Manipulator.CurrentCoord());
  EXPECT_TRUE(area->Garden().All().empty());
  ExpectNoGhosts();
}

// ---- Selecting several objects

TEST_F(AreaView, DraggingSelectsSeveralPlots) {
  for (int i = 0; i < 3; ++i) area->Placement.PutSoil(uint64_t(i + 1), {5, 5 + float(i)}, "", false);
  area->ConnectWorld();
  const auto state = [&](uint64_t id) { return area->Garden().GetObjectById(id)->DisplayState(); };
  SetMode(SelectMode::Plant);
  area->MultiSelect.StartMultiSelect(2,
                                     {.Predicate = [&](Vec3 cell) { return area->Garden().GetObjectByCoord(cell); }});
  EXPECT_EQ(state(3), DisplayState::Selectable);
  const Vec3 eye = area->MainCamera().Host().Position();
  Drag({5, 5}, {5, 7});
  EXPECT_THAT(area->MultiSelect.Cells.GetSelected(), ElementsAre(Vec3(5, 5), Vec3(5, 6))) << "two are allowed";
  EXPECT_EQ(state(2), DisplayState::Selected);
  EXPECT_EQ(area->MainCamera().Host().Position(), eye);
  Drag({9, 9}, {10, 10});
  EXPECT_NE(area->MainCamera().Host().Position(), eye) << "a drag beside the plots moves the camera";
  Tap({5, 5}), Tap({5, 5});
  EXPECT_THAT(area->MultiSelect.Cells.GetSelected(), ElementsAre(Vec3(5, 6)))
      << "the second tap doesn't deselect the plot";
  Tap({5, 6});
  EXPECT_THAT(area->MultiSelect.Cells.GetSelected(), ElementsAre()) << "another one";
  SetMode(SelectMode::Normal);
  Tap({5, 5});
  SetMode(SelectMode::Plant);
  area->MultiSelect.Cells.Add({5, 5});  // selects the plant, like the tap that has opened the mode
  Tap({5, 5});
  EXPECT_THAT(area->MultiSelect.Cells.GetSelected(), ElementsAre(Vec3(5, 5)));
  area->MultiSelect.ResetMultiSelector();
  EXPECT_EQ(state(2), DisplayState::Normal);

  Furnish("bench", {8, 8});
  SetMode(SelectMode::EditBulkRemove);
  area->MultiSelect.StartMultiObjectsSelect(9, {.Predicate = [](Vec3) { return true; }});
  Drag({8, 8}, {9, 8});
  EXPECT_EQ(area->MultiSelect.Objects.GetSelectedCount(), 1);
}

TEST_F(AreaView, TheSecondTapOfADoubleTapDoesNothing) {
  area->Placement.PutSoil(1, {5, 5}, "", false);
  Wait(area->Placement.PutPlant(2, {5, 8}, "plant_flower_x", 1, false));
  Furnish("box", {8, 8});
  std::string events;
  area->OnSoilSelected.Subscribe(*area, [&](Vec3) {
    events = "list";
    SetMode(SelectMode::ShowPlantList);
  });
  area->OnEndShowPlantList.Subscribe(*area, [&] {
    events += " closed";
    SetMode(SelectMode::Normal);
  });
  area->OnWorkedPlantTapped.Subscribe(*area, [&](Vec3) { events += " card"; });
  const auto doubleTap = [&](Vec3 cell) {
    Tap(cell), Tap(cell);
    RunFrames(20);
    return events;
  };
  EXPECT_EQ(doubleTap({5, 5}), "list");
  EXPECT_EQ(doubleTap({5, 5}), "list closed") << "it doesn't open again";
  SetMode(SelectMode::Water);
  area->MultiSelect.StartMultiSelect({}, {.Predicate = [](Vec3) { return false; }});
  EXPECT_EQ(doubleTap({5, 8}), "list closed card");
  area->MultiSelect.ResetMultiSelector();
  SetMode(SelectMode::EditBulkRemove);
  area->MultiSelect.StartMultiObjectsSelect(9, {.Predicate = [](Vec3) { return true; }});
  doubleTap({8, 8});
  EXPECT_EQ(area->MultiSelect.Objects.GetSelectedCount(), 1);
}

TEST_F(AreaView, TapsPreferUnselectedPlantsBehindSelectedOnes) {
  Put("content/item/plant/json/plant_flower_tall.json", R"({"level3": {"y": -140, "width": 60, "height": 140}})");
  Put("content/item/plant/object/2x/plant_flower_tall_level3.png", Png(60, 140));
  const Vec3 behind(5, 5), front(6, 6);
  uint64_t id = 0;
  for (const Vec3 cell : {behind, front}) {
    area->Placement.PutSoil(++id, cell, "", false);
    Wait(area->Placement.PutPlant(++id, cell, "plant_flower_tall", 4, false));
  }
  area->ConnectWorld();
  SetMode(SelectMode::Harvest);
  area->MultiSelect.StartMultiSelect({}, {.Predicate = [&](Vec3 cell) { return cell == behind || cell == front; }});
  const auto touch = [&](float height, float offset = 0, int frames = 20) {
    const Vec2 pixel = area->MainCamera().ToScreen(area->Grid().CoordToPosition(front) + Vec3(0, height)).Flat();
    Finger(InputEvent::Press, pixel);
    if (offset > 0) Finger(InputEvent::Move, pixel + Vec2(offset, 0));
    Finger(InputEvent::Release, pixel + Vec2(offset, 0));
    RunFrames(frames);
  };
  const auto& chosen = area->MultiSelect.Cells.GetSelected();
  touch(130);
  EXPECT_THAT(chosen, ElementsAre(front));
  touch(130, 200);
  EXPECT_THAT(chosen, ElementsAre()) << "a drag takes back what it begins with";
  touch(130);
  touch(130);
  EXPECT_THAT(chosen, ElementsAre(front, behind));
  touch(130);
  EXPECT_THAT(chosen, ElementsAre(behind)) << "there is no other one left";
  touch(130);
  touch(70);
  EXPECT_THAT(chosen, ElementsAre(behind)) << "far from the other one";
  area->MultiSelect.Cells.Remove(behind);
  area->MultiSelect.Cells.UpdateLimit(1);
  touch(130);
  EXPECT_THAT(chosen, ElementsAre(front));
  touch(130);
  EXPECT_THAT(chosen, ElementsAre()) << "no more can be chosen";
  area->MultiSelect.Cells.UpdateLimit(2);
  touch(10, 0, 8);
  touch(130);
  EXPECT_THAT(chosen, ElementsAre(front, behind)) << "quickly, but not the same one";
}

TEST_F(AreaView, TwoFingersSelectNothing) {
  for (int i = 0; i < 3; ++i) area->Placement.PutSoil(uint64_t(i + 1), {5, 5 + float(i)}, "", false);
  area->ConnectWorld();
  const auto begin = [&] {
    SetMode(SelectMode::Plant);
    area->MultiSelect.StartMultiSelect(3,
                                       {.Predicate = [&](Vec3 cell) { return area->Garden().GetObjectByCoord(cell); }});
  };
  const auto& chosen = area->MultiSelect.Cells.GetSelected();
  begin();
  Tap({5, 7});
  const Vec2 from = On({5, 5}), to = On({5, 7});
  Finger(InputEvent::Press, from);
  EXPECT_THAT(chosen, ElementsAre(Vec3(5, 7), Vec3(5, 5)));
  Finger(InputEvent::Press, {900, 500}, 1);
  for (int i = 1; i <= 4; ++i) Finger(InputEvent::Move, from + (to - from) * (float(i) / 4));
  EXPECT_THAT(chosen, ElementsAre(Vec3(5, 7))) << "two fingers zoom";
  Finger(InputEvent::Release, {900, 500}, 1);
  Finger(InputEvent::Release, to);
  RunFrames(20);

  Finger(InputEvent::Press, On({5, 5}));
  SetMode(SelectMode::Normal);  // the mode has changed during the press
  area->MultiSelect.ResetMultiSelector();
  Finger(InputEvent::Release, On({5, 5}));
  RunFrames(20);
  begin();
  Tap({5, 5});
  EXPECT_THAT(chosen, ElementsAre(Vec3(5, 5)));
}

}  // namespace
