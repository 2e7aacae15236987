#pragma once
#include "engine/async/Task.h"
#include "game/avatar/compose/PartSheet.h"

namespace Halvo {

/// The player's own avatar is made again for each screen. Its sheets are kept on the device, in order and with all that
/// the clothes do to each other, so that the next time nothing is loaded.
struct OwnAvatarCache {
  std::vector<PartSheetRef> Parts;
  AvatarFlag Flags;  // of all that is worn

  /// None unless all sheets of this look are there, as fine as they are wanted.
  static Task<std::optional<OwnAvatarCache>> Load(std::string look, bool isLowQuality);
  /// Replaces what was kept. It is found at once, though it takes a while to write it.
  static Task<> Save(OwnAvatarCache avatar, std::string look, bool isLowQuality);
  static bool IsSaving();
  /// The next time all is loaded.
  static void Clear();
  /// Pictures that older versions have left.
  static void DeleteOldPictures();
};

}  // namespace Halvo
