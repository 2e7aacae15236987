// Tests of composed avatars, NPCs, farm animals and their balloons.
#include <gmock/gmock.h>

#include <ranges>

#include "engine/render/Window.h"
#include "game/avatar/animals/AnimalAvatarCreator.h"
#include "game/avatar/compose/AvatarConfiguration.h"
#include "game/avatar/compose/AvatarCreator.h"
#include "game/avatar/compose/FolderAvatarLoader.h"
#include "game/avatar/compose/OwnAvatarCache.h"
#include "game/avatar/npc/NPCCreator.h"
#include "game/avatar/ui/UIAvatarView.h"
#include "game/content/FBSFactory.h"
#include "game/core/services/LocalPreferences.h"
#include "game/framework/SharedCamera.h"
#include "game/framework/ViewConfiguration.h"
#include "game/protocol/records/BalloonProperty.h"
#include "game/ui/toolkit/UITest.h"

using namespace Halvo;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr Colour32 RED{255, 0, 0, 255}, BLUE{0, 0, 255, 255};

/// A part on a sheet of 8 x 8 pixels, whose upper half is red and whose lower half is blue.
TextureCoordinate Part(std::string name, float left, float top, int y = 0, std::string skin = {}) {
  TextureCoordinate part;
  part.Name = std::move(name), part.Skin = std::move(skin);
  part.Left = left, part.Top = top, part.Y = y;
  part.Width = part.Height = 4;
  return part;
}

std::shared_ptr<PartSheet> Sheet(std::string name, std::vector<TextureCoordinate> parts) {
  auto sheet = std::make_shared<PartSheet>();
  sheet->Metadata.Name = std::move(name);
  sheet->Metadata.TextureCoords = std::move(parts);
  Picture pixels(8, 8, BLUE);
  pixels.Paste(0, 4, Picture(8, 4, RED));
  sheet->Pixels = std::make_shared<const Picture>(std::move(pixels));
  return sheet;
}

/// Loader with one body and one hat. Records all requests.
struct Sheets final : IAvatarLoader {
  std::vector<std::string> Asked;
  std::set<std::string> Missing;

  Task<Bytes> LoadAvatarPartsBin(std::string, std::string id, bool) override {
    Asked.push_back(id);
    if (Missing.contains(id)) throw std::runtime_error("lost");
    if (id.starts_with("f_body"))
      co_return Sheet(id, {Part("f_body", 0, 0), Part("f_body-sit", 1, 1, 4), Part("f_rightHand", 0, 0),
                           Part("rf_rightHand", 0, 0)})
          ->Write();
    if (id == "body_back_3" || id == "b_body") co_return Sheet(id, {Part("b_body", 0, 0)})->Write();
    if (id == "f_eye_37") {
      std::vector<TextureCoordinate> frames(3, Part("f_eye", 0, 0));
      for (int i = 0; i < 3; ++i) frames[size_t(i)].Label = "blink", frames[size_t(i)].FrameNum = i + 1;
      co_return Sheet(id, frames)->Write();
    }
    co_return Sheet(id, {})->Write();
  }
  Task<Bytes> LoadFacepartsBin(std::string, std::string, bool) override { throw std::runtime_error("none"); }
  Task<std::shared_ptr<const Picture>> LoadAvatarItemContent(std::string, std::string code, bool) override {
    Asked.push_back(code);
    if (Missing.contains(code)) throw std::runtime_error("lost");
    co_return Sheet(code, {})->Pixels;
  }
  Task<Bytes> LoadAnimal(Animal, std::string) override { throw std::runtime_error("none"); }
  Task<std::shared_ptr<const Picture>> LoadAnimalSheet(std::string) override { throw std::runtime_error("none"); }
  Task<SkeletonRef> LoadSkel(std::string, std::string id, bool) override {
    if (id.ends_with("lost")) throw std::runtime_error("lost");
    co_return SkeletonData::Parse(R"({"bones": [{"name": "root"}], "animations": {
        "ready": {"length": 1}, "waiting_0": {"length": 1}, "back_waiting_0": {"length": 1}}})");
  }
  Task<std::vector<std::shared_ptr<const Picture>>> LoadNpc(std::string, bool) override {
    throw std::runtime_error("none");
  }
};

