#include "engine/base/Life.h"

#include <vector>

#include "engine/base/Log.h"

namespace Engine {

void Ongoing::End() {
  if (!_owner) return;
  const auto self = std::move(_self);  // perhaps the last handle
  (_newer ? _newer->_older : _owner->_newest) = _older;
  if (_older) _older->_newer = _newer;
  _owner = nullptr;
  OnEnd();
}

Owner::~Owner() {
  Leave();
  EndAll();
}

void Owner::Leave(const Farewell& farewell) {
  _end = &farewell;
  if (_life) _life->end = _end;
}

const std::shared_ptr<Life>& Owner::GetLife() const {
  if (!_life) _life = std::make_shared<Life>(Life{_end});
  return _life;
}

void Owner::EndAll() {
  std::vector<std::shared_ptr<Ongoing>> newestFirst;
  for (Ongoing* one = _newest; one; one = one->_older) newestFirst.push_back(one->_self);
  for (auto& one : newestFirst) one->End();
}

Subscription Owner::Own(std::shared_ptr<Ongoing> what) {
  if (Gone()) {
    what->OnEnd();
  } else {
    what->_owner = this;
    what->_self = what;
    what->_newer = nullptr;
    what->_older = _newest;
    if (_newest) _newest->_newer = what.get();
    _newest = what.get();
  }
  return Subscription(std::move(what));
}

void GoneError::Throw() { throw GoneError("used after it was destroyed"); }

void LogError(std::exception_ptr error, const Owner* owner) {
  Log::Unhandled(error, owner ? owner->Title() : std::string());
}

}  // namespace Engine
