#pragma once
#include <unistd.h>

#include <filesystem>

#include "engine/base/Files.h"
#include "engine/data/Resources.h"
#include "game/client/Player.h"
#include "game/framework/IPresenter.h"
#include "game/protocol/commands/FarmAnimals.h"

namespace Halvo {

/// One way of one player through the game, with a row for each test. After each of them the garden can be touched, and
/// the log has no error but those that the row has provoked.
class Walk : public testing::Test, protected Player {
 protected:
  static void SetUpTestSuite() {
    const char* const assets = std::getenv("TOBUVESK_ASSETS");
    if (!assets) return;
    Resources::SetRoot(assets);
    _game = std::make_unique<GameWithServer>(_folder);
    _game->ChangeWorld(R"({"clock": "12:00"})");  // no day ends on the way but where the walk says so
  }
  static void TearDownTestSuite() {
    _game.reset();
    Files::Remove(_folder);
  }

  void SetUp() override {
    if (!_game) GTEST_SKIP() << "there are no built assets";
    if (std::exchange(_isLost, false)) BeginAnew();
  }
  void TearDown() override {
    if (!_game) return;
    _isLost = HasFatalFailure();
    if (!_isLost && !_endsElsewhere) WaitForGarden(), Wait(1);  // nobody touches the next thing at once
    for (auto& error : _game->TakeErrors()) {
      if (error.ends_with("avatar==null")) continue;  // somebody has left before their turn in what was going on
      if (!std::erase(_provoked, error)) ADD_FAILURE() << "the log says: " << error;
    }
    EXPECT_THAT(_provoked, testing::IsEmpty()) << "nobody has told of it";
  }

  static GameWithServer& Game() { return *_game; }
  /// Whether the phone has "pictures" or an "outbox".
  static bool HasStored(const std::string& what) { return std::filesystem::exists(_folder + "/phone/" + what); }
  /// What the server answers the player.
  template <class T> static std::shared_ptr<typename T::ReplyData> Ask(T command) {
    std::shared_ptr<typename T::ReplyData> answer;
    World::FindComponent<IMainPresenter>()->ExecuteCommand(
        Request(std::move(command), [&](auto& reply) { answer = reply; }));
    WaitUntil([&] { return answer != nullptr; }, "the server's answer");
    return answer;
  }
  static const AvatarData& Self() { return *World::FindComponent<IMainPresenter>()->GetSelfAvatarData(); }
  /// Changes the clock or the player's stage, for which the server cuts the line. The place comes anew.
  static void ChangeAll(const std::string& json) {
    auto& root = *World::FindComponent<IMainPresenter>();
    const auto before = root.GetAreaEnterData();
    _game->ChangeWorld(json);
    Touch("もう いちど つなぐ");
    WaitUntil([&] { return root.GetAreaEnterData() != before; }, "the place to come anew");
    WaitForGarden();
  }
  /// Until all is there that was asked for: the server answers one command after the other.
  static void AwaitAnswers() { Ask(PcFarmAnimalListCommand()); }
  /// Changes what the signs tell of, and the player's client has heard of it: then it closes what lies under them.
  static void ChangeSigns(const std::string& json) {
    _game->ChangeWorld(json);
    AwaitAnswers();  // the server's notice has come before,
    AwaitAnswers();  // and now what the client has asked for then
  }
  static void AwaitOwnGarden() {
    WaitForGarden();
    WaitUntil([] { return IsTouchable("gardenmenu_menu"); }, "the own garden");
  }

  /// Moves the list until it can be touched there. Back, too: it may have come only when the list had moved on.
  static void ScrollTo(const std::string& what, const std::string& list, Vec2 way) {
    constexpr int FAR = 6;
    const auto look = [&, drags = 0]() mutable {
      Wait(0.5);
      if (!IsTouchable(what)) Drag(list, way * (drags++ / FAR % 2 ? -1.f : 1.f));
      return IsTouchable(what);
    };
    WaitUntil(look, what);
  }
  /// With things to use, once they have come: who is quicker touches what lay there before.
  static void OpenStall() { Touch("メニュー"), Touch("おみせ"), Touch("DedazavShop/アイテム"), AwaitAnswers(); }
  static void UseFromBag(const std::string& item) {
    Touch("メニュー"), Touch("バッグ"), Touch("アイテム"), AwaitAnswers();
    ScrollTo(item, "Pocket/column", {-0.5, 0});
    Touch(item), Touch("つかう");
    WaitUntil([] { return !IsOpen("Pocket"); }, "the bag to close");
  }

  /// The next row goes on from where this one ends, which is no garden.
  void EndElsewhere() { _endsElsewhere = true; }
  /// Touches what may come on the way, as often as it comes, until the other one can be touched.
  static void Pass(const std::string& way, const std::string& to) {
    const auto isThere = [&] {
      if (IsTouchable(way)) Touch(way);
      return IsTouchable(to);
    };
    WaitUntil(isThere, to);
  }

  /// This line will stand in the log.
  void Expect(std::string error) { _provoked.push_back(std::move(error)); }

 private:
  /// The row before has ended somewhere. This one shall not.
  static void BeginAnew() {
    auto& root = *World::FindComponent<IMainPresenter>();
    if (!root.GetSelfAvatarData()) GTEST_SKIP() << "there is no player yet";
    root.PipeScene({ProjectScene::Main(), "Restart", PipeCommand::List(true)}, false);
    Wait(1);
    AwaitOwnGarden();
    _game->TakeErrors();
  }

  static inline std::unique_ptr<GameWithServer> _game;
  static inline const std::string _folder =
      std::filesystem::temp_directory_path() / ("walk" + std::to_string(getpid()));
  static inline bool _isLost = false;  // a row has not come to its end
  bool _endsElsewhere = false;
  std::vector<std::string> _provoked;
};

}  // namespace Halvo
