#pragma once
// Calls methods by name, with arguments of any type.
#include <any>
#include <array>
#include <cmath>
#include <string>
#include <string_view>
#include <unordered_map>
#include <variant>
#include <vector>

#include "engine/async/Task.h"
#include "engine/base/Geometry.h"
#include "engine/base/Values.h"

namespace Engine {

struct CallError : std::runtime_error {
  using runtime_error::runtime_error;
};

template <class T> struct Conversion;

/// Argument or result of a call by name: null, a number, text, vector, record, object, callback, list, map or any other
/// value.
class CallValue {
 public:
  using List = std::vector<CallValue>;
  using Map = OrderedMap<CallValue>;
  struct Function {
    size_t takes;  // number of arguments
    Callback<void(const List&)> call;
  };
  using Held =
      std::variant<std::monostate, bool, int64_t, double, std::string, Vec2, Vec3, std::shared_ptr<Record>,
                   WeakRef<Owner>, Function, std::shared_ptr<const List>, std::shared_ptr<const Map>, std::any>;

  CallValue() = default;
  CallValue(std::nullptr_t) {}
  template <class T> CallValue(T value) : _held(Conversion<T>::In(std::move(value))) {}

  bool IsNull() const { return _held.index() == 0; }
  /// Returns the value as text for the log, or only its type.
  std::string Text() const;
  /// Converts the value to a T. Throws a CallError if that is impossible.
  template <class T> T As() const { return Conversion<T>::Out(*this); }
  /// Like As(), but returns `other` if the value is null or has an unsuitable type.
  template <class T> T Or(T other) const {
    try {
      return IsNull() ? other : As<T>();
    } catch (const CallError&) {
      return other;
    }
  }

  template <class T> const T* GetIf() const { return std::get_if<T>(&_held); }
  [[noreturn]] void ThrowTypeError(const std::string& wanted) const;

