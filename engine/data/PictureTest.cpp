#include "engine/data/Picture.h"

#include <gtest/gtest.h>
#include <spng.h>

#include <random>

namespace Engine {
namespace {

Picture Noise(int width, int height) {
  std::mt19937 random(1);
  Picture picture(width, height);
  for (auto& p : picture.Pixels) p = std::bit_cast<Colour32>(uint32_t(random()));
  return picture;
}

/// Returns a complete PNG file with a text chunk of `remark` characters.
std::string PngOfWidth(uint32_t width, size_t remark = 0) {
  spng_ctx* const png = spng_ctx_new(SPNG_CTX_ENCODER);
  spng_ihdr header{width, 1, 8, SPNG_COLOR_TYPE_GRAYSCALE, 0, 0, 0};
  spng_set_option(png, SPNG_ENCODE_TO_BUFFER, 1);
  spng_set_ihdr(png, &header);
  std::string letters(remark, 'x');
  spng_text text{.keyword = "Comment", .type = SPNG_ZTXT, .length = remark, .text = letters.data()};
  if (remark) spng_set_text(png, &text, 1);
  const std::string row(width, 'x');
  spng_encode_image(png, row.data(), row.size(), SPNG_FMT_PNG, SPNG_ENCODE_FINALIZE);
  size_t size;
  int error;
  void* const bytes = spng_get_png_buffer(png, &size, &error);
  const std::string file(static_cast<char*>(bytes), size);
  std::free(bytes);
  spng_ctx_free(png);
  return file;
}

TEST(Picture, PngIsLossless) {
  Picture picture = Noise(17, 5);
  picture.At(3, 0) = {1, 2, 3, 0};
  const auto back = Picture::FromPng(picture.ToPng());
  ASSERT_TRUE(back);
  EXPECT_EQ(back->Width, 17);
  EXPECT_EQ(back->Pixels, picture.Pixels);
  EXPECT_EQ(Picture().ToPng(), "");
}

TEST(Picture, DamagedAndHugeFilesAreRejected) {
  const std::string file = Noise(20, 20).ToPng();
  EXPECT_FALSE(Picture::FromPng(""));
  EXPECT_FALSE(Picture::FromPng("<html>"));
  EXPECT_FALSE(Picture::FromPng(std::string_view(file).substr(0, file.size() / 2)));
  const Picture small = Noise(5, 4);
  const std::string whole = small.ToPng();
  for (size_t bit = 0; bit < whole.size() * 8; ++bit) {
    std::string changed = whole;
    changed[bit / 8] = char(changed[bit / 8] ^ 1 << bit % 8);
    const auto read = Picture::FromPng(changed);
    EXPECT_TRUE(!read || read->Pixels == small.Pixels) << bit;
  }
  EXPECT_EQ(Picture::FromPng(PngOfWidth(Picture::MAX_SIZE))->At(8191, 0), (Colour32{'x', 'x', 'x', 255}));
  EXPECT_FALSE(Picture::FromPng(PngOfWidth(Picture::MAX_SIZE + 1)));
  EXPECT_TRUE(Picture::FromPng(PngOfWidth(1, 1000)));
  EXPECT_FALSE(Picture::FromPng(PngOfWidth(1, 10'000'000)));  // the long text compresses to a thousandth of its size
  EXPECT_THROW(Picture(Picture::MAX_SIZE + 1, 1), std::length_error);
}

TEST(Picture, HalfSizeAveragesVisiblePixels) {
  Picture picture(3, 2, {100, 10, 0, 255});
  picture.At(1, 0) = {200, 90, 8, 255};
  picture.At(0, 1) = {255, 255, 255, 0};  // transparent, so its colour must not affect the average
  picture.At(1, 1) = {255, 255, 255, 0};
  const Picture half = picture.Half();
  EXPECT_EQ(half.Width, 2);
  EXPECT_EQ(half.Pixels, (std::vector<Colour32>{{150, 50, 4, 128}, {100, 10, 0, 255}}));
  EXPECT_TRUE(Picture().Half().Empty());
}

TEST(Picture, CropAndPasteClip) {
  const Picture picture = Noise(4, 3);
  const Picture block = picture.Crop(-1, 1, 3, 10);
  EXPECT_EQ(block.Width, 2);
  EXPECT_EQ(block.Height, 2);
  EXPECT_EQ(block.At(1, 0), picture.At(1, 1));
  EXPECT_TRUE(picture.Crop(4, 0, 2, 2).Empty() && picture.Crop(0, 0, -1, 2).Empty());
  EXPECT_TRUE(picture.Crop(INT_MAX, INT_MIN, INT_MAX, INT_MAX).Empty());

  Picture target(4, 3);
  target.Paste(-3, 2, picture);
  EXPECT_EQ(target.At(0, 2), picture.At(3, 0));
  EXPECT_EQ(std::ranges::count(target.Pixels, Colour32()), 11);
  target.Paste(9, 9, picture);
  target.Paste(0, 0, Picture());
}

TEST(Picture, PacksWithoutOverlap) {
  std::vector<Picture> pictures{Noise(30, 7), Picture(), Picture(0, 5), Noise(5, 40), Noise(64, 1)};
  for (int i = 0; i < 50; ++i) pictures.push_back(Picture(1 + i % 9, 1 + i % 7, {uint8_t(i), 0, 0, 255}));
  std::vector<Box> places;
  const Picture all = Picture::Pack(pictures, 1, 4096, &places);
  ASSERT_EQ(places.size(), pictures.size());
  EXPECT_EQ(places[1], Box());
  std::vector<int> used(all.Pixels.size());
  for (size_t i = 0; i < pictures.size(); ++i) {
    const int x = int(places[i].x * all.Width), y = int(places[i].y * all.Height);
    const auto& picture = pictures[i];
    if (picture.Empty()) continue;
    ASSERT_EQ(all.Crop(x, y, picture.Width, picture.Height).Pixels, picture.Pixels) << i;
    for (int v = y; v < std::min(y + picture.Height + 1, all.Height); ++v) {
      for (int u = x; u < std::min(x + picture.Width + 1, all.Width); ++u) ASSERT_EQ(used[v * all.Width + u]++, 0);
    }
  }
  EXPECT_LE(all.Pixels.size(), 128u * 64);
  EXPECT_THROW(Picture::Pack(pictures, 1, 63, &places), std::length_error);
  EXPECT_TRUE(Picture::Pack({Picture()}, 1, 64, &places).Empty());
}

}  // namespace
}  // namespace Engine
