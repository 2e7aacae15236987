#pragma once
#include "engine/async/Task.h"
#include "game/avatar/compose/PartSheet.h"

namespace Halvo {

/// Disk cache for the sheets of the player's own avatar, which is created anew for each screen. Sheets are stored in
/// their final order, so that nothing has to be downloaded again.
struct OwnAvatarCache {
  std::vector<PartSheetRef> Parts;
  AvatarFlag Flags;  // combined flags of all clothes

  /// Returns nullopt unless all sheets for this look are cached in this resolution.
  static Task<std::optional<OwnAvatarCache>> Load(std::string look, bool isLowQuality);
  /// Replaces the cached avatar. Load() finds it immediately, while it is still being written.
  static Task<> Save(OwnAvatarCache avatar, std::string look, bool isLowQuality);
  static bool IsSaving();
  /// Deletes the cached avatar.
  static void Clear();
  /// Deletes files of former versions.
  static void DeleteOldPictures();
};

}  // namespace Halvo
