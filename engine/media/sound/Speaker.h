#pragma once
#include <SDL_mixer.h>

namespace Engine {

/// The audio device. Where there is none, nobody hears anything, and all else is the same.
class Speaker {
 public:
  static constexpr int RATE = 44100, CHANNELS = 2;
  static constexpr int NONE = -1;  // more sounds at once than anybody could tell apart; the others don't mind it

  /// At first use, from any thread. False if not even silence can be played.
  static bool Open();
  static void Close();

  static int Play(Mix_Chunk& samples, bool loop, float volume);
  static void Stop(int channel);
  static void Pause(int channel, bool paused);
  static void SetVolume(int channel, float volume);
};

}  // namespace Engine
