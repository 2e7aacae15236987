#pragma once
// Functions of one number that are drawn by hand: how something moves, grows or fades.
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

class Json;
class JsonWriter;

/// A smooth line through its keys, constant outside them. It may leave 0 to 1.
class Curve {
 public:
  struct Key {
    float Time = 0, Value = 0;
    float In = 0, Out = 0;  // slopes before and after it
    bool operator==(const Key&) const = default;
  };
  std::vector<Key> Keys;  // by rising time

  float At(float time) const;
  bool operator==(const Curve&) const = default;

  /// Keys between blanks, each `time,value` or `time,value,in,out`. Without slopes the line runs smoothly through the
  /// key and is level at peaks; between two such keys it is straight. None if the text is bad.
  static std::optional<Curve> Parse(std::string_view text);
  std::string Text() const;

  /// One that screens share, from the resource "motion". A straight one, and a line in the log, if it is not there.
  static Curve Named(std::string_view name);
};

void ReadJson(const Json& from, Curve& to);  // its text
void WriteJson(JsonWriter& to, const Curve& value);

/// A duration or delay from the same place, else 0.
float NamedSeconds(std::string_view name);

}  // namespace Engine
