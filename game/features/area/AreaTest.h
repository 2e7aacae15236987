#pragma once
#include "engine/base/Log.h"
#include "engine/media/sound/SoundSource.h"
#include "engine/ui/Ui.h"
#include "game/avatar/compose/AvatarCreator.h"
#include "game/avatar/compose/FolderAvatarLoader.h"
#include "game/content/ContentTest.h"
#include "game/features/area/AreaPresenter.h"
#include "game/framework/MainPresenterMock.h"

namespace Halvo {

/// Fixture with the real area scene. Other scenes are replaced by a root presenter that records all calls, for example
/// "CommonUI.HideLoading,True", and all requests to the server.
class AreaTest : public ContentTest {
 protected:
  using Asked = std::shared_ptr<ServerRequestCommand>;
  using CallList = std::vector<std::string>;

  struct Root final : MainPresenterMock {
    CallList calls;
    std::vector<Asked> asked;
    std::map<std::string, CallValue, std::less<>> answers;  // return values of other scenes, by method name
    bool hasHud = false;
    bool areSilent = false;  // whether other scenes count as loading forever
    bool hasCinema = false;  // whether the real cinema scene is loaded, too

    void PipeScene(PipeCommand command, bool force) override {
      const bool isReal = command.SceneName == "Area" || (hasCinema && command.SceneName == "Cinema");
      if (isReal) return MainPresenterMock::PipeScene(std::move(command), force);
      std::string call = command.SceneName + "." + std::string(command.MethodName);
      for (auto& with : command.Args) call += "," + with.Text();
      calls.push_back(std::move(call));
    }
    CallValue ReciprocateScene(const PipeCommand& command) override {
      if (command.SceneName == "Area") return MainPresenterMock::ReciprocateScene(command);
      const auto answer = answers.find(std::string_view(command.MethodName));
      return answer == answers.end() ? CallValue() : answer->second;
    }
    bool IsLoadedScene(const ProjectScene& scene) const override {
      return scene.ToString() == "GlobalUI" ? hasHud : MainPresenterMock::IsLoadedScene(scene);
    }
    bool IsLoadedOrLoadingScene(const ProjectScene& scene) const override {
      return areSilent || MainPresenterMock::IsLoadedOrLoadingScene(scene);
    }
    void ExecuteCommand(Asked command) override { asked.push_back(std::move(command)); }
    void RequestFrontSetting(const std::vector<std::string>&) override {
      MainPresenterMock::PipeScene({ProjectScene::Area(), "SetCommunicationEnable", PipeCommand::List(true)}, false);
      MainPresenterMock::PipeScene({ProjectScene::Area(), "LoadedFrontSetting"}, false);
    }
  };

  void SetUp() override {
    const char* const assets = std::getenv("TOBUVESK_ASSETS");
    if (!assets) GTEST_SKIP() << "there are no built assets";
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    RegisterUiTypes(ComponentRegistry::Instance());
    RegisterSoundTypes(ComponentRegistry::Instance());
    Resources::SetRoot(assets);
    AvatarCreator::SetLoader(&sheets);
    for (const char* const list : {"asset/android/android.yr", "content/content.yr"}) Put(list, List({}));
    root = &Node::Create("root").Add<Root>();
    root->Model.UserAvatar = MakeAvatar("me");
    root->Model.UserStamina->Value = 20;
    Start(World::GlobalOwner(), []() -> Task<> { co_await Scenes::Load("Area"); });
    RunUntil([] { return World::FindComponent<AreaPresenter>(); });
    RunFrames(2);
    area = World::FindComponent<AreaPresenter>();
    Call("SetUserId", "me");
  }
  ~AreaTest() override { AvatarCreator::SetLoader(nullptr); }

