#pragma once
#include <utility>

namespace QNB {

/// Calls a callback of any kind if there is one.
struct ActionUtility {
  template <class F, class... A> static void SafeInvoke(const F& callback, A&&... values) {
    if (callback) callback(std::forward<A>(values)...);
  }
};

}  // namespace QNB
