#include "tools/fuzz/FrameFuzz.h"

#include <gtest/gtest.h>

TEST(FrameFuzz, DamagedFramesDoNoHarm) { EXPECT_NO_THROW(FuzzFrames(3000, 1)); }
