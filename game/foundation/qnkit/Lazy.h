#pragma once
#include <functional>
#include <optional>

namespace QNKit {

/// Value that is created when first read, and again whenever `requestRecreate` returns true for it.
template <class T> class Lazy {
 public:
  explicit Lazy(std::function<T()> createFunc, std::function<bool(const T&)> requestRecreate = {})
      : _createFunc(std::move(createFunc)), _requestRecreate(std::move(requestRecreate)) {}

  T Value() {
    if (_value && _requestRecreate && _requestRecreate(*_value)) _value.reset();
    if (!_value && _createFunc) _value = _createFunc();
    return _value.value_or(T());
  }
  bool IsValueCreated() const { return _value.has_value(); }
  /// Removes the value and the functions; Value() then returns T().
  void DestroyAll() { *this = Lazy({}); }

 private:
  std::optional<T> _value;
  std::function<T()> _createFunc;
  std::function<bool(const T&)> _requestRecreate;
};

}  // namespace QNKit
