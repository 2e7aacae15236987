#pragma once
#include "game/core/records/ResponseData.h"

namespace Halvo {

/// How the balloon of somebody who speaks in a film looks.
struct BalloonProperty : Record {
  std::string Type;
  std::optional<double> X, Y;  // from its speaker
  bool IsReverse = false;
  std::string NameLabelColor;
  std::optional<float> Scale;  // only films that are stored as tables have it

  void Describe(auto& field) { FIELDS(field, Type, X, Y, IsReverse, NameLabelColor); }
};

}  // namespace Halvo
