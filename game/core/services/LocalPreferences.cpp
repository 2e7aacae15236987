#include "game/core/services/LocalPreferences.h"

#include "engine/base/Format.h"

namespace Halvo {
namespace {

constexpr std::string_view ENTRY = "AccountLinkLastChecked";
constexpr int64_t UTC = int64_t(1) << 62;                        // marks the time as UTC, in the bits above the ticks
constexpr int64_t TICKS_BEFORE_EPOCH = 621'355'968'000'000'000;  // ticks of 100 ns from the year 1 to 1970

}  // namespace

std::optional<DateTime> MomentPreference::Get() const {
  const auto stored = ParseNumber<int64_t>(KeyValueStore::Text(ENTRY));
  if (!stored) return std::nullopt;
  return DateTime(Ticks((*stored & (UTC - 1)) - TICKS_BEFORE_EPOCH));
}

void MomentPreference::Set(std::optional<DateTime> moment) const {
  const auto ticks = [&] { return moment->time_since_epoch().count() + TICKS_BEFORE_EPOCH + UTC; };
  KeyValueStore::SetText(ENTRY, moment ? std::to_string(ticks()) : "");
}

bool MomentPreference::Exists() const { return KeyValueStore::Has(ENTRY); }
void MomentPreference::Delete() const { KeyValueStore::Remove(ENTRY); }

void LocalPreferences::ForgetPlayer() {
  for (auto* const key :
       {&PlantHistory, &FurnitureHistory, &CookingHistory, &CraftHistory, &FishingAbundanceEndDate, &StoryQuestCode}) {
    key->Delete();
  }
  for (auto* const key :
       {&SavedInitialGarden, &EnableLocalNotificationStaminaNight, &EnableLocalNotificationPlantGrowthNight,
        &IsFirstHelp, &IsVerifiedFirstArchive, &SelectedEventClearShare, &TurnOffDressupShare, &IsRankingStarted,
        &IsGroupRankingStarted, &IsFishingStarted, &MissedOpening, &ArePortraitsOld}) {
    key->Delete();
  }
  AccountLinkCheckedCount.Delete();
  AccountLinkLastChecked.Delete();
}

}  // namespace Halvo
