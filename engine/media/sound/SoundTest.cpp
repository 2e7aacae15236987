#include <SDL.h>
#include <gmock/gmock.h>

#include <atomic>
#include <cstdlib>
#include <thread>

#include "engine/base/Log.h"
#include "engine/media/sound/AudioDevice.h"
#include "engine/media/sound/SoundSource.h"
#include "engine/scene/ComponentRegistry.h"
#include "engine/scene/World.h"

namespace Engine {
namespace {

/// Returns a mono WAV file: a square wave, or a constant value, with which any sudden change of volume can be measured.
Bytes Wav(double seconds, uint32_t claimed = 0, bool tone = true, uint32_t rate = 44100) {
  const auto number = [](uint32_t value, int bytes) { return Bytes(reinterpret_cast<char*>(&value), size_t(bytes)); };
  Bytes samples;
  for (int i = 0; i < int(seconds * 44100); ++i) samples += number(i / 50 % 2 || !tone ? 0x2000 : 0xE000, 2);
  const auto size = uint32_t(samples.size());
  return "RIFF" + number(size + 36, 4) + "WAVEfmt " + number(16, 4) + number(1, 2) + number(1, 2) + number(rate, 4) +
         number(88200, 4) + number(2, 2) + number(16, 2) + "data" + number(claimed ? claimed : size, 4) + samples;
}

class SoundTest : public testing::Test {
 protected:
  SoundTest() {
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    RegisterSoundTypes(ComponentRegistry::Instance());
  }
  ~SoundTest() override {
    if (_node) _node->DestroyNow();
  }

  static void Play(double seconds) {
    for (int frame = 0; frame < int(seconds * 20 + 0.5); ++frame) World::Step(0.05);
  }

