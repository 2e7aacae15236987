#pragma once
#include "game/core/records/ResponseData.h"

namespace Halvo {

/// Look of a speech balloon in a film.
struct BalloonProperty : Record {
  std::string Type;
  std::optional<double> X, Y;  // relative to the speaker
  bool IsReverse = false;
  std::string NameLabelColor;
  std::optional<float> Scale;  // only in films that are stored as FlatBuffers

  void Describe(auto& field) { FIELDS(field, Type, X, Y, IsReverse, NameLabelColor); }
};

}  // namespace Halvo
