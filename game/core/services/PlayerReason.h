#pragma once
#include <exception>
#include <string>

namespace Halvo {

std::string MessageOf(const std::exception_ptr& error);

/// Returns why something has failed, for players. `reason` is a key of ErrorMessages or already such a text. Returns
/// `otherwise` if it is neither, since then it is meant for developers.
std::string ReasonForPlayers(const std::string& reason, std::string otherwise);

}  // namespace Halvo