/// Waits for the results of actions.
struct ActionTest : UITest {
  static ActionResult EndOf(const AsyncResult<ActionResult>& action) {
    RunUntil([&] { return action.Ready(); });
    return action.Result();
  }
};

class Avatars : public ActionTest {
 protected:
  Avatars() { AvatarCreator::SetLoader(&sheets); }
  ~Avatars() override { AvatarCreator::SetLoader(nullptr); }

  static std::shared_ptr<AvatarData> MakeData(std::vector<std::string> wears = {}) {
    auto data = std::make_shared<AvatarData>();
    data->Code = "mei";
    data->Body = std::make_shared<BodyData>();
    data->Body->Color = std::make_shared<ColorData>();
    AvatarCreator::SetDefaultBody(*data);
    data->Body->Item = std::move(wears);
    return data;
  }
  /// Returns a loaded avatar.
  AvatarView& Make(std::shared_ptr<AvatarData> data, bool isUpdate = false) {
    AvatarCreator creator;
    Node& place = Node::Create("place");
    AvatarView& view = creator.CreateView(AvatarView::Make(), std::move(data), &place, false);
    bool isDone = false;
    Start(place, [&]() -> Task<> {
      co_await creator.SetAvatarTextures(isUpdate, false, true);
      isDone = true;
    });
    RunUntil([&] { return isDone; });
    return view;
  }
  static const Sprite* Shown(const AvatarBaseView& view, const char* layer) {
    const Node* const node = view.GetRenderer(layer);
    return node ? node->Get<SpriteRenderer>()->Image.get() : nullptr;
  }

  Sheets sheets;
};

using Composer = AvatarComposer;

std::vector<std::string> LayersOf(const std::vector<PartSheetRef>& parts, const AvatarFlag& flags = {}) {
  std::vector<std::string> names;
  const auto front = AvatarFrontLayerConfiguration::Shared();
  for (const auto& [name, layer] : Composer::AssortTexture(parts, flags, front->List(), {}, {})) names.push_back(name);
  return names;
}

}  // namespace

TEST(AvatarComposition, PartsAreColouredAndLayered) {
  ColorData chosen;
  chosen.Skin = 0;
  const auto body = Sheet("body", {Part("f_face", -2, 2, 0, "x_skin0"), Part("f_face", 0, 2, 4)});
  const auto front = AvatarFrontLayerConfiguration::Shared();
  const auto layers = Composer::AssortTexture({body}, {}, front->List(), chosen, {});
  const auto atlas = Composer::DrawAtlas(Composer::MargeTexture(layers, "front", {}));

  ASSERT_EQ(atlas.Layers.size(), 1u);
  const auto& place = atlas.Places[0];
  EXPECT_EQ(place.Width, 6) << "both, two pixels beside each other";
  const SimpleColor skin = AvatarConfiguration::BodySkinList[0][0];
  const Colour32 left = atlas.Pixels.At(place.X, place.Y), right = atlas.Pixels.At(place.X + 2, place.Y);
  EXPECT_EQ(left, (Colour32{uint8_t(skin.R), uint8_t(skin.G), uint8_t(skin.B), 255}));
  EXPECT_EQ(right, BLUE) << "the later one lies over the earlier one";
  EXPECT_FLOAT_EQ(atlas.Layers[0].Position.x, -2 / 300.f);
  EXPECT_FLOAT_EQ(atlas.Layers[0].Position.y, 2 / 300.f);
}

TEST(AvatarComposition, InvalidPartsAreLeftOut) {
  auto outside = Part("f_nose", 0, 0);
  outside.X = 6;
  const auto lost = Part("f_eye", 2e9f, 0);
  AvatarFlag noLegs;
  noLegs.RemoveLeg = true;
  const auto all =
      Sheet("all", {Part("f_body", 0, 0), Part("f_leftLeg", 0, 0), outside, lost, Part("f_tentacle", 0, 0)});
  EXPECT_THAT(LayersOf({all}), ElementsAre("f_body", "f_leftLeg"));
  EXPECT_THAT(LayersOf({all}, noLegs), ElementsAre("f_body"));
}

