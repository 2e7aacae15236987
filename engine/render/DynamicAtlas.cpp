#include "engine/render/DynamicAtlas.h"

#include "engine/data/CompressedPicture.h"
#include "engine/render/Gpu.h"
#include "engine/render/ShelfAllocator.h"

namespace Engine {
namespace {

// Width and height of a page, with space for the edges of half, quarter and eighth copies.
constexpr int TEXTURE_PAGE = CompressedPicture::MAX_SIZE + 32;
// A page of blocks takes 4 MB, a page of pixels four times as much. GPUs without ASTC get pixels, although all of them
// know ETC2: our edges would have 32 dB instead of 45, and uploads would take four times as long, since pictures had to
// be compressed again.
constexpr int MAX_TEXTURE_PAGES = 16, PAGES_OF_PIXELS = 6;
constexpr unsigned RECENT = 30;        // entries that were drawn within this many frames aren't evicted
constexpr unsigned RETRY_FRAMES = 10;  // frames until an allocation of a size that has failed is tried again

struct Page {
  ShelfAllocator shelves;
  std::vector<DynamicAtlas::Entry*> entries;
  unsigned compacted = 0;  // number of the frame in which the page was last compacted
};
struct TexturePages {
  unsigned context = 0;
  int size = 0;
  std::vector<Page> all;
  unsigned failedFrame = 0;  // number of the frame in which an allocation last failed
  int64_t failedArea = INT64_MAX;
};
TexturePages& texturePages = *new TexturePages;  // never destroyed: textures may outlive static objects

bool Place(DynamicAtlas::Entry& entry, size_t number, bool any) {
  Page& page = texturePages.all[number];
  const auto place = page.shelves.Allocate(entry.Width, entry.Height, any);
  if (!place) return false;
  constexpr int EDGE = CompressedPicture::EDGE;
  const Vec2 corner{float(place->x + EDGE), float(place->y + EDGE)}, unit{entry.Scale, entry.Scale};
  entry.Region = {
      Gpu::STILL, int(number), place->x, place->y, corner / float(texturePages.size), unit / float(texturePages.size)};
  entry.UploadedRows = 0;
  page.entries.push_back(&entry);
  return true;
}

int64_t AreaOf(const DynamicAtlas::Entry& entry) { return int64_t(entry.Width) * entry.Height; }

}  // namespace

/// Compacts the page with the most unused space: fills it anew with the entries that are visible now, the highest
/// first, since rows of equal height waste the least space.
void DynamicAtlas::Compact() {
  // Frames between two compactions of a page, since all its entries are uploaded again.
  constexpr unsigned INTERVAL = 600;
  constexpr double MAX_USED = 0.7;  // pages that are fuller than this aren't compacted
  const auto isSeen = [](const Entry* entry) { return frame - entry->LastUse <= 2; };
  Page* emptiest = nullptr;
  auto minUsed = int64_t(MAX_USED * texturePages.size * texturePages.size);
  for (Page& page : texturePages.all) {
    int64_t sum = 0;
    for (const Entry* entry : page.entries) sum += isSeen(entry) ? AreaOf(*entry) : 0;
    if (sum >= minUsed || (page.compacted && frame - page.compacted < INTERVAL)) continue;
    minUsed = sum;
    emptiest = &page;
  }
  if (!emptiest) return;
  std::vector<Entry*> entries = std::exchange(emptiest->entries, {});
  *emptiest = {ShelfAllocator(texturePages.size), {}, frame};
  for (Entry* const entry : entries) entry->Region = {};
  std::erase_if(entries, [&](const Entry* entry) { return !isSeen(entry); });
  std::ranges::sort(entries, std::greater(), &Entry::Height);
  for (Entry* const entry : entries) Place(*entry, size_t(emptiest - texturePages.all.data()), true);
  texturePages.failedArea = INT64_MAX;
}

void DynamicAtlas::UpdateContext() {
  if (texturePages.context == Gpu::ContextId() || !Gpu::Ready()) return;
  for (Page& page : texturePages.all) {
    for (Entry* const entry : page.entries) entry->Region = {};
  }
  texturePages = {
      .context = Gpu::ContextId(), .size = std::min(TEXTURE_PAGE, Gpu::LargestTexture() / 8 * 8), .all = {}};
  const int count = Gpu::TakesBlocks() ? MAX_TEXTURE_PAGES : PAGES_OF_PIXELS;
  texturePages.all.resize(size_t(count), {ShelfAllocator(texturePages.size), {}, 0});
  Gpu::MakeShared(Gpu::STILL, texturePages.size, count, Gpu::TakesBlocks() ? Gpu::Format::Blocks : Gpu::Format::Pixels);
}

void DynamicAtlas::NextFrame() {
  ++frame;
  if (texturePages.context == Gpu::ContextId() && texturePages.failedArea != INT64_MAX) Compact();
}

bool DynamicAtlas::Allocate(Entry& entry, int width, int height, float unit) {
  const int64_t area = int64_t(width) * height;
  if (std::max(width, height) > texturePages.size) return false;
  if (area >= texturePages.failedArea && frame - texturePages.failedFrame < RETRY_FRAMES) return false;
  entry.Width = width;
  entry.Height = height;
  entry.Scale = unit;
  entry.LastUse = frame;
  for (const bool any : {false, true}) {
    for (size_t i = 0; i < texturePages.all.size(); ++i) {
      if (Place(entry, i, any)) return true;
    }
  }

  // Tries those pages first from which most entries can be evicted.
  const auto isEvictable = [](const Entry* one) { return frame - one->LastUse > RECENT; };
  std::vector<std::pair<int64_t, size_t>> candidates;
  for (size_t i = 0; i < texturePages.all.size(); ++i) {
    int64_t sum = 0;
    for (const Entry* one : texturePages.all[i].entries) sum += isEvictable(one) ? AreaOf(*one) : 0;
    if (sum > 0) candidates.emplace_back(-sum, i);
  }
  std::ranges::sort(candidates);
  for (const auto& [sum, number] : candidates) {
    std::vector<Entry*> evictable = texturePages.all[number].entries;
    std::erase_if(evictable, [&](const Entry* one) { return !isEvictable(one); });
    std::ranges::sort(evictable, {}, &Entry::LastUse);
    for (Entry* const one : evictable) {
      Free(*one);
      if (Place(entry, number, true)) return true;
    }
  }
  texturePages.failedFrame = frame;
  texturePages.failedArea = area;
  return false;
}

void DynamicAtlas::Free(Entry& entry) {
  const Texture::GpuRegion region = std::exchange(entry.Region, {});
  if (!region.Array) return;
  Page& page = texturePages.all[size_t(region.Layer)];
  std::erase(page.entries, &entry);
  page.shelves.Free({region.X, region.Y}, entry.Width);
  texturePages.failedArea = INT64_MAX;
}

}  // namespace Engine