  const WeakRef<Node> _node = Node::Create("radio");
  SoundSource& _source = _node->Add<SoundSource>();
  const ClipRef _second = std::make_shared<Clip>("second", Wav(1)), _short = std::make_shared<Clip>("short", Wav(0.2));
};

TEST_F(SoundTest, PlaysForTheLengthOfItsClip) {
  _source.Play();
  EXPECT_FALSE(_source.Playing()) << "without a clip";
  _source.SetClip(_second);
  _source.Play();
  Play(0.9);
  EXPECT_TRUE(_source.Playing());
  _source.Pause();
  Play(3);
  EXPECT_FALSE(_source.Playing());
  _source.Play();  // continues with 0.1 s left
  EXPECT_TRUE(_source.Playing());
  Play(0.15);
  EXPECT_FALSE(_source.Playing());

  _source.Loop = true;
  _source.Play();
  Play(2.5);
  EXPECT_TRUE(_source.Playing());
  _source.SetClip(_second);
  EXPECT_TRUE(_source.Playing()) << "the same clip changes nothing";
  _source.SetClip(_short);
  EXPECT_FALSE(_source.Playing());
}

TEST_F(SoundTest, ShortClipsPlayOverOthersUntilAllAreStopped) {
  _source.SetClip(_short);
  _source.Play();
  _source.PlayOnce(_second, 0.5f);
  _source.Play();  // restarts its own clip; the other one plays on
  Play(0.5);
  EXPECT_TRUE(_source.Playing());
  _source.Stop();
  EXPECT_FALSE(_source.Playing());
  for (int i = 0; i < 200; ++i) _source.PlayOnce(_short);  // more sounds than there are channels
  EXPECT_TRUE(_source.Playing());
  Play(0.25);
  EXPECT_FALSE(_source.Playing());
}

std::atomic<int> loudest, callbacks;

TEST_F(SoundTest, HasItsVolumeUntilItsNodeIsDestroyed) {
  ASSERT_TRUE(AudioDevice::Open());
  Mix_SetPostMix(
      [](void*, Uint8* stream, int size) {
        int peak = 0;
        for (int i = 0; i < size / 2; ++i) peak = std::max(peak, std::abs(reinterpret_cast<int16_t*>(stream)[i]));
        loudest = peak;
        ++callbacks;
      },
      nullptr);
  const auto listen = [] {
    World::Step(0.01);
    for (const int before = callbacks; callbacks < before + 3;)
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
    return loudest.load();
  };
  _source.SetClip(_second);
  _source.Loop = true;
  _source.Play();
  EXPECT_NEAR(listen(), 0x2000, 200);
  _source.Volume = 0.5f;
  EXPECT_NEAR(listen(), 0x1000, 200);
  SDL_InitSubSystem(SDL_INIT_EVENTS);  // as a window does
  for (const char* const driver : {"dummy", "gone"}) {
    setenv("SDL_AUDIODRIVER", driver, 1);
    Mix_CloseAudio();  // the sound server restarts or ends, which SDL reports so:
    SDL_Event loss{SDL_AUDIODEVICEREMOVED};
    loss.adevice.which = 2;
    SDL_PushEvent(&loss);
    EXPECT_NEAR(listen(), 0x1000, 200) << driver;
  }
  _node->Destroy();
  EXPECT_EQ(listen(), 0);
  Mix_SetPostMix(nullptr, nullptr);
  AudioDevice::Close();  // it would still be looked for in the next test
}

TEST_F(SoundTest, VolumeNeverChangesSuddenly) {
  ASSERT_TRUE(AudioDevice::Open());
  static std::atomic<int> callbacks, highest, steepest;
  Mix_SetPostMix(
      [](void*, Uint8* stream, int size) {
        static int before = 0;
        for (int i = 0; i < size / 4; ++i) {
          const int now = reinterpret_cast<int16_t*>(stream)[2 * i];
          steepest = std::max<int>(steepest, std::abs(now - std::exchange(before, now)));
          highest = std::max<int>(highest, now);
        }
        ++callbacks;
      },
      nullptr);
  const auto listen = [] {
    for (const int before = callbacks; callbacks < before + 3;) {
      World::Step(0.001);
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
  };
  _source.SetClip(std::make_shared<Clip>("constant", Wav(0.5, 0, false)));
  for (const auto change :
       {+[](SoundSource& source) { source.Play(); }, +[](SoundSource& source) { source.Volume = 0.3f; },
        +[](SoundSource& source) { source.Pause(); }, +[](SoundSource& source) { source.Play(); },
        +[](SoundSource& source) { source.Stop(); }}) {
    change(_source);
    listen();
  }
  Mix_SetPostMix(nullptr, nullptr);
  EXPECT_GT(highest, 0x1F00);
  EXPECT_LT(steepest, 0x100);
}

TEST_F(SoundTest, DamagedFilesAreIgnored) {
  std::vector<std::string> lines;
  const auto log = Log::Listen([&](const LogEntry& entry) { lines.emplace_back(entry.Text); });
  _source.PlayOnce(std::make_shared<Clip>("noise", "OggS and nothing else"));
  _source.PlayOnce(nullptr);
  EXPECT_FALSE(_source.Playing());
  EXPECT_THAT(lines, testing::ElementsAre(testing::HasSubstr("noise")));
  Clip oversized("oversized", Wav(0.1, 4000000000u));  // the file's header claims a length of hours
  EXPECT_TRUE(!oversized.Load() || oversized.Length() < 1);
  for (size_t place = 0; place < 44; ++place) {
    for (const char wrong : {'\0', '\xFF'}) {
      Bytes file = Wav(0.1);
      file[place] = wrong;
      Clip clip("changed", file);
      EXPECT_TRUE(!clip.Load() || clip.Length() < 5) << place;
    }
  }
}

TEST_F(SoundTest, ConvertsAllSampleRates) {
  for (const uint32_t rate : {1000, 8000, 22050, 48000, 192000}) {
    Clip clip("recording", Wav(0.14, 0, true, rate));  // about 6,000 samples
    ASSERT_TRUE(clip.Load()) << rate;
    EXPECT_NEAR(clip.Length(), 0.14 * 44100 / rate, 0.002) << rate;
  }
  EXPECT_FALSE(Clip("endless", Wav(14, 0, true, 1000)).Load()) << "over ten minutes from 1.2 MB";
}

TEST_F(SoundTest, ShippedMusicLoopsExactly) {
  const char* const assets = std::getenv("TOBUVESK_ASSETS");
  if (!assets) GTEST_SKIP() << "needs the built assets";
  Resources::SetRoot(assets);
  const auto title = Resources::Get<Clip>("sounds/Title");
  ASSERT_TRUE(title);
  EXPECT_EQ(title->Name, "Title");
  EXPECT_NEAR(title->Length(), 36 * 4 * 60 / 112.0, 1e-4) << "36 bars, to the sample";
  EXPECT_FALSE(Resources::Get<Clip>("sounds/Nothing"));
}

}  // namespace
}  // namespace Engine
