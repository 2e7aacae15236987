#include "engine/render/Mosaic.h"

#include <bit>
#include <ranges>

namespace Engine {
namespace {

constexpr int BAND = 32;         // rows that are cut alike
constexpr int EDGE = 1;          // pixels around a piece that show its neighbours, for smooth filtering
constexpr int WIDTH = 1024;      // of the sheet
constexpr int LEAST_RUN = 32;    // columns
constexpr int LEAST_SAVING = 4;  // times

struct Span {
  int from, to;
  bool alike;
};

/// Whether each column looks like the one before it, in all rows that filtering may meet.
void Compare(const Picture& picture, int bottom, int top, std::vector<uint8_t>& alike) {
  std::ranges::fill(alike, uint8_t(1));
  for (int y = std::max(0, bottom - EDGE); y < std::min(picture.Height, top + EDGE); ++y) {
    const Colour32* const row = &picture.At(0, y);
    for (int x = 1; x < picture.Width; ++x) {
      alike[size_t(x)] &= uint8_t(std::bit_cast<uint32_t>(row[x]) == std::bit_cast<uint32_t>(row[x - 1]));
    }
  }
}

/// Long runs of columns that are alike, and what lies between them. The outermost columns of a run go to its
/// neighbours, so that the seams lie in what is plain.
std::vector<Span> Cut(const std::vector<uint8_t>& alike) {
  const int width = int(alike.size());
  std::vector<Span> spans;
  int done = 0;
  for (int from = 0, to; from < width; from = to) {
    for (to = from + 1; to < width && alike[size_t(to)];) ++to;
    const int first = from ? from + 1 : 0, last = to < width ? to - 1 : width;
    if (last - first < LEAST_RUN) continue;
    if (first > done) spans.push_back({done, first, false});
    spans.push_back({first, last, true});
    done = last;
  }
  if (done < width) spans.push_back({done, width, false});
  return spans;
}

}  // namespace

std::optional<Mosaic> Mosaic::Of(const Picture& picture) {
  constexpr int ROW = BAND + 2 * EDGE;
  Mosaic mosaic{picture.Width, picture.Height, {}, {}};
  int x = 0, y = 0;  // the next free place in the sheet
  const auto add = [&](Box place, int columns) {
    if (x + columns + 2 * EDGE > WIDTH) {
      x = 0;
      y += ROW;
    }
    mosaic.Pieces.push_back({place, {float(x + EDGE), float(y + EDGE), float(columns), place.h}});
    x += columns + 2 * EDGE;
  };
  std::vector<uint8_t> alike(size_t(picture.Width));
  for (int bottom = 0; bottom < picture.Height; bottom += BAND) {
    const int top = std::min(bottom + BAND, picture.Height);
    Compare(picture, bottom, top, alike);
    for (const Span& span : Cut(alike)) {
      const auto place = [&](int from, int to) {
        return Box{float(from), float(bottom), float(to - from), float(top - bottom)};
      };
      const auto clear = [&](int row) { return picture.At(span.from, row) == Colour32(); };
      if (!span.alike) {
        for (int from = span.from, to; from < span.to; from = to) {
          to = std::min(span.to, from + WIDTH - 2 * EDGE);
          add(place(from, to), to - from);
        }
      } else if (!std::ranges::all_of(std::views::iota(bottom, top), clear)) {
        add(place(span.from, span.to), 1);
      }
    }
    if (int64_t(y) * WIDTH * LEAST_SAVING > int64_t(picture.Width) * picture.Height) return {};
  }

  mosaic.Sheet = Picture(WIDTH, y + ROW);
  for (const auto& [place, source] : mosaic.Pieces) {
    for (int dy = -EDGE; dy < int(place.h) + EDGE; ++dy) {
      const int row = std::clamp(int(place.y) + dy, 0, picture.Height - 1);
      for (int dx = -EDGE; dx < int(source.w) + EDGE; ++dx) {
        const int column = std::clamp(int(place.x) + dx, 0, picture.Width - 1);
        mosaic.Sheet.At(int(source.x) + dx, int(source.y) + dy) = picture.At(column, row);
      }
    }
  }
  return mosaic;
}

Picture Mosaic::Whole(const Picture& sheet) const {
  Picture whole(Width, Height);
  for (const auto& [place, source] : Pieces) {
    for (int dy = 0; dy < int(place.h); ++dy) {
      const Colour32* const from = &sheet.At(int(source.x), int(source.y) + dy);
      Colour32* const to = &whole.At(int(place.x), int(place.y) + dy);
      if (source.w == place.w) std::copy_n(from, int(place.w), to);
      else std::fill_n(to, int(place.w), *from);
    }
  }
  return whole;
}

}  // namespace Engine
