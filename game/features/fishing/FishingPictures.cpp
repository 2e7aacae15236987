#include "game/features/fishing/FishingPictures.h"

#include <algorithm>

#include "game/core/services/URLConfiguration.h"
#include "game/ui/toolkit/Pictures.h"

namespace Halvo {

void FishingPictures::SetStars(YRImage& strip, std::string_view rarity, Vec2 star) {
  static constexpr std::array<std::string_view, 5> GRADES{"normal", "rare", "highRare", "superRare", "ultraRare"};
  const auto grade = std::ranges::find(GRADES, rarity);
  if (grade != GRADES.end()) strip.SetSize(star.x * float(grade - GRADES.begin() + 1), star.y);
}

void FishingPictures::SetPicture(YRImage& image, const SpriteRef& picture, float scale) {
  image.SetImage(picture);
  if (picture) image.SetSize(picture->Size().x * scale, picture->Size().y * scale);
}

void FishingPictures::LoadPicture(ItemThumbnail& thumbnail, std::string url, WeakRef<ITextureLoader> loader) {
  if (!loader || url.empty()) return thumbnail.UnsetImage();
  thumbnail.LoadPicture(std::move(url), std::move(loader));
}

void FishingPictures::LoadFish(ItemThumbnail& thumbnail, std::string_view code, WeakRef<ITextureLoader> loader) {
  LoadPicture(thumbnail, URLConfiguration::GetFishingImageURL("fish", code), std::move(loader));
}

std::string FishingPictures::SpotNumber(std::string_view spot) {
  const size_t before = spot.find('_');
  if (before == spot.npos) return {};
  spot.remove_prefix(before + 1);
  return std::string(spot.substr(0, spot.find('_')));
}

void FishingPictures::LoadTitle(YRImage& image, std::string_view spot, WeakRef<ITextureLoader> loader,
                                Callback<void()> shown) {
  image.Hide();
  const std::string number = SpotNumber(spot);
  std::vector<std::string> urls;
  if (!number.empty()) urls = {URLConfiguration::GetFishingImageURL("area/title", "fishing_area_title_" + number)};
  Pictures::Show(image, std::move(urls), std::move(loader), [&image, shown = std::move(shown)] {
    const Vec2 pixels = image.ImageComponent().Picture->Pixels.Size();
    image.SetSize(std::trunc(pixels.x / 3), std::trunc(pixels.y / 3));
    image.Show();
    shown();
  });
}

}  // namespace Halvo
