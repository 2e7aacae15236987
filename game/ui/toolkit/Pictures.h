#pragma once
#include "game/core/records/SharedData.h"
#include "game/ui/toolkit/YRImage.h"

namespace Halvo {

/// Options of Pictures::ShowFace().
struct FaceOptions {
  float EmptySize = 0;          // width and height of the empty face; 0: the image's size
  float Scale = 0;              // canvas units per pixel of the player's picture; 0: the image's size
  Callback<void()> Shown = {};  // called when the player's picture is shown
};

/// Loads pictures from the content host into images, in their own colours.
///
/// What can't be loaded is requested again: after 2, 4, 8... seconds, and as soon as the connection is back. Giving the
/// image another picture, or destroying it, ends these attempts.
///
///   Pictures::ShowItem(*_image, item, _textureLoader);               // the large picture, or else the small one
///   Pictures::Show(*_image, {banner, plainBanner}, _textureLoader);  // the first that exists
///   Pictures::ShowFace(*_userImage, user.Code, _textureLoader, {.EmptySize = 40, .Scale = 0.17f});
///   Pictures::ShowSprite(*_image, [loader, code] { return loader->LoadAreaListSprite(code); });  // out of a bundle
///
/// `shown` is called when the picture is shown, `missing` after each failed try.
class Pictures {
 public:
  using Loader = WeakRef<ITextureLoader>;
  using Urls = std::vector<std::string>;
  using SpriteLoader = std::function<Task<SpriteRef>()>;

  /// Shows nothing until the picture has loaded.
  static void Show(YRImage& image, Urls urls, Loader loader, Callback<void()> shown = {});
  static void ShowItem(YRImage& image, const BaseItemData& item, Loader loader, Callback<void()> shown = {});
  static void ShowItem(YRImage& image, std::string_view code, Loader loader, Callback<void()> shown = {});
  /// Shows what a function loads, which may be a coroutine and returns null if there is no such picture. The image
  /// keeps its present picture and colour until then.
  static void ShowSprite(YRImage& image, SpriteLoader load, Callback<void()> shown = {}, Callback<void()> missing = {});
  /// Keeps the present picture until the new one has loaded.
  static void Replace(YRImage& image, Urls urls, Loader loader, Callback<void()> shown = {},
                      Callback<void()> missing = {});
  /// Returns whether a picture is being loaded for this image.
  static bool IsLoading(const YRImage& image);
  /// Stops loading. The image keeps what it shows.
  static void Cancel(const YRImage& image);
  /// Fills the image with its picture and cuts off what doesn't fit, in place of empty strips beside the picture.
  static void CropToFill(YRImage& image);
  /// Shows a player's face, and an empty one until it has loaded or if there is none. Each loader loads a face once a
  /// minute at most.
  static void ShowFace(YRImage& image, const std::string& player, Loader loader, FaceOptions look = {});
};

}  // namespace Halvo
