#include "engine/render/text/GlyphAtlas.h"

#include <cstdlib>

#include "engine/base/Log.h"
#include "engine/render/Gpu.h"
#include "engine/render/TextureSource.h"
#include "engine/render/text/GlyphDrawing.h"
#include "engine/scene/World.h"

namespace Engine {
namespace {

constexpr int BANDS = GlyphAtlas::PAGE / GlyphAtlas::BAND;
static_assert(BANDS * GlyphAtlas::MAX_PAGES == 64);

/// Possible numbers of rows in a band. There are few, so that bands get full.
constexpr int ROWS[]{16, 12, 10, 8, 6, 5, 4, 3, 2, 1};

/// Page that stores only the alpha of white pixels, in memory and on the GPU.
class WhitePage final : public TextureSource {
 public:
  explicit WhitePage(size_t layer) : _spot{Gpu::WHITE, int(layer), 0, 0, {}, Vec2{1, 1} / float(PAGE)} {}

  bool Put(int x, int y, const Picture& part) override {
    for (int row = 0; row < part.Height; ++row) {
      uint8_t* to = &_cover[size_t(y + row) * PAGE + size_t(x)];
      for (int column = 0; column < part.Width; ++column) *to++ = part.At(column, row).a;
    }
    Rows& rows = _changed[size_t(y / GlyphAtlas::BAND)];
    rows = {rows.From < rows.To ? std::min(rows.From, y) : y, std::max(rows.To, y + part.Height)};
    return true;
  }

  const Texture::GpuRegion& EnsureUploaded(float) override {
    static constexpr Texture::GpuRegion NOWHERE;
    static unsigned made = 0;  // context that the shared array was made for
    if (!Gpu::Ready()) return NOWHERE;
    if (std::exchange(made, Gpu::ContextId()) != Gpu::ContextId()) {
      Gpu::MakeShared(Gpu::WHITE, PAGE, GlyphAtlas::MAX_PAGES, Gpu::Format::White);
    }
    if (std::exchange(_context, Gpu::ContextId()) != Gpu::ContextId()) _changed = {{{0, PAGE}}};
    for (Rows& rows : _changed) {
      const auto [from, to] = std::exchange(rows, {});
      if (from < to) Gpu::Write(_spot.Array, _spot.Layer, 0, from, PAGE, to - from, &_cover[size_t(from) * PAGE]);
    }
    return _spot;
  }

  Picture Read() const override {
    Picture picture(PAGE, PAGE, {255, 255, 255, 0});
    for (size_t i = 0; i < picture.Pixels.size(); ++i) picture.Pixels[i].a = _cover[i];
    return picture;
  }

