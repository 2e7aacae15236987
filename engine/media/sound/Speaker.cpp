#include "engine/media/sound/Speaker.h"

#include <SDL.h>
#include <dlfcn.h>

#include <algorithm>
#include <bitset>
#include <cmath>
#include <mutex>

#include "engine/base/Log.h"

namespace Engine {
namespace {

constexpr int VOICES = 48;
constexpr int BUFFER = 512;  // samples, 12 ms from a touch to its sound

std::mutex opening;
bool open = false;
std::bitset<VOICES> taken;  // by us: the mixer would give a channel away as soon as it is silent

void SayNothing(const char*, int, const char*, int, const char*, ...) {}

/// Else the system's library tells each of its attempts to find a device. We say the result.
void HushAlsa() {
  const auto set = reinterpret_cast<int (*)(decltype(&SayNothing))>(dlsym(RTLD_DEFAULT, "snd_lib_error_set_handler"));
  if (set) set(SayNothing);
}

int Steps(float volume) { return int(std::lround(std::clamp(volume, 0.0f, 1.0f) * MIX_MAX_VOLUME)); }

}  // namespace

bool Speaker::Open() {
  const std::lock_guard lock(opening);
  if (open) return true;
  HushAlsa();
  const auto start = [] { return Mix_OpenAudio(RATE, AUDIO_S16SYS, CHANNELS, BUFFER) == 0; };
  open = start();
  if (!open) {
    Log::Info(std::string("no audio device, sounds are not heard: ") + Mix_GetError());
    open = SDL_AudioInit("dummy") == 0 && start();
  }
  if (!open) {
    Log::Error(std::string("no sound: ") + Mix_GetError());
    return false;
  }
  Mix_Init(MIX_INIT_OGG);
  Mix_AllocateChannels(VOICES);
  taken.reset();
  return true;
}

void Speaker::Close() {
  const std::lock_guard lock(opening);
  if (!open) return;
  Mix_CloseAudio();
  Mix_Quit();
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
  open = false;
}

int Speaker::Play(Mix_Chunk& samples, bool loop, float volume) {
  int channel = 0;
  while (channel < VOICES && taken[size_t(channel)]) ++channel;
  if (!open || channel == VOICES) return NONE;
  Mix_Volume(channel, Steps(volume));
  if (Mix_PlayChannel(channel, &samples, loop ? -1 : 0) < 0) return NONE;
  taken.set(size_t(channel));
  return channel;
}

void Speaker::Stop(int channel) {
  if (channel == NONE) return;
  if (open) Mix_HaltChannel(channel);
  taken.reset(size_t(channel));
}

void Speaker::Pause(int channel, bool paused) {
  if (channel != NONE && open) paused ? Mix_Pause(channel) : Mix_Resume(channel);
}

void Speaker::SetVolume(int channel, float volume) {
  if (channel != NONE && open) Mix_Volume(channel, Steps(volume));
}

}  // namespace Engine
