#include "engine/scene/Fields.h"

#include <charconv>

namespace Engine {

const std::string_view* LayoutElement::Attribute(std::string_view name) const {
  const auto place = std::ranges::find(Attributes, name, &std::pair<std::string_view, std::string_view>::first);
  return place == Attributes.end() ? nullptr : &place->second;
}

const LayoutElement* LayoutElement::Child(std::string_view name) const {
  const auto place = std::ranges::find(Children, name, &LayoutElement::Name);
  return place == Children.end() ? nullptr : &*place;
}

void RefuseField(const FieldValue& from, std::string_view wanted) {
  throw FieldError("expected " + std::string(wanted) + ", got \"" + Strings::OneLine(from.Text) + "\"");
}

std::vector<float> ReadNumbers(const FieldValue& from, size_t least, size_t most) {
  std::vector<float> numbers;
  for (const std::string_view piece : Strings::Split(from.Text, ',')) {
    const auto number = ParseNumber<float>(Strings::Trim(piece));
    if (!number) RefuseField(from, "numbers with commas");
    numbers.push_back(*number);
  }
  if (numbers.size() < least || numbers.size() > most) RefuseField(from, std::to_string(least) + " numbers");
  return numbers;
}

void ReadField(const FieldValue& from, bool& to) {
  if (from.Text != "true" && from.Text != "false") RefuseField(from, "true or false");
  to = from.Text == "true";
}

void ReadField(const FieldValue& from, std::string& to) { to = from.Text; }

void ReadField(const FieldValue& from, Vec2& to) {
  const auto n = ReadNumbers(from, 2, 2);
  to = {n[0], n[1]};
}

void ReadField(const FieldValue& from, Vec3& to) {
  const auto n = ReadNumbers(from, 2, 3);
  to = {n[0], n[1], n.size() > 2 ? n[2] : 0};
}

void ReadField(const FieldValue& from, Box& to) {
  const auto n = ReadNumbers(from, 4, 4);
  to = {n[0], n[1], n[2], n[3]};
}

void ReadField(const FieldValue& from, Margins& to) {
  const auto n = ReadNumbers(from, 1, 4);
  if (n.size() == 1) to = {n[0], n[0], n[0], n[0]};
  else if (n.size() == 4) to = {n[0], n[1], n[2], n[3]};
  else RefuseField(from, "one number or four");
}

void ReadField(const FieldValue& from, Curve& to) {
  auto curve = Curve::Parse(from.Text);
  if (!curve) RefuseField(from, "the keys of a curve");
  to = std::move(*curve);
}

void ReadField(const FieldValue& from, Colour& to) {
  const std::string_view text = from.Text;
  uint32_t value = 0;
  const bool fits = (text.size() == 7 || text.size() == 9) && text[0] == '#' &&
                    std::from_chars(text.data() + 1, text.data() + text.size(), value, 16).ptr == text.end();
  if (!fits) RefuseField(from, "#RRGGBB or #RRGGBBAA");
  to = text.size() == 7 ? Colour::Rgb(value) : Colour::Rgb(value >> 8, float(value & 255) / 255);
}

}  // namespace Engine
