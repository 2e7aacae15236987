#pragma once
#include "engine/data/JsonSerialization.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// A picture inside a command. Its text in Base64 goes without the padding, and with marks by which the server knows
/// the client's own pictures.
struct Base64Image {
  Bytes Png;
};

/// Throws a JsonError if the picture is too small to be marked.
void WriteJson(JsonWriter& to, const Base64Image& image);
void ReadJson(const Json& from, Base64Image& image);

}  // namespace Halvo
