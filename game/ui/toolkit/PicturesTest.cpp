// Pictures and texts with whatever callers and players give them.
#include "game/ui/toolkit/UITest.h"

using namespace Halvo;

using PicturesTest = ControlTest;

TEST_F(PicturesTest, PicturesGiveDownloadsBackOnce) {
  struct Loader final : Owner, ITextureLoader {
    std::string released;
    Task<TextureRef> CreateLoadTask(std::string) override { co_return nullptr; }
    bool ClearCacheFile(std::string_view url) override {
      released += std::string(url) + " ";
      return false;
    }
  } loader;
  const TextureRef texture = Texture::From(Picture(1, 1));
  auto& image = Put(Factory().CreateImage(40, 40, 0xFFFFFF, 1));
  image.SetImage(texture, "a", loader).SetImage(texture, "b", loader);
  image.UnsetImage();
  EXPECT_EQ(loader.released, "a ");
  image.DestroyTexture();
  image.SetImage(nullptr);
  EXPECT_EQ(loader.released, "a b ");
  image.SetImage(texture, "c", loader);
  image.Host().Destroy();
  Play(1);
  EXPECT_EQ(loader.released, "a b c ");
}

TEST_F(PicturesTest, MissingPicturesLeaveNothingToSee) {
  auto& image = Put(Factory().CreateImage(40, 40, 0xFFFFFF, 1));
  EXPECT_FALSE(image.ImageComponent().Picture) << "a plain area";
  image.SetImage(Resources::Get<Sprite>("ui/there is none"));
  ASSERT_TRUE(image.ImageComponent().Picture);
  EXPECT_FALSE(image.ImageComponent().Picture->Source);
  EXPECT_THROW(image.SetYRColor(YRColor(0x123456)), std::invalid_argument);
  EXPECT_EQ(image.SetYRColor(YRColor::Green78DBAD, 0.5f).Color(), Colour::Rgb(0x78DBAD, 0.5f));
}

TEST_F(PicturesTest, TextsKeepAllWhenTheirFontChanges) {
  auto& text = Put(Factory().CreateText(100, 20, 14, "A-OTF-UDShinMGoPr6N-DeBold", 0x99784C, 1, 1));
  text.SetText("abc").SetOutline(0xFF0000, 2, 2);
  const Text& drawn = text.TextComponent();
  EXPECT_EQ(drawn.Look, UIConstant::GetOutlineFontMaterial(14, 0xFF0000, false));
  EXPECT_NE(drawn.Look, UIConstant::GetOutlineFontMaterial(15, 0xFF0000, false));
  EXPECT_EQ(drawn.Font(), "A-OTF-UDShinMGoPr6N-Bold") << "outlined texts are strong";

  text.SetFontFamily("Arial");
  EXPECT_EQ(drawn.Font() + " " + text.Text() + " " + std::to_string(text.TextFontSize()), "Arial abc 14");
  EXPECT_EQ(text.Host().Get<Outline>()->Distance, (Vec2{2, 2}));
  text.UnsetOutline();
  EXPECT_EQ(text.Host().Get<Outline>()->Distance, Vec2());
  EXPECT_EQ(text.SetOutline().Host().Get<Outline>()->Distance, (Vec2{2, 2}));
  text.UnsetOutline().SetFontFamily("A-OTF-UDShinMGoPr6N-Bold");
  EXPECT_EQ(drawn.Font(), "A-OTF-UDShinMGoPr6N-DeBold") << "its weight is that of the template";

  EXPECT_EQ(text.SetLineSpacing(0.71f).TextComponent().LineSpacing, 1);
  EXPECT_LT(text.SetLineSpacing(0.7f).TextComponent().LineSpacing, 0.9f);
  EXPECT_EQ(text.SetAlignment(TextAnchor(9)).TextComponent().Align, TextAnchor::UpperLeft);
  EXPECT_TRUE(text.IsEqual("abcdef"));
  EXPECT_FALSE(text.IsEqual("abd"));
  EXPECT_FALSE(text.SetText("").IsEqual("abc"));
}

TEST_F(PicturesTest, NewFadesReplaceOldOnesSilently) {
  auto& image = Put(Factory().CreateElasticImage(40, 40, 0xFF0000, 1));
  std::string heard;
  image.HideGradually([&] { heard += "hidden "; }, 1);
  Wait(0.2);
  image.ShowGradually(0.5f, [&] { heard += "shown "; });
  image.MoveY(
      -300, [&] { heard += "down "; }, 1);
  image.MoveX(200, [&] { heard += "right "; });
  Wait(1.2);
  EXPECT_EQ(heard, "shown right ");
  EXPECT_EQ(image.ImageComponent().Tint, Colour::Rgb(0xFF0000, 0.5f));
  EXPECT_GT(image.Y(), -300);
  image.Resize(80, 20);
  EXPECT_EQ(image.Width(), 80);
  Wait(0.2);
  EXPECT_FLOAT_EQ(image.Image().Width(), 80);
}
