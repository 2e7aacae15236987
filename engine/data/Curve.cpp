#include "engine/data/Curve.h"

#include <pugixml.hpp>

#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/data/JsonSerialization.h"
#include "engine/data/Resources.h"

namespace Engine {

float Curve::At(float time) const {
  const auto next = std::ranges::upper_bound(Keys, time, {}, &Key::Time);
  if (next == Keys.end()) return Keys.empty() ? 0 : Keys.back().Value;
  if (next == Keys.begin()) return next->Value;
  const Key &from = next[-1], &to = *next;
  const float length = to.Time - from.Time, p = (time - from.Time) / length, q = 1 - p;
  return q * q * ((1 + 2 * p) * from.Value + p * length * from.Out) +
         p * p * ((1 + 2 * q) * to.Value - q * length * to.In);
}

// ---- Text format

/// Returns the slope for a key whose text contains none, so that the curve is smooth there.
static float SmoothSlope(const std::vector<Curve::Key>& keys, size_t i) {
  const auto rise = [&](size_t from) {
    return (keys[from + 1].Value - keys[from].Value) / (keys[from + 1].Time - keys[from].Time);
  };
  if (keys.size() < 2) return 0;
  if (i == 0) return rise(0);
  if (i + 1 == keys.size()) return rise(i - 1);
  const float before = rise(i - 1), after = rise(i);
  return before * after > 0 ? 2 * before * after / (before + after) : 0;
}

std::optional<Curve> Curve::Parse(std::string_view text) {
  Curve curve;
  std::vector<size_t> smooth;
  for (const std::string_view word : Strings::Words(text)) {
    const auto parts = Strings::Split(word, ',');
    if (parts.size() != 2 && parts.size() != 4) return std::nullopt;
    float numbers[4] = {};
    for (size_t i = 0; i < parts.size(); ++i) {
      const auto number = ParseNumber<float>(parts[i]);
      if (!number) return std::nullopt;
      numbers[i] = *number;
    }
    if (!curve.Keys.empty() && numbers[0] <= curve.Keys.back().Time) return std::nullopt;
    if (parts.size() == 2) smooth.push_back(curve.Keys.size());
    curve.Keys.push_back({numbers[0], numbers[1], numbers[2], numbers[3]});
  }
  if (curve.Keys.empty()) return std::nullopt;
  for (const size_t i : smooth) curve.Keys[i].In = curve.Keys[i].Out = SmoothSlope(curve.Keys, i);
  return curve;
}

std::string Curve::Text() const {
  std::string text;
  for (const Key& key : Keys) {
    if (!text.empty()) text += ' ';
    text += Format::Shortest(key.Time) + ',' + Format::Shortest(key.Value) + ',' + Format::Shortest(key.In) + ',' +
            Format::Shortest(key.Out);
  }
  return text;
}

void ReadJson(const Json& from, Curve& to) {
  auto curve = Curve::Parse(from.Text());
  if (!curve) ThrowJsonError(from, "a curve");
  to = std::move(*curve);
}

void WriteJson(JsonWriter& to, const Curve& value) { to.Text(value.Text()); }

// ---- Shared curves

namespace {

/// Contents of motion.xml, which has an element for each value: <UIShowDuration>0.3</UIShowDuration>
struct MotionSheet {
  std::unordered_map<std::string, Curve> Curves;
  std::unordered_map<std::string, float> Seconds;

  static std::shared_ptr<MotionSheet> Load(const RawAsset& raw) {
    pugi::xml_document document;
    const auto result = document.load_buffer(raw.Content.data(), raw.Content.size());
    if (!result) throw std::runtime_error(result.description());
    auto sheet = std::make_shared<MotionSheet>();
    for (auto& entry : document.document_element().children()) {
      if (entry.type() != pugi::node_element) continue;
      const std::string_view text = Strings::Trim(entry.text().get());
      if (const auto seconds = ParseNumber<float>(text)) sheet->Seconds.emplace(entry.name(), *seconds);
      else if (auto curve = Curve::Parse(text)) sheet->Curves.emplace(entry.name(), std::move(*curve));
      else Log::Error(raw.Name + ": " + entry.name() + " is neither a number nor a curve");
    }
    return sheet;
  }

  static const MotionSheet& Shared() {
    static const auto sheet = [] {
      Resources::Register<MotionSheet>("motion", {"xml"}, Load);
      const auto found = Resources::Get<MotionSheet>("motion");
      return found ? found : std::make_shared<MotionSheet>();
    }();
    return *sheet;
  }

  template <class T>
  static T Find(const std::unordered_map<std::string, T>& values, std::string_view name, T otherwise) {
    const auto found = values.find(std::string(name));
    if (found != values.end()) return found->second;
    Log::WriteThrottled(LogLevel::Error, "motion.xml has no value " + std::string(name));
    return otherwise;
  }
};

}  // namespace

Curve Curve::Named(std::string_view name) {
  return MotionSheet::Find(MotionSheet::Shared().Curves, name, Curve{{{0, 0, 1, 1}, {1, 1, 1, 1}}});
}

float NamedSeconds(std::string_view name) { return MotionSheet::Find(MotionSheet::Shared().Seconds, name, 0.f); }

}  // namespace Engine
