// Tests of pictures and texts with all kinds of input.
#include <gmock/gmock.h>

#include "game/core/services/URLConfiguration.h"
#include "game/framework/Refetch.h"
#include "game/ui/toolkit/Pictures.h"
#include "game/ui/toolkit/UITest.h"

using namespace Halvo;

using PicturesTest = ControlTest;

TEST_F(PicturesTest, ImagesReleaseDownloadsOnce) {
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
  RunFrames(1);
  EXPECT_EQ(loader.released, "a b c ");
}

namespace {

/// Pictures are delivered when the test calls Send().
class DownloadedPictures : public ControlTest {
 protected:
  struct Host final : Owner, ITextureLoader {
    std::vector<std::string> requested;
    std::map<std::string, AsyncResult<TextureRef>> waits;
    std::map<std::string, int, std::less<>> shows;  // number of references by URL

    Task<TextureRef> CreateLoadTask(std::string url) override {
      ++shows[url];
      if (!waits.contains(url)) requested.push_back(url), waits.emplace(url, AsyncResult<TextureRef>());
      return Wait(waits.at(url));
    }
    static Task<TextureRef> Wait(AsyncResult<TextureRef> load) { co_return co_await load; }
    bool ClearCacheFile(std::string_view url) override { return --shows.find(url)->second > 0; }
    void Send(const std::string& url, TextureRef picture = Texture::From(Picture(10, 20))) {
      picture ? waits.at(url).TrySet(picture)
              : waits.at(url).TryFail(std::make_exception_ptr(std::runtime_error("404")));
    }
  };

  static bool IsSeen(const YRImage& image) { return image.ImageComponent().Picture->Source != nullptr; }
  YRImage& NewImage() { return Put(Factory().CreateImage(40, 40, 0xFFFFFF, 1)); }

  Host host;
};

}  // namespace

TEST_F(DownloadedPictures, TheFirstAvailableOneIsShown) {
  YRImage& image = NewImage();
  Pictures::Show(image, {"", "large", "small"}, host);
  EXPECT_FALSE(IsSeen(image));
  host.Send("large", nullptr);
  RunFrames(2);
  host.Send("small");
  RunFrames(2);
  EXPECT_TRUE(IsSeen(image));
  EXPECT_EQ(host.shows, (std::map<std::string, int, std::less<>>{{"large", 0}, {"small", 1}}));
}

TEST_F(DownloadedPictures, FailedOnesAreLoadedAfterAReconnect) {
  YRImage& image = NewImage();
  Pictures::Show(image, {"hat"}, host);
  host.Send("hat", nullptr);
  RunFrames(2);
  host.waits.clear();
  Refetch();
  host.Send("hat");
  RunFrames(2);
  EXPECT_TRUE(IsSeen(image));
  Refetch();
  EXPECT_EQ(host.shows["hat"], 1) << "loaded pictures are not requested again";
}

TEST_F(DownloadedPictures, LateOnesAppear) {
  YRImage& image = NewImage();
  Pictures::Show(image, {"hat"}, host);
  for (int i = 0; i < 2; ++i) {  // the host doesn't have the picture yet
    host.Send("hat", nullptr);
    RunFrames(2);
    host.waits.clear();
    Wait(5);
  }
  ASSERT_EQ(host.requested.size(), 3u);
  host.Send("hat");
  RunFrames(2);
  EXPECT_TRUE(IsSeen(image));
}

TEST_F(DownloadedPictures, ReplacedOnesAreNeverShown) {
  YRImage& image = NewImage();
  Pictures::Show(image, {"first"}, host);
  Pictures::Show(image, {"second"}, host);
  host.Send("second");
  RunFrames(2);
  const auto second = image.ImageComponent().Picture;
  host.Send("first");
  RunFrames(2);
  EXPECT_EQ(image.ImageComponent().Picture, second);

  Pictures::Show(image, {"third"}, host);
  const SpriteRef own = Sprite::FromTexture(Texture::From(Picture(1, 1)));
  image.SetImage(own);
  host.Send("third");
  RunFrames(2);
  EXPECT_EQ(image.ImageComponent().Picture, own);
  EXPECT_EQ(host.shows, (std::map<std::string, int, std::less<>>{{"first", 0}, {"second", 0}, {"third", 0}}));
}

