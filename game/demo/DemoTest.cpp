// Scenes open and close over each other, under a finger.

#include "engine/scene/Scenes.h"
#include "engine/ui/Image.h"
#include "game/core/services/SoundManager.h"
#include "game/ui/toolkit/UITest.h"
#include "game/ui/toolkit/YRText.h"

using namespace Halvo;

class DemoScenes : public UITest {
 protected:
  void SetUp() override {
    UITest::SetUp();
    if (IsSkipped()) return;
    Start(World::Root(), [&]() -> Task<> { co_await Scenes::Load("Main"); });
    PlayUntil([&] { return Heard() == "yr_sound_userarea" && Dim() == 0; });
    Play(20);
  }

  static std::string Heard() {
    if (!SoundManager::HasInstance()) return "";
    const auto& source = SoundManager::Instance().NowAudioSource();
    return source.Playing() ? source.Clip()->Name : "";
  }
  static std::string Open() {
    std::string names;
    for (auto& scene : Scenes::All()) names += scene->Name + " ";
    return names;
  }
  /// How dark the locks make what lies behind them.
  static float Dim() {
    float dim = 0;
    for (auto& scene : World::AllScenes()) {
      for (auto* image : scene->Top().Below<Image>(false)) {
        if (image->Host().Name == "lockLayer") dim = std::max(dim, image->Tint.a);
      }
    }
    return dim;
  }
};

TEST_F(DemoScenes, OpenAndCloseOverEachOther) {
  EXPECT_EQ(Open(), "Main ");
  Tap(*World::Named("board"));
  PlayUntil([] { return Open() == "Main DemoBoard " && Dim() > 0.44f; });
  EXPECT_EQ(World::Named("greeting")->Get<YRText>()->Text(), "いらっしゃい！");
  EXPECT_FLOAT_EQ(Dim(), 0.45f);

  Tap(*World::Named("menu"));  // lies behind the lock
  Play(20);
  EXPECT_EQ(Open(), "Main DemoBoard ");
  Tap(*World::Named("settings"));
  PlayUntil([] { return Open() == "Main DemoBoard DemoPanel "; });
  Play(20);
  Tap(*World::Named("song2"));
  PlayUntil([] { return Heard() == "yr_sound_story_night"; });

  Input::Add({.What = InputEvent::Back});  // closes the uppermost
  PlayUntil([] { return Open() != "Main DemoBoard DemoPanel "; });
  Play(20);
  EXPECT_EQ(Open(), "Main DemoBoard ");
  Tap(*World::Named("close"));
  PlayUntil([] { return Open() == "Main "; });
  EXPECT_EQ(Dim(), 0);
  EXPECT_EQ(Heard(), "yr_sound_story_night");

  Tap(*World::Named("menu"));
  PlayUntil([] { return Open() == "Main DemoPanel "; });
}
