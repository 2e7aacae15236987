#pragma once

namespace Engine {

/// Returns whether this is a space at which lines may break. At the end of a line it doesn't count for the line's
/// width.
bool IsSpace(char32_t character);

}  // namespace Engine
