#pragma once
#include <array>
#include <span>
#include <string_view>

#include "game/core/Halvo.h"

namespace Halvo {

// clang-format off
#define HALVO_SCENE_CANVASES(SCENE)                                                                                    \
  SCENE(CommonUI, Back, Base, Loading, ForceAction, Reload, Lock, Countdown, Webview, Error, Share)                    \
  SCENE(StartUI, Title, TitleSkel, TitleFront, Front, FrontAvatar)                                                     \
  SCENE(AreaUI, Base, BaseSkel, Middle, Front)                                                                         \
  SCENE(AreaDesign, BaseLock, Base, Popup)                                                                             \
  SCENE(GlobalUI, Back, BackSkel, BaseAvatar, FrontSkel, Base, Front)                                                  \
  SCENE(Abundance, Base)                                                                                               \
  SCENE(Profile, Back, Avatar, Base, Option, OptionAvatar, Front)                                                      \
  SCENE(AreaList, Map)                                                                                                 \
  SCENE(Cinema, Base, Tool)                                                                                            \
  SCENE(Delivery, Lock, Base, Popup, Confirm)                                                                          \
  SCENE(Dressup, Base, Middle, Front)                                                                                  \
  SCENE(Faq, Base, Middle)                                                                                             \
  SCENE(Friends, Back, BackSkel, Base, FrontSkel, BaseFront, Popup, PopupBackSkel, PopupThumbnail, PopupFrontSkel)     \
  SCENE(Gacha, Back, BackEffect, Base, BaseEffect, Front, FrontEffect)                                                 \
  SCENE(IdeaBook, Lock, Base, Popup, Confirm)                                                                          \
  SCENE(Pocket, Base, ItemDetail)                                                                                      \
  SCENE(Setting, Base, Middle, Front)                                                                                  \
  SCENE(Shop, Lock, Base, Popup, Front)                                                                                \
  SCENE(SpotShop, Lock, Base, Front)                                                                                   \
  SCENE(Start, Base, Front, FrontAvatar)                                                                               \
  SCENE(Template, Base)                                                                                                \
  SCENE(Main, Base, Middle, Front)                                                                                     \
  SCENE(InformationUI, Base)                                                                                           \
  SCENE(Quest, Base, Front, Clear)                                                                                     \
  SCENE(Apprise, Lock, Base, Popup, Front)                                                                             \
  SCENE(Exchange, Lock, Base, Popup, Confirm)                                                                          \
  SCENE(Skinset, Base)                                                                                                 \
  SCENE(AreaAction, Base)                                                                                              \
  SCENE(GemShop, Lock, Base, Front)                                                                                    \
  SCENE(Honor, Base)                                                                                                   \
  SCENE(Bbs, Base, Middle, Front)                                                                                      \
  SCENE(StyleBook, Base, Front)                                                                                        \
  SCENE(Storage, Base, Front)                                                                                          \
  SCENE(DivurShop, Lock, Base, Popup, Front)                                                                           \
  SCENE(DedazavShop, Lock, Base, Popup, Front)                                                                         \
  SCENE(Fishing, Lock, Base, Fish, FishFront, Avatar, Front, Over, OverFront)                                          \
  SCENE(FishingInformationUI, Lock, Base, Avatar, Front)
// clang-format on

/// Enums for the canvases of each scene, in the order of its view: SceneCanvas::AreaUI::Middle.
namespace SceneCanvas {

#define HALVO_ENUM(scene, ...)      \
  enum class scene { __VA_ARGS__ }; \
  constexpr std::string_view SceneOf(scene) { return #scene; }
HALVO_SCENE_CANVASES(HALVO_ENUM)
#undef HALVO_ENUM

/// Scenes in front of all others, the front-most one last.
inline constexpr std::array ForefrontSceneOrders{"CommonUI", "Cinema"};
/// Scenes that always keep this order among themselves, from back to front.
inline constexpr std::array ConcreteSceneOrders{"AreaUI", "InformationUI", "GlobalUI", "StartUI", "Start", "Apprise"};

/// Returns the name of a canvas, or an empty string if it has none.
std::string_view NameOf(std::string_view scene, int index);

}  // namespace SceneCanvas
}  // namespace Halvo
