#pragma once
#include <SDL_mixer.h>

#include <functional>
#include <memory>
#include <span>

namespace Engine {

/// Sound that is generated while it plays. Called on the mixer's thread.
class AudioStream {
 public:
  virtual ~AudioStream() = default;
  /// Writes samples for left and right in turn, and silence after the end.
  virtual void Fill(std::span<int16_t> samples) = 0;
};

/// Chunk without samples, for long music: they are unpacked while it plays.
struct PackedChunk : Mix_Chunk {
  static constexpr int MARKER = 2;  // value of `allocated` that marks these chunks; SDL_mixer uses 0 and 1
  double Seconds = 0;
  std::function<std::unique_ptr<AudioStream>(bool loop)> Begin;
};

/// The audio output. If there is no device, sounds play silently and everything else works the same.
class AudioDevice {
 public:
  static constexpr int RATE = 44100, CHANNELS = 2;
  static constexpr int NONE = -1;  // returned if too many sounds play at once; all functions ignore it

  /// Opens the device when first called. Returns false if not even a silent one is available. Thread-safe.
  static bool Open();
  static void Close();

  static int Play(std::shared_ptr<Mix_Chunk> samples, bool loop, float volume);
  static void Stop(int channel);
  static void Pause(int channel, bool paused);
  static void SetVolume(int channel, float volume);
  /// Called in each frame: frees the channels that have become silent, and opens the device anew if it was lost.
  static void FreeSilentChannels();
};

}  // namespace Engine