 private:
  Held _held;
};

// ---- Conversions of each type to a CallValue and back

// Types without a specialisation below are stored as std::any and can be read only as exactly the same type.
template <class T> struct Conversion {
  static CallValue::Held In(T value) { return std::any(std::move(value)); }
  static T Out(const CallValue& from) {
    if constexpr (std::convertible_to<std::nullptr_t, T>) {
      if (from.IsNull()) return nullptr;
    }
    auto* any = from.GetIf<std::any>();
    if (auto* value = any ? std::any_cast<T>(any) : nullptr) return *value;
    from.ThrowTypeError("another type");
  }
};

template <> struct Conversion<CallValue> {
  static CallValue Out(const CallValue& from) { return from; }
};

template <> struct Conversion<bool> {
  static CallValue::Held In(bool value) { return value; }
  static bool Out(const CallValue& from) {
    if (auto* value = from.GetIf<bool>()) return *value;
    from.ThrowTypeError("bool");
  }
};

template <class T>
requires(std::integral<T> || std::is_enum_v<T>)
struct Conversion<T> {
  using Number = typename std::conditional_t<std::is_enum_v<T>, std::underlying_type<T>, std::type_identity<T>>::type;
  static CallValue::Held In(T value) { return static_cast<int64_t>(value); }
  static T Out(const CallValue& from) {
    auto* whole = from.GetIf<int64_t>();
    auto* real = from.GetIf<double>();
    if (!whole && (!real || *real != std::floor(*real) || std::abs(*real) > 1e15)) from.ThrowTypeError("integer");
    const int64_t value = whole ? *whole : static_cast<int64_t>(*real);
    if (!std::in_range<Number>(value)) from.ThrowTypeError("a smaller integer");
    return static_cast<T>(value);
  }
};

template <std::floating_point T> struct Conversion<T> {
  static CallValue::Held In(T value) { return static_cast<double>(value); }
  static T Out(const CallValue& from) {
    if (auto* value = from.GetIf<double>()) return static_cast<T>(*value);
    if (auto* value = from.GetIf<int64_t>()) return static_cast<T>(*value);
    from.ThrowTypeError("number");
  }
};

template <> struct Conversion<std::string> {
  static CallValue::Held In(std::string value) { return value; }
  static std::string Out(const CallValue& from) {
    if (from.IsNull()) return {};
    if (auto* value = from.GetIf<std::string>()) return *value;
    from.ThrowTypeError("text");
  }
};
template <std::convertible_to<std::string_view> T> struct Conversion<T> {  // for string literals
  static CallValue::Held In(T value) { return std::string(std::string_view(value)); }
};

template <> struct Conversion<Vec2> {
  static CallValue::Held In(Vec2 value) { return value; }
  static Vec2 Out(const CallValue& from) {
    if (auto* value = from.GetIf<Vec2>()) return *value;
    if (auto* value = from.GetIf<Vec3>()) return {value->x, value->y};
    from.ThrowTypeError("vector");
  }
};
template <> struct Conversion<Vec3> {
  static CallValue::Held In(Vec3 value) { return value; }
  static Vec3 Out(const CallValue& from) {
    if (auto* value = from.GetIf<Vec3>()) return *value;
    if (auto* value = from.GetIf<Vec2>()) return {value->x, value->y, 0};
    from.ThrowTypeError("vector");
  }
};

template <class T> struct Conversion<std::optional<T>> {
  static CallValue::Held In(std::optional<T> value) {
    if (!value) return {};
    return Conversion<T>::In(std::move(*value));
  }
  static std::optional<T> Out(const CallValue& from) {
    if (from.IsNull()) return {};
    return from.As<T>();
  }
};

template <std::derived_from<Record> T> struct Conversion<std::shared_ptr<T>> {
  static CallValue::Held In(std::shared_ptr<T> value) {
    if (!value) return {};
    return std::shared_ptr<Record>(std::move(value));
  }
  static std::shared_ptr<T> Out(const CallValue& from) {
    if (from.IsNull()) return {};
    auto* record = from.GetIf<std::shared_ptr<Record>>();
    if (auto value = record ? std::dynamic_pointer_cast<T>(*record) : nullptr) return value;
    from.ThrowTypeError("another record");
  }
};

template <class T> struct Conversion<WeakRef<T>> {
  static CallValue::Held In(WeakRef<T> value) { return WeakRef<Owner>(dynamic_cast<Owner*>(value.Get())); }
  static WeakRef<T> Out(const CallValue& from) {
    if (from.IsNull()) return {};
    auto* value = from.GetIf<WeakRef<Owner>>();
    if (!value) from.ThrowTypeError("object");
    T* const target = dynamic_cast<T*>(value->Get());
    if (*value && !target) from.ThrowTypeError("another object");
    return target;
  }
};
template <class T>
requires std::is_polymorphic_v<T>
struct Conversion<T*> {  // converts only to CallValue; to convert back, use WeakRef<T>
  static CallValue::Held In(T* value) { return Conversion<WeakRef<T>>::In(value); }
};

template <class T> struct Conversion<std::vector<T>> {
  static CallValue::Held In(std::vector<T> values) {
    CallValue::List list;
    list.reserve(values.size());
    for (auto&& value : values) list.emplace_back(T(std::move(value)));
    return std::make_shared<const CallValue::List>(std::move(list));
  }
  static std::vector<T> Out(const CallValue& from) {
    if (from.IsNull()) return {};
    auto* list = from.GetIf<std::shared_ptr<const CallValue::List>>();
    if (!list) from.ThrowTypeError("list");
    std::vector<T> values;
    for (auto& value : **list) values.push_back(value.template As<T>());
    return values;
  }
};

template <class T> struct Conversion<OrderedMap<T>> {
  static CallValue::Held In(OrderedMap<T> values) {
    auto map = std::make_shared<CallValue::Map>();
    for (auto& [key, value] : values) (*map)[key] = value;
    return std::shared_ptr<const CallValue::Map>(std::move(map));
  }
  static OrderedMap<T> Out(const CallValue& from) {
    if (from.IsNull()) return {};
    auto* map = from.GetIf<std::shared_ptr<const CallValue::Map>>();
    if (!map) from.ThrowTypeError("map");
    OrderedMap<T> values;
    for (auto& [key, value] : **map) values[key] = value.template As<T>();
    return values;
  }
};

template <class... A> struct Conversion<Callback<void(A...)>> {
  static CallValue::Held In(Callback<void(A...)> call) {
    if (!call) return {};
    return CallValue::Function{
        sizeof...(A), [call](const CallValue::List& with) { Run(call, with, std::index_sequence_for<A...>()); }};
  }
  static Callback<void(A...)> Out(const CallValue& from) {
    if (from.IsNull()) return {};
    auto* function = from.GetIf<CallValue::Function>();
    if (!function) from.ThrowTypeError("callback");
    if (function->takes > 0 && function->takes != sizeof...(A))
      from.ThrowTypeError("a callback with another number of arguments");
    return [call = function->call](A... with) { call({CallValue(std::decay_t<A>(with))...}); };
  }

 private:
  template <size_t... I>
  static void Run(const Callback<void(A...)>& call, const CallValue::List& with, std::index_sequence<I...>) {
    call(with[I].template As<std::decay_t<A>>()...);
  }
};

/// Methods of one object that can be called by name. A name can have overloads with different numbers of arguments.
class MethodTable {
 public:
  /// All overloads of one name.
  class Method {
   public:
    /// Throws a CallError if no overload takes these arguments.
    CallValue operator()(const std::vector<CallValue>& with) const {
      for (auto& form : _forms) {
        if (form.takes == with.size()) return form.call(with);
      }
      throw CallError(std::string(_name) + " does not take " + std::to_string(with.size()) + " arguments");
    }