TEST_F(Avatars, StandSitAndTurn) {
  AvatarView& view = Make(MakeData());
  EXPECT_TRUE(view.FrontLeft()->Host().Active());
  const Sprite* const standing = Shown(*view.FrontLeft(), "f_body");
  ASSERT_TRUE(standing);
  view.Sit();
  EXPECT_NE(Shown(*view.FrontLeft(), "f_body"), standing);
  view.ChangeDirection(1);
  EXPECT_NE(Shown(*view.FrontRight(), "f_body"), standing) << "it turns on its chair";
  view.PlayAction("action_joy", false);
  view.ChangeDirection(0);
  EXPECT_EQ(Shown(*view.FrontLeft(), "f_body"), standing) << "avatars stand up for this action";
  view.Stand(false, true);
  EXPECT_EQ(Shown(*view.FrontLeft(), "f_body"), standing);

  view.ChangeDirection(2);
  EXPECT_FALSE(view.FrontLeft()->Host().Active());
  EXPECT_TRUE(view.BackRight()->Host().Active());
  EXPECT_TRUE(Shown(*view.BackRight(), "b_body"));
  EXPECT_LT(view.FrontRight()->Host().Scale().x, 0) << "the other side is its mirror image";
  EXPECT_GT(view.BackRight()->Host().Scale().x, 0);

  view.ChangeDirection(0);
  view.Move();
  RunFrames(5);
  const auto bodyAt = [](const AvatarBaseView& side) { return side.Host().Find("f_body")->Position(); };
  const Vec3 moved = bodyAt(*view.FrontLeft());
  EXPECT_NE(bodyAt(*view.FrontRight()), moved) << "the hidden side is not updated";
  view.ChangeDirection(1);
  EXPECT_EQ(bodyAt(*view.FrontRight()), moved) << "the side is updated once it is shown";
}

TEST_F(Avatars, TheNextActionRemovesTheirTools) {
  AvatarView& view = Make(MakeData());
  const auto tool = std::make_shared<OptionSpriteData>();
  tool->LayerName = "f_rightHand_opt";
  tool->Sprite = std::make_shared<const Sprite>();
  view.PlayActionWithTempItem("water", {tool});
  EXPECT_TRUE(Shown(*view.FrontLeft(), "f_rightHand_opt"));
  view.Sit();
  EXPECT_FALSE(Shown(*view.FrontLeft(), "f_rightHand_opt"));

  const auto hand = [&] { return Shown(*view.FrontLeft(), "f_rightHand"); };
  view.Stand(false, true);
  const Sprite* const held = hand();
  view.PlayAction("harvest", false);
  EXPECT_NE(hand(), held) << "the action removes the held item";
  view.Move();  // interrupts the action
  EXPECT_EQ(hand(), held);
}

TEST_F(Avatars, ToolsOfLowQualityAreScaled) {
  AvatarView& view = Make(MakeData());
  LocalPreferences::LowAvatarQuality.Set(true);
  view.PlayAction("water", false);
  LocalPreferences::LowAvatarQuality.Set(false);
  EXPECT_EQ(view.FrontLeft()->GetRenderer("f_rightHand_opt")->Scale().x, 0.5f);
}

TEST_F(Avatars, WornEffectsFollowTheirDirection) {
  AvatarView& view = Make(MakeData({"cloth_other_avatareffect-glow"}));
  const auto glows = [&](std::initializer_list<int> turns) {
    for (const int direction : turns) view.ChangeDirection(direction);
    RunFrames(4);
    return std::string(view.Host().FindAllInSubtree<Skeleton>().at(0)->Current(0).Name);
  };
  EXPECT_EQ(glows({}), "waiting_0");
  EXPECT_EQ(glows({2}), "back_waiting_0");
  EXPECT_EQ(glows({0, 2, 0}), "waiting_0");
  EXPECT_EQ(glows({2, 0}), "waiting_0") << "turning back at once shows the front again";
}

