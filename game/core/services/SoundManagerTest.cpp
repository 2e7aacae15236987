// Tests of fading background music and of sound effects.
#include "game/core/services/SoundManager.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/CoreTest.h"
#include "game/core/services/LocalPreferences.h"

using namespace Halvo;

/// Loads music of any name, but not before the test resolves the request.
struct SlowLoader : Owner, IBgmLoader {
  std::map<std::string, AsyncResult<>> loads;
  std::string tone;
  Task<ClipRef> LoadBGM(std::string code) override {
    co_await loads[code];
    co_return code == "none" ? nullptr : std::make_shared<Clip>(code, tone);
  }
};

class Sounds : public CoreTest {
 protected:
  void SetUp() override {
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    RegisterSoundTypes(ComponentRegistry::Instance());
    loader.tone = Tone();
    for (const char* name : {"Title", "yr_sound_userarea", "yr_sound_story_home106", "Tap", "Decide"}) {
      Files::Write(Folder + "/sounds/" + name + ".wav", loader.tone);
    }
    sound.SetContentLoader(loader);
    sound.Initialize();
  }

  /// Returns a WAV file with a quarter of a second of silence.
  static Bytes Tone() {
    const auto number = [](uint32_t value, int bytes) { return Bytes(reinterpret_cast<char*>(&value), size_t(bytes)); };
    constexpr uint32_t SIZE = 22050;
    return "RIFF" + number(SIZE + 36, 4) + "WAVEfmt " + number(16, 4) + number(1, 2) + number(1, 2) + number(44100, 4) +
           number(88200, 4) + number(2, 2) + number(16, 2) + "data" + number(SIZE, 4) + Bytes(SIZE, '\0');
  }
  std::string PlayingMusic() const {
    const auto& source = sound.NowAudioSource();
    return source.Playing() ? source.Clip()->Name : "";
  }
  void Change(std::string code, bool fade) {
    sound.ChangeAndPlayBgm(code, fade);
    RunUntil([&] { return sound.NowAudioSource().Clip() != nullptr; });
  }

  SlowLoader loader;
  SoundManager& sound = SoundManager::Instance();
};

TEST_F(Sounds, MusicCrossFades) {
  Change("Title", false);
  EXPECT_EQ(PlayingMusic(), "Title");
  SoundSource& first = sound.NowAudioSource();

  sound.ChangeAndPlayBgm("yr_sound_story_home106", true);
  RunUntil([&] { return first.Volume < 0.5f; });
  EXPECT_EQ(PlayingMusic(), "") << "it starts after the previous music has faded out";
  RunUntil([&] { return !PlayingMusic().empty(); });
  EXPECT_TRUE(PlayingMusic() == "yr_sound_story_home106" && sound.NowAudioSource().Volume == 0.5f && !first.Playing());

  sound.ChangeAndPlayBgm("yr_sound_userarea", true);
  RunUntil([&] { return sound.NowAudioSource().Volume < 0.5f || PlayingMusic().empty(); });
  sound.ChangeAndPlayBgm("Title", true);  // completes the previous fade at once
  RunUntil([&] { return PlayingMusic() == "Title"; });
  sound.ChangeAndPlayBgm("Title", true);
  RunFrames(3);
  EXPECT_EQ(PlayingMusic(), "Title");
}

TEST_F(Sounds, OnlyTheLatestRequestPlays) {
  Change("Title", false);
  for (const char* code : {"slow", "quick", "none"}) sound.ChangeAndPlayBgm(code, false);
  RunUntil([&] { return loader.loads.size() == 3; });
  loader.loads["none"]();
  RunFrames(2);
  EXPECT_EQ(PlayingMusic(), "Title") << "unknown music is ignored";
  sound.ChangeAndPlayBgm("quick", false);
  loader.loads["quick"]();
  RunUntil([&] { return PlayingMusic() == "quick"; });
  loader.loads["slow"]();
  RunFrames(3);
  EXPECT_EQ(PlayingMusic(), "quick");

  for (const char* code : {"late", "early"}) sound.PlayBgm(code);
  RunUntil([&] { return loader.loads.contains("early"); });
  loader.loads["early"]();
  RunUntil([&] { return PlayingMusic() == "early"; });
  loader.loads["late"]();
  RunFrames(3);
  EXPECT_EQ(PlayingMusic(), "early");
}

TEST_F(Sounds, CanBeMuted) {
  Change("Title", false);
  sound.SetMuteBgm(true);
  EXPECT_TRUE(PlayingMusic().empty() && LocalPreferences::IsMuteBgm.Get());
  sound.ChangeAndPlayBgm("yr_sound_userarea", true);
  RunUntil([&] { return sound.NowAudioSource().Clip() && sound.NowAudioSource().Clip()->Name == "yr_sound_userarea"; });
  EXPECT_EQ(PlayingMusic(), "");
  sound.SetMuteBgm(false);
  EXPECT_EQ(PlayingMusic(), "yr_sound_userarea");
}

TEST_F(Sounds, RepeatedEffectsAreThrottled) {
  const auto voices = [&] {
    // Only shows whether any effect plays. Each clip lasts a quarter of a second.
    return sound.Host().Find("se")->Get<SoundSource>()->Playing();
  };
  sound.SetMuteSe(true);
  sound.PlaySe("Tap");
  RunFrames(3);
  EXPECT_FALSE(voices());
  sound.SetMuteSe(false);
  for (const char* name : {"Tap", "Decide"}) {
    sound.PlaySe(name);
    RunUntil(voices);  // the clip is decoded when it is first played
    sound.StopSe();
  }
  RunFrames(2);
  sound.PlaySe("Tap");
  EXPECT_TRUE(voices());
  sound.StopSe();
  sound.PlaySe("Tap");
  EXPECT_FALSE(voices()) << "within 0.04 seconds";
  sound.PlaySe("Decide");
  EXPECT_TRUE(voices());
}
