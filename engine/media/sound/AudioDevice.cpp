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
std::atomic<bool> lost = false;  // the open device has disappeared, as when the sound server restarts

/// A channel of the mixer. Its volume always changes gradually, since sudden changes would be heard as a click.
struct Channel {
  enum { Free, Plays, Pauses, Ends } State = Free;
  std::shared_ptr<Mix_Chunk> Samples;
  std::unique_ptr<AudioStream> Source;  // generates the samples of a packed chunk
  float Volume = 0;
  std::atomic<float> TargetVolume = 0;
  std::atomic<bool> Silent = true;
  float CurrentVolume = 0;  // current volume, used only by the mixer's thread
  bool Loops = false;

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

void Start(int number) {
  const Channel& channel = channels[size_t(number)];
  Mix_RegisterEffect(number, FadeVolume, nullptr, nullptr);
  Mix_PlayChannel(number, channel.Source ? &Silence() : channel.Samples.get(),
                  channel.Loops || channel.Source ? -1 : 0);
}

/// Called by SDL for each event, on any thread.
int NoticeLoss(void*, SDL_Event* event) {
  const bool wasOpen = event->adevice.which != 0;  // devices that nobody has opened have no number
  if (event->type == SDL_AUDIODEVICEREMOVED && !event->adevice.iscapture && wasOpen) lost = true;
  return 0;
}

void IgnoreMessage(const char*, int, const char*, int, const char*, ...) {}

/// Stops ALSA from printing each failed attempt to open a device. The result is logged below.
void SilenceAlsa() {
  const auto set =
      reinterpret_cast<int (*)(decltype(&IgnoreMessage))>(dlsym(RTLD_DEFAULT, "snd_lib_error_set_handler"));
  if (set) set(IgnoreMessage);
}

bool OpenMixer() {
  constexpr int NO_CHANGES = 0;  // if the device needs another format, SDL converts the samples
  const bool isOpen =
      Mix_OpenAudioDevice(AudioDevice::RATE, AUDIO_S16SYS, AudioDevice::CHANNELS, BUFFER, nullptr, NO_CHANGES) == 0;
  if (isOpen) Mix_AllocateChannels(VOICES);
  return isOpen;
}
bool OpenSilentMixer() {
  constexpr const char* SILENT = "dummy";
  // Opening a device may start the drivers anew, and then SDL_AUDIODRIVER would decide which.
  SDL_SetHintWithPriority(SDL_HINT_AUDIODRIVER, SILENT, SDL_HINT_OVERRIDE);
  const bool isOpen = SDL_AudioInit(SILENT) == 0 && OpenMixer();
  SDL_ResetHint(SDL_HINT_AUDIODRIVER);
  return isOpen;
}

/// Tries to open the lost device anew, at growing intervals. Loops continue then, and short sounds end.
void Recover() {
  constexpr Uint64 FIRST_WAIT = 1000, LONGEST_WAIT = 60'000;  // milliseconds
  static Uint64 next = 0, wait = FIRST_WAIT;
  if (SDL_GetTicks64() < next) return;
  const std::lock_guard lock(opening);
  Mix_CloseAudio();
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
  lost = false;
  if (OpenMixer()) {
    next = 0, wait = FIRST_WAIT;
  } else {
    lost = true;
    next = SDL_GetTicks64() + wait;
    wait = std::min(2 * wait, LONGEST_WAIT);
    open = OpenSilentMixer();
    if (!open) return;
  }
  for (int i = 0; i < VOICES; ++i) {
    Channel& channel = channels[size_t(i)];
    if (channel.State == Channel::Free) continue;
    if (!channel.Loops) channel.State = Channel::Ends;
    else Start(i);
  }
}

}  // namespace

bool AudioDevice::Open() {
  const std::lock_guard lock(opening);
  if (open) return true;
  SilenceAlsa();
  open = OpenMixer();
  if (!open) {
    Log::Info(std::string("no audio device, sounds are not heard: ") + Mix_GetError());
    open = OpenSilentMixer();
  }
  if (!open) Log::Error(std::string("no sound: ") + Mix_GetError());
  SDL_AddEventWatch(NoticeLoss, nullptr);
  return open;
}

void AudioDevice::Close() {
  const std::lock_guard lock(opening);
  if (!open) return;
  for (Channel& channel : channels) channel.TargetVolume = 0;
  if (Mix_Playing(-1) > 0) SDL_Delay(2000 * BUFFER / RATE);
  Mix_CloseAudio();
  for (Channel& channel : channels) channel.State = Channel::Free, channel.Source = nullptr, channel.Samples = nullptr;
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
  SDL_DelEventWatch(NoticeLoss, nullptr);
  open = lost = false;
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
  free->Loops = loop;
  Start(number);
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
  if (lost) Recover();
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
