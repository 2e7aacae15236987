#pragma once
// How the fields of components are read from layouts.
#include "engine/base/Format.h"
#include "engine/base/Strings.h"
#include "engine/data/Curve.h"
#include "engine/data/Resources.h"
#include "engine/scene/Node.h"

namespace Engine {

/// An element of a layout file. Its texts live as long as the file.
struct LayoutElement {
  std::string_view Name, Text;
  std::vector<std::pair<std::string_view, std::string_view>> Attributes;
  std::vector<LayoutElement> Children;
  int Line = 0;

  const std::string_view* Attribute(std::string_view name) const;
  const LayoutElement* Child(std::string_view name) const;
};

/// The value does not fit the field.
struct FieldError : std::runtime_error {
  using runtime_error::runtime_error;
};

/// Where the ids of a layout lead.
class LayoutScope {
 public:
  virtual ~LayoutScope() = default;
  /// "#id", or "#id/path" for what lies inside. Throws a FieldError if there is none.
  virtual Node& Find(std::string_view reference) const = 0;
};

/// What a layout says of one field: an attribute's text, or an element where that is not enough.
struct FieldValue {
  std::string_view Text;
  const LayoutElement* Element;  // null for an attribute
  const LayoutScope& Scope;
};

// ---- reading. A type of another folder joins with a ReadField of its own.

void ReadField(const FieldValue& from, bool& to);
void ReadField(const FieldValue& from, std::string& to);
void ReadField(const FieldValue& from, Vec2& to);     // x,y
void ReadField(const FieldValue& from, Vec3& to);     // x,y,z
void ReadField(const FieldValue& from, Box& to);      // x,y,w,h
void ReadField(const FieldValue& from, Margins& to);  // top,right,bottom,left, or one for all
void ReadField(const FieldValue& from, Colour& to);   // #RRGGBB or #RRGGBBAA
void ReadField(const FieldValue& from, Curve& to);    // keys between blanks: time,value or time,value,in,out
[[noreturn]] void RefuseField(const FieldValue& from, std::string_view wanted);
std::vector<float> ReadNumbers(const FieldValue& from, size_t least, size_t most);

template <class T>
requires std::is_arithmetic_v<T>
void ReadField(const FieldValue& from, T& to) {
  const auto number = ParseNumber<T>(from.Text);
  if (!number) RefuseField(from, std::integral<T> ? "a whole number in range" : "a number");
  to = *number;
}

template <class T>
requires std::is_enum_v<T>
void ReadField(const FieldValue& from, T& to) {
  if constexpr (NamedEnum<T>) {
    constexpr auto NAMES = EnumNames(T());
    const auto name = std::ranges::find(NAMES, from.Text);
    if (name == NAMES.end()) RefuseField(from, "one of its names");
    to = T(name - NAMES.begin());
    return;
  }
  std::underlying_type_t<T> number;
  ReadField(from, number);
  to = T(number);
}

template <class T> void ReadField(const FieldValue& from, WeakRef<T>& to) {
  Node& node = from.Scope.Find(from.Text);
  if constexpr (std::same_as<T, Node>) to = node;
  else if (T* component = node.Get<T>()) to = component;
  else RefuseField(from, "a node with the right component");
}

/// Assets are written as their paths. A damaged one costs only itself.
template <class T> void ReadField(const FieldValue& from, std::shared_ptr<T>& to) {
  using Type = std::remove_const_t<T>;
  to = Resources::Get<Type>(from.Text);
  if (!to && !Resources::Damaged<Type>(from.Text)) RefuseField(from, "an asset of the right type that is there");
}

template <Described T> void ReadField(const FieldValue& from, T& to);
template <class T> void ReadField(const FieldValue& from, std::optional<T>& to);
template <class T> void ReadField(const FieldValue& from, OrderedMap<T>& to);

/// What stands in an element: <item> after <item>. Throws a FieldError if there is anything else.
const std::vector<LayoutElement>& ItemsOf(const LayoutElement& element);

/// Separated by blanks, or one <item> for each.
template <class T> void ReadField(const FieldValue& from, std::vector<T>& to) {
  to.clear();
  if (from.Element && from.Text.empty()) {
    for (auto& item : ItemsOf(*from.Element)) ReadField({item.Text, &item, from.Scope}, to.emplace_back());
  } else {
    for (const std::string_view word : Strings::Words(from.Text)) {
      T value{};
      ReadField({word, nullptr, from.Scope}, value);
      to.push_back(std::move(value));
    }
  }
}

template <class T> void ReadField(const FieldValue& from, std::optional<T>& to) { ReadField(from, to.emplace()); }

/// One <item key="..."> for each.
template <class T> void ReadField(const FieldValue& from, OrderedMap<T>& to) {
  if (!from.Element) RefuseField(from, "items with keys");
  to.clear();
  for (auto& item : ItemsOf(*from.Element)) {
    const std::string_view* const key = item.Attribute("key");
    if (!key) RefuseField(from, "a key for each item");
    ReadField({item.Text, &item, from.Scope}, to[*key]);
  }
}

// Nothing stands in for a reference that a layout leaves out.
enum class Reference { None, Node, Asset };
template <class F> inline constexpr Reference REFERENCE = Reference::None;
template <class T> inline constexpr Reference REFERENCE<WeakRef<T>> = Reference::Node;
template <class T> inline constexpr Reference REFERENCE<std::shared_ptr<T>> = Reference::Asset;

/// Goes through the described fields of one object and sets what its element names.
class FieldReader {
 public:
  /// An incomplete one changes some fields of what is complete already.
  FieldReader(const LayoutElement& element, const LayoutScope& scope, bool complete)
      : _element(element), _scope(scope), _complete(complete) {}

  template <class F, class... Options> void operator()(std::string_view name, F& field, Options...) {
    Read(name, sizeof...(Options) == 0 ? REFERENCE<F> : Reference::None, &field,
         [](const FieldValue& from, void* to) { ReadField(from, *static_cast<F*>(to)); });
  }

  /// For a record, which has its element alone. In a map that also has the key.
  void RefuseUnknown();

  std::vector<std::string> Faults;
  std::vector<std::string_view> Known;  // the attributes and children that were fields

 private:
  /// What is the same for all types. A node that is not named has the id of the field.
  void Read(std::string_view name, Reference needed, void* field, void (*read)(const FieldValue& from, void* field));

  const LayoutElement& _element;
  const LayoutScope& _scope;
  bool _complete;
};

template <Described T> void ReadField(const FieldValue& from, T& to) {
  if (!from.Element) RefuseField(from, "an element with its fields");
  FieldReader reader(*from.Element, from.Scope, true);
  to.Describe(reader);
  reader.RefuseUnknown();
  if (!reader.Faults.empty()) throw FieldError(Strings::Join(reader.Faults, "; "));
}

}  // namespace Engine
