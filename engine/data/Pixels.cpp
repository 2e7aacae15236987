#include "engine/data/Pixels.h"

#include <cstring>

namespace Engine {

/// Processes 8 pixels at a time, which the compiler vectorises.
void Pixels::PremultiplyAlpha(const Colour32* from, Colour32* to, int count) {
  constexpr int BLOCK = 8;
  constexpr uint32_t RED_AND_BLUE = 0xFF00FF, HALVES = 0x800080;
  std::array<uint32_t, BLOCK> block{};
  for (; count > 0; count -= BLOCK, from += BLOCK, to += BLOCK) {
    const size_t size = count >= BLOCK ? sizeof block : size_t(count) * sizeof *from;
    std::memcpy(block.data(), from, size);
    for (uint32_t& pixel : block) {
      const uint32_t alpha = pixel >> 24;
      const uint32_t two = (pixel & RED_AND_BLUE) * alpha + HALVES, green = (pixel >> 8 & 0xFF) * alpha + 0x80;
      pixel = (pixel & 0xFF000000) | ((two + (two >> 8 & RED_AND_BLUE)) >> 8 & RED_AND_BLUE) |
              ((green + (green >> 8)) & 0xFF00);
    }
    std::memcpy(static_cast<void*>(to), block.data(), size);
  }
}

void Pixels::UnpremultiplyAlpha(Picture& picture) {
  for (auto& [r, g, b, a] : picture.Pixels) {
    if (a == 0 || a == 255) continue;
    for (uint8_t* channel : {&r, &g, &b}) *channel = uint8_t(std::min(255, (*channel * 255 + a / 2) / a));
  }
}

std::optional<std::string> Pixels::EmbeddedText(const Picture& picture) {
  constexpr std::string_view SIGNATURE = "EMB";
  constexpr size_t HEADER_SIZE = SIGNATURE.size() + 2;  // signature, and two bytes for the length of the text
  const size_t width = size_t(picture.Width), size = picture.Pixels.size() * 3;
  const auto fromEnd = [&](size_t i) {
    const size_t pixel = i / 3;
    const Colour32 c = picture.At(int(width - 1 - pixel % width), int(pixel / width));
    return char(i % 3 == 0 ? c.b : i % 3 == 1 ? c.g : c.r);
  };
  if (size < HEADER_SIZE) return std::nullopt;
  for (size_t i = 0; i < SIGNATURE.size(); ++i) {
    if (fromEnd(i) != SIGNATURE[SIGNATURE.size() - 1 - i]) return std::nullopt;
  }
  const size_t length = uint8_t(fromEnd(4)) << 8 | uint8_t(fromEnd(3));
  std::string text(length, '\0');
  for (size_t i = 0; i < length && HEADER_SIZE + i < size; ++i) text[length - 1 - i] = fromEnd(HEADER_SIZE + i);
  return text;
}

uint64_t Pixels::PngPixelCount(std::string_view png) {
  constexpr size_t SIZE = 16;  // position of the width, behind the signature and the chunk's length and type
  if (!png.starts_with("\x89PNG\r\n\x1A\n") || png.size() < SIZE + 8) return 0;
  const auto number = [&](size_t at) {
    uint64_t value = 0;
    for (size_t i = 0; i < 4; ++i) value = value << 8 | uint8_t(png[at + i]);
    return value;
  };
  return number(SIZE) * number(SIZE + 4);
}

}  // namespace Engine
