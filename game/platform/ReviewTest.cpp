// Tests of when, and how often, players are asked to rate the game.
#include "game/core/CoreTest.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/Settings.h"
#include "game/core/services/VeskClock.h"
#include "game/platform/ReviewManager.h"

using namespace Halvo;

namespace {

struct ReviewTest : CoreTest {
  using Status = ReviewManager::ReviewStatus;

  ReviewTest() {
    Device::Use(std::make_shared<PhoneWithStore>(DeviceSettings{.Root = Folder}));
    Manager().SetReviewConfirm({Manager(), [this] { ++shown; }});
    Manager().SetUseReview(true);
  }
  static ReviewManager& Manager() { return ReviewManager::Instance(); }
  static Status GetStatus() { return Status(LocalPreferences::ReviewStatus.Get()); }
  /// Restarts the program this number of hours after the last question.
  static void Restart(int hours) {
    VeskClock::Adjust(Time::ToMilliseconds(VeskClock::UtcNow() + std::chrono::hours(hours)));
    Manager().RestartInitialize();
    Manager().SetUseReview(true);
  }

  int shown = 0;
};

}  // namespace

TEST_F(ReviewTest, AsksThreeTimesAtMost) {
  Manager().StandbyReview();
  Manager().ShowReview(0);
  EXPECT_EQ(shown, 0);  // events are still locked
  Manager().SetIsEventLock(false);
  Manager().StandbyReview();
  Manager().ShowReview(3);
  RunFrames(60);
  Manager().ShowReview(3);  // restarts the delay
  RunFrames(60);
  EXPECT_EQ(shown, 0);
  RunFrames(60);
  EXPECT_EQ(shown, 1);
  Manager().ConfirmToCancel();

  Restart(23);
  EXPECT_EQ(GetStatus(), Status::CANCEL);
  Restart(2);
  Manager().ShowReview(0);
  EXPECT_EQ(shown, 2);
  Manager().ConfirmToCancel();

  Restart(100);
  Manager().ShowReview(0);
  EXPECT_EQ(shown, 2);
  Manager().StandbyReview();
  Manager().ShowReview(0);
  EXPECT_EQ(shown, 3);
  Manager().ConfirmToCancel();
  Restart(100);
  Manager().StandbyReview();
  EXPECT_EQ(GetStatus(), Status::CANCEL);
}

TEST_F(ReviewTest, NeverAsksWithoutAnAppStore) {
  Device::Use(std::make_shared<LocalDevice>(DeviceSettings{.Root = Folder}));
  Restart(0);
  LocalPreferences::ReviewStatus.Set(int32_t(Status::STANDBY));
  Manager().ShowReview(0);
  EXPECT_EQ(shown, 0);
}

TEST_F(ReviewTest, IgnoresInvalidAndOldDates) {
  for (const auto& [date, status] : {std::pair{"2021/02/25 23:59", Status::BEFORE},
                                     {"2021/02/26 00:00", Status::STANDBY},
                                     {"2021/13/01 00:00", Status::CANCEL},
                                     {"gestern", Status::CANCEL}}) {
    LocalPreferences::ReviewStatus.Set(int32_t(Status::CANCEL));
    LocalPreferences::ReviewDate.Set(date);
    Restart(0);
    EXPECT_EQ(GetStatus(), status) << date;
  }
  EXPECT_FALSE(Manager().ConfirmToSubmit()) << "there is no store here";
  Restart(1000);
  EXPECT_EQ(GetStatus(), Status::SUBMIT);
}
