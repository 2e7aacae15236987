#include "sandbox/Pictures.h"

#include "engine/base/Files.h"
#include "engine/data/Pixels.h"

namespace Sandbox {

void SavePicture(const Game& game, std::string_view player, const std::string& folder,
                 const std::optional<Base64Image>& image) {
  constexpr uint64_t MAX_PIXELS = 2048 * 2048;  // other clients must decode the picture
  if (!image) return;
  if (Engine::Pixels::PngPixelCount(image->Png) > MAX_PIXELS || !Engine::Picture::FromPng(image->Png)) {
    throw Refused("badRequest");
  }
  const std::string code(player);
  const bool isPlain =
      code.size() >= 4 && std::ranges::all_of(code, [](unsigned char sign) { return std::isalnum(sign); });
  if (!isPlain) throw Refused("badRequest");  // the code becomes part of a path
  const std::string place = game.DataFolder + "/upcontent/thumb/" + folder + "/";
  Files::Write(place + code.substr(0, 2) + "/" + code.substr(2, 2) + "/" + code + ".png", image->Png);
}

}  // namespace Sandbox