TEST_F(Avatars, EyesAreOpenInCapturedPictures) {
  AvatarView& view = Make(MakeData());
  const auto eyes = [&] { return Shown(*view.FrontLeft(), "f_eye"); };
  const Sprite* const open = eyes();
  RunUntil([&] { return eyes() != open; });
  Start(view, [&]() -> Task<> { co_await UIAvatarView::CaptureToBase64(AvatarCaptureType::Start, view, 0, {}); });
  RunFrames(2);  // a blink takes longer
  EXPECT_EQ(eyes(), open) << "captured pictures show open eyes";
}

TEST_F(Avatars, LoadEvenIfPartsAreMissing) {
  sheets.Missing = {"f_face_0", "f_nose_21", "cloth_head_lost"};
  AvatarView& view = Make(MakeData({"cloth_head_lost", "cloth_other_avatareffect-lost"}));
  EXPECT_TRUE(Shown(*view.FrontLeft(), "f_body"));
  EXPECT_TRUE(Shown(*view.FrontLeft(), "f_face")) << "the default face replaces a missing sheet";
  EXPECT_FALSE(Shown(*view.FrontLeft(), "f_nose"));
  const auto masked = MakeData();
  masked->Body->Faceparts = std::make_shared<FacepartsData>();
  masked->Body->Faceparts->Eye = "faceparts_eye_lost";
  EXPECT_TRUE(Shown(*Make(masked).FrontLeft(), "f_eye")) << "default eyes replace missing ones";
  EXPECT_EQ(EndOf(view.PlayAction("../../secret", false)), ActionResult::Unsupported);
  EXPECT_TRUE(view.FrontLeft()->Host().Active());
  const auto fitting = UIAvatarView::GetFittingPreviewAvatarData("cloth_head_hat", AvatarData(), true);
  EXPECT_TRUE(Shown(*Make(fitting).FrontLeft(), "f_body")) << "the default body is used if none is given";
}

TEST_F(Avatars, SheetsOfTheOwnAvatarAreCached) {
  const auto self = MakeData({"cloth_head_hat"});
  self->IsSelf = true;
  const auto loads = [&](bool isUpdate = false) {
    sheets.Asked.clear();
    EXPECT_TRUE(Shown(*Make(self, isUpdate).FrontLeft(), "f_body"));
    const size_t asked = sheets.Asked.size();
    while (OwnAvatarCache::IsSaving()) World::Step(0.03);
    return asked;
  };
  const size_t all = loads();
  EXPECT_GT(all, 10u);
  EXPECT_EQ(loads(), 0u);
  EXPECT_EQ(loads(true), all) << "an update ignores the cache";
  EXPECT_EQ(loads(), 0u);
  self->Body->Item = {"cloth_head_cap"};
  EXPECT_EQ(loads(), all) << "the items have changed";
  self->Body->Item = {"cloth_head_hat"};
  EXPECT_EQ(loads(), all);

  LocalPreferences::LowAvatarQuality.Set(true);
  EXPECT_EQ(loads(), all) << "the picture quality has changed";
  EXPECT_EQ(loads(), 0u);
  LocalPreferences::LowAvatarQuality.Set(false);
  EXPECT_EQ(loads(), all);

  LocalPreferences::ZoviVuriId.Set("another");
  EXPECT_EQ(loads(), all) << "the cache belongs to another player";
  EXPECT_EQ(loads(), 0u);

  FBSFactory::Instance().SaveFile("self_f_body", "damaged");
  EXPECT_EQ(loads(), all);
  FBSFactory::Instance().DeleteFile("self_f_body");
  EXPECT_EQ(loads(), all);

  self->HasFishingTempRod = true;
  EXPECT_EQ(loads(), all) << "avatars with a borrowed rod are not cached";
  self->HasFishingTempRod = false;
  EXPECT_EQ(loads(), 0u);

  const int32_t shaved = std::exchange(self->Body->Part->Beard, 3);
  sheets.Missing = {"b_beard_3"};
  EXPECT_GT(loads(), 0u);
  EXPECT_EQ(loads(), 0u) << "this beard is only seen from the front";
  self->Body->Part->Beard = shaved;

  sheets.Missing = {"cloth_head_hat"};
  loads(true);
  sheets.Missing = {};
  EXPECT_EQ(loads(), all) << "sheets that failed to load are requested again";
}

