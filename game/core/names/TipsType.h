#pragma once
#include "game/core/Halvo.h"

namespace Halvo {

/// Reason for a loading screen, which selects the tips on it.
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
