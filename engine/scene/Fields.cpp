#include "engine/scene/Fields.h"

namespace Engine {

const std::string_view* LayoutElement::Attribute(std::string_view name) const {
  const auto place = std::ranges::find(Attributes, name, &std::pair<std::string_view, std::string_view>::first);
  return place == Attributes.end() ? nullptr : &place->second;
}

const LayoutElement* LayoutElement::Child(std::string_view name) const {
  const auto place = std::ranges::find(Children, name, &LayoutElement::Name);
  return place == Children.end() ? nullptr : &*place;
}

void ThrowFieldError(const FieldValue& from, std::string_view expected) {
  throw FieldError("expected " + std::string(expected) + ", got \"" + Strings::OneLine(from.Text) + "\"");
}

std::vector<float> ReadNumbers(const FieldValue& from, size_t least, size_t most) {
  std::vector<float> numbers;
  for (const std::string_view piece : Strings::Split(from.Text, ',')) {
    const auto number = ParseNumber<float>(Strings::Trim(piece));
    if (!number) ThrowFieldError(from, "numbers separated by commas");
    numbers.push_back(*number);
  }
  if (numbers.size() < least || numbers.size() > most) ThrowFieldError(from, std::to_string(least) + " numbers");
  return numbers;
}

void ReadField(const FieldValue& from, bool& to) {
  if (from.Text != "true" && from.Text != "false") ThrowFieldError(from, "true or false");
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
  else ThrowFieldError(from, "one number or four");
}

void ReadField(const FieldValue& from, Curve& to) {
  auto curve = Curve::Parse(from.Text);
  if (!curve) ThrowFieldError(from, "the keys of a curve");
  to = std::move(*curve);
}

void ReadField(const FieldValue& from, Colour& to) {
  const auto colour = ParseColour(from.Text);
  if (!colour) ThrowFieldError(from, "#RRGGBB or #RRGGBBAA");
  to = *colour;
}

const std::vector<LayoutElement>& ItemsOf(const LayoutElement& element) {
  const auto other = std::ranges::find_if(element.Children, [](auto& child) { return child.Name != "item"; });
  if (other != element.Children.end()) throw FieldError("expected <item>, got <" + std::string(other->Name) + ">");
  return element.Children;
}

void FieldReader::Read(std::string_view name, Reference needed, void* field,
                       void (*read)(const FieldValue& from, void* field)) {
  const std::string_view* const text = _element.Attribute(name);
  const LayoutElement* const child = text ? nullptr : _element.Child(name);
  const bool isNamed = text || child;
  if (!isNamed && (needed == Reference::None || !_complete)) return;
  if (isNamed) ReadNames.push_back(name);
  try {
    if (isNamed) return read({text ? *text : child->Text, child, _scope}, field);
    if (needed == Reference::Node) return read({"#" + std::string(name), nullptr, _scope}, field);
    Errors.push_back(std::string(name) + " is missing");
  } catch (const FieldError& e) {
    Errors.push_back(std::string(name) + (isNamed ? std::string(": ") + e.what() : " is missing"));
  }
}

void FieldReader::ReportUnknown() {
  const auto check = [this](std::string_view name) {
    if (std::ranges::find(ReadNames, name) == ReadNames.end())
      Errors.push_back("there is no field " + std::string(name));
  };
  for (auto& [name, text] : _element.Attributes) {
    if (name != "key") check(name);
  }
  for (auto& child : _element.Children) check(child.Name);
}

}  // namespace Engine
