#pragma once
#include <array>
#include <cstdint>
#include <string>
#include <string_view>

#include "game/core/Halvo.h"

namespace Halvo {

struct Constant {
  static std::string SERVICE_SCHEME();       // URL scheme of links into the game, from the settings
  static constexpr float PixelsPerUnit = 1;  // for downloaded pictures of soil
  // For downloaded pictures of sky, outer area, foundation and foreground.
  static constexpr float PixelsPerUnitBundleFurniture = 0.5f;
  static constexpr float VARIANCE_IN_DISTANCES = 5;  // pixels that a finger may move during a tap
  static constexpr float MIN_PINCH_SPEED = 5;
  static constexpr int MAX_TEXTURE_CACHE = 300 << 20;
  static constexpr std::string_view CONTENT_PATH = "Content/";
  static constexpr std::string_view TEMPLATE_PATH = "Template/";
  static constexpr std::string_view MOCK_PATH = "Assets/Resources/Mock/";  // mock data, not part of this project
  static constexpr std::string_view OPENING_CINEMA_CODE = "story00_01";
  static constexpr int ACCOUNT_LINK_CONFIRM_COUNT = 2;
  static constexpr int64_t ACCOUNT_LINK_CONFIRM_INTERVAL = 7 * 24 * 60 * 60;
  static constexpr std::string_view ACCOUNT_LINK_SERVICE_NAME = "Google Play ゲーム";
};

/// Unused. The version of the client is set in CMakeLists.txt.
struct ProjectDefine {
  static constexpr std::string_view BUNDLE_VERSION = "1.18.0";
};

/// Environment of the account service, and the platform name that is sent to it.
struct QNBConstant {
  enum class Environment { Production, Staging };
  static inline Environment QNB_ENV = Environment::Production;
  static constexpr std::string_view PLATFORM = "Android";
};

/// Colour palette. Each name consists of a tone and the RGB value, for example GoldE2B761.
#define HALVO_PALETTE(colour)                                                                                          \
  colour(White, FFFFFF) colour(White, F5F5F5) colour(Gold, E2B761) colour(Silver, C0C0C0) colour(Bronze, 9E743E)       \
      colour(Yellow, FFDF5C) colour(Yellow, FCB828) colour(Yellow, E99031) colour(Yellow, EB9413) colour(Pink, FF7C79) \
          colour(Pink, EC5E5B) colour(Pink, FF8B89) colour(Pink, FF8877) colour(Red, E56D57) colour(Green, 78DBAD)     \
              colour(Green, 60C3A4) colour(Green, B9D57C) colour(Green, 86AE1E) colour(Blue, 6BB19F)                   \
                  colour(Purple, A594FE) colour(Brown, F1DBB3) colour(Brown, E7C596) colour(Brown, C49E6B)             \
                      colour(Brown, A9895D) colour(Brown, 99784C) colour(Brown, 6D5738) colour(Brown, F6F2E8)          \
                          colour(Brown, F0EADA) colour(Brown, DDD4BD) colour(Brown, CFC4A9) colour(Brown, AB9C7A)      \
                              colour(Brown, B8AB8C) colour(Black, E7E7E7) colour(Black, DCDCDC) colour(Black, C4C4C4)  \
                                  colour(Black, A8A8A8) colour(Black, 93959A)
#define HALVO_COLOUR(tone, rgb) tone##rgb = 0x##rgb,
enum class YRColor : uint32_t { HALVO_PALETTE(HALVO_COLOUR) };
#undef HALVO_COLOUR
constexpr uint32_t ToUInt(YRColor color) { return uint32_t(color); }
bool IsInPalette(YRColor color);
std::string ToHexString(YRColor color);  // for example "#E2B761"

/// Names of the sorting layers, in drawing order from back to front.
struct SortingLayerDefine {
  static constexpr const char *Sky = "Sky", *OuterAreaGround = "OuterAreaGround", *SidewalkFloor = "SidewalkFloor",
                              *OuterAreaTrees = "OuterAreaTrees", *SidewalkObject = "SidewalkObject", *Floor = "Floor",
                              *Soil = "Soil", *Object = "Object", *Avatar = "Avatar", *Foreground = "Foreground",
                              *Info = "Info", *BaseUI = "BaseUI", *MiddleUI = "MiddleUI", *FrontUI = "FrontUI",
                              *SystemUI = "SystemUI", *Default = "Default";
  static constexpr std::array ALL{Sky,      OuterAreaGround, SidewalkFloor, OuterAreaTrees, SidewalkObject, Floor,
                                  Soil,     Object,          Avatar,        Foreground,     Info,           BaseUI,
                                  MiddleUI, FrontUI,         SystemUI,      Default};
};

struct TagDefine {
  static constexpr const char *Untagged = "Untagged", *Respawn = "Respawn", *Finish = "Finish",
                              *EditorOnly = "EditorOnly", *MainCamera = "MainCamera", *Player = "Player",
                              *GameController = "GameController", *front = "front", *SoundAudio = "SoundAudio";
};

/// Layers of nodes. A camera renders only the layers in its mask.
struct LayerDefine {
  enum : int { Default = 0, TransparentFX = 1, IgnoreRaycast = 2, Water = 4, UI = 5, UIAvatar = 8, ShareCamera = 9 };
  static constexpr unsigned Mask(int layer) { return 1u << layer; }
};

}  // namespace Halvo