  // ---- Gardens and users
  static std::shared_ptr<AreaAvatarData> MakeAvatar(const std::string& code) {
    const auto user = std::make_shared<AreaAvatarData>();
    user->Code = code;
    user->Name = "トブ" + code;
    user->Body = std::make_shared<BodyData>();
    user->Body->Color = std::make_shared<ColorData>();
    AvatarCreator::SetDefaultBody(*user);
    return user;
  }
  /// Provides furniture that covers one cell.
  void Describe(const std::string& code) {
    Put("content/item/furniture/json/" + code + ".json",
        R"({"properties": {"direction": [1, 1, 1, 1], "parts": [{"wall": [0, 0, 0, 0], "height": 20}]}})");
    Put("content/item/furniture/object/2x/" + code + ".png", Png(8));
  }
  static void Furnish(AreaEnterData& entered, const std::string& cell, const std::string& code, int sequence) {
    const auto piece = entered.Area->Furnitures[cell] = std::make_shared<FurnitureData>();
    piece->Code = code;
    piece->Sequence = sequence;
  }
  static int64_t Now() { return Time::ToMilliseconds(VeskClock::UtcNow()); }
  static constexpr int64_t HOUR = 3'600'000;

  /// Returns a garden with nine plants around cell 6, 6, all of which need water.
  static std::shared_ptr<AreaEnterData> Garden(const std::string& owner, const std::vector<std::string>& users) {
    const auto entered = std::make_shared<AreaEnterData>();
    const auto place = entered->Area = std::make_shared<AreaEnterAreaData>();
    place->AreaId = "land-" + owner;
    place->Name = "おにわ";
    place->UserCode = owner;
    place->Size = std::make_shared<AreaSizeData>();
    place->Portal = std::make_shared<AreaPortalData>();
    for (int x = 5; x <= 7; ++x) {
      for (int y = 5; y <= 7; ++y) {
        const auto soil = std::make_shared<AreaEnterSoilData>();
        soil->Code = "soil_basic";
        soil->Plant = Plant(Now() + 3 * HOUR);
        place->Soils[std::to_string(x) + "_" + std::to_string(y) + "_0"] = soil;
      }
    }
    for (auto& code : users) entered->Users.push_back(MakeAvatar(code));
    entered->Owner = MakeAvatar(owner);
    return entered;
  }
  static std::shared_ptr<PlantData> Plant(int64_t ripe) {
    const auto plant = std::make_shared<PlantData>();
    plant->Code = "plant_tomato";
    plant->Time = std::make_shared<PlantTimeData>();
    plant->Time->Start = Now() - 3 * HOUR;
    plant->Time->Grow = ripe;
    plant->Time->Expire = ripe + 100 * HOUR;
    return plant;
  }
  void BeginToEnter(const std::shared_ptr<AreaEnterData>& entered) {
    root->Model.IsSelfArea = entered->Area && entered->Area->UserCode == "me";
    Call("SetAreaEnterProcess");
    Call("WillEnterArea");
    Call("OnRequestAreaEnter", true);
    Call("OnAreaEnter", entered);
  }
  void Enter(const std::shared_ptr<AreaEnterData>& entered) {
    BeginToEnter(entered);
    AwaitGarden();
  }
  void AwaitGarden() {
    RunUntil([&] { return area->IsEndAreaEnterProcess(); });
    RunFrames(2);
  }

  // ---- Calls
  template <class... A> CallValue Call(std::string_view method, A... with) {
    return area->Call(method, PipeCommand::List(std::move(with)...));
  }
  CallList TakeCalls() { return std::exchange(root->calls, {}); }
  /// Returns the last request with this name and forgets all others. Null if there is none.
  Asked TakeAsked(std::string_view name) {
    Asked found;
    for (auto& asked : std::exchange(root->asked, {})) {
      if (asked->CommandName() == name) found = asked;
    }
    return found;
  }
  Asked AwaitAsked(std::string_view name) {
    RunUntil(
        [&] { return std::ranges::any_of(root->asked, [&](auto& asked) { return asked->CommandName() == name; }); });
    return TakeAsked(name);
  }
  template <class T> static void Answer(const Asked& asked, T reply) {
    asked->OnExecute(std::make_shared<T>(std::move(reply)));
  }
  static void Refuse(const Asked& asked) { asked->Fail(VeskClientException{.Key = "x"}); }

  FolderAvatarLoader sheets;
  Root* root = nullptr;
  AreaPresenter* area = nullptr;
};

}  // namespace Halvo
