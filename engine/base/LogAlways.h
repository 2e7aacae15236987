#pragma once
#include <string_view>

namespace Engine {

/// Logs a text whatever the log level is. For messages to whoever runs the program, such as where a simulated phone
/// service has saved a file. Log handlers receive it as Info.
void LogAlways(std::string_view text);

}  // namespace Engine
