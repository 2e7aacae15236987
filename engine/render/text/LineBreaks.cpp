#include "engine/render/text/LineBreaks.h"

namespace Engine {

bool IsSpace(char32_t c) { return c == ' ' || c == 0x3000 || (c >= 0x2000 && c <= 0x200B && c != 0x2007); }

}  // namespace Engine
