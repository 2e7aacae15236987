#pragma once
#include "game/core/records/ResponseData.h"

namespace Halvo {

/// The whole answer to many commands. Each has a class of its own, derived from this.
struct SuccessData : ResponseData {
  bool Success = false;

  void Describe(auto& field) { FIELDS(field, Success); }
};

}  // namespace Halvo
