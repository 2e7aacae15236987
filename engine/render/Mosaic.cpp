#include "engine/render/Mosaic.h"

#include <bit>
#include <ranges>
#include <unordered_map>

namespace Engine {
namespace {

// Positions and widths are multiples of this, so that smaller copies don't mix neighbours.
constexpr int STEP = 1 << Mosaic::COPIES;
constexpr int EDGE = STEP;            // pixels around a piece that show its neighbours, for smooth filtering
constexpr int BAND = 64;              // rows of the picture that are divided at the same columns
constexpr int ROW = BAND + 2 * EDGE;  // height of such a band in the sheet
constexpr int WIDTH = 2048;           // width of the sheet
constexpr int MIN_RUN = 32;           // minimum number of equal columns that are stored once
constexpr int TILE = 256;             // maximum width of a piece whose columns differ; equal ones are stored once

constexpr int Up(int length) { return (length + STEP - 1) / STEP * STEP; }
constexpr int Down(int length) { return length / STEP * STEP; }

struct Span {
  int from, to;
  bool alike;
};

/// Finds out whether each column equals the one before it, in all rows that filtering may read.
void Compare(const Picture& picture, int bottom, std::vector<uint8_t>& alike) {
  std::ranges::fill(alike, uint8_t(1));
  for (int y = std::max(0, bottom - EDGE); y < std::min(picture.Height, bottom + BAND + EDGE); ++y) {
    const Colour32* const row = &picture.At(0, y);
    for (int x = 1; x < picture.Width; ++x) {
      alike[size_t(x)] &= uint8_t(std::bit_cast<uint32_t>(row[x]) == std::bit_cast<uint32_t>(row[x - 1]));
    }
  }
}

/// Divides a band into long runs of equal columns, and tiles in between. The outermost columns of a run go to its
/// neighbours, so that all seams lie in plain areas.
std::vector<Span> Cut(const std::vector<uint8_t>& alike) {
  const int width = int(alike.size());
  std::vector<Span> spans;
  int done = 0;
  const auto fill = [&](int until) {
    while (done < until) {
      const int to = std::min(until, (done / TILE + 1) * TILE);
      spans.push_back({std::exchange(done, to), to, false});
    }
  };
  for (int from = 0, to; from < width; from = to) {
    for (to = from + 1; to < width && alike[size_t(to)];) ++to;
    const int first = from ? Up(from + 1) : 0, last = to < width ? Down(to - 1) : width;
    if (last - first < MIN_RUN) continue;
    fill(first);
    spans.push_back({first, last, true});
    done = last;
  }
  fill(width);
  return spans;
}

/// Places the pieces on the sheet, equal ones only once.
class Tiles {
 public:
  explicit Tiles(const Picture& picture) : _picture(picture) {}
  Picture Pixels{WIDTH, 0};

  Vec2 Add(const Span& span, int bottom) {
    // Includes the edges. Beyond the picture its border is repeated, and the edge of a run repeats the run.
    const int lower = span.alike ? span.from : 0, upper = (span.alike ? span.to : _picture.Width) - 1;
    const int columns = (span.alike ? STEP : Up(span.to - span.from)) + 2 * EDGE;
    _tile.clear();
    for (int y = bottom - EDGE; y < bottom + BAND + EDGE; ++y) {
      const Colour32* const row = &_picture.At(0, std::clamp(y, 0, _picture.Height - 1));
      for (int x = 0; x < columns; ++x) _tile.push_back(row[std::clamp(span.from - EDGE + x, lower, upper)]);
    }
    const auto key = std::hash<std::string_view>()({reinterpret_cast<const char*>(_tile.data()), _tile.size() * 4});
    const auto [first, last] = _known.equal_range(key);
    const auto known = std::find_if(first, last, [&](auto& entry) { return IsAt(entry.second, columns); });
    if (known != last) return Inner(known->second);

    if (_next.x + columns > WIDTH || Pixels.Empty()) {
      _next = {0, Pixels.Height};
      Pixels.Height += ROW;
      Pixels.Pixels.resize(size_t(Pixels.Height) * WIDTH);
    }
    for (int y = 0; y < ROW; ++y) std::copy_n(&_tile[size_t(y * columns)], columns, &Pixels.At(_next.x, _next.y + y));
    const Place place = _next;
    _known.emplace(key, place);
    _next.x += columns;
    return Inner(place);
  }

 private:
  struct Place {
    int x, y;
  };
  static Vec2 Inner(Place place) { return {float(place.x + EDGE), float(place.y + EDGE)}; }
  bool IsAt(Place place, int columns) const {
    if (place.x + columns > WIDTH) return false;
    for (int y = 0; y < ROW; ++y) {
      const auto row = std::span(_tile).subspan(size_t(y * columns), size_t(columns));
      if (!std::ranges::equal(row, std::span(&Pixels.At(place.x, place.y + y), size_t(columns)))) return false;
    }
    return true;
  }

  const Picture& _picture;
  std::vector<Colour32> _tile;
  std::unordered_multimap<size_t, Place> _known;
  Place _next{0, 0};
};

}  // namespace

Mosaic Mosaic::Of(const Picture& picture) {
  Mosaic mosaic{picture.Width, picture.Height, {}, {}};
  Tiles tiles(picture);
  std::vector<uint8_t> alike(size_t(picture.Width));
  for (int bottom = 0; bottom < picture.Height; bottom += BAND) {
    const int top = std::min(bottom + BAND, picture.Height);
    Compare(picture, bottom, alike);
    for (const Span& span : Cut(alike)) {
      const auto clear = [&](int row) { return picture.At(span.from, row) == Colour32(); };
      if (span.alike && std::ranges::all_of(std::views::iota(bottom, top), clear)) continue;
      const Vec2 at = tiles.Add(span, bottom), size{float(span.to - span.from), float(top - bottom)};
      mosaic.Pieces.push_back(
          {{float(span.from), float(bottom), size.x, size.y}, {at.x, at.y, span.alike ? float(STEP) : size.x, size.y}});
    }
  }
  mosaic.Sheet = std::move(tiles.Pixels);
  return mosaic;
}

}  // namespace Engine
