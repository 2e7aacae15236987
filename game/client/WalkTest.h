#pragma once
#include <unistd.h>

#include <filesystem>

#include "engine/base/Files.h"
#include "engine/data/Resources.h"
#include "game/client/Player.h"
#include "game/core/services/ModeUtility.h"
#include "game/framework/IPresenter.h"
#include "game/protocol/commands/FarmAnimals.h"

namespace Halvo {

/// Fixture for tests that continue one playthrough of the game. After each test the garden must be usable, and the log
/// must contain no errors but those that the test expects.
class WalkthroughTest : public testing::Test, protected Player {
 protected:
  static void SetUpTestSuite() {
    const char* const assets = std::getenv("TOBUVESK_ASSETS");
    if (!assets) return;
    Resources::SetRoot(assets);
    _game = std::make_unique<GameWithServer>(_folder);
    _game->ChangeWorld(R"({"clock": "12:00"})");  // prevents a change of day, unless a test sets the clock
  }
  static void TearDownTestSuite() {
    _game.reset();
    Files::Remove(_folder);
  }

  void SetUp() override {
    if (!_game) GTEST_SKIP() << "the assets have not been built";
    if (std::exchange(_isLost, false)) ReturnToGarden();
  }
  void TearDown() override {
    if (!_game) return;
    _isLost = HasFatalFailure();
    if (!_isLost && !_endsOutsideGarden) {
      WaitForGarden(), Wait(1);  // players don't touch the next element immediately
      CheckStage("the end");
    }
    for (auto& error : _game->TakeErrors()) {
      if (error.ends_with("avatar==null")) continue;  // an avatar has left the area before its action could be shown
      if (!std::erase(_expectedErrors, error)) ADD_FAILURE() << "unexpected error in the log: " << error;
    }
    EXPECT_THAT(_expectedErrors, testing::IsEmpty()) << "expected errors that were not logged";
  }

  static GameWithServer& Game() { return *_game; }
  /// Returns whether the device has stored pictures ("pictures") or mails ("outbox").
  static bool HasStored(const std::string& what) { return std::filesystem::exists(_folder + "/phone/" + what); }
  /// Sends a command and returns the server's answer.
  template <class T> static std::shared_ptr<typename T::ReplyData> Ask(T command) {
    std::shared_ptr<typename T::ReplyData> answer;
    World::FindComponent<IMainPresenter>()->ExecuteCommand(
        Request(std::move(command), [&](auto& reply) { answer = reply; }));
    WaitUntil([&] { return answer != nullptr; }, "the server's answer");
    return answer;
  }
  static const AvatarData& Self() { return *World::FindComponent<IMainPresenter>()->GetSelfAvatarData(); }
  /// Changes the clock or the player's progress. The server disconnects the player, who then reconnects and reloads the
  /// area.
  static void ChangeAll(const std::string& json) {
    auto& root = *World::FindComponent<IMainPresenter>();
    const auto before = root.GetAreaEnterData();
    _game->ChangeWorld(json);
    Touch("もう いちど つなぐ");
    WaitUntil([&] { return root.GetAreaEnterData() != before; }, "the area to be loaded again");
    WaitForGarden();
  }
  /// Waits until all earlier commands have been answered: the server answers in order.
  static void AwaitAnswers() { Ask(PcFarmAnimalListCommand()); }
  /// Changes quests or events, and waits until the client has reloaded its icons, since that closes windows below them.
  static void ChangeSigns(const std::string& json) {
    _game->ChangeWorld(json);
    AwaitAnswers();  // waits for the push, which arrives before this answer
    AwaitAnswers();  // waits for the commands that the push has caused
  }
  static void AwaitOwnGarden() {
    WaitForGarden();
    WaitUntil([] { return IsTouchable("gardenmenu_menu"); }, "the player's garden");
  }

  /// Checks that tools, menus, panels and pages soon fit the garden's mode.
  static void CheckStage(const std::string& after) {
    constexpr double ANIMATIONS = 5;
    std::string faults;
    for (const double end = World::Now() + ANIMATIONS; !(faults = FindStageFaults()).empty() && World::Now() < end;) {
      RunFrame();
    }
    EXPECT_EQ(faults, "") << "after " << after << " in mode " << int(ModeUtility::CurrentAreaMode);
  }

