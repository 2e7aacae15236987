#include "tools/atlas/Atlas.h"

#include <gmock/gmock.h>
#include <spng.h>

#include <filesystem>
#include <fstream>
#include <sstream>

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

  std::string Read(const std::string& end) const {
    std::ifstream file(_folder / ("sheet" + end), std::ios::binary);
    return (std::ostringstream() << file.rdbuf()).str();
  }

  /// Red, green, blue, alpha of a point counted from the lower left.
  uint32_t Pixel(const std::string& end, size_t x, size_t y) const {
    const std::string bytes = Read(end);
    const std::unique_ptr<spng_ctx, decltype(&spng_ctx_free)> png(spng_ctx_new(0), spng_ctx_free);
    spng_ihdr header{};
    spng_set_png_buffer(png.get(), bytes.data(), bytes.size());
    EXPECT_EQ(spng_get_ihdr(png.get(), &header), 0);
    std::vector<uint8_t> pixels(size_t(header.width) * header.height * 4);
    EXPECT_EQ(spng_decode_image(png.get(), pixels.data(), pixels.size(), SPNG_FMT_RGBA8, 0), 0);
    const uint8_t* p = &pixels.at(((header.height - 1 - y) * header.width + x) * 4);
    return uint32_t(p[0]) << 24 | uint32_t(p[1]) << 16 | uint32_t(p[2]) << 8 | p[3];
  }

  const std::filesystem::path _folder = std::filesystem::temp_directory_path() / ("atlas-" + std::to_string(getpid()));
  const std::string _target = _folder / "sheet";
};

TEST_F(AtlasTest, SaysWhereSpritesLieInTheGamesUnits) {
  const auto button = Svg("button", R"(viewBox="0 0 16 8" data-slice="2 4 6 4" data-edges="repeat")",
                          R"(<rect width="16" height="8" fill="#FF0000"/>)");
  Atlas::Build({{button}, _target, 0.5, 640});
  EXPECT_EQ(Read(".json"),
            "{\"view\":640,\"sprites\":{\n"
            R"("button":{"1x":[4,4,16,8],"2x":[4,4,32,16],"size":[8,4],"pivot":[0.5,0.5],)"
            R"("border":[1,2,3,2],"repeat":true})"
            "\n}}\n");
  Atlas::Build({{Svg("tree", R"(viewBox="0 0 16 8" data-anchor="4 6" data-cells="2 1")", "")}, _target, 1, 766});
  EXPECT_THAT(Read(".json"), HasSubstr(R"("2x":[4,4,32,16],"size":[16,8],"pivot":[0.25,0.25],"cells":[2,1])"));
}

TEST_F(AtlasTest, FilteringMeetsNoForeignColour) {
  // Blue below, nothing above: the border goes on outside, the colour where it is transparent.
  const auto half = Svg("half", R"(viewBox="0 0 8 8")", R"(<rect y="4" width="8" height="4" fill="#0000FF"/>)");
  Atlas::Build({{half}, _target, 1, 766});
  EXPECT_EQ(Pixel("@1x.png", 4, 4), 0x0000FFFF);
  EXPECT_EQ(Pixel("@1x.png", 1, 2), 0x0000FFFF);
  EXPECT_EQ(Pixel("@1x.png", 6, 10), 0x0000FF00);
}

TEST_F(AtlasTest, NamesTheFileThatIsWrong) {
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
