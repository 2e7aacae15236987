// Sheets that say what is on them, and cuts of pictures.
#include "game/core/CoreTest.h"
#include "game/core/framework/TextureUtility.h"
#include "game/core/services/LocalPreferences.h"

using namespace Halvo;

using Textures = CoreTest;

/// Writes a text into the last pixels, byte by byte from the front.
static Picture Sheet(int width, int height, std::string text, std::optional<size_t> claimed = {}) {
  const size_t length = claimed.value_or(text.size());
  text += {char(length >> 8), char(length & 255), 'E', 'M', 'B'};
  Picture picture(width, height, {9, 9, 9, 0});  // clear pixels keep their colours
  size_t at = size_t(width) * size_t(height) * 3 - text.size();
  for (const char c : text) {
    auto& pixel = picture.At(int(at / 3) % width, height - 1 - int(at / 3) / width);
    (at % 3 == 0 ? pixel.r : at % 3 == 1 ? pixel.g : pixel.b) = uint8_t(c);
    ++at;
  }
  return picture;
}

TEST_F(Textures, CarryTheirDescription) {
  const auto read = TextureUtility::ReadTextureMetaData;
  const Picture small = Sheet(2, 2, "{}");
  EXPECT_EQ(small.At(1, 0), (Colour32{'E', 'M', 'B', 0}));
  EXPECT_EQ(small.At(0, 0), (Colour32{'}', 0, 2, 0}));
  EXPECT_EQ(read(*Picture::FromPng(small.ToPng())), "{}");

  const std::string text = R"({"itemCoords":["庭"]})" + std::string(300, ' ');
  EXPECT_EQ(read(Sheet(13, 11, text)), text);
  EXPECT_EQ(read(Sheet(2, 2, "{}", 9)), std::string(2, '\0') + std::string(5, 9) + "{}") << "longer than the picture";
  EXPECT_EQ(read(Sheet(2, 2, "")), "");
  Picture damaged = small;
  damaged.At(1, 0).b = 'b';
  EXPECT_FALSE(read(damaged));
  EXPECT_FALSE(read(Picture(1, 1, {'E', 'M', 'B', 255})));
  EXPECT_FALSE(read(Picture()));
}

TEST_F(Textures, AreReadOnce) {
  struct Metadata : ITextureMetadata {
    std::string name, coords;
    void Parse(const std::string& code, const Json& data) override {
      name = code;
      coords = data["itemCoords"].Text("none");
    }
  };
  TextureMetaDataFactory::Add("avatar", []() -> std::shared_ptr<ITextureMetadata> { return std::make_shared<Metadata>(); });
  const auto texture = Texture::From(Sheet(9, 9, R"({"itemCoords":"old"})"));
  const auto coords = [&] {
    const MetaTexture sheet = TextureUtility::CreateMetaTexture("avatar", "cap", texture);
    EXPECT_EQ(static_cast<const Metadata&>(*sheet.Metadata).name, "cap");
    return static_cast<const Metadata&>(*sheet.Metadata).coords;
  };
  EXPECT_EQ(coords(), "old");
  texture->Set(Sheet(9, 9, R"({"itemCoords":"new"})"));
  EXPECT_EQ(coords(), "old");
  LocalPreferences::LowAvatarQuality.Set(true);
  EXPECT_EQ(coords(), "new");
  texture->Set(Picture(9, 9));
  TextureUtility::MemCachePurge();
  EXPECT_EQ(coords(), "none");
  EXPECT_FALSE(TextureUtility::CreateMetaTexture("other", "cap", texture).Metadata);
}

TEST_F(Textures, AreCutToSize) {
  Picture square(100, 100, {1, 2, 3, 255});
  square.At(0, 0).r = 50;
  const auto wide = TextureUtility::ClipTexture(Texture::From(square), 2, 1, false);
  EXPECT_EQ(wide->Size(), Vec2(200, 100));
  EXPECT_TRUE(wide->Read().At(50, 0).r == 50 && wide->Read().At(49, 0) == Colour32() && wide->Read().At(150, 0).a == 0);
  const auto source = Texture::From(square);
  EXPECT_EQ(TextureUtility::ClipTexture(source, 1, 2, true)->Size(), Vec2(50, 100));
  EXPECT_EQ(source->Width(), 0);

  const auto cells = TextureUtility::SplitSpriteSheet(Texture::From(Picture(672, 400)), 112, 112);
  ASSERT_EQ(cells.size(), 2u);
  EXPECT_EQ(cells[1]->Pixels, (Box{336, 64, 336, 336}));
  const auto sheet = Texture::From(Picture(6, 6));
  EXPECT_EQ(TextureUtility::SplitSpriteSheet(sheet, 1, 1).at(2)->Pixels, (Box{0, 0, 3, 3})) << "the top row first";
  EXPECT_EQ(TextureUtility::SplitSpriteSheet(sheet, 1, 1, 3).size(), 3u);
  EXPECT_EQ(TextureUtility::SplitSpriteSheet(sheet, 1, 5).size(), 2u) << "lower than one cell";
}
