// Tests of the avatar records on the content host: face layers and actions.
#include <gtest/gtest.h>

#include "engine/data/Flat.h"
#include "game/core/records/TimelineActionData.h"
#include "game/core/services/SpriteData.h"

using namespace Halvo;

/// Serializes a record to FlatBuffers and returns what is read back.
template <class Table, class T> static T Stored(const T& record) {
  flatbuffers::FlatBufferBuilder builder;
  builder.Finish(record.ExportFBS(builder));
  const auto table =
      ReadFlat<Table>(Bytes(reinterpret_cast<const char*>(builder.GetBufferPointer()), builder.GetSize()));
  T copy;
  copy.ImportFBS(*table);
  return copy;
}

TEST(LayerRecords, KeepImagesAndPositionsOfFaceParts) {
  FacepartsItemData item{.Code = "faceparts_eye_star",
                         .Parts = {std::make_shared<SpriteData>(), std::make_shared<SpriteData>()}};
  *item.Parts[0] = {.Code = "f_eye-frame",
                    .Position = {1, 2, 3},
                    .Texture = Texture::From(Picture(2, 1, {9, 8, 7, 0})),
                    .IsBackReverseLayer = true,
                    .Label = "blink",
                    .FrameNum = 2};
  item.Parts[1]->Texture = Texture::From(Picture());
  const auto stored = Stored<FbsData::FacepartsItemFBSData>(item);
  ASSERT_EQ(stored.Parts.size(), 2u);
  const SpriteData& eye = *stored.Parts[0];
  EXPECT_EQ(stored.Code + eye.Code + eye.Label + eye.Name, "faceparts_eye_starf_eye-frameblink");
  EXPECT_EQ(eye.Position, Vec3(1, 2)) << "the z coordinate is ignored when loading";
  EXPECT_EQ(eye.Texture->Read().Pixels, std::vector<Colour32>(2, {9, 8, 7, 0}));
  EXPECT_TRUE(eye.IsBackReverseLayer && !eye.IsFrontReverseLayer && eye.FrameNum == 2 && !eye.Sprite);

  item.Code.clear();
  flatbuffers::FlatBufferBuilder builder;
  EXPECT_THROW(item.ExportFBS(builder), std::invalid_argument);
}

TEST(LayerRecords, KeepTimelineActions) {
  const auto read = Json::Parse(R"({"front":[{"frames":[{"a":1,"d":1,"tx":0.5},{"a":999}],"flags":[0,1]},{}]})");
  TimelineActionData action;
  FillRecord(*read, action);
  action.ActionCode = "walk";
  action.Front[0].Skew = {{1, 2, 3}};
  const auto stored = Stored<FbsData::TimelineActionFBSData>(action);
  ASSERT_EQ(stored.Front.size(), 2u);
  const TimelineActionFrame& frame = stored.Front[0];
  ASSERT_EQ(frame.Flames.size(), 2u);
  EXPECT_EQ(frame.Flames[0].TX + frame.Flames[0].B, 0.5);
  EXPECT_EQ(frame.Flames[1].A, TimelineActionMatrix::UNCHANGED);
  EXPECT_EQ(frame.Flags, (std::vector{0, 1}));
  EXPECT_EQ(frame.Skew, action.Front[0].Skew);
  EXPECT_TRUE(frame.Positions.empty() && stored.Back.empty() && stored.ActionCode == "walk");
}
