#pragma once
#include "game/core/Halvo.h"

namespace Halvo {

/// Mode of the garden, which determines what a touch does there.
enum class SelectMode {
  Normal,
  ShowPlantList,
  Plant,
  Water,
  Harvest,
  Item,
  Help,
  SelectFurniture,
  EditPut,
  ContinuousPut,
  EditMoveXY,
  EditMoveZ,
  EditMoveFree,
  EditBulkRemove,
  Design,
  ShowFriendsList,
  HideUI,
  Select,
  Pocket,
  FarmAnimal,
  Skinset,
  Camera,
  Playing,
  Information
};

// Groups of modes
constexpr bool IsGardenJob(SelectMode mode) { return mode >= SelectMode::Plant && mode <= SelectMode::Help; }
constexpr bool IsEdit(SelectMode mode) { return mode >= SelectMode::EditPut && mode <= SelectMode::EditMoveFree; }
constexpr bool IsEditOrRemoval(SelectMode mode) { return IsEdit(mode) || mode == SelectMode::EditBulkRemove; }
constexpr bool IsFurnishing(SelectMode mode) {
  return mode == SelectMode::SelectFurniture || IsEditOrRemoval(mode) || mode == SelectMode::Design;
}
/// Returns whether the player is gardening or editing the garden, so that tools replace the menus.
constexpr bool HasTools(SelectMode mode) { return mode >= SelectMode::ShowPlantList && mode <= SelectMode::Design; }
constexpr bool IsPullUp(SelectMode mode) { return mode >= SelectMode::Pocket && mode <= SelectMode::Skinset; }
/// Returns whether a drawer at the lower edge is open.
constexpr bool HasDrawer(SelectMode mode) { return IsPullUp(mode) || mode == SelectMode::ShowFriendsList; }
/// Returns whether the player's figure shows gestures to other players or for photos.
constexpr bool IsPerforming(SelectMode mode) { return mode == SelectMode::Camera || mode == SelectMode::Playing; }

/// State that all scenes in the garden share.
struct ModeUtility {
  static inline SelectMode CurrentAreaMode = SelectMode::Normal;
  static inline SelectMode BeforeAreaMode = SelectMode::Normal;  // goes on when the current mode ends
  static inline SelectMode ForceAreaMotionMode = SelectMode::Normal;
  static inline bool IsAbundance = false;  // the harvest boost is active
};

}  // namespace Halvo
