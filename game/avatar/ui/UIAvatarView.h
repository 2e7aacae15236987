#pragma once
#include "game/avatar/AvatarView.h"
#include "game/core/records/SharedData.h"

namespace Halvo {

/// Purpose of a captured picture. The start screens use a closer camera.
enum class AvatarCaptureType : int32_t { Dressup, Create, Start, StyleBook };

/// Format of the portraits that other players see: from the shadow to a tall hat, with the face where lists crop it.
struct PortraitFrame {
  static constexpr int WIDTH = 340, HEIGHT = 420;  // size in pixels
  // Sizes in world units. MIDDLE is measured from the feet.
  static constexpr float HALF_HEIGHT = 92.10526f, MIDDLE = 82, SIZE = 142;
};

/// Creates avatars in the UI, captures their pictures, and dresses them for previews.
class UIAvatarView {
 public:
  static constexpr int ORDER = 101;
  /// Returns the UI layer with this name, or the lowest one if it is unknown.
  static const char* LayerOf(std::string_view layerType);
  /// Makes the node and its children visible to the camera for UI avatars.
  static void SetLayer(Node& node);

  /// `avatarObject` must be a copy of the avatar template. The avatar is hidden until ShowCurrentView(), so that the
  /// caller can place it first. Unknown names of layers stand for "BaseUI".
  static Task<AvatarView*> Create(Node& avatarObject, std::shared_ptr<AvatarData> data, std::string_view layerType,
                                  Node& container, bool isUpdate, bool isSave);

  /// Returns a portrait-sized picture as PNG in Base64. Restores the avatar's state afterwards.
  static Task<std::string> CaptureToBase64(AvatarCaptureType type, AvatarView& avatar, int direction, Vec3 cameraPos,
                                           std::optional<float> avatarSize = {});

  /// Returns the portrait that other players see.
  static Task<std::string> CapturePortrait(AvatarView& avatar, int direction);

  /// Clips the avatar to a rectangle above its feet. Sizes are in hundredths of a unit.
  static void ApplyRectMask(AvatarView& avatar, float width, float height);

  // ---- Previews: copies of the avatar data that wear other items, without the own clothes if `naked` is set
  using Data = std::shared_ptr<AvatarData>;
  static Data GetFittingPreviewAvatarData(const std::string& itemName, const AvatarData& avatarData, bool naked);
  /// Returns the avatar dressed in an item or a set. Sets `hasCloth` to true if it contains something to wear.
  static Data GetFittingPreviewAvatarData(const BaseItemData& data, const AvatarData& avatarData, bool& hasCloth,
                                          bool naked) {
    return TryOn(data.Code, data.ItemSetList, avatarData, hasCloth, naked);
  }
  /// Returns whether an item is clothing or a part of the face.
  static bool IsWearable(std::string_view code) { return code.starts_with("cloth") || code.starts_with("faceparts"); }
  /// Overload for shop items, whose sets list their contents in `InnerItems`.
  template <class Item>
  requires requires(const Item& item) { item.InnerItems; }
  static Data GetFittingPreviewAvatarData(const Item& data, const AvatarData& avatarData, bool& hasCloth, bool naked) {
    return TryOn(data.Code, data.InnerItems, avatarData, hasCloth, naked);
  }
  /// Puts the item on, instead of the one worn in the same place.
  static AvatarData& SetFittingItem(const std::string& itemName, AvatarData& avatarData);

 private:
  static Data Undress(const AvatarData& avatarData, bool naked);
  static Data TryOn(const std::string& code, const auto& set, const AvatarData& avatarData, bool& hasCloth,
                    bool naked) {
    const Data data = Undress(avatarData, naked);
    const auto wear = [&](const std::string& item) {
      if (!IsWearable(item)) return;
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