 private:
  static constexpr int PAGE = GlyphAtlas::PAGE;
  const Texture::GpuRegion _spot;
  // The system provides zeroed memory bit by bit, with each new glyph. Filling all of it at once would take longer than
  // a frame.
  const std::unique_ptr<uint8_t[], void (*)(void*)> _cover{static_cast<uint8_t*>(std::calloc(PAGE, PAGE)), std::free};
  struct Rows {
    int From = 0, To = 0;
  };
  std::array<Rows, BANDS> _changed;  // rows of each band that have to be uploaded
  unsigned _context = 0;             // context of the last upload
};

}  // namespace

GlyphAtlas& GlyphAtlas::Shared() {
  static GlyphAtlas& atlas = *new GlyphAtlas;  // never destroyed: texts may outlive static objects
  [[maybe_unused]] static const bool joined = [] {
    World::AddFrameFunction(Stage::Layout, [] { Shared().NextFrame(); });
    return true;
  }();
  return atlas;
}

size_t GlyphAtlas::Hash::operator()(const GlyphKey& key) const {
  const uint64_t low = key.Index | uint64_t(key.Size) << 32 | uint64_t(key.Dilation) << 48;
  const uint64_t high = reinterpret_cast<uintptr_t>(key.Face) + key.Phase * 2 + key.Italic;
  uint64_t mixed = (low ^ high * 0x9E3779B97F4A7C15) * 0xBF58476D1CE4E5B9;
  return mixed ^ mixed >> 31;
}

bool GlyphAtlas::IsBudgetSpent() const {
  constexpr int ENOUGH = 40;
  return _drawn >= ENOUGH && !CompressedTextureSource::FullQualityScope::IsWanted();
}

void GlyphAtlas::MarkUsed(Bands bands) {
  for (; bands; bands &= bands - 1) _bands[size_t(std::countr_zero(bands))].Used = _frame;
}

bool GlyphAtlas::IsUnchangedSince(Bands bands, unsigned age) const {
  for (; bands; bands &= bands - 1) {
    if (_bands[size_t(std::countr_zero(bands))].Since > age) return false;
  }
  return true;
}

GlyphAtlas::Band* GlyphAtlas::FindRoom(int rows) {
  const int columns = PAGE / (BAND / rows);
  for (Band& band : _bands) {
    if (band.Rows == rows && band.Filled < rows * columns) return &band;
  }
  const auto empty = std::ranges::find(_bands, 0, &Band::Rows);
  if (empty != _bands.end()) return &*empty;
  constexpr unsigned LONG = 600;  // frames; a band that was unused for longer is emptied before another page is added
  const auto last = std::ranges::min_element(_bands, {}, &Band::Used);
  if (_pages.size() < MAX_PAGES && (last == _bands.end() || _frame - last->Used < LONG)) {
    _pages.push_back(std::make_shared<Texture>(PAGE, PAGE, std::make_unique<WhitePage>(_pages.size())));
    _bands.resize(_bands.size() + BANDS);
    return &_bands[_bands.size() - BANDS];
  }
  Band& oldest = *last;
  if (oldest.Used == _frame) return nullptr;
  const auto place = uint8_t(&oldest - _bands.data());
  std::erase_if(_glyphs, [&](auto& entry) { return !entry.second.Width || entry.second.Band == place; });
  oldest = {.Since = ++_age};
  return &oldest;
}

const GlyphPicture* GlyphAtlas::Find(const GlyphKey& key) {
  if (const auto found = _glyphs.find(key); found != _glyphs.end()) {
    if (found->second.Width) _bands[found->second.Band].Used = _frame;
    return &found->second;
  }
  _drawn += key.Dilation ? 4 : 1;
  const GlyphBitmap bitmap = DrawGlyph(key, BAND);
  if (bitmap.Coverage.empty()) return &_glyphs[key];

  const int size = std::max(bitmap.Width, bitmap.Height),
            rows = *std::ranges::find_if(ROWS, [&](int rows) { return size <= BAND / rows; }), cell = BAND / rows,
            columns = PAGE / cell;
  Band* const band = FindRoom(rows);
  if (!band) {
    Log::WriteThrottled(LogLevel::Warning, "too many different glyphs are visible at once for the glyph atlas");
    return nullptr;
  }
  const int place = int(band - _bands.data()), page = place / BANDS;
  band->Rows = rows;
  band->Used = _frame;
  const int column = band->Filled % columns, row = band->Filled / columns;
  ++band->Filled;

  Picture picture(cell, cell, {255, 255, 255, 0});
  for (int y = 0; y < bitmap.Height; ++y) {
    for (int x = 0; x < bitmap.Width; ++x)
      picture.At(x, y).a = bitmap.Coverage[size_t(y) * size_t(bitmap.Width) + size_t(x)];
  }
  const int x = column * cell, y = place % BANDS * BAND + row * cell;
  _pages[size_t(page)]->Put(x, y, picture);
  return &(_glyphs[key] = {uint16_t(x), uint16_t(y), uint16_t(bitmap.Width), uint16_t(bitmap.Height),
                           int16_t(bitmap.Left), int16_t(bitmap.Bottom), uint8_t(page), uint8_t(place)});
}

}  // namespace Engine
