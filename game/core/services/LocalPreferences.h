#pragma once
#include <optional>

#include "engine/base/Time.h"
#include "engine/data/KeyValueStore.h"
#include "game/core/services/StartUp.h"

namespace Halvo {

/// Small value that is kept on the device between runs. It is false, 0 or empty until it is first set.
template <class T> class Preference {
 public:
  constexpr Preference(std::string_view prefix, std::string_view name) : _prefix(prefix), _name(name) {}

  T Get() const {
    if constexpr (std::same_as<T, std::string>) return KeyValueStore::Text(Entry());
    else if constexpr (std::same_as<T, float>) return KeyValueStore::Float(Entry());
    else if constexpr (std::same_as<T, bool>) return KeyValueStore::Int(Entry()) != 0;
    else return T(KeyValueStore::Int(Entry()));
  }
  void Set(const T& value) const {
    if constexpr (std::same_as<T, std::string>) KeyValueStore::SetText(Entry(), value);
    else if constexpr (std::same_as<T, float>) KeyValueStore::SetFloat(Entry(), value);
    else KeyValueStore::SetInt(Entry(), int32_t(value));
  }
  bool Exists() const { return KeyValueStore::Has(Entry()); }
  void Delete() const { KeyValueStore::Remove(Entry()); }

 private:
  std::string Entry() const { return std::string(_prefix) + std::string(_name); }
  std::string_view _prefix, _name;
};

/// Stored time in UTC, or none. Its key has no prefix. The stored number contains ticks since the year 1 and a mark for
/// UTC.
class MomentPreference {
 public:
  std::optional<DateTime> Get() const;
  void Set(std::optional<DateTime> moment) const;
  bool Exists() const;
  void Delete() const;
};

template <class T> struct PreferenceKey : Preference<T> {
  constexpr PreferenceKey(std::string_view name) : Preference<T>("Halvo.LocalPreferences.", name) {}
};
template <class T> struct DebugPreferenceKey : Preference<T> {
  constexpr DebugPreferenceKey(std::string_view name) : Preference<T>("Halvo.LocalDebugPreferences.", name) {}
};

/// All values that the game keeps on this device.
struct LocalPreferences {
  template <class T> using Key = PreferenceKey<T>;

