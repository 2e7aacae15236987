#pragma once
#include "engine/data/JsonSerialization.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Picture as an argument of a command. It is sent as Base64 without padding, followed by some of its own characters,
/// by which the server recognises pictures from the client.
struct Base64Image {
  Bytes Png;
};

/// Throws a JsonError if the picture is too small for these characters.
void WriteJson(JsonWriter& to, const Base64Image& image);
void ReadJson(const Json& from, Base64Image& image);

}  // namespace Halvo
