#pragma once
#include "game/avatar/AvatarView.h"
#include "game/core/records/SharedData.h"

namespace Halvo {

/// What a picture of an avatar is for. Those of the start show it from nearer.
enum class AvatarCaptureType : int32_t { Dressup, Create, Start, StyleBook };

/// What others see of a player: from the shadow below the soles to a tall hat, and the face where lists look for it.
struct PortraitFrame {
  static constexpr int WIDTH = 340, HEIGHT = 420;                           // pixels
  static constexpr float HALF_HEIGHT = 92.10526f, MIDDLE = 82, SIZE = 142;  // units; the middle above the feet
};

/// Avatars on screens.
class UIAvatarView {
 public:
  static constexpr int ORDER = 101;
  /// The layer of the UI with that name, or the lowest one.
  static const char* LayerOf(std::string_view layerType);
  /// Lets the camera of the UI's avatars see it, with all below it.
  static void SetLayer(Node& node);

  /// The node is a copy of the avatar's template. The avatar is hidden until ShowCurrentView(), so that its screen can
  /// place it first. Layers other than those of the UI are "BaseUI".
  static Task<AvatarView*> Create(Node& avatarObject, std::shared_ptr<AvatarData> data, std::string_view layerType,
                                  Node& container, bool isUpdate, bool isSave);

  /// A picture as large as a portrait, PNG as Base64. The avatar is then as it was before.
  static Task<std::string> CaptureToBase64(AvatarCaptureType type, AvatarView& avatar, int direction, Vec3 cameraPos,
                                           std::optional<float> avatarSize = {});

  /// The player's portrait.
  static Task<std::string> CapturePortrait(AvatarView& avatar, int direction);

  /// Shows only what lies in a rectangle above its feet, in hundredths of its units.
  static void ApplyRectMask(AvatarView& avatar, float width, float height);

  // ---- trying things on: a copy of the avatar that wears them, or only them
  using Data = std::shared_ptr<AvatarData>;
  static Data GetFittingPreviewAvatarData(const std::string& itemName, const AvatarData& avatarData, bool naked);
  /// For an item or a set. Says so if there was something to wear.
  static Data GetFittingPreviewAvatarData(const BaseItemData& data, const AvatarData& avatarData, bool& hasCloth,
                                          bool naked) {
    return TryOn(data.Code, data.ItemSetList, avatarData, hasCloth, naked);
  }
  /// For what shops list.
  template <class Item>
  requires requires(const Item& item) { item.InnerItems; }
  static Data GetFittingPreviewAvatarData(const Item& data, const AvatarData& avatarData, bool& hasCloth, bool naked) {
    return TryOn(data.Code, data.InnerItems, avatarData, hasCloth, naked);
  }
  /// Puts it on. What was worn in the same place goes.
  static AvatarData& SetFittingItem(const std::string& itemName, AvatarData& avatarData);

 private:
  static Data Undress(const AvatarData& avatarData, bool naked);
  static bool IsWorn(std::string_view code) { return code.starts_with("cloth") || code.starts_with("faceparts"); }
  static Data TryOn(const std::string& code, const auto& set, const AvatarData& avatarData, bool& hasCloth,
                    bool naked) {
    const Data data = Undress(avatarData, naked);
    const auto wear = [&](const std::string& item) {
      if (!IsWorn(item)) return;
      hasCloth = true;
      SetFittingItem(item, *data);
    };
    wear(code);
    if (code.starts_with("itemset")) {
      for (const auto& item : set) wear(item->Code);
    }
    return data;
  }
};

}  // namespace Halvo
