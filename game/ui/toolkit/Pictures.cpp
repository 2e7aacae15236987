#include "game/ui/toolkit/Pictures.h"

#include <deque>

#include "game/core/services/Logger.h"
#include "game/core/services/ResourceLoader.h"
#include "game/core/services/URLConfiguration.h"
#include "game/framework/RetryTimer.h"

namespace Halvo {
namespace {

/// Component on the node of an image that has loaded a picture.
struct Arrival final : Component {
  ScopedSubscription Loading;
  RetryTimer Missing;
};

/// Shows the picture and returns true, or returns false if it can't be loaded.
using Attempt = std::function<Task<bool>()>;

Task<> Run(YRImage& image, Attempt attempt, Callback<void()> missing);

void Begin(YRImage& image, Attempt attempt, Callback<void()> missing) {
  Pictures::Cancel(image);
  Arrival* const known = image.Host().Get<Arrival>();
  Arrival& arrival = known ? *known : image.Host().Add<Arrival>();
  const TaskHandle flow = Start(arrival, Run(image, std::move(attempt), std::move(missing)));
  if (flow.Active()) arrival.Loading = flow;  // a task that has ended at once may have started the next one
}

void Restart(YRImage& image, Attempt attempt, Callback<void()> missing) {
  if (Arrival* const arrival = image.Host().Get<Arrival>()) arrival->Missing.Reset();
  Begin(image, std::move(attempt), std::move(missing));
}

Task<> Run(YRImage& image, Attempt attempt, Callback<void()> missing) {
  if (co_await attempt()) co_return;
  missing();
  Arrival& arrival = *image.Host().Get<Arrival>();
  arrival.Missing.Schedule(arrival, [&image, attempt, missing] { Begin(image, attempt, missing); });
}

Task<bool> ShowFirst(YRImage& image, Pictures::Urls urls, Pictures::Loader loader, Callback<void()> shown) {
  for (const std::string& url : urls) {
    ScopedTextureReference claim(url, loader);
    const auto texture = co_await Try(loader->CreateLoadTask(url));
    if (!texture || !*texture.Value) continue;
    claim.Release();
    image.SetImage(*texture.Value, url, loader).SetColor(0xFFFFFF);
    shown();
    co_return true;
  }
  Log::Error(urls.back(), " can't be shown");
  co_return false;
}

Task<bool> ShowLoaded(YRImage& image, Pictures::SpriteLoader load, Callback<void()> shown) {
  const auto sprite = co_await Try(load());
  if (!sprite || !*sprite.Value) co_return false;
  image.SetImage(*sprite.Value);
  shown();
  co_return true;
}

// ---- faces

constexpr double FRESH_SECONDS = 60;  // age at which a face is loaded again: clothes may have changed by then
constexpr size_t MAX_FACES = 40;

/// The address of a player's face with a new query, which makes the host send the current picture.
struct KnownFace {
  Pictures::Loader Loader;
  std::string Player, Address;
  double Since;
  std::unique_ptr<ScopedTextureReference> Claim;  // keeps the picture in memory while a list is being refilled
};

std::string AddressOf(const std::string& player, const Pictures::Loader& loader) {
  static std::deque<KnownFace> all;
  const double now = Loop::Now(Clock::Real);
  std::erase_if(all, [&](auto& one) { return !one.Loader || now < one.Since || now > one.Since + FRESH_SECONDS; });
  for (const KnownFace& one : all) {
    if (one.Loader == loader && one.Player == player) return one.Address;
  }
  std::string address = URLConfiguration::GetUserThumbnailURL(player, "left");
  if (address.empty()) return address;
  if (all.size() == MAX_FACES) all.pop_front();
  // Creating the task adds the reference that the ScopedTextureReference below releases.
  const auto loading = loader->CreateLoadTask(address);
  all.push_back({loader, player, address, now, std::make_unique<ScopedTextureReference>(address, loader)});
  return address;
}

}  // namespace

void Pictures::Show(YRImage& image, Urls urls, Loader loader, Callback<void()> shown) {
  image.SetImage(nullptr);
  Replace(image, std::move(urls), std::move(loader), std::move(shown));
}

void Pictures::ShowItem(YRImage& image, const BaseItemData& item, Loader loader, Callback<void()> shown) {
  using URL = URLConfiguration;
  Show(image, {URL::GetItemThumbnailURL(item, true), URL::GetItemThumbnailURL(item, false)}, std::move(loader),
       std::move(shown));
}

void Pictures::ShowItem(YRImage& image, std::string_view code, Loader loader, Callback<void()> shown) {
  using URL = URLConfiguration;
  Show(image, {URL::GetItemThumbnailURLByCode(code, true), URL::GetItemThumbnailURLByCode(code, false)},
       std::move(loader), std::move(shown));
}

void Pictures::Replace(YRImage& image, Urls urls, Loader loader, Callback<void()> shown, Callback<void()> missing) {
  std::erase(urls, "");
  if (urls.empty() || !loader) return Cancel(image);
  const auto attempt = [&image, urls = std::move(urls), loader = std::move(loader), shown = std::move(shown)] {
    return ShowFirst(image, urls, loader, shown);
  };
  Restart(image, attempt, std::move(missing));
}

void Pictures::ShowSprite(YRImage& image, SpriteLoader load, Callback<void()> shown, Callback<void()> missing) {
  const auto attempt = [&image, load = std::move(load), shown = std::move(shown)] {
    return ShowLoaded(image, load, shown);
  };
  Restart(image, attempt, std::move(missing));
}

bool Pictures::IsLoading(const YRImage& image) {
  const Arrival* const arrival = image.Host().Get<Arrival>();
  return arrival && arrival->Loading.Active();
}

void Pictures::Cancel(const YRImage& image) {
  Arrival* const arrival = image.Host().Get<Arrival>();
  if (!arrival) return;
  arrival->Loading.Cancel();
  arrival->Missing.Cancel();
}

void Pictures::CropToFill(YRImage& image) {
  Image& shown = image.ImageComponent();
  const Vec2 shape{image.Width(), image.Height()}, all = shown.Picture->Pixels.Size();
  if (shape.x <= 0 || shape.y <= 0) return;
  const Vec2 kept = shape * std::min(all.x / shape.x, all.y / shape.y);
  const auto part = std::make_shared<Sprite>(*shown.Picture);
  part->Pixels = {part->Pixels.x + (all.x - kept.x) / 2, part->Pixels.y + (all.y - kept.y) / 2, kept.x, kept.y};
  part->Hull = {};
  shown.Picture = part;
}

void Pictures::ShowFace(YRImage& image, const std::string& player, Loader loader, FaceOptions look) {
  image.SetImage(ResourceLoader::LoadSprite("UserEmptyIcon")).SetColor(0xF0EADA).PreserveAspect(true);
  if (look.EmptySize > 0) image.SetSize(look.EmptySize, look.EmptySize);
  if (!loader) return;
  Replace(image, {AddressOf(player, loader)}, loader, [&image, look = std::move(look)] {
    const Vec2 pixels = image.ImageComponent().Picture->Pixels.Size();
    if (look.Scale > 0) image.SetSize(pixels.x * look.Scale, pixels.y * look.Scale);
    look.Shown();
  });
}

}  // namespace Halvo