TEST_F(Avatars, TalkingReportsItsEnd) {
  AvatarView& view = Make(MakeData());
  const auto talk = [&] { return view.Talk("かぶ！", "normal", 300); };
  const auto first = talk();
  RunFrames(5);
  EXPECT_TRUE(view.IsTalking());
  const auto second = talk();  // replaces the first talk
  RunFrames(8);
  EXPECT_EQ(EndOf(first), ActionResult::Replaced);
  EXPECT_FALSE(second.Ready());
  EXPECT_EQ(EndOf(second), ActionResult::Played);
  EXPECT_FALSE(view.IsTalking());
  const auto stopped = talk();
  view.StopTalk();
  EXPECT_EQ(EndOf(stopped), ActionResult::Replaced);
}

TEST_F(Avatars, BalloonTailsPointAtTheSpeaker) {
  Camera& eye = Node::Create("eye").Add<Camera>();
  eye.HalfHeight = 383;
  AreaCamera::Set(eye);
  AvatarView& view = Make(MakeData());
  view.UpdateScale(280);
  view.SetAreaAvatarMode();
  view.ChatTalk("かぶ！");
  RunFrames(1);
  const auto* const tail = view.Host().Parent()->Find("chatBalloonListView/chatBalloonViewTemplate/arrow");
  ASSERT_TRUE(tail);
  EXPECT_LT(std::abs(std::remainder(tail->Rotation(), 360.f)), 5) << "down, from over the head";

  AvatarView& beside = Make(MakeData());
  beside.SetAreaAvatarMode();
  for (AvatarView* const one : {&view, &beside}) {
    one->UpdateScale(50);  // scales the avatar, so that its head is lower on the screen
    one->ChatTalk("かぶ！");
  }
  RunFrames(1);
  const auto covered = [](const AvatarView& one) {
    return one.Host().Parent()->Find("chatBalloonListView")->Get<ChatBalloonListView>()->ScreenBounds();
  };
  EXPECT_GE(covered(beside).y, covered(view).Max().y) << "chat balloons don't overlap";

  view.Host().SetPosition({2000, 2000});
  view.ChatTalk("かぶ！");
  RunFrames(1);
  const float buttons = 4 * 40 * ViewConfiguration::ScreenWidth() / ViewConfiguration::CanvasWidth();
  EXPECT_LT(covered(view).Max().x, ViewConfiguration::ScreenWidth() - buttons);
  AreaCamera::Set(nullptr);
}

// ---- With the content of the game

namespace {

class AvatarContentTest : public ActionTest {
 protected:
  AvatarContentTest() { AvatarCreator::SetLoader(&sheets); }
  ~AvatarContentTest() override { AvatarCreator::SetLoader(nullptr); }

  template <class T> static T Wait(Task<T> task) {
    std::optional<T> result;
    const auto flow = [&]() -> Task<> { result = co_await std::move(task); };
    Start(World::GlobalOwner(), flow);
    RunUntil([&] { return result.has_value(); });
    return *result;
  }

  FolderAvatarLoader sheets;
};

}  // namespace

TEST_F(AvatarContentTest, AvatarsAreCompleteFromAllSides) {
  const auto data = std::make_shared<AvatarData>();
  data->Body = std::make_shared<BodyData>();
  AvatarCreator::SetDefaultBody(*data);
  data->Body->Part->HairBack = 0;
  data->Body->Item = {"cloth_other_avatareffect-star_2010_fair"};
  AvatarCreator creator;
  creator.CreateView(AvatarView::Make(), data, nullptr, false);
  AvatarView& view = *Wait(creator.SetAvatarTextures(true, false, true));
  const auto crop = view.BackRight()->GetRenderer("b_middleHair")->Get<SpriteRenderer>()->Image;
  EXPECT_TRUE(crop) << "the hair covers the back of the head";

  RunFrames(30);
  float largest = 0, highest = 0;
  for (const SkeletonPiece* const piece : view.Host().FindAllInSubtree<SkeletonPiece>()) {
    const Bounds bounds = piece->WorldBounds();
    largest = std::max(largest, bounds.Size().y);
    highest = std::max(highest, bounds.Max.y);
  }
  EXPECT_GT(largest, 0.05f);
  EXPECT_LT(largest, 0.4f) << "sparkles are smaller than the avatar";
  EXPECT_LT(highest, 1.4f);
}

