#include "engine/media/sound/Clip.h"

#include "engine/media/sound/Speaker.h"

namespace Engine {
namespace {

constexpr double LONGEST = 600;  // seconds: what a small file can blow up to must not fill the memory
constexpr double BYTES_A_SECOND = Speaker::RATE * Speaker::CHANNELS * 2;

/// The library keeps a little for each thread and forgets those that it has not started itself.
struct ThreadsEnd {
  ~ThreadsEnd() { SDL_TLSCleanup(); }
};

}  // namespace

bool Clip::Load() {
  if (Loaded()) return true;
  static thread_local const ThreadsEnd END;
  if (_file.empty() || _file.size() > INT32_MAX || !Speaker::Open()) return false;
  const auto file = [this] { return SDL_RWFromConstMem(_file.data(), int(_file.size())); };
  const std::unique_ptr<Mix_Music, decltype(&Mix_FreeMusic)> facts(Mix_LoadMUS_RW(file(), 1), Mix_FreeMusic);
  if (!facts || Mix_MusicDuration(facts.get()) > LONGEST) return false;
  Mix_Chunk* const samples = Mix_LoadWAV_RW(file(), 1);
  if (samples) _samples.reset(samples, Mix_FreeChunk);
  return Loaded();
}

double Clip::Length() const { return _samples ? _samples->alen / BYTES_A_SECOND : 0; }

}  // namespace Engine
