// Tests of sheets that contain their metadata, and of cutting pictures.
#include "engine/data/Flat.h"
#include "game/core/CoreTest.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/TextureUtility.h"

using namespace Halvo;

using Textures = CoreTest;

/// Returns a picture that contains `text` in its last pixels, one byte in each colour component. `claimed` replaces the
/// length that is stored with it.
static Picture Sheet(int width, int height, std::string text, std::optional<size_t> claimed = {}) {
  const size_t length = claimed.value_or(text.size());
  text += {char(length >> 8), char(length & 255), 'E', 'M', 'B'};
  Picture picture(width, height, {9, 9, 9, 0});  // transparent pixels must keep their colours
  size_t at = size_t(width) * size_t(height) * 3 - text.size();
  for (const char c : text) {
    auto& pixel = picture.At(int(at / 3) % width, height - 1 - int(at / 3) / width);
    (at % 3 == 0 ? pixel.r : at % 3 == 1 ? pixel.g : pixel.b) = uint8_t(c);
    ++at;
  }
  return picture;
}

TEST_F(Textures, ContainTheirMetadata) {
  const auto read = TextureUtility::ReadTextureMetaData;
  const Picture small = Sheet(2, 2, "{}");
  EXPECT_EQ(small.At(1, 0), (Colour32{'E', 'M', 'B', 0}));
  EXPECT_EQ(small.At(0, 0), (Colour32{'}', 0, 2, 0}));
  EXPECT_EQ(read(*Picture::FromPng(small.ToPng())), "{}");

  const std::string text = R"({"itemCoords":["庭"]})" + std::string(300, ' ');
  EXPECT_EQ(read(Sheet(13, 11, text)), text);
  EXPECT_EQ(read(Sheet(2, 2, "{}", 9)), std::string(2, '\0') + std::string(5, 9) + "{}")
      << "the text is longer than the picture";
  EXPECT_EQ(read(Sheet(2, 2, "")), "");
  Picture damaged = small;
  damaged.At(1, 0).b = 'b';
  EXPECT_FALSE(read(damaged));
  EXPECT_FALSE(read(Picture(1, 1, {'E', 'M', 'B', 255})));
  EXPECT_FALSE(read(Picture()));
}

TEST_F(Textures, AreReadOnce) {
  const auto texture = Texture::From(Sheet(9, 9, R"({"itemCoords":[{"name":"old"}]})"));
  const auto part = [&]() -> std::string {
    const MetaTexture sheet = TextureUtility::CreateMetaTexture("avatar", "cap", texture);
    const auto& metadata = dynamic_cast<const AvatarTextureMetadata&>(*sheet.Metadata);
    EXPECT_EQ(metadata.Name, "cap");
    return metadata.TextureCoords ? metadata.TextureCoords->at(0).Name : "none";
  };
  EXPECT_EQ(part(), "old");
  texture->Set(Sheet(9, 9, R"({"itemCoords":[{"name":"new"}]})"));
  EXPECT_EQ(part(), "old");
  LocalPreferences::LowAvatarQuality.Set(true);
  EXPECT_EQ(part(), "new");
  texture->Set(Picture(9, 9));
  TextureUtility::MemCachePurge();
  EXPECT_EQ(part(), "none");
  EXPECT_FALSE(TextureUtility::CreateMetaTexture("other", "cap", texture).Metadata);
  EXPECT_THROW(TextureUtility::CreateMetaTexture("avatar", "cap", nullptr), std::invalid_argument);
}

// ---- metadata

TEST_F(Textures, HaveMetadataOfTheirParts) {
  AvatarTextureMetadata sheet;
  sheet.Parse("cap", *Json::Parse(R"({"itemCoords":[
      {"name":"f_head","skin":"c_hair0","left":-12.5,"top":8,"x":3,"y":4,"width":20,"height":10,"frameNum":2,"label":"wink"},
      {"name":"rf_head"}], "flags":{"flg_kuwae":true,"flg_remove_hands_items":true,"flg_remove_items":false,
      "flg_scale_80":false,"flg_scale_70":0}})"));
  const TextureCoordinate first = sheet.TextureCoords->at(0), second = sheet.TextureCoords->at(1);
  EXPECT_EQ(std::tuple(first.Name, first.Skin, first.Label), std::tuple("f_head", "c_hair0", "wink"));
  EXPECT_EQ(std::tuple(first.Left, first.Top, first.X, first.Y), std::tuple(-12.5f, 8, 3, 4));
  EXPECT_EQ(std::tuple(first.Width, first.Height, first.FrameNum), std::tuple(20, 10, 2));
  EXPECT_TRUE(second.Skin.empty() && second.Label.empty() && second.Width == 0);
  EXPECT_TRUE(sheet.HasFrontReverse && !sheet.HasBackReverse);
  EXPECT_TRUE(sheet.Flag.Kuwae && !sheet.Flag.RemoveHandsItems && !sheet.Flag.RemoveTops);
  EXPECT_EQ(sheet.Flag.Scale, 70);

  for (const char* bad : {R"({"itemCoords":{}})", R"({"itemCoords":[1]})", R"({"itemCoords":[{"width":12.5}]})",
                          R"({"itemCoords":[{"name":1}]})", R"({"itemCoords":[{"y":-2147483648}]})", R"({"flags":[]})",
                          R"({"flags":{"flg_kuwae":1}})", R"({"flags":{"flg_scale_big":true}})"}) {
    EXPECT_THROW(AvatarTextureMetadata().Parse("cap", *Json::Parse(bad)), std::runtime_error) << bad;
  }
}

