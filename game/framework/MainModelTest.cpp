// Tests when listeners are notified of the player's values, and shortcuts that wait for their scene.
#include "game/core/CoreTest.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/UserSettings.h"
#include "game/framework/MainPresenterMock.h"
#include "game/protocol/commands/UserSetting.h"

using namespace Halvo;

class MainModelTest : public CoreTest {
 protected:
  MainModelTest() {
    Model.Bind(UserStatusBindingCommand("a", [this](auto& status) { Notified += "s" + std::to_string(status->Coin); }));
    Model.Bind(StaminaBindingCommand("a", [this](auto& stamina) { Notified += "p" + std::to_string(stamina->Value); }));
    Model.Bind(AvatarBindingCommand("a", [this](auto& avatar) { Notified += "a" + avatar->Name; }));
  }

  static std::shared_ptr<AvatarData> MakeAvatar() {
    auto avatar = std::make_shared<AvatarData>();
    avatar->Name = "Mio";
    avatar->Body = std::make_shared<BodyData>();
    avatar->Body->Color = std::make_shared<ColorData>();
    avatar->Body->Position = std::make_shared<PositionData>();
    avatar->Body->Part = std::make_shared<PartData>();
    avatar->Body->Item = {"cloth_a", "cloth_b"};
    return avatar;
  }

  MainModel Model;
  std::string Notified;
};

TEST_F(MainModelTest, NotifiesOfStatusAndStaminaAtOnceAndOfEachChange) {
  EXPECT_EQ(Notified, "s0p0");
  Model.Bind(StaminaBindingCommand("a", [] { FAIL() << "the same key twice"; }));
  Model.Bind(StaminaBindingCommand("b", [] { throw std::runtime_error("thrown by a test"); }));
  Model.Bind(StaminaBindingCommand("c", [this](auto&) { Notified += "c"; }));
  Notified.clear();

  auto status = std::make_shared<UserStatusData>();
  status->Coin = 7;
  Model.SetUserStatusData(status);
  auto stamina = std::make_shared<StaminaData>();
  stamina->Value = 3;
  Model.SetUserStaminaData(stamina);
  EXPECT_EQ(Notified, "s7p3c");

  Model.Unbind("a");  // unbinds this key from all values
  Model.SetUserStatusData(status);
  Model.SetUserStaminaData(stamina);
  EXPECT_EQ(Notified, "s7p3cc");
}

TEST_F(MainModelTest, AReopenedSceneIsNotified) {
  {
    const Owner closed;  // a restart destroys scenes without unbinding them
    Model.Bind(StaminaBindingCommand("shop", {closed, [this] { Notified += "old"; }}));
  }
  Model.Bind(StaminaBindingCommand("shop", [this] { Notified += "new"; }));
  Notified.clear();
  Model.SetUserStaminaData(std::make_shared<StaminaData>());
  EXPECT_EQ(Notified, "p0new");
}

TEST_F(MainModelTest, NotifiesOnlyOfChangedAvatars) {
  Model.SetUserAvatarData(MakeAvatar(), false);
  Notified.clear();
  Model.SetUserAvatarData(MakeAvatar(), false);
  EXPECT_EQ(Notified, "");
  Model.SetUserAvatarData(MakeAvatar(), true);
  EXPECT_EQ(Notified, "aMio");

  const std::function<void(BodyData&)> changes[]{
      [](BodyData& body) { body.Item.pop_back(); },
      [](BodyData& body) { body.Color->Hair = 3; },
      [](BodyData& body) { body.Part->Eye = 3; },
      [](BodyData& body) { body.Position->EyeY = 1; },
      [](BodyData& body) { body.U20 = true; },
      [](BodyData& body) { body.Faceparts = std::make_shared<FacepartsData>(); },
      [](BodyData& body) { body.Part = nullptr; },
  };
  for (auto& change : changes) {
    const auto other = MakeAvatar();
    change(*other->Body);
    EXPECT_TRUE(Model.AnyChangeUserAvatarData(other.get()));
  }
  EXPECT_TRUE(Model.AnyChangeUserAvatarData(nullptr));
  Model.SetUserAvatarData(nullptr, false);
  EXPECT_EQ(Model.UserAvatar->Name, "Mio");
}

TEST_F(MainModelTest, ClearsTheDataOfAnotherPlayer) {
  const auto play = [&](const char* id) {
    Model.SetZovivuriId(id);
    Model.IsShowedInformationTutorial = true;
    UserSettings::NotificationSetting = std::make_shared<UserMessageSettingData>();
    LocalPreferences::PlantHistory.Set(R"(["seed_turnip"])");
    LocalPreferences::IsFishingStarted.Set(true);
  };
  const auto isKnown = [&] {
    const bool isShown = Model.IsShowedInformationTutorial;
    EXPECT_EQ(isShown, UserSettings::NotificationSetting != nullptr);
    EXPECT_EQ(isShown, !LocalPreferences::PlantHistory.Get().empty());
    EXPECT_EQ(isShown, LocalPreferences::IsFishingStarted.Get());
    return isShown;
  };
  play("first");
  Model.SetZovivuriId("first");  // sets the id again, as after each login
  EXPECT_TRUE(isKnown());
  Model.SetZovivuriId("second");
  EXPECT_FALSE(isKnown());
  play("second");
  Model.SetZovivuriId("");  // a player without avatar
  EXPECT_FALSE(isKnown());
  play("third");
  EXPECT_TRUE(isKnown());
}

TEST_F(MainModelTest, ShortcutsWaitForTheEndOfTheTutorial) {
  struct Root : MainPresenterMock {
    std::string notified;
    void PipeScene(PipeCommand command, bool) override {
      notified += command.SceneName + "." + std::string(std::string_view(command.MethodName)) + " ";
    }
  };
  auto& root = Node::Create("root").Add<Root>();
  RunFrames(1);
  root.SetShortcut("shop");
  root.SetQuestTaskShortcut("event", "plant", "plant_turnip");
  root.Model.IsTutorial = true;
  root.SuperShortcut();
  EXPECT_EQ(root.notified, "");
  root.Model.IsTutorial = false;
  root.SuperShortcut();
  EXPECT_EQ(root.notified, "Quest.SetQuestShortcutType Quest.OnTappedShortcutButton ");
  EXPECT_TRUE(!root.HasQuestTaskShortcut() && root.HasShortcut());
  root.SuperShortcut();
  EXPECT_TRUE(root.notified.ends_with("Area.TryAreaNpcTap ") && !root.HasShortcut());
}
