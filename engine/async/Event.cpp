#include "engine/async/Event.h"

namespace Engine {

Subscription ListenerList::Add(Owner& owner, std::shared_ptr<Cancellable> listener) {
  if (!_notifying && _entries.size() == _entries.capacity()) RemoveCancelled();  // frees entries before the array grows
  _entries.push_back(std::move(listener));
  return owner.Own(_entries.back());
}

void ListenerList::CancelAll() {
  for (size_t i = 0; i < _entries.size(); ++i) {
    const auto listener = _entries[i];
    listener->End();
  }
  if (!_notifying) _entries.clear();
}

void ListenerList::RemoveCancelled() {
  std::erase_if(_entries, [](auto& listener) { return !listener->Active(); });
}

}  // namespace Engine
