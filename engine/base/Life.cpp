#include "engine/base/Life.h"

#include <vector>

#include "engine/base/Log.h"

namespace Engine {

void Ongoing::End() {
  if (!_owner) return;
  const auto self = shared_from_this();  // the owner may hold the last handle
  std::exchange(_owner, nullptr)->_owned.erase(_place);
  OnEnd();
}

Owner::~Owner() {
  _gone = true;
  if (_life) *_life = {.over = true, .farewell = nullptr};
  EndAll();
}

void Owner::Leave(std::shared_ptr<const Farewell> farewell) {
  _gone = true;
  GetLife()->over = true;
  _life->farewell = std::move(farewell);
}

const std::shared_ptr<Life>& Owner::GetLife() const {
  if (!_life) _life = std::make_shared<Life>(Life{_gone, nullptr});
  return _life;
}

void Owner::EndAll() {
  const std::vector<std::shared_ptr<Ongoing>> newestFirst(_owned.rbegin(), _owned.rend());
  for (auto& one : newestFirst) one->End();
}

Subscription Owner::Own(std::shared_ptr<Ongoing> what) {
  if (Gone()) {
    what->OnEnd();
  } else {
    what->_owner = this;
    what->_place = _owned.insert(_owned.end(), what);
  }
  return Subscription(std::move(what));
}

void LogError(std::exception_ptr error, const Owner* owner) {
  Log::Unhandled(error, owner ? owner->Title() : std::string());
}

}  // namespace Engine
