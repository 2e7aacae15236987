#include "game/foundation/qnkit/Utility.h"

#include <gmock/gmock.h>

#include "engine/base/Files.h"
#include "engine/data/JsonSerialization.h"
#include "game/foundation/qnkit/FileUtil.h"
#include "game/foundation/qnkit/SafeLookup.h"
#include "game/foundation/qnkit/SoundDefine.h"
#include "game/foundation/qnkit/YRStopwatch.h"

namespace QNKit {
namespace {

using Engine::Colour;

TEST(Utility, FormatsNumbers) {
  using namespace Utility;
  EXPECT_EQ(ConvertCommaNumberString(INT32_MIN), "-2,147,483,648");
  EXPECT_EQ(ConvertCommaNumberString(1000005), "1,000,005");
  EXPECT_EQ(ConvertID2String(7, 3), "007");
  EXPECT_EQ(ConvertMillisecondsToString(3725000, true), "062:05");
  EXPECT_EQ(ConvertMillisecondsToString(3725000, true, false), "62:05");
  EXPECT_EQ(ConvertMillisecondsToString(3725000, false), "01:02");
  EXPECT_EQ(HexToByteArray("0aFf"), "\x0a\xff");
  EXPECT_THROW(HexToByteArray("0"), std::invalid_argument);
  EXPECT_THROW(HexToByteArray("0x"), std::invalid_argument);
}

TEST(Utility, ShuffleKeepsAll) {
  std::vector<int> list{1, 2, 3, 4, 5, 6, 7, 8}, shuffled = list;
  Engine::Random::Seed(1);
  Utility::Shuffle(shuffled);
  EXPECT_NE(shuffled, list);
  EXPECT_THAT(shuffled, testing::UnorderedElementsAreArray(list));
}

TEST(TimeUtility, JapanIsNineHoursAhead) {
  const auto jst = TimeUtility::ConvertUnixToJST(1500);
  const std::string text = TimeUtility::ChangeDateTimeToString(jst);
  EXPECT_EQ(text, "1970-01-01 09:00:01.500");
  EXPECT_EQ(TimeUtility::ChangeStringToDateTime(text), jst);
  EXPECT_EQ(TimeUtility::ConvertJSTToUnix(jst), 1500u);
  EXPECT_EQ(TimeUtility::ChangeDateTimeToString(jst + std::chrono::hours(3), "d/M/yy, h:mm tt (H)"),
            "1/1/70, 12:00 PM (12)");
  EXPECT_FALSE(TimeUtility::ChangeStringToDateTime("2026-02-30 00:00:00.000"));
}

TEST(ColorHSV, RoundTrips) {
  EXPECT_EQ(TextUtility::GetColorTagString(Colour{1, 0, 0, 0.5f}, "x"), "<color=#FF000080>x</color>");
  EXPECT_EQ(ColorHSV(Colour{0.5f, 0.5f, 0.5f}).ToString(), "h: -1.00, s: 0.00, v: 0.50, a: 1.00");
  for (const Colour colour : {Colour{1, 0, 0}, {0, 0.5f, 0.25f}, {0.25f, 0, 1, 0.5f}, {1, 0.5f, 0}, {1, 0, 0.5f}}) {
    const Colour back = ColorHSV(colour);
    EXPECT_NEAR(back.r, colour.r, 1e-5);
    EXPECT_NEAR(back.g, colour.g, 1e-5);
    EXPECT_NEAR(back.b, colour.b, 1e-5);
    EXPECT_EQ(back.a, colour.a);
  }
  EXPECT_EQ(ColorHSV(-60, 1, 0.5f).ToColor(), Colour()) << "white";
}

TEST(FileUtil, ErrorsDoNotThrow) {
  const std::string folder = testing::TempDir() + "file-util-test", file = folder + "/a/b.txt";
  FileUtil::WriteBytes(file, "");
  EXPECT_FALSE(FileUtil::FileExists(file));
  FileUtil::WriteText(file, "text");
  EXPECT_EQ(FileUtil::ReadText(file), "text");
  EXPECT_EQ(FileUtil::FileSize(file), 4u);
  FileUtil::WriteText(folder, "a folder cannot be written");
  EXPECT_TRUE(FileUtil::FileDelete(file));
  EXPECT_FALSE(FileUtil::FileDelete(file));
  EXPECT_FALSE(FileUtil::ReadText(""));
  Engine::Files::Remove(folder);
}

struct Part : Engine::Component {};

TEST(SafeLookup, FindsNothingOnDestroyedNodes) {
  using namespace SceneObjectComponentExtension;
  auto& outer = Engine::Node::Create("outer");
  auto& inner = Engine::Node::Create("inner", &outer);
  Part& part = inner.Add<Part>();
  part.SetEnabled(false);
  EXPECT_EQ(GetComponentInChildrenSafe<Part>(&outer), &part);
  inner.SetActive(false);
  EXPECT_EQ(GetComponentInChildrenSafe<Part>(&outer), nullptr);
  EXPECT_EQ(GetComponentsInChildrenSafe<Part>(&outer, true).size(), 1u);
  inner.SetActive(true);
  EXPECT_EQ(GetComponentSafe<Part>(&outer), nullptr);
  EXPECT_EQ(GetComponentSafe(&inner, "Part"), &part);
  const Engine::WeakRef<Engine::Component> kept = part;
  EXPECT_THAT(GetComponentsInParentSafe<Part>(kept), testing::ElementsAre(&part));
  std::vector<Part*> results;
  GetComponentsSafe(kept, results);
  EXPECT_THAT(results, testing::ElementsAre(&part));
  outer.DestroyNow();
  GetComponentsSafe(kept, results);
  EXPECT_EQ(results.size(), 1u);
  EXPECT_THAT(GetComponentsInParentSafe<Part>(kept), testing::ElementsAre());

  auto& rect = Engine::Node::Create("rect").Rectangle();
  rect.SetAnchors({0, 0}, {1, 0.9999f});
  EXPECT_TRUE(RectAnchorExtension::IsStretch(rect));
  EXPECT_FALSE(RectAnchorExtension::IsStretchAll(rect));
}

TEST(SoundDefine, ReadsItsFile) {
  const auto sounds = Engine::FromJson<SoundDefine>(
      R"({"seGroup":[{"groupName":"ui","se":[{"name":"tap","fileName":"tap.ogg"}]}],"bgm":null})");
  EXPECT_EQ(sounds.SeGroup.at(0).Se.at(0).FileName, "tap.ogg");
  EXPECT_TRUE(sounds.Bgm.empty());
}

TEST(YRStopwatch, LogsLaps) {
  std::vector<std::string> logged;
  const auto handler = Engine::Log::Listen([&](auto& entry) { logged.emplace_back(entry.Text); });
  auto& watch = Engine::Node::Create("watch").Add<YRStopwatch>();
  watch.Lap("early");
  watch.SWStart();
  watch.Lap("lap", true);
  EXPECT_THAT(logged, testing::ElementsAre(testing::HasSubstr("not running!"), testing::HasSubstr("START"),
                                           testing::ContainsRegex(">lap > [0-9]+ ms<"), testing::HasSubstr("END")));
}

}  // namespace
}  // namespace QNKit
