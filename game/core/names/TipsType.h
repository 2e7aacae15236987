#pragma once
#include "game/core/Halvo.h"

namespace Halvo {

/// What is being loaded. It decides which hints are shown meanwhile.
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
