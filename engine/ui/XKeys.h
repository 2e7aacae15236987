#pragma once
#include <string>

struct SDL_SysWMmsg;

namespace Engine {

/// Returns the character that an X11 key event types by the keyboard layout, without an input method. Empty for other
/// messages.
std::string TextFromX11Key(const SDL_SysWMmsg& message);

}  // namespace Engine
