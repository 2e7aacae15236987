#include "engine/base/Life.h"

#include <cstdio>
#include <vector>

namespace Engine {

void Ongoing::End() {
  if (!_owner) return;
  const auto self = shared_from_this();  // the owner may hold the last handle
  std::exchange(_owner, nullptr)->_owned.erase(_place);
  OnEnd();
}

Owner::~Owner() {
  Leave(nullptr);
  EndAll();
}

void Owner::Leave(std::shared_ptr<const Farewell> farewell) {
  _life->over = true;
  _life->farewell = std::move(farewell);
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

void LogError(std::exception_ptr error) {
  try {
    std::rethrow_exception(error);
  } catch (const CancelledError&) {
  } catch (const std::exception& e) {
    std::fprintf(stderr, "[error] %s\n", e.what());
  } catch (...) {
    std::fprintf(stderr, "[error] unknown\n");
  }
}

}  // namespace Engine
