#include "engine/base/Ownership.h"

#include <vector>

#include "engine/base/Log.h"

namespace Engine {

void Cancellable::End() {
  if (!_owner) return;
  const auto self = std::move(_self);  // may be the last reference to this object
  (_newer ? _newer->_older : _owner->_newest) = _older;
  if (_older) _older->_newer = _newer;
  _owner = nullptr;
  OnEnd();
}

Owner::~Owner() {
  MarkDestroyed();
  CancelOwned();
}

void Owner::MarkDestroyed(const TeardownScope& scope) {
  _scope = &scope;
  if (_controlBlock) _controlBlock->scope = _scope;
}

const std::shared_ptr<ControlBlock>& Owner::GetControlBlock() const {
  if (!_controlBlock) _controlBlock = std::make_shared<ControlBlock>(ControlBlock{_scope});
  return _controlBlock;
}

void Owner::CancelOwned() {
  std::vector<std::shared_ptr<Cancellable>> newestFirst;
  for (Cancellable* one = _newest; one; one = one->_older) newestFirst.push_back(one->_self);
  for (auto& one : newestFirst) one->End();
}

Subscription Owner::Own(std::shared_ptr<Cancellable> what) {
  if (IsDestroyed()) {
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

void DestroyedError::Throw() { throw DestroyedError("used after destruction"); }

void LogError(std::exception_ptr error, const Owner* owner) {
  Log::Unhandled(error, owner ? owner->DebugName() : std::string());
}

}  // namespace Engine
