#include "engine/data/Flat.h"

#include <gtest/gtest.h>

#include "engine/data/FlatTest_generated.h"

namespace Engine {
namespace {

Bytes MakePlant() {
  flatbuffers::FlatBufferBuilder builder;
  const std::vector<flatbuffers::Offset<Sample::Leaf>> leaves{Sample::CreateLeafDirect(builder, "a", 2),
                                                              Sample::CreateLeaf(builder)};
  builder.Finish(Sample::CreatePlantDirect(builder, "rose", &leaves));
  return Bytes(reinterpret_cast<const char*>(builder.GetBufferPointer()), builder.GetSize());
}

TEST(Flat, ReadsTablesAndAbsentFields) {
  const auto plant = ReadFlat<Sample::Plant>(MakePlant());
  ASSERT_TRUE(plant);
  EXPECT_EQ(FlatText(plant->code()), "rose");
  std::string names;
  for (auto* leaf : FlatList(plant->leaves())) names += std::string(FlatText(leaf->name()).value_or("none")) + ' ';
  EXPECT_EQ(names, "a none ");
  for (const int frame : FlatList(plant->frames())) ADD_FAILURE() << frame;
}

TEST(Flat, DamagedFilesAreSafe) {
  const Bytes file = MakePlant();
  EXPECT_FALSE(ReadFlat<Sample::Plant>(""));
  EXPECT_FALSE(ReadFlat<Sample::Plant>("<html><body>"));
  int refused = 0;
  for (size_t i = 0; i < file.size(); ++i) {
    Bytes damaged = file;
    damaged[i] ^= 0x7F;
    const auto plant = ReadFlat<Sample::Plant>(damaged);
    refused += !plant;
    for (size_t n = 0; plant && n < FlatList(plant->leaves()).size(); ++n) {
      FlatText(plant->leaves()->Get(flatbuffers::uoffset_t(n))->name()).value_or("").find('x');
    }
  }
  EXPECT_GT(refused, 10);
}

}  // namespace
}  // namespace Engine
