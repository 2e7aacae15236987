#pragma once
#include "game/framework/SetVisible.h"
#include "game/ui/toolkit/ItemThumbnail.h"

namespace Halvo {

/// What the views of fishing do with pictures.
class FishingPictures {
 public:
  /// A star more for each grade. Of a rarity that it doesn't know the strip stays as it is.
  static void SetStars(YRImage& strip, std::string_view rarity, Vec2 star);

  /// As large as it was drawn, on each screen: fine ones have more pixels of it.
  static void SetPicture(YRImage& image, const SpriteRef& picture, float scale = 1);

  /// From the content host.
  static void LoadPicture(ItemThumbnail& thumbnail, std::string url, WeakRef<ITextureLoader> loader);
  static void LoadFish(ItemThumbnail& thumbnail, std::string_view code, WeakRef<ITextureLoader> loader);

  /// The number of a spot, by which its pictures go: "2" of "fishing_2".
  static std::string SpotNumber(std::string_view spot);
  /// The name of a spot as it is drawn. The image is hidden until it is there.
  static void LoadTitle(YRImage& image, std::string_view spot, WeakRef<ITextureLoader> loader,
                        Callback<void()> shown = {});
};

}  // namespace Halvo
