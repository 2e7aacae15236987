#pragma once
#include <SDL_mixer.h>

#include <functional>
#include <memory>
#include <span>

namespace Engine {

/// Sound that is made while it plays, on the mixer's thread.
class Stream {
 public:
  virtual ~Stream() = default;
  /// Both sides in turn. After its end it is silent.
  virtual void Fill(std::span<int16_t> samples) = 0;
};

/// Stands for samples that would fill the memory.
struct PackedChunk : Mix_Chunk {
  static constexpr int SIGN = 2;  // in `allocated`, which is at most 1 else
  double Seconds = 0;
  std::function<std::unique_ptr<Stream>(bool loop)> Begin;
};

/// The audio device. Where there is none, nobody hears anything, and all else is the same.
class AudioDevice {
 public:
  static constexpr int RATE = 44100, CHANNELS = 2;
  static constexpr int NONE = -1;  // more sounds at once than anybody could tell apart; the others don't mind it

  /// At first use, from any thread. False if not even silence can be played.
  static bool Open();
  static void Close();

  static int Play(std::shared_ptr<Mix_Chunk> samples, bool loop, float volume);
  static void Stop(int channel);
  static void Pause(int channel, bool paused);
  static void SetVolume(int channel, float volume);
  /// Once a frame: gives back the channels that have become silent.
  static void Settle();
};

}  // namespace Engine
