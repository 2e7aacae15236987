#include "tools/atlas/Atlas.h"

#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "engine/base/Files.h"
#include "engine/render/PicturePackage.h"

namespace {

using testing::HasSubstr;

class AtlasTest : public testing::Test {
 protected:
  AtlasTest() { std::filesystem::create_directories(_folder); }
  ~AtlasTest() override { std::filesystem::remove_all(_folder); }

  std::string Svg(const std::string& name, const std::string& attributes, const std::string& body) const {
    const std::string path = _folder / (name + ".svg");
    std::ofstream(path) << "<svg xmlns=\"http://www.w3.org/2000/svg\" " << attributes << ">" << body << "</svg>";
    return path;
  }

  Engine::Bytes Read(const std::string& end) const { return Engine::Files::Read(_target + end).value_or(""); }

  const std::filesystem::path _folder = std::filesystem::temp_directory_path() / ("atlas-" + std::to_string(getpid()));
  const std::string _target = _folder / "sheet";
};

TEST_F(AtlasTest, DescribesSpritesInUnitsOfTheGame) {
  const auto button = Svg("button", R"(viewBox="0 0 16 8" data-slice="2 4 6 4" data-edges="repeat")", "");
  const auto tree = Svg("tree", R"(viewBox="0 0 16 8" data-anchor="4 6")", "");
  Atlas::Build({{button, tree}, _target, 0.5, 640});
  EXPECT_EQ(Read(".json"),
            "{\"view\":640,\"sprites\":{\n"
            R"("button":{"size":[8,4],"pivot":[0.5,0.5],"border":[1,2,3,2],"repeat":true})"
            ",\n"
            R"("tree":{"size":[8,4],"pivot":[0.25,0.25]})"
            "\n}}\n");
}

TEST_F(AtlasTest, HoldsMoreThanFitsOnASheet) {
  const auto red = Svg("a", R"(viewBox="0 0 4096 40")", R"(<rect width="4096" height="40" fill="#FF0000"/>)");
  const auto blue = Svg("b", R"(viewBox="0 0 40 4096")", R"(<rect width="40" height="4096" fill="#0000FF"/>)");
  Atlas::Build({{red, blue, red, blue}, _target, 1, 766});
  for (const char* end : {"@1x.pictures", "@2x.pictures"}) {
    const Engine::Bytes file = Read(end);
    std::string_view rest = file;
    for (int i = 0; i < 4; ++i) {
      const auto picture = Engine::PicturePackage::Read(rest);
      ASSERT_TRUE(picture);
      EXPECT_EQ(picture->Width, i % 2 ? 40 : 4096);
      EXPECT_EQ(picture->Height, i % 2 ? 4096 : 40);
    }
    EXPECT_EQ(rest, "");
  }
}

TEST_F(AtlasTest, TransparentPixelsHaveTheColourBesideThem) {
  // The upper half is transparent, but has to be blue, too.
  const auto half = Svg("half", R"(viewBox="0 0 8 8")", R"(<rect y="4" width="8" height="4" fill="#0000FF"/>)");
  const Engine::Picture picture = Atlas::Sprite(half).Draw(1);
  EXPECT_EQ(picture.At(4, 2), (Engine::Colour32{0, 0, 255, 255}));
  EXPECT_EQ(picture.At(4, 6), (Engine::Colour32{0, 0, 255, 0}));
}

TEST_F(AtlasTest, ErrorsNameTheFile) {
  const std::pair<const char*, const char*> cases[]{{R"(viewBox="0 0 7.5 8")", "no whole pixels"},
                                                    {"", "viewBox"},
                                                    {R"(viewBox="0 0 8 8" data-slice="1 2")", "data-slice"}};
  for (auto& [attributes, why] : cases) {
    const auto file = Svg("odd", attributes, "");
    EXPECT_THAT(
        [&] {
          Atlas::Build({{file}, _target, 0.5, 640});
        },
        testing::ThrowsMessage<std::runtime_error>(testing::AllOf(HasSubstr("odd.svg"), HasSubstr(why))));
  }
}

}  // namespace
