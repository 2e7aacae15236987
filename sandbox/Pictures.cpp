#include "sandbox/Pictures.h"

#include "engine/base/Files.h"

namespace Sandbox {

void SavePicture(const Game& game, std::string_view player, const std::string& folder,
                 const std::optional<ImageText>& image) {
  if (!image) return;
  if (!image->Png.starts_with("\x89PNG")) throw Refused("badRequest");
  const std::string code(player);
  const bool isPlain =
      code.size() >= 4 && std::ranges::all_of(code, [](unsigned char sign) { return std::isalnum(sign); });
  if (!isPlain) throw Refused("badRequest");  // the code becomes folders
  const std::string place = game.DataFolder + "/upcontent/thumb/" + folder + "/";
  Files::Write(place + code.substr(0, 2) + "/" + code.substr(2, 2) + "/" + code + ".png", image->Png);
}

}  // namespace Sandbox