TEST_F(AvatarContentTest, RidersSitDownAgainAfterAnAction) {
  const auto data = std::make_shared<AvatarData>();
  data->Body = std::make_shared<BodyData>();
  AvatarCreator::SetDefaultBody(*data);
  data->Body->Item = {"cloth_other_ride-cloud_wh_2010"};
  AvatarCreator creator;
  creator.CreateView(AvatarView::Make(), data, nullptr, false);
  AvatarView& view = *Wait(creator.SetAvatarTextures(true, false, true));
  const auto legs = [&] { return view.FrontLeft()->GetRenderer("f_leftLeg")->Get<SpriteRenderer>()->Image; };
  const SpriteRef bent = legs();
  view.PlayAction("action_joy", false);
  EXPECT_NE(legs(), bent);
  view.Move();
  EXPECT_EQ(legs(), bent);
}

TEST_F(AvatarContentTest, YoungAnimalsHaveTheirOwnActions) {
  const auto data = std::make_shared<FarmAnimalData>();
  data->AnimalCode = "farmanimal_lamb_child";
  data->Color = std::make_shared<FarmAnimalColorData>();  // no colour is specified, like in films
  data->Item = {"farmcloth_ribbon"};
  AnimalAvatarCreator creator;
  AnimalAvatarView& lamb = *Wait(creator.Create(AnimalAvatarView::Make(), data));
  EXPECT_TRUE(lamb.Host().Active()) << "it has stood";
  const auto layer = [&](const char* name) {
    return lamb.RootNode().FindAllInSubtree<AnimalAvatarFrontView>()[0]->GetRenderer(name);
  };
  EXPECT_TRUE(layer("f_head")->Get<SpriteRenderer>()->Image);

  lamb.Move();
  const Vec3 rest = layer("f_body")->Parent()->Position();
  RunFrames(5);
  EXPECT_NE(layer("f_body")->Parent()->Position().y, rest.y);
  EXPECT_TRUE(TimelineActionPlayer::Instance().GetActionInformation("farmanimal_lamb_run_child"));
  EXPECT_FALSE(TimelineActionPlayer::Instance().GetActionInformation("farmanimal_lamb_run"));
  EXPECT_FALSE(lamb.PlayAction("farmanimal_lamb_child_joy", false).Ready())
      << "a touch requests the action by this name";

  data->AnimalCode = "farmanimal_dragon";
  Node& failing = AnimalAvatarView::Make();
  bool failed = false;
  const auto flow = [&]() -> Task<> {
    const auto created = co_await Try(creator.Create(failing, data));
    failed = !created;
  };
  Start(World::GlobalOwner(), flow);
  RunUntil([&] { return failed; });
}

TEST_F(AvatarContentTest, OnlyTheCoatsOfAnimalsAreColoured) {
  const auto painted = Sheet("lamb", {Part("f_body", 0, 0, 0, "coat"), Part("f_body_front", 0, 0, 0, "coat")});
  AnimalSheet lamb;
  lamb.Metadata.TextureCoords = painted->Metadata.TextureCoords;
  lamb.Pixels = painted->Pixels;
  const auto layers = AnimalAvatarCreator::AssortTexture({lamb}, {{"coat", SimpleColor()}});
  const LayerTexture& body = *layers.Find("f_body");
  EXPECT_THAT(body.GetBaseLayerList(false, false, false), IsEmpty()) << "it has none";
  EXPECT_EQ(body.GetFrontLayerList(false, false, false).size(), 1u) << "the front layer is not coloured";
}

