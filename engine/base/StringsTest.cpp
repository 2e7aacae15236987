#include "engine/base/Strings.h"

#include <gtest/gtest.h>

#include "engine/base/Format.h"
#include "engine/base/Unicode.h"

namespace Engine {
namespace {

using Views = std::vector<std::string_view>;

TEST(Text, LengthsAndCutsNeverSplitACharacter) {
  const std::string text = "aé庭🌱z";  // characters of 1, 2, 3, 4 and 1 bytes
  EXPECT_EQ(Utf8::Length(text), 5u);
  EXPECT_EQ(Utf16::Length(text), 6u);
  const Views cuts{"", "a", "aé", "aé庭", "aé庭", "aé庭🌱", text, text};
  for (size_t units = 0; units < cuts.size(); ++units) EXPECT_EQ(Utf16::Cut(text, units), cuts[units]) << units;
  EXPECT_EQ(Utf8::Cut(text, 4), "aé庭🌱");
  EXPECT_EQ(Utf16::From(text), u"aé庭🌱z");
  EXPECT_EQ(Utf16::ToUtf8(Utf16::From(text)), text);
  EXPECT_EQ(Utf16::ToUtf8(std::u16string{0xD83C, u'x'}), "\uFFFDx");
}

TEST(Text, EachInvalidByteCountsAsOneCharacter) {
  EXPECT_TRUE(Utf8::Valid("庭\uFFFD🌱"));
  for (const std::string_view bad : {"\x80", "\xC0\x80", "\xE5\xBA", "\xED\xA0\x80", "\xF0\x80\x80\x80", "\xF5"}) {
    EXPECT_FALSE(Utf8::Valid(bad));
    EXPECT_EQ(Utf8::Length(bad), bad.size());
    EXPECT_EQ(Utf16::Cut(bad, 1).size(), 1u);
  }
}

TEST(Text, SplitsTrimsAndReplaces) {
  EXPECT_EQ(Strings::Split("a,,b,", ','), (Views{"a", "", "b", ""}));
  EXPECT_EQ(Strings::Split("", ','), (Views{""}));
  EXPECT_EQ(Strings::Words("  a b\t\nc "), (Views{"a", "b", "c"}));
  EXPECT_EQ(Strings::Trim(" \n a b "), "a b");
  EXPECT_EQ(Strings::Trim("  "), "");
  EXPECT_EQ(Strings::Trim(" 　 どん　ぐり　"), "どん　ぐり");
  EXPECT_EQ(Strings::Replace("aXbX", "X", "XX"), "aXXbXX");
  EXPECT_EQ(Strings::Join({"", "a", "b"}, "/"), "/a/b");
  EXPECT_EQ(Strings::OneLine("a\n\x1B庭"), "a\\n\\x1b庭");
}

TEST(Text, InvisibleTextsAreBlank) {
  for (const char* text : {"", " \n", "　", "\u200B", "\u0301", "\u2800"}) EXPECT_TRUE(Unicode::IsBlank(text)) << text;
  for (const char* text : {"　あ", "…", "🌱", "\xFF"}) EXPECT_FALSE(Unicode::IsBlank(text)) << text;
}

TEST(Text, MatchesPatterns) {
  const auto fits = Strings::Matches;
  EXPECT_TRUE(fits("log_1.txt", "log_*.txt") && fits("", "*") && fits("abcbc", "a*bc") && fits("a", "a**"));
  EXPECT_FALSE(fits("log_1.txt.old", "log_*.txt") || fits("ab", "a") || fits("", "a") || fits("a", ""));
}

TEST(Text, Base64) {
  std::string all;
  for (int i = 0; i < 256; ++i) {
    EXPECT_EQ(Base64::Decode(Base64::Encode(all)), all);
    all += char(i);
  }
  EXPECT_EQ(Base64::Encode("f"), "Zg==");
  EXPECT_EQ(Base64::Encode("foobar"), "Zm9vYmFy");
  for (const char* bad : {"Zg", "Zg=", "Z===", "Zg==Zg==", "Zm9v\n", "Zm-_", "===="}) {
    EXPECT_FALSE(Base64::Decode(bad)) << bad;
  }
}

TEST(Format, RoundsExactlyAndToEven) {
  const std::vector<std::pair<std::string, std::string>> cases{{Format::N0(1234567.5), "1,234,568"},
                                                               {Format::N0(2.5), "2"},
                                                               {Format::N0(-999), "-999"},
                                                               {Format::N0(INT64_MIN), "-9,223,372,036,854,775,808"},
                                                               {Format::N2(1000), "1,000.00"},
                                                               {Format::N2(0.125), "0.12"},
                                                               {Format::N2(2.675), "2.67"},
                                                               {Format::F1(0.25f), "0.2"},
                                                               {Format::F1(-0.04), "0.0"},
                                                               {Format::N0(1e15), "1,000,000,000,000,000"},
                                                               {Format::D2(5), "05"},
                                                               {Format::D2(-5), "-05"},
                                                               {Format::D2(123), "123"},
                                                               {Format::X6(0xabc), "000ABC"},
                                                               {Format::X(-1, 8), "FFFFFFFF"},
                                                               {Format::Text(Vec3(1, -2, 3.14f)), "(1.0, -2.0, 3.1)"}};
  for (auto& [got, expected] : cases) EXPECT_EQ(got, expected);
}

TEST(Format, ShortestTextsReadBack) {
  EXPECT_EQ(Format::Shortest(0.1f), "0.1");
  for (const auto& [value, text] : std::vector<std::pair<double, std::string>>{{2.0, "2"},
                                                                               {-0.0, "0"},
                                                                               {0.1, "0.1"},
                                                                               {100000, "100000"},
                                                                               {1e20, "1E+20"},
                                                                               {-1.5e-7, "-1.5E-07"},
                                                                               {0.1 + 0.2, "0.30000000000000004"},
                                                                               {5e-324, "5E-324"},
                                                                               {123456789012345, "123456789012345"}}) {
    EXPECT_EQ(Format::Shortest(value), text);
    EXPECT_EQ(ParseNumber<double>(text), value);
  }
}

TEST(Format, Colours) {
  for (const char* text : {"#12ABEF", "#00000000", "#FFFFFFE6"}) EXPECT_EQ(Format::Text(*ParseColour(text)), text);
  EXPECT_EQ(ParseColour("#ff8000"), (Colour{1, 128 / 255.f, 0, 1}));
  for (const char* bad : {"", "#", "ff8000", "#ff800", "#-f8000", "#ff80000", "#ff8000zz"}) {
    EXPECT_FALSE(ParseColour(bad));
  }
}

TEST(Format, ParsesOnlyWholeNumbers) {
  EXPECT_EQ(ParseNumber<int>("-12"), -12);
  EXPECT_EQ(ParseNumber<float>("1e3"), 1000.f);
  for (const char* bad : {"", " 1", "1 ", "+1", "1.5", "0x1", "99999999999", "庭"}) {
    EXPECT_FALSE(ParseNumber<int>(bad));
  }
  for (const char* bad : {"", "nan", "inf", "1e999", "1,5", "1.5f"}) EXPECT_FALSE(ParseNumber<double>(bad));
}

}  // namespace
}  // namespace Engine
