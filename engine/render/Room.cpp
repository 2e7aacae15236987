#include "engine/render/Room.h"

#include "engine/data/PictureSheet.h"
#include "engine/render/Card.h"
#include "engine/render/Shelves.h"

namespace Engine {
namespace {

constexpr int PAGE = PictureSheet::LARGEST + 32;  // so that halves, quarters and eighths fit with their edges
// Blocks take 4 MB a page, pixels four times as much. Cards without ASTC get pixels, although all of them know ETC2: it
// would show our edges at 32 dB instead of 45, and pictures would come four times as slowly, as they had to be packed
// anew.
constexpr int PAGES = 16, PAGES_OF_PIXELS = 6;
constexpr unsigned RECENT = 30;    // frames, for which nobody has to leave
constexpr unsigned PATIENCE = 10;  // frames, until somebody who found no room may ask again

struct Page {
  Shelves shelves;
  std::vector<Room::Guest*> guests;
  unsigned tidied = 0;  // the frame
};
struct Pages {
  unsigned card = 0;
  int size = 0;
  std::vector<Page> all;
  unsigned refused = 0;  // the frame
  int64_t refusedArea = INT64_MAX;
};
Pages& pages = *new Pages;  // never destroyed: textures may live until the very end

bool Settle(Room::Guest& guest, size_t number, bool any) {
  Page& page = pages.all[number];
  const auto place = page.shelves.Take(guest.Width, guest.Height, any);
  if (!place) return false;
  constexpr int EDGE = PictureSheet::EDGE;
  const Vec2 corner{float(place->x + EDGE), float(place->y + EDGE)}, unit{guest.Unit, guest.Unit};
  guest.Spot = {Card::STILL, int(number), place->x, place->y, corner / float(pages.size), unit / float(pages.size)};
  guest.Rows = 0;
  page.guests.push_back(&guest);
  return true;
}

int64_t AreaOf(const Room::Guest& guest) { return int64_t(guest.Width) * guest.Height; }

}  // namespace

/// Pages get gaps while guests come and go. The one with most of them is filled anew with all that is seen now, the
/// highest first, since rows of one height leave least unused.
void Room::Tidy() {
  constexpr unsigned LONG = 600;  // frames, since all on it is written again
  constexpr double LOOSE = 0.7;   // of a page is covered
  const auto isSeen = [](const Guest* guest) { return frame - guest->Seen <= 2; };
  Page* loosest = nullptr;
  auto least = int64_t(LOOSE * pages.size * pages.size);
  for (Page& page : pages.all) {
    int64_t sum = 0;
    for (const Guest* guest : page.guests) sum += isSeen(guest) ? AreaOf(*guest) : 0;
    if (sum >= least || (page.tidied && frame - page.tidied < LONG)) continue;
    least = sum;
    loosest = &page;
  }
  if (!loosest) return;
  std::vector<Guest*> guests = std::exchange(loosest->guests, {});
  *loosest = {Shelves(pages.size), {}, frame};
  for (Guest* const guest : guests) guest->Spot = {};
  std::erase_if(guests, [&](const Guest* guest) { return !isSeen(guest); });
  std::ranges::sort(guests, std::greater(), &Guest::Height);
  for (Guest* const guest : guests) Settle(*guest, size_t(loosest - pages.all.data()), true);
  pages.refusedArea = INT64_MAX;
}

void Room::Check() {
  if (pages.card == Card::Age() || !Card::Ready()) return;
  for (Page& page : pages.all) {
    for (Guest* const guest : page.guests) guest->Spot = {};
  }
  pages = {.card = Card::Age(), .size = std::min(PAGE, Card::LargestTexture() / 8 * 8), .all = {}};
  const int count = Card::TakesBlocks() ? PAGES : PAGES_OF_PIXELS;
  pages.all.resize(size_t(count), {Shelves(pages.size), {}, 0});
  Card::MakeShared(Card::STILL, pages.size, count, Card::TakesBlocks() ? Card::Form::Blocks : Card::Form::Pixels);
}

void Room::NextFrame() {
  ++frame;
  if (pages.card == Card::Age() && pages.refusedArea != INT64_MAX) Tidy();
}

bool Room::Take(Guest& guest, int width, int height, float unit) {
  const int64_t area = int64_t(width) * height;
  if (std::max(width, height) > pages.size) return false;
  if (area >= pages.refusedArea && frame - pages.refused < PATIENCE) return false;
  guest.Width = width;
  guest.Height = height;
  guest.Unit = unit;
  guest.Seen = frame;
  for (const bool any : {false, true}) {
    for (size_t i = 0; i < pages.all.size(); ++i) {
      if (Settle(guest, i, any)) return true;
    }
  }

  // Where most can leave there is room first.
  const auto mayLeave = [](const Guest* one) { return frame - one->Seen > RECENT; };
  std::vector<std::pair<int64_t, size_t>> chances;
  for (size_t i = 0; i < pages.all.size(); ++i) {
    int64_t sum = 0;
    for (const Guest* one : pages.all[i].guests) sum += mayLeave(one) ? AreaOf(*one) : 0;
    if (sum > 0) chances.emplace_back(-sum, i);
  }
  std::ranges::sort(chances);
  for (const auto& [sum, number] : chances) {
    std::vector<Guest*> leaving = pages.all[number].guests;
    std::erase_if(leaving, [&](const Guest* one) { return !mayLeave(one); });
    std::ranges::sort(leaving, {}, &Guest::Seen);
    for (Guest* const one : leaving) {
      Leave(*one);
      if (Settle(guest, number, true)) return true;
    }
  }
  pages.refused = frame;
  pages.refusedArea = area;
  return false;
}

void Room::Leave(Guest& guest) {
  const Texture::Spot spot = std::exchange(guest.Spot, {});
  if (!spot.Array) return;
  Page& page = pages.all[size_t(spot.Layer)];
  std::erase(page.guests, &guest);
  page.shelves.Give({spot.X, spot.Y}, guest.Width);
  pages.refusedArea = INT64_MAX;
}

}  // namespace Engine
