#include "game/core/services/SoundManager.h"

#include "engine/data/Resources.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/Logger.h"

namespace Halvo {
namespace {

constexpr double SE_GATE = 0.04;
constexpr float FADE_SECONDS = 0.56f, FADE_DELAY = 0.1f;

using Volumes = std::map<std::string_view, float>;

const Volumes SE_VOLUMES{
    {"yr_sound_fishing_splash", 0.2f},
    {"Paging", 0.3f},
    {"yr_sound_fishing_splash2", 0.3f},
    {"yr_sound_fishing_notice", 0.4f},
    {"yr_sound_fishing_rod", 0.5f},
    {"yr_sound_drop", 0.6f},
    {"Tap", 0.7f},
    {"Decide", 0.7f},
    {"yr_sound_dropmove", 0.7f},
    {"yr_sound_fishing_rareitem", 0.7f},
    {"yr_sound_fishing_waterlanding", 0.7f},
    {"Cancel", 0.8f},
    {"yr_sound_gacha_fix", 0.8f},
    {"yr_sound_gacha_gem2", 0.8f},
    {"yr_sound_gacha_select", 0.8f},
    {"yr_sound_fishing_sink", 0.8f},
    {"yr_sound_dropget", 0.86f},
    {"TapObject", 0.9f},
};

const Volumes BGM_VOLUMES{
    {"yr_sound_gacha", 1.f},          {"yr_sound_abundance", 0.6f},       {"yr_sound_story_pcbgm", 0.6f},
    {"yr_sound_story_home106", 0.5f}, {"yr_sound_story_nanascafe", 0.5f},
};

float VolumeOf(const Volumes& volumes, std::string_view code, float other) {
  const auto found = volumes.find(code);
  return found == volumes.end() ? other : found->second;
}

}  // namespace

void SoundManager::OnAwake() {
  const auto add = [&](const char* name, bool loop) {
    auto& source = Node::Create(name, &Host()).Add<SoundSource>();
    source.Loop = loop;
    return WeakRef<SoundSource>(source);
  };
  _bgmAudio = add("bgm", true);
  _bgm2Audio = add("bgm2", true);
  _seAudio = add("se", false);
}

void SoundManager::Initialize() {
  IsMuteBgm = LocalPreferences::IsMuteBgm.Get();
  IsMuteSe = LocalPreferences::IsMuteSe.Get();
  _audioNo = 0;
}

ClipRef SoundManager::Find(const std::string& code) const {
  const auto found = _soundDic.find(code);
  return found == _soundDic.end() ? nullptr : found->second;
}

// ---- music

Task<> SoundManager::LoadBGM(std::string code) {
  if (code.empty()) co_return;
  const ClipRef known = Find(code);
  if (known && (known->Loaded() || known->Load())) co_return;
  _soundDic.erase(code);

  ClipRef clip = co_await Resources::Fetch<Clip>("sounds/" + code);
  if (!clip && _contentLoader) clip = co_await _contentLoader->LoadBGM(code);
  if (clip && (clip->Loaded() || clip->Load())) _soundDic[code] = clip;
  else Log::Error("Failed Load BGM: ", code);
}

void SoundManager::ChangeAndPlayBgm(std::string code, bool doFade) {
  if (!code.empty()) Start(*this, ChangeBgm(std::move(code), doFade));
}

Task<> SoundManager::ChangeBgm(std::string code, bool doFade) {
  const uint64_t change = ++_changes;
  co_await LoadBGM(code);
  const ClipRef clip = Find(code);
  if (!clip || change != _changes) co_return;
  std::exchange(_soundTween, {}).Complete();
  SoundSource& old = NowAudioSource();
  if (old.Clip() == clip) co_return;

  if (!doFade) {
    StartNow(clip, code);
    co_return;
  }
  SoundSource& next = ChangeAudioSource();
  if (IsMuteBgm || !old.Playing()) {
    next.SetClip(clip);
    next.Volume = GetBgmVolume(code);
    co_return;
  }
  const auto setVolume = [source = &old](float volume) { source->Volume = volume; };
  const auto changeOver = [this, source = &old, clip, code] {
    _soundTween = {};
    source->Stop();
    StartNow(clip, code);
  };
  _soundTween = Motion::Number(*this, old.Volume, 0, FADE_SECONDS, setVolume)
                    .Delay(FADE_DELAY)
                    .With(Ease::OutSine)
                    .OnEnd(changeOver);
}

/// Plays the clip on the current source, in place of what that source played.
void SoundManager::StartNow(const ClipRef& clip, const std::string& code) {
  NowAudioSource().SetClip(clip);
  NowAudioSource().Volume = GetBgmVolume(code);
  if (!IsMuteBgm && !NowAudioSource().Playing()) NowAudioSource().Play();
}

SoundSource& SoundManager::ChangeAudioSource() {
  _audioNo = 1 - _audioNo;
  return NowAudioSource();
}

void SoundManager::PlayBgm(std::string code) {
  const uint64_t change = code.empty() ? _changes : ++_changes;
  Start(*this, [this, code, change]() -> Task<> {
    co_await LoadBGM(code);
    if (change != _changes) co_return;
    if (const ClipRef clip = Find(code)) NowAudioSource().SetClip(clip);
    if (!IsMuteBgm && !NowAudioSource().Playing()) NowAudioSource().Play();
  });
}

void SoundManager::PauseBgm() {
  if (NowAudioSource().Playing()) NowAudioSource().Pause();
}

void SoundManager::StopBgm() {
  if (NowAudioSource().Playing()) NowAudioSource().Stop();
}

void SoundManager::SetMuteBgm(bool isMute) {
  IsMuteBgm = isMute;
  LocalPreferences::IsMuteBgm.Set(isMute);
  if (isMute) StopBgm();
  else PlayBgm();
}

void SoundManager::SetVolumeBgm(float volume) { _bgmVolume = _bgmAudio->Volume = _bgm2Audio->Volume = volume; }

float SoundManager::GetBgmVolume(std::string_view code) const { return VolumeOf(BGM_VOLUMES, code, _bgmVolume); }

// ---- effects

void SoundManager::PlaySe(const std::string& code) {
  if (IsMuteSe) return;
  const double now = World::Now();
  const auto [last, first] = _seStarts.try_emplace(code, now);
  if (!first && now - last->second <= SE_GATE) return;
  last->second = now;
  const auto play = [this](const std::string& code, const ClipRef& clip) {
    if (clip) _seAudio->PlayOnce(clip, VolumeOf(SE_VOLUMES, code, 1));
  };
  if (const auto known = _soundDic.find(code); known != _soundDic.end()) return play(code, known->second);
  // The clip is loaded when it is first played, since decoding it may take longer than a frame.
  Start(*this, [this, code, play]() -> Task<> {
    const ClipRef clip = _soundDic[code] = co_await Resources::Fetch<Clip>("sounds/" + code);
    if (!clip) Log::Error("unknown sound ", code);
    if (!IsMuteSe) play(code, clip);
  });
}

void SoundManager::PauseSe() {
  if (_seAudio->Playing()) _seAudio->Pause();
}

void SoundManager::StopSe() { _seAudio->Stop(); }

void SoundManager::SetMuteSe(bool isMute) {
  IsMuteSe = isMute;
  LocalPreferences::IsMuteSe.Set(isMute);
  if (isMute) StopSe();
}

void SoundManager::SetVolumeSe(float volume) { _seVolume = _seAudio->Volume = volume; }

}  // namespace Halvo
