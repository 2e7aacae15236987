#include "engine/render/DynamicAtlas.h"

#include "engine/data/CompressedPicture.h"
#include "engine/render/Gpu.h"
#include "engine/render/ShelfAllocator.h"

namespace Engine {
namespace {

constexpr int TEXTURE_PAGE =
    CompressedPicture::MAX_SIZE + 32;  // with space for the edges of half, quarter and eighth copies
// A page of blocks takes 4 MB, a page of pixels four times as much. GPUs without ASTC get pixels, although all of them
// know ETC2: our edges would have 32 dB instead of 45, and uploads would take four times as long, since pictures had to
// be compressed again.
constexpr int MAX_TEXTURE_PAGES = 16, PAGES_OF_PIXELS = 6;
constexpr unsigned RECENT = 30;    // frames; entries that were drawn later aren't evicted
constexpr unsigned PATIENCE = 10;  // frames until an allocation of a size that has failed is tried again

struct Page {
  ShelfAllocator shelves;
  std::vector<DynamicAtlas::Entry*> guests;
  unsigned tidied = 0;  // number of the frame in which it was last compacted
};
struct TexturePages {
  unsigned card = 0;
  int size = 0;
  std::vector<Page> all;
  unsigned refused = 0;  // number of the frame in which an allocation last failed
  int64_t refusedArea = INT64_MAX;
};
TexturePages& texturePages = *new TexturePages;  // never destroyed: textures may outlive static objects

bool Settle(DynamicAtlas::Entry& guest, size_t number, bool any) {
  Page& page = texturePages.all[number];
  const auto place = page.shelves.Take(guest.Width, guest.Height, any);
  if (!place) return false;
  constexpr int EDGE = CompressedPicture::EDGE;
  const Vec2 corner{float(place->x + EDGE), float(place->y + EDGE)}, unit{guest.Unit, guest.Unit};
  guest.Spot = {
      Gpu::STILL, int(number), place->x, place->y, corner / float(texturePages.size), unit / float(texturePages.size)};
  guest.Rows = 0;
  page.guests.push_back(&guest);
  return true;
}

int64_t AreaOf(const DynamicAtlas::Entry& guest) { return int64_t(guest.Width) * guest.Height; }

}  // namespace

/// Compacts the page with the most unused space: fills it anew with the entries that are visible now, the highest
/// first, since rows of equal height waste the least space.
void DynamicAtlas::Tidy() {
  constexpr unsigned LONG = 600;  // frames between two compactions of a page, since all its entries are uploaded again
  constexpr double LOOSE = 0.7;   // pages that are fuller than this aren't compacted
  const auto isSeen = [](const Entry* guest) { return frame - guest->Seen <= 2; };
  Page* loosest = nullptr;
  auto least = int64_t(LOOSE * texturePages.size * texturePages.size);
  for (Page& page : texturePages.all) {
    int64_t sum = 0;
    for (const Entry* guest : page.guests) sum += isSeen(guest) ? AreaOf(*guest) : 0;
    if (sum >= least || (page.tidied && frame - page.tidied < LONG)) continue;
    least = sum;
    loosest = &page;
  }
  if (!loosest) return;
  std::vector<Entry*> guests = std::exchange(loosest->guests, {});
  *loosest = {ShelfAllocator(texturePages.size), {}, frame};
  for (Entry* const guest : guests) guest->Spot = {};
  std::erase_if(guests, [&](const Entry* guest) { return !isSeen(guest); });
  std::ranges::sort(guests, std::greater(), &Entry::Height);
  for (Entry* const guest : guests) Settle(*guest, size_t(loosest - texturePages.all.data()), true);
  texturePages.refusedArea = INT64_MAX;
}

void DynamicAtlas::Check() {
  if (texturePages.card == Gpu::ContextId() || !Gpu::Ready()) return;
  for (Page& page : texturePages.all) {
    for (Entry* const guest : page.guests) guest->Spot = {};
  }
  texturePages = {.card = Gpu::ContextId(), .size = std::min(TEXTURE_PAGE, Gpu::LargestTexture() / 8 * 8), .all = {}};
  const int count = Gpu::TakesBlocks() ? MAX_TEXTURE_PAGES : PAGES_OF_PIXELS;
  texturePages.all.resize(size_t(count), {ShelfAllocator(texturePages.size), {}, 0});
  Gpu::MakeShared(Gpu::STILL, texturePages.size, count, Gpu::TakesBlocks() ? Gpu::Format::Blocks : Gpu::Format::Pixels);
}

void DynamicAtlas::NextFrame() {
  ++frame;
  if (texturePages.card == Gpu::ContextId() && texturePages.refusedArea != INT64_MAX) Tidy();
}

bool DynamicAtlas::Allocate(Entry& guest, int width, int height, float unit) {
  const int64_t area = int64_t(width) * height;
  if (std::max(width, height) > texturePages.size) return false;
  if (area >= texturePages.refusedArea && frame - texturePages.refused < PATIENCE) return false;
  guest.Width = width;
  guest.Height = height;
  guest.Unit = unit;
  guest.Seen = frame;
  for (const bool any : {false, true}) {
    for (size_t i = 0; i < texturePages.all.size(); ++i) {
      if (Settle(guest, i, any)) return true;
    }
  }

  // Tries the pages first where most can be evicted.
  const auto mayLeave = [](const Entry* one) { return frame - one->Seen > RECENT; };
  std::vector<std::pair<int64_t, size_t>> chances;
  for (size_t i = 0; i < texturePages.all.size(); ++i) {
    int64_t sum = 0;
    for (const Entry* one : texturePages.all[i].guests) sum += mayLeave(one) ? AreaOf(*one) : 0;
    if (sum > 0) chances.emplace_back(-sum, i);
  }
  std::ranges::sort(chances);
  for (const auto& [sum, number] : chances) {
    std::vector<Entry*> leaving = texturePages.all[number].guests;
    std::erase_if(leaving, [&](const Entry* one) { return !mayLeave(one); });
    std::ranges::sort(leaving, {}, &Entry::Seen);
    for (Entry* const one : leaving) {
      Free(*one);
      if (Settle(guest, number, true)) return true;
    }
  }
  texturePages.refused = frame;
  texturePages.refusedArea = area;
  return false;
}

void DynamicAtlas::Free(Entry& guest) {
  const Texture::GpuRegion spot = std::exchange(guest.Spot, {});
  if (!spot.Array) return;
  Page& page = texturePages.all[size_t(spot.Layer)];
  std::erase(page.guests, &guest);
  page.shelves.Give({spot.X, spot.Y}, guest.Width);
  texturePages.refusedArea = INT64_MAX;
}

}  // namespace Engine