TEST_F(DownloadedPictures, EachFaceIsLoadedOnce) {
  std::vector<YRImage*> posts;
  for (int i = 0; i < 30; ++i) {
    posts.push_back(&NewImage());
    Pictures::ShowFace(*posts.back(), "player" + std::to_string(i % 5), host, {.EmptySize = 30, .Scale = 2});
  }
  EXPECT_EQ(host.requested.size(), 5u);
  EXPECT_EQ(posts[0]->Width(), 30);
  for (auto& url : host.requested) host.Send(url);
  RunFrames(2);
  EXPECT_EQ(posts[29]->Width(), 20);
  for (YRImage* const post : posts) post->Host().Destroy();
  RunFrames(1);
  Pictures::ShowFace(NewImage(), "player3", host);
  EXPECT_EQ(host.requested.size(), 5u) << "also when the list is refilled";
}

TEST_F(PicturesTest, MissingSpritesAreInvisible) {
  auto& image = Put(Factory().CreateImage(40, 40, 0xFFFFFF, 1));
  EXPECT_FALSE(image.ImageComponent().Picture) << "a plain rectangle has no sprite";
  image.SetImage(Resources::Get<Sprite>("ui/there is none"));
  ASSERT_TRUE(image.ImageComponent().Picture);
  EXPECT_FALSE(image.ImageComponent().Picture->Source);
  EXPECT_THROW(image.SetYRColor(YRColor(0x123456)), std::invalid_argument);
  EXPECT_EQ(image.SetYRColor(YRColor::Green78DBAD, 0.5f).Color(), Colour::Rgb(0x78DBAD, 0.5f));
}

TEST_F(PicturesTest, TextsKeepTheirStyleWhenTheFontChanges) {
  auto& text = Put(Factory().CreateText(100, 20, 14, "A-OTF-UDShinMGoPr6N-DeBold", 0x99784C, 1, 1));
  text.SetText("abc").SetOutline(0xFF0000, 2, 2);
  const Text& drawn = text.TextComponent();
  EXPECT_EQ(drawn.Material, UIConstant::GetOutlineFontMaterial(14, 0xFF0000, false));
  EXPECT_NE(drawn.Material, UIConstant::GetOutlineFontMaterial(15, 0xFF0000, false));
  EXPECT_EQ(drawn.Font(), "A-OTF-UDShinMGoPr6N-Bold") << "outlined text is bold";

  text.SetFontFamily("Arial");
  EXPECT_EQ(drawn.Font() + " " + text.Text() + " " + std::to_string(text.TextFontSize()), "Arial abc 14");
  EXPECT_EQ(text.Host().Get<Outline>()->Distance, (Vec2{2, 2}));
  text.UnsetOutline();
  EXPECT_EQ(text.Host().Get<Outline>()->Distance, Vec2());
  EXPECT_EQ(text.SetOutline().Host().Get<Outline>()->Distance, (Vec2{2, 2}));
  text.UnsetOutline().SetFontFamily("A-OTF-UDShinMGoPr6N-Bold");
  EXPECT_EQ(drawn.Font(), "A-OTF-UDShinMGoPr6N-DeBold") << "without an outline the font has its usual weight";

  EXPECT_EQ(text.SetLineSpacing(0.71f).TextComponent().LineSpacing, 1);
  EXPECT_LT(text.SetLineSpacing(0.7f).TextComponent().LineSpacing, 0.9f);
  EXPECT_EQ(text.SetAlignment(TextAnchor(9)).TextComponent().Align, TextAnchor::UpperLeft);
  EXPECT_TRUE(text.IsEqual("abcdef"));
  EXPECT_FALSE(text.IsEqual("abd"));
  EXPECT_FALSE(text.SetText("").IsEqual("abc"));
}

TEST_F(PicturesTest, NewFadesReplaceOldOnesWithoutCallingBack) {
  auto& image = Put(Factory().CreateElasticImage(40, 40, 0xFF0000, 1));
  std::string events;
  image.HideGradually([&] { events += "hidden "; }, 1);
  Wait(0.2);
  image.ShowGradually(0.5f, [&] { events += "shown "; });
  image.MoveY(
      -300, [&] { events += "down "; }, 1);
  image.MoveX(200, [&] { events += "right "; });
  Wait(1.2);
  EXPECT_EQ(events, "shown right ");
  EXPECT_EQ(image.ImageComponent().Tint, Colour::Rgb(0xFF0000, 0.5f));
  EXPECT_GT(image.Y(), -300);
  image.Resize(80, 20);
  EXPECT_EQ(image.Width(), 80);
  Wait(0.2);
  EXPECT_FLOAT_EQ(image.Image().Width(), 80);
}