TEST_F(AvatarContentTest, AnimalSheetsChangeTheLayerOrder) {
  AnimalAvatarFrontLayerConfiguration front;
  const auto place = [&](const char* layer) {
    return std::ranges::find(front.List(), layer, &AvatarLayerPosition::code) - front.List().begin();
  };
  EXPECT_EQ(front.List().size(), 46u);
  EXPECT_LT(place("f_tail"), place("f_body"));
  AnimalAvatarFlag flag;
  flag.F_TailToFront = true;
  front.ApplyFlag(flag);
  EXPECT_GT(place("f_tail"), place("f_body"));
  EXPECT_EQ(front.List().size(), 46u);
}

TEST_F(AvatarContentTest, TownspeopleChangeTheirExpression) {
  NPCCreator creator;
  NPCView& emily = *Wait(creator.Create(NPCView::Make(), "npc_emily", {}));
  NPCFrontView& view = *emily.Host().FindAllInSubtree<NPCFrontView>()[0];
  const auto face = [&] { return view.GetRenderer("f_aspect")->Get<SpriteRenderer>()->Image; };
  const SpriteRef calm = face();
  ASSERT_TRUE(calm);
  const auto shown = emily.ChangeFace("smile2", 300);
  const SpriteRef smile = face();
  EXPECT_NE(smile, calm);
  EXPECT_EQ(EndOf(shown), ActionResult::Played);
  EXPECT_EQ(face(), smile) << "the caller restores the expression";
  const auto unknown = emily.ChangeFace("unheard_of", 300);
  EXPECT_FALSE(unknown.Ready()) << "an unknown expression takes as long as a known one";
  EXPECT_EQ(EndOf(unknown), ActionResult::Played);
  EXPECT_EQ(face(), smile);
  emily.Talk("かぶ！", "talk", 300);
  RunFrames(5);
  EXPECT_TRUE(emily.IsTalking());
  RunFrames(12);
  EXPECT_FALSE(emily.IsTalking());
}

TEST_F(AvatarContentTest, TownspeopleNeverTurnTheirBacks) {
  NPCCreator creator;
  NPCView& emily = *Wait(creator.Create(NPCView::Make(), "npc_emily", {}));
  const auto joy = emily.PlayAction("questclear", false);
  const auto isSeen = [&] {
    return std::ranges::any_of(emily.Host().FindAllInSubtree<NPCFrontView>(false), [](auto*) { return true; });
  };
  for (int frame = 0; frame < 40; ++frame) {
    RunFrames(1);
    ASSERT_TRUE(isSeen()) << frame;
  }
  EXPECT_EQ(emily.GetDirection(), 0);
}

TEST_F(AvatarContentTest, SkeletonsPlayOnTheirTracks) {
  NPCCreator creator;
  SkelNPCView& rabbit = *Wait(creator.CreateSkel(SkelNPCView::Make(), "spine_npc_rabbit", ""));
  EXPECT_EQ(rabbit.GetCode(), "spine_npc_rabbit_yw");
  EXPECT_EQ(rabbit.GetAnimationTrack("face_blink"), 0);
  EXPECT_EQ(rabbit.GetAnimationTrack("face_talk"), 2);
  EXPECT_EQ(rabbit.GetAnimationTrack("my_face_"), 1);
  const auto hello = rabbit.PlayAction("hello", false);
  EXPECT_EQ(EndOf(rabbit.PlayAction("unheard_of", false)), ActionResult::Unsupported);
  EXPECT_EQ(EndOf(hello), ActionResult::Played);
  // All results are set, even if an action is interrupted.
  const auto cut = rabbit.PlayAction("hello", false);
  RunFrames(3);
  rabbit.Stand(false, true);
  EXPECT_EQ(EndOf(cut), ActionResult::Replaced);
  const auto lost = rabbit.PlayAction("hello", false);
  rabbit.Leave();
  EXPECT_EQ(EndOf(lost), ActionResult::Removed);

  // This NPC talks with its whole body and returns to its idle animation afterwards.
  SkelNPCView& grandpa = *Wait(creator.CreateSkel(SkelNPCView::Make(), "spine_npc_grandpa", ""));
  const Skeleton& body = *grandpa.Host().FindAllInSubtree<Skeleton>()[0];
  const auto does = [&](std::string_view what) { return body.Current(SkelNPCFrontView::Body).Name.starts_with(what); };
  grandpa.Talk("かぶ！", "face_talk", 300);
  RunUntil([&] { return does("face_talk"); });
  RunUntil([&] { return does("waiting_"); });
  EXPECT_EQ(EndOf(grandpa.PlayAction("hello", false)), ActionResult::Played);
  EXPECT_TRUE(does("waiting_")) << "the avatar returns to the waiting animation";

  grandpa.Host().SetPosition({1000, -500});
  const Node& balloon = grandpa.Host().FindAllInSubtree<BalloonView>()[0]->Host();
  grandpa.SetAreaAvatarMode();
  BalloonProperty words;
  words.Type = "normal_m";
  grandpa.SetCustomBalloon(&words);
  EXPECT_NEAR(balloon.Position().y - grandpa.Host().Position().y, 2.5f, 0.1f) << "above his head";
  words.Y = 2.2;
  grandpa.SetCustomBalloon(&words);
  EXPECT_NEAR(balloon.Position().y - grandpa.Host().Position().y, 2.2f, 0.001f);
}

