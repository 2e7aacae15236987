#include "game/ui/drops/DropPictures.h"

#include "engine/async/AsyncResult.h"
#include "game/core/services/Logger.h"
#include "game/core/services/URLConfiguration.h"

namespace Halvo {

DropPictures::PictureRef DropPictures::Get(const DropData& drop, WeakRef<ITextureLoader> loader) {
  for (auto& known : _all) {
    if (known->Code == drop.Code && known->Type == drop.Type && known->Thumbnail == drop.Thumbnail) return known;
  }
  const auto picture = std::make_shared<Picture>();
  picture->Type = drop.Type;
  picture->Code = drop.Code;
  picture->Thumbnail = drop.Thumbnail;
  _all.push_back(picture);
  Start(*this,
        Load(picture,
             {URLConfiguration::GetItemThumbnailURL(drop, true), URLConfiguration::GetItemThumbnailURL(drop, false),
              URLConfiguration::ContentRoot() + "item/missing.png"},
             loader));
  return picture;
}

/// Tries the addresses one after the other. Without any picture the icon still flies, and the next one of its kind
/// tries again.
Task<> DropPictures::Load(std::shared_ptr<Picture> picture, std::vector<std::string> addresses,
                          WeakRef<ITextureLoader> loader) {
  bool hasFailed = false;
  for (const std::string& address : addresses) {
    if (!loader || address.empty()) continue;
    auto claim = std::make_unique<ScopedTextureReference>(address, loader);
    auto texture = co_await Try(loader->CreateLoadTask(address));
    if (!texture) {
      Engine::Log::Warning("no picture of a drop at " + address);
      hasFailed = true;
      continue;
    }
    picture->Claim = std::move(claim);
    picture->Shown = Sprite::FromTexture(*texture);
    hasFailed &= &address == &addresses.back();
    break;
  }
  picture->IsReady = true;
  if (hasFailed) std::erase(_all, picture);
}

void DropPictures::Trim() {
  constexpr size_t MANY = 40;
  for (size_t i = 0; i < _all.size() && _all.size() > MANY;) {
    if (_all[i].use_count() == 1) _all.erase(_all.begin() + int(i));
    else ++i;
  }
}

}  // namespace Halvo
