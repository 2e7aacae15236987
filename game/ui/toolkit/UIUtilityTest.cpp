// Tests of UIUtility.
#include "game/ui/toolkit/UITest.h"
#include "game/ui/toolkit/UIUtility.h"

using namespace Halvo;

TEST(UIUtility, PatternsHaveOneAsterisk) {
  struct Case {
    const char *pattern, *code;
    bool fits;
  };
  for (const auto& [pattern, code, fits] :
       {Case{"*", "rose", true}, Case{"plant_*", "plant_rose", true}, Case{"plant_*", "plan", false},
        Case{"*_rose", "plant_rose", true}, Case{"plant_*_big", "plant_rose_big", true}, Case{"*a*", "plant", false},
        Case{"a*a", "a", true}, Case{"plant_rose", "plant_rose", true}, Case{"plant_rose", "plant_rosette", false}}) {
    EXPECT_EQ(UIUtility::IsTargetWithAsterisk(pattern, code), fits) << pattern << " " << code;
  }
}
