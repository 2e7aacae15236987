#pragma once
#include "game/core/Halvo.h"

namespace Halvo {

/// What is being loaded. Selects the tips on the loading screen.
enum class TipsType {
  None,
  DebugAll,
  AwakeApp,
  TesselLogin,
  Reload,
  MoveAreaTo,
  MoveAreaToSelf,
  MoveAreaToOther,
  MoveAreaToStory,
  MoveAreaToEvent,
  MoveAreaToOnTime,
  Profile,
  AreaSave,
  AreaDesign,
  ReplaceAreaDesign,
  Trunkroom,
  Fishing,
};

}  // namespace Halvo