TEST_F(Textures, MergeTheFlagsOfItems) {
  const auto scale = [](const char* json) {
    AvatarFlag flags;
    flags.Parse(*Json::Parse(json));
    return flags.Scale;
  };
  EXPECT_EQ(scale(R"({"flg_scale_0":true})"), 90);
  EXPECT_EQ(scale(R"({"flg_scale_-5":true})"), 90);
  EXPECT_FALSE(scale("{}"));

  AvatarFlag all, a{.RemoveLeg = true, .Scale = 80}, b{.Scale = 70}, c;
  for (AvatarFlag* item : {&a, &b, &c}) all.Merge(*item);
  EXPECT_TRUE(all.RemoveLeg && !b.RemoveLeg);
  EXPECT_EQ(std::tuple(*all.Scale, *a.Scale, *b.Scale, *c.Scale), std::tuple(70, 80, 70, 70));

  AnimalAvatarFlag animal;
  animal.Merge({.B_TailToBack = true});
  animal.Merge({});
  EXPECT_TRUE(animal.B_TailToBack && !animal.F_TailToFront);
}

// ---- files

static Bytes Finish(flatbuffers::FlatBufferBuilder& builder, auto root) {
  builder.Finish(root);
  return Bytes(reinterpret_cast<const char*>(builder.GetBufferPointer()), builder.GetSize());
}

TEST_F(Textures, OfAvatarsAreStoredInFiles) {
  const Picture picture = Sheet(9, 40, R"({"itemCoords":[{"name":"f_body","skin":"s_skin0","left":1.5,"y":7,"height":3},
                                          {"name":"rb_body","label":"wave","frameNum":1}],
                                          "flags":{"flg_remove_tops":true,"flg_kuwae":true,"flg_scale_35":true}})");
  const MetaTexture sheet = TextureUtility::CreateMetaTexture("avatar", "dress", Texture::From(picture));
  flatbuffers::FlatBufferBuilder builder;
  const Bytes file = Finish(builder, sheet.ExportFBS(builder));
  const auto record = ReadFlat<FbsData::AvatarMetaTextureFBS>(file);
  ASSERT_TRUE(record);
  EXPECT_FALSE(record->AvatarTextureMetadata()->TextureCoords()->Get(1)->Skin());

  MetaTexture back;
  back.ImportFBS(*record);
  const auto& metadata = dynamic_cast<const AvatarTextureMetadata&>(*back.Metadata);
  const auto& coords = *metadata.TextureCoords;
  EXPECT_EQ(metadata.Name, "dress");
  ASSERT_EQ(coords.size(), 2u);
  EXPECT_EQ(std::tuple(coords[0].Name, coords[0].Skin, coords[0].Left), std::tuple("f_body", "s_skin0", 1.5f));
  EXPECT_EQ(std::tuple(coords[0].Y, coords[0].Height), std::tuple(7, 3));
  EXPECT_EQ(std::tuple(coords[1].Label, coords[1].FrameNum), std::tuple("wave", 1));
  EXPECT_TRUE(metadata.Flag.RemoveTops && metadata.Flag.Kuwae && !metadata.Flag.RemoveLeg);
  EXPECT_EQ(metadata.Flag.Scale, 35);
  EXPECT_TRUE(metadata.HasBackReverse && !metadata.HasFrontReverse);
  EXPECT_EQ(back.Texture->Read().Pixels, picture.Pixels) << "transparent pixels keep their colours, too";

  for (size_t i = 0; i < file.size(); ++i) {  // a file with a damaged byte must be rejected, or read without a crash
    Bytes damaged = file;
    damaged[i] ^= 0x7F;
    const auto bad = ReadFlat<FbsData::AvatarMetaTextureFBS>(damaged);
    try {
      if (bad) back.ImportFBS(*bad);
    } catch (const std::runtime_error&) {}
  }
}

