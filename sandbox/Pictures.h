#pragma once
#include "game/protocol/Base64Image.h"
#include "sandbox/Game.h"

namespace Sandbox {

/// Saves a picture from a client where the content host finds it. The folder is "body/left", "design/1" or similar.
/// Does nothing without a picture.
void SavePicture(const Game& game, std::string_view player, const std::string& folder,
                 const std::optional<Base64Image>& image);
/// Saves the avatar's pictures for lists, from both sides.
inline void SavePictures(const Game& game, std::string_view player, const std::optional<Base64Image>& left,
                         const std::optional<Base64Image>& right) {
  SavePicture(game, player, "body/left", left);
  SavePicture(game, player, "body/right", right);
}

}  // namespace Sandbox
