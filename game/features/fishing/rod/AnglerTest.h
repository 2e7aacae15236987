#pragma once
#include "game/features/fishing/rod/TestAngler.h"
#include "game/ui/toolkit/UITest.h"

namespace Halvo {

/// A test with a player who can be dressed, and with all skeletons.
class AnglerTest : public ControlTest {
 private:
  TestAngler _angler;

 protected:
  const std::shared_ptr<AvatarData> player = _angler.Player;
};

}  // namespace Halvo
