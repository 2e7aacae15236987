#pragma once
#include "game/core/names/PipeCommand.h"
#include "game/protocol/ServerRequestCommand.h"

namespace Halvo {

/// Handling of a push: the record that it contains, and the calls that pass it to the scenes.
struct PipeCommandList {
  std::shared_ptr<IResponse> (*ReadResponse)(const Json& push) = nullptr;
  std::vector<PipeCommand> List;

  template <class T> static PipeCommandList Of(std::vector<PipeCommand> list) {
    const auto read = [](const Json& push) -> std::shared_ptr<IResponse> {
      auto data = std::make_shared<T>();
      JsonUtility::Parse(push, *data);
      return data;
    };
    return {read, std::move(list)};
  }
};

}  // namespace Halvo
