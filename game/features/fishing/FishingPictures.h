#pragma once
#include "game/framework/SetVisible.h"
#include "game/ui/toolkit/ItemThumbnail.h"

namespace Halvo {

/// Functions for the pictures in the fishing views.
class FishingPictures {
 public:
  /// Shows one to five stars by making the strip wider. Keeps its size if the rarity is unknown.
  static void SetStars(YRImage& strip, std::string_view rarity, Vec2 star);

  /// Sets the picture and gives the image the size of the drawing in units, which is the same at every screen
  /// resolution.
  static void SetPicture(YRImage& image, const SpriteRef& picture, float scale = 1);

  /// Loads a picture from the content host.
  static void LoadPicture(ItemThumbnail& thumbnail, std::string url, WeakRef<ITextureLoader> loader);
  static void LoadFish(ItemThumbnail& thumbnail, std::string_view code, WeakRef<ITextureLoader> loader);

  /// Returns the part of a spot's code by which its pictures are named: "2" for "fishing_2".
  static std::string SpotNumber(std::string_view spot);
  /// Loads the drawn title of a spot. The image is hidden until the title has loaded.
  static void LoadTitle(YRImage& image, std::string_view spot, WeakRef<ITextureLoader> loader,
                        Callback<void()> shown = {});
};

}  // namespace Halvo