  /// Scrolls the list until the element can be touched. Changes the direction after a while, since the element may
  /// appear only after the list has passed its position.
  static void ScrollTo(const std::string& what, const std::string& list, Vec2 distance) {
    constexpr int FAR = 6;
    const auto look = [&, drags = 0]() mutable {
      Wait(0.5);
      if (!IsTouchable(what)) Drag(list, distance * (drags++ / FAR % 2 ? -1.f : 1.f));
      return IsTouchable(what);
    };
    WaitUntil(look, what);
  }
  /// Opens the tab with items and waits until it is filled, since a touch would otherwise hit the previous content.
  static void OpenStall() { Touch("メニュー"), Touch("おみせ"), Touch("DedazavShop/アイテム"), AwaitAnswers(); }
  static void UseFromBag(const std::string& item) {
    Touch("メニュー"), Touch("バッグ"), Touch("アイテム"), AwaitAnswers();
    ScrollTo(item, "Pocket/column", {-0.5, 0});
    Touch(item), Touch("つかう");
    WaitUntil([] { return !IsOpen("Pocket"); }, "the bag to close");
  }

  /// Declares that this test doesn't end in a garden; the next one continues there.
  void EndElsewhere() { _endsOutsideGarden = true; }
  /// Touches `element` whenever it appears, until `to` can be touched.
  static void Pass(const std::string& element, const std::string& to) {
    const auto isThere = [&] {
      if (IsTouchable(element)) Touch(element);
      return IsTouchable(to);
    };
    WaitUntil(isThere, to);
  }

  /// Declares that this test causes this error in the log.
  void Expect(std::string error) { _expectedErrors.push_back(std::move(error)); }

 private:
  /// Returns to the garden after a test that has failed somewhere else.
  static void ReturnToGarden() {
    auto& root = *World::FindComponent<IMainPresenter>();
    if (!root.GetSelfAvatarData()) GTEST_SKIP() << "no player has been created";
    root.PipeScene({ProjectScene::Main(), "Restart", PipeCommand::List(true)}, false);
    Wait(1);
    AwaitOwnGarden();
    _game->TakeErrors();
  }

  static std::string FindStageFaults() {
    const SelectMode mode = ModeUtility::CurrentAreaMode;
    const bool isPanel = mode == SelectMode::Information;
    const SelectMode tools = isPanel || HasDrawer(mode) ? ModeUtility::BeforeAreaMode : mode;
    auto& root = *World::FindComponent<IMainPresenter>();
    const auto isOpen = [&](const char* scene) {
      return root.ReciprocateScene({ProjectScene::Parse(scene), "IsOpen"}).Or(false);
    };
    const auto isAnyOpen = [&](std::initializer_list<const char*> scenes) {
      return std::ranges::any_of(scenes, isOpen);
    };
    const bool hasQuests = !root.ReciprocateScene({ProjectScene::Quest(), "CurrentType"}).Or(std::string()).empty();
    const bool isPage =
        isAnyOpen({"Gacha", "DedazavShop", "DivurShop", "Exchange", "Delivery", "CookingBook", "CraftBook"});
    const bool isAskedForRules = IsTouchable("Bbs/ruleWindow");
    const struct {
      const char* What;
      bool IsThere, IsExpected;
    } parts[]{
        {"the menus", IsVisible("gardenmenu_menu") || IsVisible("gardenmenu_home"), tools == SelectMode::Normal},
        {"the tools for plants", IsVisible("AreaUI/endButton"), IsGardenJob(mode)},
        {"a panel", hasQuests || isAnyOpen({"Apprise", "Abundance", "Bbs"}) || isAskedForRules, isPanel},
        {"the bag", isOpen("Pocket"), mode == SelectMode::Pocket},
        {"the animals", isOpen("FarmAnimal"), mode == SelectMode::FarmAnimal},
        {"the frames", isOpen("Skinset"), mode == SelectMode::Skinset},
        {"the friends", isOpen("Friends"), mode == SelectMode::ShowFriendsList},
        {"a page over another mode", isPage && mode != SelectMode::HideUI, false},
    };
    std::string faults;
    for (auto& part : parts) {
      if (part.IsThere != part.IsExpected)
        faults += part.What + std::string(part.IsThere ? " still there, " : " missing, ");
    }
    return faults;
  }

  static inline std::unique_ptr<GameWithServer> _game;
  static inline const std::string _folder =
      std::filesystem::temp_directory_path() / ("walk" + std::to_string(getpid()));
  static inline bool _isLost = false;  // whether the previous test failed to reach its end
  bool _endsOutsideGarden = false;
  std::vector<std::string> _expectedErrors;
};

}  // namespace Halvo
