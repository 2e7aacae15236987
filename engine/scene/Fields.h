#pragma once
// Reads the fields of components from layouts.
#include "engine/base/Format.h"
#include "engine/base/Strings.h"
#include "engine/data/Curve.h"
#include "engine/data/Resources.h"
#include "engine/scene/Node.h"

namespace Engine {

/// XML element of a layout file. Its texts are valid as long as the LayoutFile exists.
struct LayoutElement {
  std::string_view Name, Text;
  std::vector<std::pair<std::string_view, std::string_view>> Attributes;
  std::vector<LayoutElement> Children;
  int Line = 0;

  const std::string_view* Attribute(std::string_view name) const;
  const LayoutElement* Child(std::string_view name) const;
};

/// Thrown when a value doesn't fit its field.
struct FieldError : std::runtime_error {
  using runtime_error::runtime_error;
};

/// Resolves node references in a layout.
class LayoutScope {
 public:
  virtual ~LayoutScope() = default;
  /// Finds a node by "#id", or one below it by "#id/path". Throws a FieldError if there is none.
  virtual Node& Find(std::string_view reference) const = 0;
};

/// Value of a field in a layout: the text of an attribute, or an element for values with several parts.
struct FieldValue {
  std::string_view Text;
  const LayoutElement* Element;  // null for an attribute
  const LayoutScope& Scope;
};

// ---- Reading. To support another type, overload ReadField() for it.

void ReadField(const FieldValue& from, bool& to);
void ReadField(const FieldValue& from, std::string& to);
void ReadField(const FieldValue& from, Vec2& to);     // x,y
void ReadField(const FieldValue& from, Vec3& to);     // x,y,z
void ReadField(const FieldValue& from, Box& to);      // x,y,w,h
void ReadField(const FieldValue& from, Margins& to);  // top,right,bottom,left or one number for all
void ReadField(const FieldValue& from, Colour& to);   // #RRGGBB or #RRGGBBAA
void ReadField(const FieldValue& from, Curve& to);    // keys separated by spaces: time,value or time,value,in,out
[[noreturn]] void ThrowFieldError(const FieldValue& from, std::string_view wanted);
std::vector<float> ReadNumbers(const FieldValue& from, size_t least, size_t most);

template <class T>
requires std::is_arithmetic_v<T>
void ReadField(const FieldValue& from, T& to) {
  const auto number = ParseNumber<T>(from.Text);
  if (!number) ThrowFieldError(from, std::integral<T> ? "a whole number in range" : "a number");
  to = *number;
}

template <class T>
requires std::is_enum_v<T>
void ReadField(const FieldValue& from, T& to) {
  if constexpr (NamedEnum<T>) {
    constexpr auto NAMES = EnumNames(T());
    const auto name = std::ranges::find(NAMES, from.Text);
    if (name == NAMES.end()) ThrowFieldError(from, "a name of the enum");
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
  else ThrowFieldError(from, "a node with a component of the right type");
}

/// Reads the path of an asset. A damaged asset becomes null without an error, so that the rest of the layout still
/// works.
template <class T> void ReadField(const FieldValue& from, std::shared_ptr<T>& to) {
  using Type = std::remove_const_t<T>;
  to = Resources::Get<Type>(from.Text);
  if (!to && !Resources::Damaged<Type>(from.Text))
    ThrowFieldError(from, "the path of an existing asset of the right type");
}

template <Described T> void ReadField(const FieldValue& from, T& to);
template <class T> void ReadField(const FieldValue& from, std::optional<T>& to);
template <class T> void ReadField(const FieldValue& from, OrderedMap<T>& to);

/// Returns the <item> elements in an element. Throws a FieldError if there are other elements.
const std::vector<LayoutElement>& ItemsOf(const LayoutElement& element);

/// Reads values separated by spaces, or one <item> for each.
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

/// Reads one <item key="..."> for each entry.
template <class T> void ReadField(const FieldValue& from, OrderedMap<T>& to) {
  if (!from.Element) ThrowFieldError(from, "items with keys");
  to.clear();
  for (auto& item : ItemsOf(*from.Element)) {
    const std::string_view* const key = item.Attribute("key");
    if (!key) ThrowFieldError(from, "a key for each item");
    ReadField({item.Text, &item, from.Scope}, to[*key]);
  }
}

// Kind of a field that refers to a node or an asset. Layouts must set such a field unless it is Optional.
enum class Reference { None, Node, Asset };
template <class F> inline constexpr Reference REFERENCE = Reference::None;
template <class T> inline constexpr Reference REFERENCE<WeakRef<T>> = Reference::Node;
template <class T> inline constexpr Reference REFERENCE<std::shared_ptr<T>> = Reference::Asset;

/// Passed to Describe() to read the fields of one object from its element.
class FieldReader {
 public:
  /// `complete`: whether missing references are errors. False if the element changes only some fields of a template's
  /// component.
  FieldReader(const LayoutElement& element, const LayoutScope& scope, bool complete)
      : _element(element), _scope(scope), _complete(complete) {}

  template <class F, class... Options> void operator()(std::string_view name, F& field, Options...) {
    Read(name, sizeof...(Options) == 0 ? REFERENCE<F> : Reference::None, &field,
         [](const FieldValue& from, void* to) { ReadField(from, *static_cast<F*>(to)); });
  }

  /// Adds an error for each attribute and child that matches no field, except the attribute "key". Only for records: a
  /// layout's loader does this for components.
  void ReportUnknown();

  std::vector<std::string> Errors;
  std::vector<std::string_view> ReadNames;  // attributes and children that were read

 private:
  /// Part of operator() that doesn't depend on the type. If the element doesn't set a required node reference, the node
  /// whose id is the field's name is used.
  void Read(std::string_view name, Reference needed, void* field, void (*read)(const FieldValue& from, void* field));

  const LayoutElement& _element;
  const LayoutScope& _scope;
  bool _complete;
};

template <Described T> void ReadField(const FieldValue& from, T& to) {
  if (!from.Element) ThrowFieldError(from, "an element with its fields");
  FieldReader reader(*from.Element, from.Scope, true);
  to.Describe(reader);
  reader.ReportUnknown();
  if (!reader.Errors.empty()) throw FieldError(Strings::Join(reader.Errors, "; "));
}

}  // namespace Engine