  static constexpr Key<bool> IsMuteBgm{"IsMuteBgm"};
  static constexpr Key<float> BgmVolume{"BgmVolume"};
  static constexpr Key<bool> IsMuteSe{"IsMuteSe"};
  static constexpr Key<float> SeVolume{"SeVolume"};
  // Recently used items, as JSON lists of their codes.
  static constexpr Key<std::string> PlantHistory{"PlantHistory"};
  static constexpr Key<std::string> FurnitureHistory{"FurnitureHistory"};
  static constexpr Key<std::string> CookingHistory{"CookingHistory"};
  static constexpr Key<std::string> CraftHistory{"CraftHistory"};
  static constexpr Key<bool> SavedInitialGarden{"SavedInitialGarden"};
  static constexpr Key<bool> EnableLocalNotificationStaminaNight{"EnableLocalNotificationStaminaNight"};
  static constexpr Key<bool> EnableLocalNotificationPlantGrowthNight{"EnableLocalNotificationPlantGrowthNight"};
  // ConfortSetting is "standard", "energy_saving" or "custom". Below it are the modes in use, then the player's choices
  // for "custom".
  static constexpr Key<std::string> ConfortSetting{"ConfortSetting"};
  static constexpr Key<bool> LowImageQuality{"LowImageQuality"};
  static constexpr Key<bool> LowMemoryMode{"LowMemoryMode"};
  static constexpr Key<bool> LowAvatarQuality{"LowAvatarQuality"};
  static constexpr Key<bool> StopEffect{"StopEffect"};
  static constexpr Key<bool> HideOtherUser{"HideOtherUser"};
  static constexpr Key<bool> HideOtherAnimal{"HideOtherAnimal"};
  static constexpr Key<bool> CustomLowImageQuality{"CustomLowImageQuality"};
  static constexpr Key<bool> CustomLowMemoryMode{"CustomLowMemoryMode"};
  static constexpr Key<bool> CustomLowAvatarQuality{"CustomLowAvatarQuality"};
  static constexpr Key<bool> CustomStopEffect{"CustomStopEffect"};
  static constexpr Key<bool> CustomHideOtherUser{"CustomHideOtherUser"};
  static constexpr Key<bool> CustomHideOtherAnimal{"CustomHideOtherAnimal"};
  static constexpr Key<std::string> ZoviVuriId{"ZoviVuriId"};  // account id
  static constexpr Key<int32_t> ReviewStatus{"ReviewStatus"};
  static constexpr Key<std::string> ReviewDate{"ReviewDate"};
  static constexpr Key<int32_t> ReviewActionCount{"ReviewActionCount"};
  static constexpr Key<bool> IsEndTutorial{"IsEndTutorial"};
  static constexpr Key<bool> IsFirstHelp{"IsFirstHelp"};
  static constexpr Key<bool> IsVerifiedFirstArchive{"IsVerifiedFirstArchive"};
  static constexpr Key<bool> SelectedEventClearShare{"SelectedEventClearShare"};
  static constexpr Key<bool> TurnOffDressupShare{"TurnOffDressupShare"};
  // Whether a new player went home without the opening film, which is played at the next start then.
  static constexpr Key<bool> MissedOpening{"MissedOpening"};
  // Whether the player's portraits on the server, which others see, are outdated.
  static constexpr Key<bool> ArePortraitsOld{"ArePortraitsOld"};
  static constexpr MomentPreference AccountLinkLastChecked{};
  static constexpr Key<int32_t> AccountLinkCheckedCount{"AccountLinkCheckedCount"};
  static constexpr Key<bool> IsAgreedSystemRequirements{"IsAgreedSystemRequirements"};
  static constexpr Key<bool> IsRankingStarted{"IsRankingStarted"};
  static constexpr Key<bool> IsGroupRankingStarted{"IsGroupRankingStarted"};
  static constexpr Key<bool> IsFishingStarted{"IsFishingStarted"};
  static constexpr Key<std::string> FishingAbundanceEndDate{"FishingAbundanceEndDate"};
  static constexpr Key<bool> IsShowedATTPanel{"IsShowedATTPanel"};
  static constexpr Key<std::string> StoryQuestCode{"StoryQuestCode"};
  static constexpr Key<StartUpProgress> CurrentStartUpProgress{"CurrentStartUpProgress"};
  static constexpr Key<StartUpStatus> CurrentStartUpStatus{"CurrentStartUpStatus"};
  static constexpr Key<StartUpProgress> LastStartUpProgress{"LastStartUpProgress"};
  static constexpr Key<StartUpStatus> LastStartUpStatus{"LastStartUpStatus"};

  /// Deletes the values of the current player, so that another one can play on this device. Keeps the settings for
  /// sound, quality and start-up.
  static void ForgetPlayer();
};

/// Switches for debugging.
struct LocalDebugPreferences {
  template <class T> using DebugKey = DebugPreferenceKey<T>;

  static constexpr DebugKey<bool> AlwaysRenderAreaNpc{"AlwaysRenderAreaNpc"};
  static constexpr DebugKey<bool> AlwaysRenderGridLines{"AlwaysRenderGridLines"};
  static constexpr DebugKey<bool> RenderCellPosition{"RenderCellPosition"};
  static constexpr DebugKey<bool> NotchMode{"NotchMode"};
  static constexpr DebugKey<bool> PngFurnitureMode{"PngFurnitureMode"};
  static constexpr DebugKey<bool> TemporaryLowMemoryMode{"TemporaryLowMemoryMode"};
  static constexpr DebugKey<bool> DisableClientLog{"DisableClientLog"};
  static constexpr DebugKey<bool> EditGridMode{"EditGridMode"};
  static constexpr DebugKey<std::string> CinemaKey{"CinemaKey"};
  static constexpr DebugKey<std::string> NpcName{"NpcName"};
  static constexpr DebugKey<bool> NotEnoughStorage{"NotEnoughStorage"};
  static constexpr DebugKey<bool> NotEnoughMemory{"NotEnoughMemory"};
  static constexpr DebugKey<bool> NotPermittedModel{"NotPermittedModel"};
};

}  // namespace Halvo
