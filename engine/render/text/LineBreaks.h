#pragma once

namespace Engine {

/// Spaces stay at the end of a line and do not count there.
bool IsSpace(char32_t character);

}  // namespace Engine
