#include <gmock/gmock.h>

#include <random>

#include "engine/data/Pixels.h"
#include "engine/render/TextureSource.h"

namespace Engine {
namespace {

/// Discs with soft edges, thin lines and a colour gradient on a transparent background.
Picture Drawing(int width, int height) {
  Picture picture(width, height);
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      const float cover = std::clamp(40.5f - std::hypot(float(x % 120) - 60, float(y % 100) - 50), 0.f, 1.f);
      if (cover > 0)
        picture.At(x, y) = {uint8_t(90 + x % 120), uint8_t(200 - y % 100), uint8_t(x / 120 * 9 + y / 100),
                            uint8_t(cover * 255)};
      if (x == y / 2 + 10) picture.At(x, y) = {127, 88, 53, 255};
    }
  }
  return picture;
}

/// Returns the average difference of all channels, in hundredths of a colour step.
int Difference(Picture a, Picture b) {
  EXPECT_TRUE(a.Width == b.Width && a.Height == b.Height);
  Pixels::PremultiplyAlpha(a.Pixels.data(), a.Pixels.data(), int(a.Pixels.size()));
  Pixels::PremultiplyAlpha(b.Pixels.data(), b.Pixels.data(), int(b.Pixels.size()));
  int64_t sum = 0;
  for (size_t i = 0; i < a.Pixels.size(); ++i) {
    for (const auto channel : {&Colour32::r, &Colour32::g, &Colour32::b, &Colour32::a}) {
      sum += std::abs(int(a.Pixels[i].*channel) - int(b.Pixels[i].*channel));
    }
  }
  return int(sum * 25 / int64_t(a.Pixels.size()));
}

TEST(Packages, LookLikeThePictureAndTakeLessSpace) {
  const Picture picture = Drawing(601, 403);
  Bytes file = "before";
  PicturePackage(picture).Write(file);
  EXPECT_LT(file.size(), picture.Pixels.size());
  std::string_view rest = std::string_view(file).substr(6);
  const auto package = PicturePackage::Read(rest);
  ASSERT_TRUE(package);
  EXPECT_TRUE(rest.empty());
  EXPECT_FALSE(package->Text);
  const CompressedPicture& sheet = *package->Sheets.at(0);
  EXPECT_LT(Difference(sheet.Decompress(), picture), 40);
  const AlphaMask& mask = sheet.Mask();
  for (int y = 0; y < picture.Height; ++y) {
    for (int x = 0; x < picture.Width; ++x) {
      const int alpha = picture.At(x, y).a;
      ASSERT_EQ(mask.At(x, y), alpha > 127 ? 3 : alpha > 25 ? 2 : alpha > 0 ? 1 : 0);
    }
  }
}

TEST(Packages, KeepPlainColoursAndTexts) {
  Picture picture(60, 20, {12, 200, 7, 255});
  // Embeds "hi" leftwards from the lower right corner: "EMB", the length as two bytes (0, 2), and the letters.
  for (int i = 0; i < 7; ++i) {
    const char c = i < 3 ? "BME"[i] : i == 3 ? '\2' : i == 4 ? '\0' : "ih"[i - 5];
    Colour32& pixel = picture.At(59 - i / 3, 0);
    (i % 3 == 0 ? pixel.b : i % 3 == 1 ? pixel.g : pixel.r) = uint8_t(c);
  }
  const PicturePackage package(picture);
  EXPECT_EQ(package.Text, "hi");
  EXPECT_EQ(package.Sheets.at(0)->Decompress().At(5, 5), (Colour32{12, 200, 7, 255}));
}

TEST(Packages, DamagedFilesAreRefused) {
  Picture large = Drawing(2060, 5);
  large.Paste(30, 0, Picture(700, 5));
  std::mt19937 random(1);
  for (const Picture& picture : {Drawing(130, 90), large}) {
    Bytes file;
    PicturePackage(picture).Write(file);
    for (size_t size = 0; size < file.size(); size += 7) {
      std::string_view cut = std::string_view(file).substr(0, size);
      EXPECT_FALSE(PicturePackage::Read(cut)) << size;
    }
    for (int i = 0; i < 1000; ++i) {  // damaged files are either rejected or can be unpacked
      Bytes changed = file;
      changed[random() % (i % 2 ? 200 : file.size())] = char(random());
      std::string_view rest = changed;
      if (const auto package = PicturePackage::Read(rest)) CompressedTextureSource(package).Read();
    }
    file[7] = '0';  // the format's version
    std::string_view old = file;
    EXPECT_FALSE(PicturePackage::Read(old));
  }
}

TEST(Packages, HoldLargePicturesOnSeveralSheets) {
  const Picture picture = Drawing(2600, 700);
  Bytes file;
  PicturePackage(picture).Write(file);
  std::string_view rest = file;
  const auto package = PicturePackage::Read(rest);
  ASSERT_TRUE(package);
  EXPECT_GT(package->Sheets.size(), 1u);
  std::vector<Picture> sheets;
  for (const auto& sheet : package->Sheets) sheets.push_back(sheet->Decompress());
  for (const auto& piece : package->Pieces) {
    const Picture& sheet = sheets.at(size_t(piece.Sheet));
    const auto block = [](const Picture& from, const Box& box) {
      return from.Crop(int(box.x), int(box.y), int(box.w), int(box.h));
    };
    if (piece.Place.w == piece.Source.w) {
      EXPECT_LT(Difference(block(sheet, piece.Source), block(picture, piece.Place)), 60);
    }
  }
}

}  // namespace
}  // namespace Engine
