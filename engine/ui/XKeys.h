#pragma once
#include <string>

struct SDL_SysWMmsg;

namespace Engine {

/// What a key of X's keyboard types, without any input method: its layout's character. Nothing for all other messages.
std::string TextFromX11Key(const SDL_SysWMmsg& message);

}  // namespace Engine
