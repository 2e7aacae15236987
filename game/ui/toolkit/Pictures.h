#pragma once
#include "game/core/records/SharedData.h"
#include "game/ui/toolkit/YRImage.h"

namespace Halvo {

/// How large a player's face is.
struct FaceOptions {
  float EmptySize = 0;          // of the empty one; 0: as large as the image is
  float Scale = 0;              // units for each pixel of the other one; 0: as large as the image is
  Callback<void()> Shown = {};  // to place it
};

/// Pictures of the content host in plain images, in their own colours. Whatever picture an image is given meanwhile
/// counts instead.
///
///   Pictures::ShowItem(*_image, item, _textureLoader);             // large, or else small
///   Pictures::Show(*_image, {banner, plainBanner}, _textureLoader);  // the first that there is
///   Pictures::ShowFace(*_userImage, user.Code, _textureLoader, {.EmptySize = 40, .Scale = 0.17f});
class Pictures {
 public:
  using Loader = WeakRef<ITextureLoader>;
  using Urls = std::vector<std::string>;

  /// Until it is there, and if there is none, nothing is seen.
  static void Show(YRImage& image, Urls urls, Loader loader, Callback<void()> shown = {});
  static void ShowItem(YRImage& image, const BaseItemData& item, Loader loader, Callback<void()> shown = {});
  static void ShowItem(YRImage& image, std::string_view code, Loader loader, Callback<void()> shown = {});
  /// What the image shows now stays until then. If there is none, `missing` may take it away.
  static void Replace(YRImage& image, Urls urls, Loader loader, Callback<void()> shown = {},
                      Callback<void()> missing = {});
  /// Whether one is still on its way.
  static bool IsLoading(const YRImage& image);
  /// It keeps what it shows.
  static void Cancel(const YRImage& image);
  /// Cuts off what doesn't fit the image's shape, in place of the empty strips beside it.
  static void CropToFill(YRImage& image);

  /// A player, or an empty face until he is there, and if he has no picture. A screen loads each of them once, however
  /// often it shows him.
  static void ShowFace(YRImage& image, const std::string& player, Loader loader, FaceOptions look = {});
};

}  // namespace Halvo