   private:
    friend class MethodTable;
    struct Form {
      size_t takes;
      std::function<CallValue(const std::vector<CallValue>&)> call;
    };
    std::string_view _name;
    std::vector<Form> _forms;
  };

  explicit MethodTable(Owner& owner) : _owner(owner) {}

  /// Adds a method of the object itself or of one of its parts.
  template <class C, class B, class R, class... A>
  requires std::derived_from<C, B>
  void Add(std::string_view name, C& on, R (B::*method)(A...)) {
    Add(name, [&on, method](A... with) -> R { return (on.*method)(std::forward<A>(with)...); });
  }
  template <class C, class B, class R, class... A>
  requires std::derived_from<C, B>
  void Add(std::string_view name, C& on, R (B::*method)(A...) const) {
    Add(name, [&on, method](A... with) -> R { return (on.*method)(std::forward<A>(with)...); });
  }
  /// Adds a lambda. Use one for each overload.
  template <class F> void Add(std::string_view name, F call) {
    AddForm(name, std::move(call), static_cast<decltype(std::function(call))*>(nullptr));
  }

  /// Returns null if there is no such method.
  const Method* Find(std::string_view name) const {
    const auto found = _table.find(name);
    return found == _table.end() ? nullptr : &found->second;
  }

 private:
  struct Hash : std::hash<std::string_view> {
    using is_transparent = void;
  };

  template <class F, class R, class... A> void AddForm(std::string_view name, F call, std::function<R(A...)>*) {
    static_assert(!std::same_as<R, Task<>> || !(std::is_reference_v<A> || ...),
                  "tasks can't take references, which may be invalid when they continue");
    Put(name, {sizeof...(A), [&owner = _owner, call = std::move(call)](const std::vector<CallValue>& with) {
                 return Run<R, A...>(owner, call, with, std::index_sequence_for<A...>());
               }});
  }
  void Put(std::string_view name, Method::Form form);

  template <class R, class... A, class F, size_t... I>
  static CallValue Run(Owner& owner, const F& call, const std::vector<CallValue>& with, std::index_sequence<I...>) {
    const auto run = [&] { return call(Get<std::decay_t<A>>(with, I)...); };
    if constexpr (std::same_as<R, Task<>>) return Start(owner, run()), CallValue();
    else if constexpr (std::is_void_v<R>) return run(), CallValue();
    else return CallValue(std::decay_t<R>(run()));
  }

  template <class T> static T Get(const std::vector<CallValue>& with, size_t i) {
    try {
      return with[i].As<T>();
    } catch (const CallError& e) {
      throw CallError("argument " + std::to_string(i + 1) + ": " + e.what());
    }
  }

  Owner& _owner;
  std::unordered_map<std::string, Method, Hash, std::equal_to<>> _table;
};

}  // namespace Engine
