#pragma once
#include <optional>

#include "engine/data/Json.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// What travels between client and server: "name:json".
struct Frame {
  std::string Name;             // empty if there is no frame in the text
  JsonRef Value;                // null if it cannot be read
  std::string ParseError;       // why
  std::optional<uint32_t> Req;  // by which an answer finds its command; 0 if it is no such number

  explicit Frame(const std::string& text);
  const Json& operator[](std::string_view key) const;
};

/// What the log may show of a frame's JSON: no credentials and no pictures. Request numbers may be grey.
/// Takes any text, and time in proportion to its length.
std::string RedactForLog(std::string_view json, bool greyNumbers = false);

}  // namespace Halvo
