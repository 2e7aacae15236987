#include "engine/data/Picture.h"

#include <spng.h>

#include <bit>
#include <cstdlib>
#include <cstring>
#include <stdexcept>

#define STB_RECT_PACK_IMPLEMENTATION
#define STBRP_STATIC
#include <stb/stb_rect_pack.h>

namespace Engine {
namespace {

static_assert(sizeof(Colour32) == 4, "pixels are passed to libraries as bytes");

struct FreePng {
  void operator()(spng_ctx* png) const { spng_ctx_free(png); }
};
using Png = std::unique_ptr<spng_ctx, FreePng>;

/// The part of [at, at + size) that lies in [0, limit).
struct Span {
  Span(int at, int size, int limit)
      : from(std::clamp<int64_t>(at, 0, limit)),
        size(int(std::clamp<int64_t>(int64_t(at) + size, from, limit) - from)) {}
  int from, size;
};

bool Fits(std::vector<stbrp_rect>& boxes, int width, int height, int gap) {
  std::vector<stbrp_node> nodes(width + gap);
  stbrp_context context;
  stbrp_init_target(&context, width + gap, height + gap, nodes.data(), int(nodes.size()));
  return stbrp_pack_rects(&context, boxes.data(), int(boxes.size()));
}

/// Returns the average colour, weighted by alpha.
Colour32 Mean(Colour32 one, Colour32 two, Colour32 three, Colour32 four) {
  const uint32_t a = std::bit_cast<uint32_t>(one), b = std::bit_cast<uint32_t>(two);
  const uint32_t c = std::bit_cast<uint32_t>(three), d = std::bit_cast<uint32_t>(four);
  if (((a ^ b) | (a ^ c) | (a ^ d)) >> 24 == 0) {  // equal alpha: adds two channels at a time
    constexpr uint32_t EVEN = 0xFF00FF, HALVES = 0x20002;
    const uint32_t even = (a & EVEN) + (b & EVEN) + (c & EVEN) + (d & EVEN) + HALVES;
    const uint32_t odd = (a >> 8 & EVEN) + (b >> 8 & EVEN) + (c >> 8 & EVEN) + (d >> 8 & EVEN) + HALVES;
    return std::bit_cast<Colour32>((even >> 2 & EVEN) | (odd >> 2 & EVEN) << 8);
  }
  const int shown = one.a + two.a + three.a + four.a;
  const auto mean = [&](auto channel) {
    const int sum = one.*channel * one.a + two.*channel * two.a + three.*channel * three.a + four.*channel * four.a;
    return uint8_t((sum + shown / 2) / shown);
  };
  return {mean(&Colour32::r), mean(&Colour32::g), mean(&Colour32::b), uint8_t((shown + 2) / 4)};
}

}  // namespace

Picture::Picture(int width, int height, Colour32 colour) : Width(width), Height(height) {
  if (width < 0 || height < 0 || width > MAX_SIZE || height > MAX_SIZE) throw std::length_error("invalid picture size");
  Pixels.resize(size_t(width) * height, colour);
}

std::optional<Picture> Picture::FromPng(std::string_view file) {
  const Png png(spng_ctx_new(0));
  spng_ihdr header;
  spng_set_image_limits(png.get(), MAX_SIZE, MAX_SIZE);
  // Limit for text chunks and colour profiles, which can unpack to a huge size.
  const size_t maxSize = file.size() + (4 << 20);
  spng_set_chunk_limits(png.get(), maxSize, maxSize);
  spng_set_crc_action(png.get(), SPNG_CRC_ERROR, SPNG_CRC_DISCARD);
  const bool good =
      spng_set_png_buffer(png.get(), file.data(), file.size()) == 0 && spng_get_ihdr(png.get(), &header) == 0 &&
      uint64_t(header.width) * header.height <= MAX_PIXELS &&
      spng_decode_image(png.get(), nullptr, 0, SPNG_FMT_RGBA8, SPNG_DECODE_TRNS | SPNG_DECODE_PROGRESSIVE) == 0;
  if (!good) return {};
  Picture picture(int(header.width), int(header.height));
  spng_row_info row;
  int error;
  while ((error = spng_get_row_info(png.get(), &row)) == 0) {
    Colour32& start = picture.At(0, picture.Height - 1 - int(row.row_num));
    error = spng_decode_row(png.get(), &start, size_t(picture.Width) * 4);
    if (error) break;
  }
  if (error != SPNG_EOI || spng_decode_chunks(png.get()) != 0) return {};  // checks the checksums behind the last row
  return picture;
}

Bytes Picture::ToPng() const {
  if (Empty()) return {};
  const Png png(spng_ctx_new(SPNG_CTX_ENCODER));
  spng_ihdr header{};
  header.width = uint32_t(Width);
  header.height = uint32_t(Height);
  header.bit_depth = 8;
  header.color_type = SPNG_COLOR_TYPE_TRUECOLOR_ALPHA;
  spng_set_option(png.get(), SPNG_ENCODE_TO_BUFFER, 1);
  int error = spng_set_ihdr(png.get(), &header);
  const int flags = SPNG_ENCODE_PROGRESSIVE | SPNG_ENCODE_FINALIZE;
  if (!error) error = spng_encode_image(png.get(), nullptr, 0, SPNG_FMT_PNG, flags);
  for (int y = Height; !error && y-- > 0;) error = spng_encode_row(png.get(), &At(0, y), size_t(Width) * 4);
  size_t size = 0;
  const std::unique_ptr<void, decltype(&std::free)> bytes(
      error == SPNG_EOI ? spng_get_png_buffer(png.get(), &size, &error) : nullptr, std::free);
  if (!bytes) throw std::runtime_error(std::string("cannot encode a picture: ") + spng_strerror(error));
  return Bytes(static_cast<const char*>(bytes.get()), size);
}

Picture Picture::Half() const {
  Picture half((Width + 1) / 2, (Height + 1) / 2);
  for (int y = 0; y < half.Height; ++y) {
    const Colour32 *low = &At(0, y * 2), *high = &At(0, std::min(y * 2 + 1, Height - 1));
    for (int x = 0; x < half.Width; ++x) {
      const int left = x * 2, right = std::min(left + 1, Width - 1);
      half.At(x, y) = Mean(low[left], low[right], high[left], high[right]);
    }
  }
  return half;
}

Picture Picture::Crop(int x, int y, int width, int height) const {
  const Span across(x, width, Width), up(y, height, Height);
  Picture block(across.size, up.size);
  if (block.Empty()) return block;
  for (int row = 0; row < up.size; ++row) std::copy_n(&At(across.from, up.from + row), across.size, &block.At(0, row));
  return block;
}

void Picture::Paste(int x, int y, const Picture& other) {
  const Span across(x, other.Width, Width), up(y, other.Height, Height);
  if (across.size == 0) return;
  for (int row = 0; row < up.size; ++row) {
    std::copy_n(&other.At(across.from - x, up.from + row - y), across.size, &At(across.from, up.from + row));
  }
}

Picture Picture::Pack(const std::vector<Picture>& pictures, int gap, int limit, std::vector<Box>* places) {
  std::vector<stbrp_rect> boxes;
  size_t area = 0;
  int widest = 0, highest = 0;
  for (size_t i = 0; i < pictures.size(); ++i) {
    const auto& picture = pictures[i];
    if (picture.Empty()) continue;
    boxes.push_back({int(i), picture.Width + gap, picture.Height + gap, 0, 0, 0});
    area += picture.Pixels.size();
    widest = std::max(widest, picture.Width);
    highest = std::max(highest, picture.Height);
  }
  if (places) places->assign(pictures.size(), {});
  if (boxes.empty()) return {};

  // Sides that are powers of two make the fractions exact.
  limit = int(std::bit_floor(unsigned(std::clamp(limit, 1, MAX_SIZE))));
  int width = int(std::bit_ceil(unsigned(widest))), height = int(std::bit_ceil(unsigned(highest)));
  while (size_t(width) * height < area || (std::max(width, height) <= limit && !Fits(boxes, width, height, gap))) {
    (width <= height ? width : height) *= 2;
  }
  if (std::max(width, height) > limit) throw std::length_error("pictures do not fit into " + std::to_string(limit));

  Picture all(width, height);
  for (auto& box : boxes) {
    const auto& picture = pictures[box.id];
    all.Paste(box.x, box.y, picture);
    if (!places) continue;
    (*places)[box.id] = {float(box.x) / width, float(box.y) / height, float(picture.Width) / width,
                         float(picture.Height) / height};
  }
  return all;
}

Picture::Frame Picture::PackFrames(std::vector<Frame>& frames, int gap, int limit) {
  constexpr double SLACK = 1.06;  // estimated area that packing wastes
  std::vector<stbrp_rect> boxes;
  double area = 0;
  int width = 0;
  for (size_t i = 0; i < frames.size(); ++i) {
    const Frame& frame = frames[i];
    if (frame.Width <= 0 || frame.Height <= 0) continue;
    boxes.push_back({int(i), frame.Width + gap, frame.Height + gap, 0, 0, 0});
    area += double(boxes.back().w) * boxes.back().h;
    width = std::max(width, boxes.back().w);
  }
  if (boxes.empty()) return {};
  width = std::min(std::max(width, int(std::sqrt(area * SLACK)) + 1), limit + gap);
  std::vector<stbrp_node> nodes{size_t(width)};
  stbrp_context context;
  stbrp_init_target(&context, width, limit + gap, nodes.data(), width);
  if (!stbrp_pack_rects(&context, boxes.data(), int(boxes.size()))) {
    throw std::length_error("pictures do not fit into " + std::to_string(limit));
  }
  Frame all;
  for (const auto& box : boxes) {
    Frame& frame = frames[size_t(box.id)];
    frame.X = box.x;
    frame.Y = box.y;
    all.Width = std::max(all.Width, frame.X + frame.Width);
    all.Height = std::max(all.Height, frame.Y + frame.Height);
  }
  return all;
}

}  // namespace Engine
