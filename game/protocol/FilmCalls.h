#pragma once
#include <algorithm>
#include <string_view>

namespace Halvo {

/// What a step of a film can do. The build refuses one with another behavior.
inline constexpr std::string_view FILM_BEHAVIORS[] = {
    "action", "camera", "changeFace", "direction", "effect", "event", "expression", "info", "join",
    "leave",  "move",   "pause",      "stop",      "talk",   "ui",    "wait",       "walk", "warp",
};

/// What an "event" step of a film may call by name in the place where it plays: all that shows or opens something
/// there, moves the camera or leads people. The build refuses a film that names anything else.
inline constexpr std::string_view FILM_CALLS[] = {
    "ApplyAreaEffect",
    "BackToZoomOutAvatar",
    "DefaultCameraPosition",
    "DisposeSelfAvatarMove",
    "GetCameraGatherFrontCoord",
    "HideAllNpcNameLabel",
    "InitCameraPosition",
    "KillAreaEffect",
    "MakeFurnitureSelectedToEditAt",
    "MoveCamera",
    "MoveCameraByGrid",
    "MoveCameraCoordPosition",
    "MoveCameraScale",
    "MoveSelfAvatar",
    "MoveSelfAvatarNearGrowthTarget",
    "OnTutorial",
    "OpenFishing",
    "OpenProductionWindow",
    "PauseAreaEffect",
    "PauseOuterAreaSkel",
    "QuestAllClear",
    "QuestArchiveOpen",
    "QuestStepClear",
    "QuestmotionLockScreen",
    "QuestmotionUnLockScreen",
    "ResetAllCinemaAvatarInfo",
    "ResumeAreaEffect",
    "ResumeOuterAreaSkel",
    "SelectBbsFurniture",
    "SelectGachaFurniture",
    "SelectProductionFurniture",
    "SetGroundDeselected",
    "SetGroundSelected",
    "ShowAllNpcNameLabel",
    "StartAbundance",
    "StartCameraPosition",
    "SymblZoomOutMotion",
    "TryAreaNpcTap",
    "UpdateBackground",
    "UpdateCameraPosition",
    "UpdateForeground",
    "UpdateFoundation",
    "UpdateSky",
    "UpdateSkyTimeSlot",
    "WaitingMotionLockScreen",
    "WaitingMotionUnLockScreen",
    "ZoomCamera",
    "ZoomInToInitialZoom",
    "ZoomOutMoveCamera",
};

/// A step of this name only takes its time: the place has nothing that is called so.
constexpr std::string_view EMPTY_FILM_CALL = "RequestAreaEnter";

/// One of these words: another is refused when this is compiled.
template <const auto& WORDS> struct OneOf {
  std::string_view Name;

  consteval OneOf(const char* name) : Name(*std::ranges::find(WORDS, std::string_view(name))) {}
};
using FilmBehavior = OneOf<FILM_BEHAVIORS>;
using FilmCall = OneOf<FILM_CALLS>;

}  // namespace Halvo
