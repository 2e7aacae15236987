#pragma once
#include <string_view>

namespace Engine {

/// For whoever sits at the console, whatever level the log has: where a stand-in has put something, or what it has left
/// out. Listeners of the log hear it as an information.
void LogAlways(std::string_view text);

}  // namespace Engine
