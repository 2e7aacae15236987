#pragma once
#include <optional>

#include "engine/data/Json.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Message between client and server, in the form "name:json".
struct Frame {
  std::string Name;             // empty if the text isn't a message
  JsonRef Value;                // null if the JSON is missing or invalid
  std::string ParseError;       // why the message can't be parsed
  std::optional<uint32_t> Req;  // number that connects an answer with its command; 0 if it is invalid

  explicit Frame(const std::string& text);
  const Json& operator[](std::string_view key) const;
};

/// Returns a message's JSON without credentials and pictures, for the log. `greyNumbers` adds a colour tag to request
/// numbers. Accepts any text, in linear time.
std::string RedactForLog(std::string_view json, bool greyNumbers = false);

}  // namespace Halvo
