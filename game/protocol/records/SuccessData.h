#pragma once
#include "game/core/records/ResponseData.h"

namespace Halvo {

/// Answer of many commands. Each command has its own type, derived from this one.
struct SuccessData : ResponseData {
  bool Success = false;

  void Describe(auto& field) { FIELDS(field, Success); }
};

}  // namespace Halvo
