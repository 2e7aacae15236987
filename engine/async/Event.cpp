#include "engine/async/Event.h"

namespace Engine {

Subscription ListenerList::Add(Owner& owner, std::shared_ptr<Cancellable> listener) {
  if (!_telling && _all.size() == _all.capacity()) Forget();  // instead of growing the array
  _all.push_back(std::move(listener));
  return owner.Own(_all.back());
}

void ListenerList::EndAll() {
  for (size_t i = 0; i < _all.size(); ++i) {
    const auto listener = _all[i];
    listener->End();
  }
  if (!_telling) _all.clear();
}

void ListenerList::Forget() {
  std::erase_if(_all, [](auto& listener) { return !listener->Active(); });
}

}  // namespace Engine
