#pragma once
// Animation curves.
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

class Json;
class JsonWriter;

/// Cubic Hermite spline: a value that depends on time. Constant before the first and after the last key.
class Curve {
 public:
  struct Key {
    float Time = 0, Value = 0;
    float In = 0, Out = 0;  // slopes before and after the key
    bool operator==(const Key&) const = default;
  };
  std::vector<Key> Keys;  // in ascending order of time

  float At(float time) const;
  bool operator==(const Curve&) const = default;

  /// Parses keys separated by spaces, each `time,value` or `time,value,in,out`. Keys without slopes get smooth ones,
  /// which are 0 at peaks; a curve with only two such keys is straight. Null if the text is invalid.
  static std::optional<Curve> Parse(std::string_view text);
  std::string Text() const;

  /// Returns a curve from the shared resource "motion". If there is none of this name, logs an error and returns a
  /// straight line from 0 to 1.
  static Curve Named(std::string_view name);
};

void ReadJson(const Json& from, Curve& to);  // reads the same text as Curve::Parse()
void WriteJson(JsonWriter& to, const Curve& value);

/// Returns a duration from the shared resource "motion", or logs an error and returns 0.
float NamedSeconds(std::string_view name);

}  // namespace Engine
