#include "engine/data/CompressedPicture.h"

#define ASTCENC_DYNAMIC_LIBRARY
#include <astcenc.h>

#include <condition_variable>
#include <cstring>
#include <mutex>
#include <span>
#include <stdexcept>

#include "engine/data/Pixels.h"

namespace Engine {
namespace {

constexpr int MAX_MIP_LEVELS = 4;  // including the full-size picture
constexpr int BLOCK = CompressedPicture::BLOCK;
constexpr size_t BYTES = CompressedPicture::BYTES, PIXELS = BLOCK * BLOCK;

void Put(uint32_t number, size_t bytes, Bytes& to) {
  for (size_t i = 0; i < bytes; ++i) to.push_back(char(number >> 8 * i));
}

/// Reads a little-endian number. Null if the data is too short.
std::optional<uint32_t> Take(std::string_view& from, size_t bytes) {
  if (from.size() < bytes) return {};
  uint32_t number = 0;
  for (size_t i = 0; i < bytes; ++i) number |= uint32_t(uint8_t(from[i])) << 8 * i;
  from.remove_prefix(bytes);
  return number;
}

// ---- Run-length encoding. Two bytes give the number of different units that follow or, with the flag REPEATED, how
// often the next unit is repeated.

constexpr uint32_t REPEATED = 0x8000, MAX = REPEATED - 1;

void PackRuns(std::span<const uint8_t> units, size_t size, Bytes& to) {
  const size_t count = units.size() / size, minRepeats = size > 1 ? 2 : 6;
  const auto at = [&](size_t i) { return reinterpret_cast<const char*>(units.data() + i * size); };
  size_t start = 0;  // start of the pending run of different units
  const auto end = [&](size_t until) {
    while (start < until) {
      const size_t part = std::min<size_t>(until - start, MAX);
      Put(uint32_t(part), 2, to);
      to.append(at(start), part * size);
      start += part;
    }
  };
  for (size_t i = 0, next; i < count; i = next) {
    for (next = i + 1; next < count && std::memcmp(at(i), at(next), size) == 0;) ++next;
    if (next - i < minRepeats) continue;
    end(i);
    while (start < next) {
      const size_t part = std::min<size_t>(next - start, MAX);
      Put(uint32_t(part) | REPEATED, 2, to);
      to.append(at(i), size);
      start += part;
    }
  }
  end(count);
}

/// Returns whether the data is valid and contains exactly `count` units.
bool AreValidRuns(std::string_view packed, size_t size, size_t count) {
  while (count > 0) {
    const auto head = Take(packed, 2);
    if (!head) return false;
    const size_t part = *head & MAX, bytes = *head & REPEATED ? size : part * size;
    if (part == 0 || part > count || packed.size() < bytes) return false;
    packed.remove_prefix(bytes);
    count -= part;
  }
  return packed.empty();
}

void UnpackRuns(std::string_view packed, size_t size, size_t from, size_t to, uint8_t* units) {
  for (size_t at = 0; at < to;) {
    const uint32_t head = Take(packed, 2).value();
    const size_t part = head & MAX, first = std::max(at, from), last = std::min(at + part, to);
    const bool isRepeated = head & REPEATED;
    if (first < last && !isRepeated) {
      std::memcpy(units, packed.data() + (first - at) * size, (last - first) * size);
      units += (last - first) * size;
    }
    for (size_t i = first; isRepeated && i < last; ++i, units += size) std::memcpy(units, packed.data(), size);
    packed.remove_prefix(isRepeated ? size : part * size);
    at += part;
  }
}

// ---- ASTC blocks

using Colours = std::array<Colour32, PIXELS>;
using Block = std::array<uint8_t, BYTES>;
// Header of a block with a single colour. The colour follows.
constexpr std::array<uint8_t, 8> PLAIN{0xFC, 0xFD, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF};

Block PlainBlock(Colour32 colour) {
  Block block;
  std::ranges::copy(PLAIN, block.begin());
  size_t at = PLAIN.size();
  for (const uint8_t channel : {colour.r, colour.g, colour.b, colour.a}) block[at++] = channel, block[at++] = channel;
  return block;
}

/// ASTC encoder or decoder. Each takes 10 MB or more, so at most two of a kind exist and threads wait for a free one.
/// Only the build may use more of them.
class Coder {
 public:
  enum Kind { Quick, Careful, Reader, KINDS };