TEST_F(Textures, OfAnimalsAreStoredInFiles) {
  const Picture picture =
      Sheet(9, 9, R"({"itemCoords":[{"name":"f_tail","x":5}],"flags":{"flg_b_tail_to_back":true}})");
  const MetaTexture sheet = TextureUtility::CreateMetaTexture("animalavatar", "cow", Texture::From(picture));
  flatbuffers::FlatBufferBuilder builder;
  MetaTexture back;
  back.ImportFBSToAnimalAvatar(
      *ReadFlat<FbsData::AnimalAvatarMetaTextureFBS>(Finish(builder, sheet.ExportFBSFromAnimalAvatar(builder))));
  const auto& metadata = dynamic_cast<const AnimalAvatarTextureMetadata&>(*back.Metadata);
  EXPECT_EQ(metadata.Name, "cow");
  EXPECT_EQ(std::tuple(metadata.TextureCoords->at(0).Name, metadata.TextureCoords->at(0).X), std::tuple("f_tail", 5));
  EXPECT_TRUE(metadata.Flag.B_TailToBack && !metadata.Flag.F_TailToFront && !metadata.Flag.B_NeckToFront);
  EXPECT_EQ(back.Texture->Read().Pixels, picture.Pixels);

  builder.Clear();
  EXPECT_THROW(sheet.ExportFBS(builder), std::invalid_argument) << "the metadata has another type";
}

TEST_F(Textures, MayHaveIncompleteFiles) {
  using namespace FbsData;
  const auto import = [](auto describe) {
    flatbuffers::FlatBufferBuilder builder;
    const auto picture = builder.CreateVector(std::vector<uint8_t>{'n', 'o', 'n', 'e'});
    const Bytes file = Finish(builder, CreateAvatarMetaTextureFBS(builder, describe(builder), picture));
    MetaTexture sheet;
    sheet.ImportFBS(*ReadFlat<AvatarMetaTextureFBS>(file));
    return sheet;
  };
  using Metadata = flatbuffers::Offset<AvatarTextureMetadataFBS>;
  EXPECT_THROW(import([](auto&) { return Metadata(); }), std::runtime_error);
  EXPECT_THROW(import([](auto& builder) { return CreateAvatarTextureMetadataFBS(builder); }), std::runtime_error);
  EXPECT_THROW(import([](auto& builder) {
                 const std::vector parts{CreateTextureCoordinateFBS(builder, 0, 0, 0, 0, 0, 0, NAN)};
                 const auto flag = CreateAvatarFlagFBS(builder);
                 return CreateAvatarTextureMetadataFBS(builder, 0, builder.CreateVector(parts), flag);
               }),
               std::runtime_error);
  const MetaTexture bare =
      import([](auto& builder) { return CreateAvatarTextureMetadataFBS(builder, 0, 0, CreateAvatarFlagFBS(builder)); });
  const auto& metadata = dynamic_cast<const AvatarTextureMetadata&>(*bare.Metadata);
  EXPECT_TRUE(metadata.TextureCoords && metadata.TextureCoords->empty() && !metadata.Flag.Scale);
  EXPECT_EQ(bare.Texture->Width(), 0) << "the image is invalid";

  flatbuffers::FlatBufferBuilder builder;
  const auto blank = TextureUtility::CreateMetaTexture("avatar", "blank", Texture::From(Picture(2, 2)));
  EXPECT_THROW(blank.ExportFBS(builder), std::runtime_error) << "it has no list of parts";
}

// ---- cutting

TEST_F(Textures, AreCropped) {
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
  EXPECT_EQ(TextureUtility::SplitSpriteSheet(sheet, 1, 1).at(2)->Pixels, (Box{0, 0, 3, 3})) << "rows begin at the top";
  EXPECT_EQ(TextureUtility::SplitSpriteSheet(sheet, 1, 1, 3).size(), 3u);
  EXPECT_EQ(TextureUtility::SplitSpriteSheet(sheet, 1, 5).size(), 2u) << "the picture is lower than a cell";
}

TEST_F(Textures, AreSplitAfterLoading) {
  struct Loader : ITextureLoader {
    Task<TextureRef> CreateLoadTask(std::string url) override { co_return co_await loads[url]; }
    bool ClearCacheFile(std::string_view) override { return false; }
    std::map<std::string, AsyncResult<TextureRef>> loads;
  } loader;
  std::vector<size_t> split;
  auto screen = std::make_unique<Owner>();
  for (const char* path : {"nose", "lost", "late"}) {
    const auto count = [&](TextureUtility::Sprites sprites) { split.push_back(sprites.size()); };
    TextureUtility::SplitSpriteSheet(*screen, loader, path, 1, 1, count, 3);
  }
  loader.loads["nose"](Texture::From(Picture(6, 6)));
  loader.loads["lost"].TryFail(std::make_exception_ptr(std::runtime_error("lost")));
  RunFrames(2);
  screen.reset();
  loader.loads["late"](Texture::From(Picture(6, 6)));
  RunFrames(2);
  EXPECT_EQ(split, std::vector<size_t>{3});
}
