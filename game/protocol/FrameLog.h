#pragma once
#include <string>
#include <string_view>

namespace Halvo {

/// What the log may show of a frame's JSON: no credentials and no pictures. Request numbers may be grey.
/// Takes any text, and time in proportion to its length.
std::string LoggedCopy(std::string_view json, bool greyNumbers = false);

}  // namespace Halvo