  explicit Coder(Kind kind) : _kind(kind) {
    constexpr int MAX = 2;
    {
      std::unique_lock lock(mutex);
      auto& [ready, created] = All()[kind];
      if (kind != Careful) isFree.wait(lock, [&] { return created < MAX; });
      ++created;
      if (!ready.empty()) _context = std::move(ready.back()), ready.pop_back();
    }
    if (_context) return;
    astcenc_config config;
    const float quality = kind == Careful ? ASTCENC_PRE_MEDIUM : ASTCENC_PRE_FASTEST;
    const unsigned flags = kind == Reader ? ASTCENC_FLG_DECOMPRESS_ONLY : ASTCENC_FLG_SELF_DECOMPRESS_ONLY;
    astcenc_context* newContext = nullptr;
    if (astcenc_config_init(ASTCENC_PRF_LDR, BLOCK, BLOCK, 1, quality, flags, &config) != ASTCENC_SUCCESS ||
        astcenc_context_alloc(&config, 1, &newContext) != ASTCENC_SUCCESS) {
      Release();
      throw std::runtime_error("the ASTC encoder doesn't support this processor");
    }
    _context = {newContext, astcenc_context_free};
  }
  Coder(const Coder&) = delete;
  ~Coder() { Release(); }
  /// Frees encoders until the next use. Keeps decoders: GPUs without ASTC need them all the time, and creating one
  /// takes longer than a frame.
  static void FreeTables() {
    const std::lock_guard lock(mutex);
    for (const Kind kind : {Quick, Careful}) All()[kind].ready.clear();
  }

  // Both functions process a row of blocks, as a picture that is one block high.
  void Pack(std::vector<Colour32>& strip, uint8_t* blocks) {
    astcenc_image image = Image(strip);
    if (astcenc_compress_image(_context.get(), &image, &SAME, blocks, strip.size(), 0) != ASTCENC_SUCCESS) {
      throw std::runtime_error("the ASTC encoder failed");
    }
    astcenc_compress_reset(_context.get());
  }
  void Unpack(const std::vector<uint8_t>& blocks, std::vector<Colour32>& strip) {
    astcenc_image image = Image(strip);
    astcenc_decompress_image(_context.get(), blocks.data(), blocks.size(), &image, &SAME, 0);
    astcenc_decompress_reset(_context.get());
  }

 private:
  using Context = std::unique_ptr<astcenc_context, void (*)(astcenc_context*)>;
  static constexpr astcenc_swizzle SAME{ASTCENC_SWZ_R, ASTCENC_SWZ_G, ASTCENC_SWZ_B, ASTCENC_SWZ_A};

  astcenc_image Image(std::vector<Colour32>& strip) {
    _data = strip.data();
    return {unsigned(strip.size() / BLOCK), BLOCK, 1, ASTCENC_TYPE_U8, &_data};
  }
  void Release() {
    const std::lock_guard lock(mutex);
    auto& [ready, created] = All()[_kind];
    if (_context) ready.push_back(std::move(_context));
    --created;
    isFree.notify_all();
  }

  struct Tables {
    std::vector<Context> ready;
    int created = 0;
  };
  static std::array<Tables, KINDS>& All() {
    static auto& all = *new std::array<Tables, KINDS>;  // never destroyed, since worker threads may end later
    return all;
  }
  static inline std::mutex mutex;
  static inline std::condition_variable isFree;

