#include "game/core/services/PlayerReason.h"

#include <algorithm>

#include "game/core/services/ErrorMessages.h"

namespace Halvo {

std::string MessageOf(const std::exception_ptr& error) {
  try {
    std::rethrow_exception(error);
  } catch (const std::exception& e) {
    return e.what();
  }
}

std::string ReasonForPlayers(const std::string& reason, std::string otherwise) {
  for (auto& [key, message] : ErrorMessages::All()) {
    if (key == reason) return std::string(message);
  }
  const bool isJapanese = std::ranges::any_of(reason, [](char byte) { return (byte & 0x80) != 0; });
  return isJapanese ? reason : otherwise;
}

}  // namespace Halvo
