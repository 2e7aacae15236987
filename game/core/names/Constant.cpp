#include "game/core/names/Constant.h"

#include "engine/base/Format.h"
#include "game/core/services/Settings.h"

namespace Halvo {

std::string Constant::SERVICE_SCHEME() { return Settings::Text("serviceScheme"); }

bool IsInPalette(YRColor color) {
#define HALVO_COLOUR(tone, rgb) || color == YRColor::tone##rgb
  return false HALVO_PALETTE(HALVO_COLOUR);
#undef HALVO_COLOUR
}

std::string ToHexString(YRColor color) { return "#" + Format::X6(ToUInt(color)); }

}  // namespace Halvo