// ---- Portraits

namespace {

class Portraits : public AvatarContentTest {
 protected:
  // Never closed: drivers don't free everything, which the leak check would report.
  static void SetUpTestSuite() { Window::Open({.Width = 64, .Height = 64, .Hidden = true}); }

  static AvatarView& Make(std::vector<std::string> items) {
    const auto data = std::make_shared<AvatarData>();
    data->Body = std::make_shared<BodyData>();
    AvatarCreator::SetDefaultBody(*data);
    data->Body->Item = std::move(items);
    AvatarCreator creator;
    creator.CreateView(AvatarView::Make(), data, nullptr, false);
    AvatarView& view = *Wait(creator.SetAvatarTextures(true, false, true));
    view.UpdateScale(180);
    view.Stand(false, true);
    RunFrames(5);
    return view;
  }
  /// Returns the top row with visible pixels in the portrait of an avatar with these items.
  static int Top(std::vector<std::string> items) {
    AvatarView& view = Make(std::move(items));
    const auto text = Wait(UIAvatarView::CaptureToBase64(AvatarCaptureType::Start, view, 0, {0, 90}, 180));
    view.Host().Destroy();
    const Picture picture = Picture::FromPng(Base64::Decode(text).value()).value();
    const auto rows = picture.Pixels | std::views::reverse;  // the first row is at the bottom
    const auto seen = std::ranges::find_if(rows, [](Colour32 pixel) { return pixel.a > 128; });
    return int(seen - rows.begin()) / picture.Width;
  }
};

}  // namespace

TEST_F(Portraits, PicturesOfRidersIncludeTheirHats) {
  const int onFoot = Top({});
  EXPECT_GT(onFoot, 10);
  for (const char* const ride : {"broom", "cloud"}) {
    EXPECT_NEAR(Top({std::string("cloth_other_ride-") + ride + "_wh_2010"}), onFoot, 8) << ride;
  }
}

TEST_F(Portraits, PortraitsShowTheWholeAvatarAnywhere) {
  AvatarView& view = Make({"cloth_foot_standard-boots_kh_1711"});
  view.Host().SetPosition({150, -40, 0});
  view.PlayAction("joy", true);
  for (int i = 0; i < 10; ++i) World::Step(0.03);  // while the avatar hops
  const auto text = Wait(UIAvatarView::CapturePortrait(view, 0));
  const Picture picture = Picture::FromPng(Base64::Decode(text).value()).value();
  const auto isSeen = [](Colour32 pixel) { return pixel.a > 0; };
  EXPECT_TRUE(std::ranges::any_of(picture.Pixels, isSeen));
  EXPECT_TRUE(std::ranges::none_of(picture.Pixels | std::views::take(picture.Width), isSeen)) << "his shadow is cut";
}
