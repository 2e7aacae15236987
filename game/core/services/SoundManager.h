#pragma once
#include <map>

#include "engine/media/sound/SoundSource.h"
#include "engine/motion/Motion.h"
#include "game/core/Halvo.h"
#include "game/foundation/qnkit/ComponentSingleton.h"

namespace Halvo {

/// Sound effects, by the names of the clips that are packaged with the client.
struct SoundConstant {
  static constexpr const char *SoundSorceSplash = "yr_sound_top", *SoundSorceShine = "yr_sound_shine",
                              *SoundSorceCamera = "yr_sound_camera", *SoundSorceDecide = "Decide",
                              *SoundSorceCancel = "Cancel", *SoundSorceTap = "Tap",
                              *SoundSorceDisableTap = "DisableTap", *SoundSorceTapObject = "TapObject",
                              *SoundSorcePaging = "Paging", *SoundSorceAddQuest = "AddQuest",
                              *SoundSorceClearQuest = "ClearQuest", *SoundSorceLevelUp = "LevelUp",
                              *SoundSorceStartDrop = "yr_sound_drop", *SoundSorceMoveDrop = "yr_sound_dropmove",
                              *SoundSorceEndDrop = "yr_sound_dropget", *SoundSorceHarvest = "yr_sound_harvest",
                              *SoundSorcePlant = "yr_sound_plant", *SoundSorceWater = "yr_sound_watering",
                              *SoundSorceWhip = "yr_sound_whip", *SoundSorceItem = "yr_sound_item",
                              *SoundSorceInstantLuck = "yr_sound_instant_luck", *SoundSorceKnife = "yr_sound_knife",
                              *SoundSorceSimmer = "yr_sound_simmer", *SoundSorceHammer = "yr_sound_hammer",
                              *SoundSorceSqueeze = "yr_sound_squeeze", *SoundSorceGachaBound = "yr_sound_gacha_bounce",
                              *SoundSorceGachaBreak = "yr_sound_gacha_break",
                              *SoundSorceGachaFix = "yr_sound_gacha_fix", *SoundSorceGachaGem1 = "yr_sound_gacha_gem1",
                              *SoundSorceGachaGem2 = "yr_sound_gacha_gem2",
                              *SoundSorceGachaSelect = "yr_sound_gacha_select",
                              *SoundSorceGachaShine = "yr_sound_gacha_shine",
                              *SoundSorceGachaSpirit = "yr_sound_gacha_spirit",
                              *SoundSorceGachaWhite = "yr_sound_gacha_white",
                              *SoundSorceAbundanceStart = "yr_sound_abundancestart", *SoundSorceBird = "yr_sound_bird",
                              *SoundSorceFishingNotice = "yr_sound_fishing_notice",
                              *SoundSorceFishingRareitem = "yr_sound_fishing_rareitem",
                              *SoundSorceFishingRod = "yr_sound_fishing_rod",
                              *SoundSorceFishingSink = "yr_sound_fishing_sink",
                              *SoundSorceFishingSplash = "yr_sound_fishing_splash",
                              *SoundSorceFishingSplash2 = "yr_sound_fishing_splash2",
                              *SoundSorceFishingWaterlanding = "yr_sound_fishing_waterlanding";
};

/// Background music. Only the first pieces are packaged with the client; the others are downloaded.
struct SoundBgmConstant {
  static constexpr const char *SoundSorceTitle = "Title", *SoundSorceBgmGacha = "yr_sound_gacha",
                              *SoundSorceBgmUser = "yr_sound_userarea", *SoundSorceBgmForest = "yr_sound_story_forest",
                              *SoundSorceBgmTown = "yr_sound_story_town", *SoundSorceBgmLake = "yr_sound_story_lake",
                              *SoundSorceBgmObservatory = "yr_sound_story_night",
                              *SoundSorceBgmGarden = "yr_sound_story_pcbgm",
                              *SoundSorceBgmBanquetIsland = "yr_sound_story_banquetisland",
                              *SoundSorceBgmWorld = "yr_sound_story_world",
                              *SoundSorceBgmHome106 = "yr_sound_story_home106",
                              *SoundSorceBgmNanasCafe = "yr_sound_story_nanascafe",
                              *SoundSorceBgmEvent = "yr_sound_eventbgm", *SoundSorceBgmAbundance = "yr_sound_abundance",
                              *SoundSorceBgmFishing = "yr_sound_fishing_bgm";
};

/// Loads music that isn't packaged with the client.
class IBgmLoader {
 public:
  virtual ~IBgmLoader() = default;
  /// Returns null if there is no music of that name.
  virtual Task<ClipRef> LoadBGM(std::string code) = 0;
};

/// Plays background music, which fades when it changes, and sound effects.
class SoundManager final : public QNKit::ComponentSingleton<SoundManager> {
 public:
  bool IsMuteBgm = false, IsMuteSe = false;

  void Initialize();
  void SetContentLoader(WeakRef<IBgmLoader> loader) { _contentLoader = std::move(loader); }

  /// If several calls load music at the same time, the last call wins.
  void ChangeAndPlayBgm(std::string code, bool doFade);
  /// An empty code resumes the current music.
  void PlayBgm(std::string code = {});
  Task<> LoadBGM(std::string code);
  void PauseBgm();
  void StopBgm();
  void SetMuteBgm(bool isMute);
  void SetVolumeBgm(float volume);
  float GetBgmVolume(std::string_view code) const;

  /// Plays an effect, unless the same one began less than 0.04 seconds ago.
  void PlaySe(const std::string& code);
  void PauseSe();
  void StopSe();
  void SetMuteSe(bool isMute);
  void SetVolumeSe(float volume);

  SoundSource& NowAudioSource() const { return *(_audioNo == 1 ? _bgm2Audio : _bgmAudio); }

 protected:
  void OnAwake() override;

 private:
  SoundSource& ChangeAudioSource();
  Task<> ChangeBgm(std::string code, bool doFade);
  ClipRef Find(const std::string& code) const;
  void StartNow(const ClipRef& clip, const std::string& code);

  std::map<std::string, ClipRef, std::less<>> _soundDic;
  WeakRef<SoundSource> _bgmAudio, _bgm2Audio, _seAudio;
  int _audioNo = 0;
  float _bgmVolume = 1, _seVolume = 1;
  std::map<std::string, double, std::less<>> _seStarts;  // start time of each effect
  WeakRef<IBgmLoader> _contentLoader;
  Tween _soundTween;
  uint64_t _changes = 0;
};

}  // namespace Halvo
