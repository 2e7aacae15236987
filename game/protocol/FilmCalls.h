#pragma once
#include <algorithm>
#include <string_view>

namespace Halvo {

/// Behaviors that a step of a film can have. The build rejects films with others.
inline constexpr std::string_view FILM_BEHAVIORS[] = {
    "action", "camera", "changeFace", "direction", "effect", "event", "expression", "info", "join",
    "leave",  "move",   "pause",      "stop",      "talk",   "ui",    "wait",       "walk", "warp",
};

/// Methods of the area that an "event" step of a film may call by name: those that show or open something, move the
/// camera or lead people. The build rejects films that call others.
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

/// An "event" step with this name does nothing but wait for its duration, since the area has no such method.
constexpr std::string_view EMPTY_FILM_CALL = "RequestAreaEnter";

/// One of the strings in WORDS. Any other string is a compile-time error.
template <const auto& WORDS> struct OneOf {
  std::string_view Name;

  consteval OneOf(const char* name) : Name(*std::ranges::find(WORDS, std::string_view(name))) {}
};
using FilmBehavior = OneOf<FILM_BEHAVIORS>;
using FilmCall = OneOf<FILM_CALLS>;

}  // namespace Halvo
