#pragma once
#include "game/features/fishing/rod/TestAngler.h"
#include "game/ui/toolkit/UITest.h"

namespace Halvo {

/// Fixture with all skeletons and avatar data for the player.
class AnglerTest : public ControlTest {
 private:
  TestAngler _angler;

 protected:
  const std::shared_ptr<AvatarData> player = _angler.Player;
};

}  // namespace Halvo
