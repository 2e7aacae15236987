#include "engine/ui/XKeys.h"

#include <SDL2/SDL_syswm.h>
#ifdef SDL_VIDEO_DRIVER_X11
#include <X11/Xutil.h>
#endif

namespace Engine {

std::string TextFromX11Key(const SDL_SysWMmsg& message) {
#ifdef SDL_VIDEO_DRIVER_X11
  if (message.subsystem != SDL_SYSWM_X11 || message.msg.x11.event.type != KeyPress) return {};
  XKeyEvent key = message.msg.x11.event.xkey;
  if (key.state & (ControlMask | Mod1Mask | Mod4Mask)) return {};  // a shortcut
  char latin[8];
  KeySym symbol;
  const int count = XLookupString(&key, latin, sizeof latin, &symbol, nullptr);
  std::string typed;
  for (const char letter : std::string_view(latin, size_t(count))) {
    const auto code = static_cast<unsigned char>(letter);
    if (code < ' ' || (code >= 0x7F && code < 0xA0)) continue;  // control characters such as Enter
    if (code >= 0x80) typed += char(0xC0 | code >> 6);
    typed += char(code < 0x80 ? code : 0x80 | (code & 0x3F));
  }
  return typed;
#else
  (void)message;
  return {};
#endif
}

}  // namespace Engine