  const Kind _kind;
  Context _context{nullptr, astcenc_context_free};
  void* _data = nullptr;
};

/// Calls `row` with the start of each pixel row, in a single block and in a strip of `count` blocks.
template <class F> void ForRows(size_t count, size_t number, F row) {
  for (size_t y = 0; y < BLOCK; ++y) row(y * BLOCK, (y * count + number) * BLOCK);
}

/// Compresses a picture with its border, rounded up to whole blocks.
std::vector<Block> PackBlocks(const Picture& picture, const CompressedPicture::MipLevel& level, Coder::Kind kind,
                              std::optional<Coder>& coder) {
  constexpr int EDGE = CompressedPicture::EDGE;
  constexpr size_t AT_ONCE = 1024;
  const size_t width = size_t(level.Columns) * BLOCK;
  std::vector<Block> blocks(size_t(level.Columns) * size_t(level.Rows));
  std::vector<Colour32> rows(width * BLOCK), strip;
  std::vector<Colours> mixed;  // blocks with several colours
  std::vector<size_t> places;
  std::vector<uint8_t> packed;
  const auto pack = [&] {
    strip.resize(mixed.size() * PIXELS);
    packed.resize(mixed.size() * BYTES);
    for (size_t i = 0; i < mixed.size(); ++i) {
      ForRows(mixed.size(), i, [&](size_t from, size_t to) { std::copy_n(&mixed[i][from], BLOCK, &strip[to]); });
    }
    if (!mixed.empty() && !coder) coder.emplace(kind);
    if (!mixed.empty()) coder->Pack(strip, packed.data());
    for (size_t i = 0; i < mixed.size(); ++i) std::copy_n(&packed[i * BYTES], BYTES, blocks[places[i]].begin());
    mixed.clear();
    places.clear();
  };
  for (int row = 0; row < level.Rows; ++row) {
    for (int y = 0; y < BLOCK; ++y) {
      Colour32* const to = &rows[size_t(y) * width];
      const Colour32* const from = &picture.At(0, std::clamp(row * BLOCK + y - EDGE, 0, picture.Height - 1));
      Pixels::PremultiplyAlpha(from, to + EDGE, picture.Width);
      std::fill_n(to, EDGE, to[EDGE]);
      std::fill(to + EDGE + picture.Width, to + width, to[EDGE + picture.Width - 1]);
    }
    for (int column = 0; column < level.Columns; ++column) {
      const auto line = [&](size_t y) { return &rows[y * width + size_t(column) * BLOCK]; };
      const size_t place = size_t(row) * size_t(level.Columns) + size_t(column);
      const std::array<Colour32, BLOCK> plain{*line(0), *line(0), *line(0), *line(0)};
      const auto isPlain = [&](size_t y) { return std::memcmp(line(y), plain.data(), sizeof plain) == 0; };
      if (isPlain(0) && isPlain(1) && isPlain(2) && isPlain(3)) {
        blocks[place] = PlainBlock(*line(0));
        continue;
      }
      places.push_back(place);
      Colours& pixels = mixed.emplace_back();
      for (size_t y = 0; y < BLOCK; ++y) std::copy_n(line(y), BLOCK, &pixels[y * BLOCK]);
      if (mixed.size() == AT_ONCE) pack();
    }
  }
  pack();
  return blocks;
}

std::span<const uint8_t> BytesOf(const std::vector<Block>& blocks) {
  return {reinterpret_cast<const uint8_t*>(blocks.data()), blocks.size() * BYTES};
}

}  // namespace

// ---- AlphaMask

AlphaMask::AlphaMask(const Picture& picture) : _width(picture.Width), _height(picture.Height) {
  constexpr int FAINT = 26, SOLID = 128;
  static constexpr auto COVERS = [] {
    std::array<uint8_t, 256> covers{};
    for (int alpha = 1; alpha < 256; ++alpha) {
      covers[size_t(alpha)] = alpha < FAINT ? Trace : alpha < SOLID ? Faint : Solid;
    }
    return covers;
  }();
  _bits.resize(Stride() * size_t(_height));
  for (int y = 0; y < _height; ++y) {
    const Colour32* const row = _width ? &picture.At(0, y) : nullptr;
    uint8_t* const bits = _bits.data() + size_t(y) * Stride();
    for (int x = 0; x < _width; ++x) bits[x / 4] |= uint8_t(COVERS[row[x].a] << x % 4 * 2);
  }
}

// ---- CompressedPicture

void CompressedPicture::Trim() { Coder::FreeTables(); }

std::vector<CompressedPicture::MipLevel> CompressedPicture::PlanMipLevels(int width, int height) {
  std::vector<MipLevel> levels;
  const auto blocks = [](int pixels) { return (pixels + 2 * EDGE + BLOCK - 1) / BLOCK; };
  while (width > 0 && height > 0 && levels.size() < MAX_MIP_LEVELS) {
    levels.push_back({width, height, blocks(width), blocks(height), 0, 0});
    if (std::max(width, height) == 1) break;
    width = (width + 1) / 2;
    height = (height + 1) / 2;
  }
  return levels;
}

CompressedPicture::CompressedPicture(const Picture& picture, Effort effort)
    : _mipLevels(PlanMipLevels(picture.Width, picture.Height)), _mask(picture) {
  if (std::max(picture.Width, picture.Height) > MAX_SIZE)
    throw std::length_error("the picture is too large to compress");
  const auto kind = effort == Careful ? Coder::Careful : Coder::Quick;
  std::optional<Coder> coder;  // not needed if all blocks have a single colour
  Picture half;
  for (MipLevel& level : _mipLevels) {
    const bool isFirst = &level == &_mipLevels.front();
    if (!isFirst) half = (half.Empty() ? picture : half).Half();
    level.From = _packed.size();
    PackRuns(BytesOf(PackBlocks(isFirst ? picture : half, level, kind, coder)), BYTES, _packed);
    level.Size = _packed.size() - level.From;
  }
  _packed.shrink_to_fit();
}

void CompressedPicture::Write(Bytes& to) const {
  to += FORMAT;
  Put(uint32_t(Width()), 2, to);
  Put(uint32_t(Height()), 2, to);
  for (const MipLevel& level : _mipLevels) Put(uint32_t(level.Size), 4, to);
  Bytes mask;
  PackRuns(_mask._bits, 1, mask);
  Put(uint32_t(mask.size()), 4, to);
  to += _packed;
  to += mask;
}

CompressedPictureRef CompressedPicture::Read(std::string_view& file) {
  if (!file.starts_with(FORMAT)) return nullptr;
  std::string_view rest = file.substr(FORMAT.size());
  const auto width = Take(rest, 2), height = Take(rest, 2);
  if (!width || !height || std::max(*width, *height) > MAX_SIZE) return nullptr;
  std::shared_ptr<CompressedPicture> sheet(new CompressedPicture);
  sheet->_mipLevels = PlanMipLevels(int(*width), int(*height));
  size_t size = 0;
  for (MipLevel& level : sheet->_mipLevels) {
    level.From = size;
    level.Size = Take(rest, 4).value_or(0);
    size += level.Size;
  }
  const auto maskSize = Take(rest, 4);
  if (!maskSize || rest.size() < size + *maskSize) return nullptr;
  for (const MipLevel& level : sheet->_mipLevels) {
    if (!AreValidRuns(rest.substr(level.From, level.Size), BYTES, size_t(level.Columns) * size_t(level.Rows)))
      return nullptr;
  }
  AlphaMask& mask = sheet->_mask;
  mask._width = int(*width);
  mask._height = int(*height);
  const size_t count = mask.Stride() * size_t(mask._height);
  if (!AreValidRuns(rest.substr(size, *maskSize), 1, count)) return nullptr;
  mask._bits.resize(count);
  UnpackRuns(rest.substr(size, *maskSize), 1, 0, count, mask._bits.data());
  sheet->_packed = rest.substr(0, size);
  file = rest.substr(size + *maskSize);
  return sheet;
}

void CompressedPicture::Unpack(const MipLevel& level, int from, int to, uint8_t* blocks) const {
  const auto packed = std::string_view(_packed).substr(level.From, level.Size);
  UnpackRuns(packed, BYTES, size_t(from) * size_t(level.Columns), size_t(to) * size_t(level.Columns), blocks);
}

void CompressedPicture::Unpack(const MipLevel& level, int from, int to, Colour32* pixels) const {
  constexpr size_t AT_ONCE = 1024;  // so that the buffers fit into the processor's cache
  const size_t columns = size_t(level.Columns), width = columns * BLOCK, count = size_t(to - from) * columns;
  std::vector<uint8_t> blocks(count * BYTES), mixed;
  std::vector<Colour32*> places;
  std::vector<Colour32> strip;
  Unpack(level, from, to, blocks.data());
  const auto decode = [&] {
    if (places.empty()) return;
    strip.resize(places.size() * PIXELS);
    Coder(Coder::Reader).Unpack(mixed, strip);
    for (size_t i = 0; i < places.size(); ++i) {
      ForRows(places.size(), i,
              [&](size_t to, size_t from) { std::copy_n(&strip[from], BLOCK, places[i] + to / BLOCK * width); });
    }
    mixed.clear();
    places.clear();
  };
  for (size_t i = 0; i < count; ++i) {
    const uint8_t* const block = &blocks[i * BYTES];
    Colour32* const place = pixels + i / columns * BLOCK * width + i % columns * BLOCK;
    if (std::memcmp(block, PLAIN.data(), PLAIN.size()) == 0) {
      const Colour32 colour{block[9], block[11], block[13], block[15]};
      for (size_t y = 0; y < BLOCK; ++y) std::fill_n(place + y * width, BLOCK, colour);
      continue;
    }
    mixed.insert(mixed.end(), block, block + BYTES);
    places.push_back(place);
    if (places.size() == AT_ONCE) decode();
  }
  decode();
}

bool CompressedPicture::IsOpaque() const {
  if (_mipLevels.empty()) return false;
  const MipLevel& level =
      // Tests the smallest level. Each of its pixels is an average, so transparency anywhere in the picture shows
      // there.
      _mipLevels.back();
  std::vector<Colour32> pixels(size_t(level.Columns * level.Rows) * PIXELS);
  Unpack(level, 0, level.Rows, pixels.data());
  return std::ranges::all_of(pixels, [](Colour32 pixel) { return pixel.a == 255; });
}

Picture CompressedPicture::Decompress() const {
  if (_mipLevels.empty()) return {};
  const MipLevel& level = _mipLevels.front();
  Picture all(level.Columns * BLOCK, level.Rows * BLOCK);
  Unpack(level, 0, level.Rows, all.Pixels.data());
  Picture picture = all.Crop(EDGE, EDGE, level.Width, level.Height);
  Pixels::UnpremultiplyAlpha(picture);
  return picture;
}

}  // namespace Engine
