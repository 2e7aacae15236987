#pragma once
#include <array>
#include <cstdint>
#include <string>
#include <string_view>

#include "game/core/Halvo.h"

namespace Halvo {

struct Constant {
  static std::string SERVICE_SCHEME();                             // of links that lead into the game; a setting
  static constexpr float PixelsPerUnit = 1;                        // of downloaded soil
  static constexpr float PixelsPerUnitBundleFurniture = 0.5f;      // of sky, outer area, foundation and foreground
  static constexpr float VARIANCE_IN_DISTANCES = 5;                // pixels that a finger may slip and still tap
  static constexpr float MIN_PINCH_SPEED = 5;
  static constexpr int MAX_TEXTURE_CACHE = 300 << 20;
  static constexpr std::string_view CONTENT_PATH = "Content/";
  static constexpr std::string_view TEMPLATE_PATH = "Template/";
  static constexpr std::string_view MOCK_PATH = "Assets/Resources/Mock/";
  static constexpr std::string_view OPENING_CINEMA_CODE = "story00_01";
  static constexpr int ACCOUNT_LINK_CONFIRM_COUNT = 2;
  static constexpr int64_t ACCOUNT_LINK_CONFIRM_INTERVAL = 7 * 24 * 60 * 60;
  static constexpr std::string_view ACCOUNT_LINK_SERVICE_NAME = "Google Play ゲーム";
};

/// Where the account service runs.
struct QNBConstant {
  enum class Environment { Production, Staging };
  static inline Environment QNB_ENV = Environment::Production;
  static constexpr std::string_view PLATFORM = "Android";
};

/// The palette. Each name ends in its colour, which is also its value.
enum class YRColor : uint32_t {
  WhiteFFFFFF = 0xFFFFFF, WhiteF5F5F5 = 0xF5F5F5,
  GoldE2B761 = 0xE2B761, SilverC0C0C0 = 0xC0C0C0, Bronze9E743E = 0x9E743E,
  YellowFFDF5C = 0xFFDF5C, YellowFCB828 = 0xFCB828, YellowE99031 = 0xE99031, YellowEB9413 = 0xEB9413,
  PinkFF7C79 = 0xFF7C79, PinkEC5E5B = 0xEC5E5B, PinkFF8B89 = 0xFF8B89, PinkFF8877 = 0xFF8877, RedE56D57 = 0xE56D57,
  Green78DBAD = 0x78DBAD, Green60C3A4 = 0x60C3A4, GreenB9D57C = 0xB9D57C, Green86AE1E = 0x86AE1E,
  Blue6BB19F = 0x6BB19F, PurpleA594FE = 0xA594FE,
  BrownF1DBB3 = 0xF1DBB3, BrownE7C596 = 0xE7C596, BrownC49E6B = 0xC49E6B, BrownA9895D = 0xA9895D,
  Brown99784C = 0x99784C, Brown6D5738 = 0x6D5738, BrownF6F2E8 = 0xF6F2E8, BrownF0EADA = 0xF0EADA,
  BrownDDD4BD = 0xDDD4BD, BrownCFC4A9 = 0xCFC4A9, BrownAB9C7A = 0xAB9C7A, BrownB8AB8C = 0xB8AB8C,
  BlackE7E7E7 = 0xE7E7E7, BlackDCDCDC = 0xDCDCDC, BlackC4C4C4 = 0xC4C4C4, BlackA8A8A8 = 0xA8A8A8,
  Black93959A = 0x93959A
};
constexpr uint32_t ToUInt(YRColor color) { return uint32_t(color); }
std::string ToHexString(YRColor color);  // "#E2B761"

/// What is drawn over what, back to front.
struct SortingLayerDefine {
  static constexpr const char *Sky = "Sky", *OuterAreaGround = "OuterAreaGround", *SidewalkFloor = "SidewalkFloor",
                              *OuterAreaTrees = "OuterAreaTrees", *SidewalkObject = "SidewalkObject", *Floor = "Floor",
                              *Soil = "Soil", *Object = "Object", *Avatar = "Avatar", *Foreground = "Foreground",
                              *Info = "Info", *BaseUI = "BaseUI", *MiddleUI = "MiddleUI", *FrontUI = "FrontUI",
                              *SystemUI = "SystemUI", *Default = "Default";
  static constexpr std::array ALL{Sky,    OuterAreaGround, SidewalkFloor, OuterAreaTrees, SidewalkObject, Floor,
                                  Soil,   Object,          Avatar,        Foreground,     Info,           BaseUI,
                                  MiddleUI, FrontUI,       SystemUI,      Default};
};

struct TagDefine {
  static constexpr const char *Untagged = "Untagged", *Respawn = "Respawn", *Finish = "Finish",
                              *EditorOnly = "EditorOnly", *MainCamera = "MainCamera", *Player = "Player",
                              *GameController = "GameController", *front = "front", *SoundAudio = "SoundAudio";
};

/// Which cameras see a node.
struct LayerDefine {
  enum : int { Default = 0, TransparentFX = 1, IgnoreRaycast = 2, Water = 4, UI = 5, UIAvatar = 8, ShareCamera = 9 };
  static constexpr unsigned Mask(int layer) { return 1u << layer; }
};

}  // namespace Halvo
