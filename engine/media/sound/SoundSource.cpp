#include "engine/media/sound/SoundSource.h"

#include "engine/async/Lifecycle.h"
#include "engine/base/Log.h"
#include "engine/media/sound/AudioDevice.h"
#include "engine/scene/ComponentRegistry.h"
#include "engine/scene/World.h"

namespace Engine {

class Voice final : public Cancellable {
 public:
  Voice(const SoundSource& source, const Clip& clip, float volume, bool loop)
      : _source(source), _end(World::Now() + clip.Length()), _volume(volume), _loop(loop) {
    _channel = AudioDevice::Play(clip._samples, loop, volume * source.Volume);
  }

  bool Paused() const { return _paused; }
  bool Playing() const { return Active() && !_paused && !Over(); }
  bool Over() const { return !_loop && !_paused && World::Now() >= _end; }

  void Pause(bool paused) {
    if (paused == _paused) return;
    _paused = paused;
    _end += paused ? -World::Now() : World::Now();  // while paused, `_end` is the remaining time
    AudioDevice::Pause(_channel, paused);
  }
  /// Silences the sound while the game is hidden. A paused sound stays paused.
  void Silence(bool hushed) const {
    if (!_paused) AudioDevice::Pause(_channel, hushed);
  }
  void Balance() const { AudioDevice::SetVolume(_channel, _volume * _source.Volume); }

 private:
  void OnEnd() override { AudioDevice::Stop(std::exchange(_channel, AudioDevice::NONE)); }

  const SoundSource& _source;
  double _end;
  float _volume;
  int _channel;
  bool _loop, _paused = false;
};

namespace {

/// Allocator that reuses memory, since hundreds of sounds may start within a short time.
template <class T> struct PoolAllocator {
  using value_type = T;
  PoolAllocator() = default;
  template <class U> PoolAllocator(const PoolAllocator<U>&) {}
  T* allocate(size_t count) { return static_cast<T*>(Pooled::operator new(count * sizeof(T))); }
  void deallocate(T* place, size_t count) { Pooled::operator delete(place, count * sizeof(T)); }
  bool operator==(const PoolAllocator&) const = default;
};

std::vector<std::weak_ptr<Voice>> playing;

void Mix() {
  std::erase_if(playing, [](auto& entry) {
    const auto voice = entry.lock();
    if (!voice || !voice->Active()) return true;
    if (voice->Over()) voice->End();
    else voice->Balance();
    return !voice->Active();
  });
  AudioDevice::FreeSilentChannels();
}

}  // namespace

void SoundSource::SetClip(ClipRef clip) {
  if (clip == _clip) return;
  Stop();
  _clip = std::move(clip);
}

std::shared_ptr<Voice> SoundSource::Start(const ClipRef& clip, float volume, bool loop) {
  if (!clip || IsDestroyed()) return nullptr;
  if (AppHidden::Any() && !loop) return nullptr;  // the sound would end before the game is visible again
  if (!clip->Load()) {
    Log::WriteThrottled(LogLevel::Error, "cannot play " + clip->Name, DebugName());
    return nullptr;
  }
  std::erase_if(_voices, [](auto& voice) { return !voice->Active(); });
  const auto voice = std::allocate_shared<Voice>(PoolAllocator<Voice>(), *this, *clip, volume, loop);
  if (AppHidden::Any()) voice->Silence(true);
  Own(voice);
  playing.push_back(voice);
  return _voices.emplace_back(voice);
}

void SoundSource::Play() {
  const bool resumes = _main && _main->Active() && _main->Paused();
  for (auto& voice : _voices) voice->Pause(false);
  if (resumes) return;
  if (_main) _main->End();
  _main = Start(_clip, 1, Loop);
}

void SoundSource::Pause() {
  for (auto& voice : _voices) voice->Pause(true);
}

void SoundSource::Stop() {
  for (auto& voice : std::exchange(_voices, {})) voice->End();
}

bool SoundSource::Playing() const {
  return std::ranges::any_of(_voices, [](auto& voice) { return voice->Playing(); });
}

void SoundSource::PlayOnce(ClipRef clip, float volume) { Start(clip, volume, false); }

void SoundSource::OnPause(bool paused) {
  for (auto& voice : _voices) voice->Silence(paused);
}

void RegisterSoundTypes(ComponentRegistry& kinds) {
  kinds.Add<SoundSource>("SoundSource");
  Resources::Register<Clip>("clip", {"ogg", "wav"}, [](RawAsset raw) {
    auto clip = std::make_shared<Clip>(raw.Name.substr(raw.Name.rfind('/') + 1), std::move(raw.Content));
    if (!clip->Load()) throw std::runtime_error("no sound, or too long");
    return clip;
  });
  static const bool JOINED = [] {
    World::AddFrameFunction(Stage::Draw, Mix);
    World::AddFrameFunction(Stage::Closed, AudioDevice::Close);
    return true;
  }();
  (void)JOINED;
}

}  // namespace Engine
