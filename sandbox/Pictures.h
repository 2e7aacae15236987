#pragma once
#include "game/protocol/Base64Image.h"
#include "sandbox/Game.h"

namespace Sandbox {

/// Keeps a picture that a client has taken, where the content host finds it: the folder is "body/left", "design/1" or
/// the like. Without a picture nothing happens.
void SavePicture(const Game& game, std::string_view player, const std::string& folder,
                 const std::optional<Base64Image>& image);
/// The avatar as others see it in lists, from both sides.
inline void SavePictures(const Game& game, std::string_view player, const std::optional<Base64Image>& left,
                         const std::optional<Base64Image>& right) {
  SavePicture(game, player, "body/left", left);
  SavePicture(game, player, "body/right", right);
}

}  // namespace Sandbox
