#include "engine/media/sound/AudioDevice.h"

#include <SDL.h>
#include <dlfcn.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <cmath>
#include <mutex>

#include "engine/base/Log.h"

namespace Engine {
namespace {

constexpr int VOICES = 48;
constexpr int BUFFER = 512;  // samples: a delay of 12 ms between a touch and its sound

std::mutex opening;
std::atomic<bool> open = false;  // set once everything is ready; loading threads may open the device

/// A channel of the mixer. Its volume always changes gradually, since sudden changes would be heard as a click.
struct Channel {
  enum { Free, Plays, Pauses, Ends } State = Free;
  std::shared_ptr<Mix_Chunk> Samples;
  std::unique_ptr<AudioStream> Source;  // generates the samples of a packed chunk
  float Volume = 0;
  std::atomic<float> TargetVolume = 0;
  std::atomic<bool> Silent = true;
  float CurrentVolume = 0;  // current volume, used only by the mixer's thread

  void UpdateTarget() { TargetVolume = State == Plays ? Volume : 0; }
};
auto& channels = *new std::array<Channel, VOICES>;  // never destroyed: the mixer may outlive static objects

Channel* GetChannel(int number) { return open && number != AudioDevice::NONE ? &channels[size_t(number)] : nullptr; }

/// Changes the volume gradually. Called on the mixer's thread.
void FadeVolume(int number, void* stream, int size, void*) {
  constexpr float STEP = 1 / (0.003f * AudioDevice::RATE);  // full volume within 3 ms
  Channel& channel = channels[size_t(number)];
  const float wanted = channel.TargetVolume;
  auto* sample = static_cast<int16_t*>(stream);
  if (channel.Source) channel.Source->Fill({sample, size_t(size) / 2});
  for (const auto* end = sample + size / 2; sample != end;) {
    channel.CurrentVolume += std::clamp(wanted - channel.CurrentVolume, -STEP, STEP);
    for (int side = 0; side < AudioDevice::CHANNELS; ++side, ++sample)
      *sample = int16_t(float(*sample) * channel.CurrentVolume);
  }
  channel.Silent = channel.CurrentVolume == 0;
}

/// Chunk that the mixer plays while a stream generates the real samples.
Mix_Chunk& Silence() {
  static std::array<uint8_t, 1 << 15> samples{};
  static Mix_Chunk silence{0, samples.data(), uint32_t(samples.size()), MIX_MAX_VOLUME};
  return silence;
}

void IgnoreMessage(const char*, int, const char*, int, const char*, ...) {}

/// Stops ALSA from printing each failed attempt to open a device. The result is logged below.
void SilenceAlsa() {
  const auto set =
      reinterpret_cast<int (*)(decltype(&IgnoreMessage))>(dlsym(RTLD_DEFAULT, "snd_lib_error_set_handler"));
  if (set) set(IgnoreMessage);
}

}  // namespace

bool AudioDevice::Open() {
  const std::lock_guard lock(opening);
  if (open) return true;
  SilenceAlsa();
  constexpr int NO_CHANGES = 0;  // if the device needs another format, SDL converts the samples
  const auto start = [] { return Mix_OpenAudioDevice(RATE, AUDIO_S16SYS, CHANNELS, BUFFER, nullptr, NO_CHANGES) == 0; };
  bool good = start();
  if (!good) {
    Log::Info(std::string("no audio device, sounds are not heard: ") + Mix_GetError());
    good = SDL_AudioInit("dummy") == 0 && start();
  }
  if (good) Mix_AllocateChannels(VOICES);
  else Log::Error(std::string("no sound: ") + Mix_GetError());
  open = good;
  return good;
}

void AudioDevice::Close() {
  const std::lock_guard lock(opening);
  if (!open) return;
  for (Channel& channel : channels) channel.TargetVolume = 0;
  if (Mix_Playing(-1) > 0) SDL_Delay(2000 * BUFFER / RATE);
  Mix_CloseAudio();
  for (Channel& channel : channels) channel.State = Channel::Free, channel.Source = nullptr, channel.Samples = nullptr;
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
  open = false;
}

int AudioDevice::Play(std::shared_ptr<Mix_Chunk> samples, bool loop, float volume) {
  auto free = std::ranges::find(channels, Channel::Free, &Channel::State);
  if (free == channels.end()) free = std::ranges::find(channels, Channel::Ends, &Channel::State);
  if (!open || free == channels.end()) return NONE;
  const int number = int(free - channels.begin());
  Mix_HaltChannel(number);
  free->CurrentVolume = 0;
  free->Silent = false;
  free->State = Channel::Plays;
  SetVolume(number, volume);
  const bool isPacked = samples->allocated == PackedChunk::MARKER;
  free->Source = isPacked ? static_cast<PackedChunk&>(*samples).Begin(loop) : nullptr;
  free->Samples = std::move(samples);
  Mix_RegisterEffect(number, FadeVolume, nullptr, nullptr);
  Mix_PlayChannel(number, isPacked ? &Silence() : free->Samples.get(), loop || isPacked ? -1 : 0);
  return number;
}

void AudioDevice::Stop(int number) {
  Channel* const channel = GetChannel(number);
  if (!channel) return;
  channel->State = Channel::Ends;
  channel->UpdateTarget();
}

void AudioDevice::Pause(int number, bool paused) {
  Channel* const channel = GetChannel(number);
  if (!channel) return;
  channel->State = paused ? Channel::Pauses : Channel::Plays;
  channel->UpdateTarget();
  if (!paused) Mix_Resume(number);
}

void AudioDevice::SetVolume(int number, float volume) {
  Channel* const channel = GetChannel(number);
  if (!channel) return;
  channel->Volume = std::clamp(volume, 0.0f, 1.0f);
  channel->UpdateTarget();
}

void AudioDevice::FreeSilentChannels() {
  if (!open) return;
  for (int i = 0; i < VOICES; ++i) {
    Channel& channel = channels[size_t(i)];
    if (channel.State == Channel::Pauses && channel.Silent) Mix_Pause(i);
    if (channel.State != Channel::Ends || !(channel.Silent || !Mix_Playing(i))) continue;
    Mix_HaltChannel(i);
    channel.Source = nullptr;
    channel.Samples = nullptr;
    channel.State = Channel::Free;
  }
}

}  // namespace Engine
