#include <gmock/gmock.h>

#include <random>

#include "engine/base/Strings.h"
#include "engine/data/Resources.h"
#include "engine/render/text/TextQuads.h"
#include "tools/heap/Heap.h"

using namespace Engine;
using namespace testing;

namespace {

struct TextTest : Test {
  TextTest() {
    if (const char* folder = std::getenv("TOBUVESK_ASSETS")) Resources::SetRoot(folder);
  }
  ~TextTest() override { Resources::SetRoot("assets"); }

  TextLayout Layout(std::string_view text, std::string_view font = "house") {
    TextLayout layout;
    layout.Set(text, Font::Named(font), true);
    return layout;
  }
};

std::string Described(std::string_view text, bool tags = true) {
  StyledText styled;
  ReadMarkup(text, tags, styled);
  std::string result;
  for (size_t i = 0, run = 0; i <= styled.Characters.size(); ++i) {
    for (; run < styled.Runs.size() && styled.Runs[run].Start <= i; ++run) {
      const TextStyle& style = styled.Styles[styled.Runs[run].Style];
      if (run == 0) continue;
      result += "[";
      if (style.Tinted) result += std::to_string(style.Tint.Rgb()) + (style.Tint.a < 1 ? "~" : "");
      if (style.Size > 0) result += " " + std::to_string(int(style.Size));
      if (style.Bold) result += "b";
      if (style.Italic) result += "i";
      result += "]";
    }
    if (i < styled.Characters.size()) Utf8::Add(result, styled.Characters[i]);
  }
  return result;
}

TEST(Markup, SwitchesStylesAndLeavesTheRestAsWritten) {
  const std::pair<const char*, const char*> cases[] = {
      {"a<b>b<i>c</i></b>d", "a[b]b[bi]c[b][]d"},
      {"<color=#000102>a<size=20>b</color>c", "[258]a[258 20]b[ 20]c"},
      {"<color=#00010280>a</color>", "[258~]a[]"},
      {"a<br>b\r\nc\rd", "a\nb\nc\nd"},
      {"1 < 2 <3 </b> <u> <size=0> <size=x> <color=red> <B>", "1 < 2 <3 </b> <u> <size=0> <size=x> <color=red> <B>"},
      {"<b", "<b"},
      {"a\x01\x7F\tb", "a b"},
      {"\xFF\xE3\x81", "\uFFFD\uFFFD\uFFFD"},
  };
  for (auto& [text, shown] : cases) EXPECT_EQ(Described(text), shown) << text;
  EXPECT_EQ(Described("<b>a</b>", false), "<b>a</b>");
  EXPECT_EQ(Described(EscapeMarkup("<b>a<br></b>")), "<b>a<br></b>");
}

TEST_F(TextTest, BreaksLinesAsReadersExpect) {
  struct Case {
    const char *text, *lines;
    float width;  // in full-width characters
  };
  const Case cases[] = {
      {"あいうえおかき", "あいう|えおか|き", 3},
      {"あいう。えお", "あい|う。え|お", 3},             // no line begins with a full stop
      {"あいちょっと", "あい|ちょっ|と", 3},             // no line begins with a small kana
      {"あい「うえ」お", "あい|「う|え」お", 3},         // brackets stay with their content
      {"あい hello world", "あい |hello |world", 3.5f},  // words stay whole, spaces stay at the end of the line
      {"hello", "hel|lo", 1.5f},                         // a word longer than the line is divided
      {"あい\u3000うえ", "あい\u3000|うえ", 2},
      {"あいう(\u3000えお)", "あいう|(\u3000えお)", 5},
      {"かぶが いま ころがった", "かぶが いま |ころがった", 8},  // Japanese words between spaces stay whole, too
      {"あ いうえおかき", "あ いうえ|おかき", 4.5f},             // divided, since half of the line would be empty
      {"12,480コイン", "12,480コ|イン", 4},
      {"あ\n\nい", "あ||い", 9},
      {"あい", "あい", 0},  // the width isn't known yet
  };
  for (auto& [text, expected, width] : cases) {
    const TextLayout layout = Layout(text);
    std::string lines;
    for (auto& line : layout.Arrange({.FontSize = 10}, {width * 10, 100})) {
      if (!lines.empty() || line.First > 0) lines += "|";
      for (size_t i = line.First; i < line.Last; ++i) Utf8::Add(lines, layout.Glyphs()[i].Character);
    }
    EXPECT_EQ(lines, expected);
  }
}

TEST_F(TextTest, KnowsItsPreferredSize) {
  const TextFormat format{.FontSize = 10};
  const TextLayout layout = Layout("あいうえ<size=20>お</size>");
  EXPECT_THAT(layout.PreferredSize(format, 0).x, FloatNear(60, 0.01));
  const Vec2 free = layout.PreferredSize(format, 60);
  EXPECT_EQ(layout.Arrange(format, free).size(), 1u) << "it fits into its preferred size";
  const Vec2 narrow = layout.PreferredSize(format, 40);
  EXPECT_EQ(narrow.x, free.x);
  EXPECT_GT(narrow.y, free.y);
  EXPECT_EQ(Layout("").PreferredSize(format, 50), Vec2());

  const TextFormat spaced{.FontSize = 10, .CharacterSpacing = 50};
  EXPECT_THAT(Layout("あい").PreferredSize(spaced, 0).x, FloatNear(25, 0.01));
  const TextFormat loose{.FontSize = 10, .LineSpacing = 2};
  EXPECT_THAT(Layout("あ\nい").PreferredSize(loose, 0).y - Layout("あ").PreferredSize(loose, 0).y, FloatNear(24, 0.01));
}

TEST_F(TextTest, TakesMissingCharactersFromTheNextFace) {
  const TextLayout layout = Layout("あ\u00E9\nい\U0001F600");
  std::vector<int> faces;
  for (auto& glyph : layout.Glyphs()) faces.push_back(glyph.Face);
  EXPECT_THAT(faces, ElementsAre(0, 1, 0, 0, Gt(0)));
  EXPECT_TRUE(std::ranges::all_of(layout.Glyphs(), [](auto& glyph) { return glyph.Index || glyph.Character == '\n'; }));
  EXPECT_EQ(Layout("V", "vesk").Glyphs().front().Index, Layout("\u2714", "vesk").Glyphs().front().Index);
}

TEST_F(TextTest, SimpleGlyphsEqualShapedOnes) {
  const auto& faces = Font::Named("house").Faces;
  std::string letters;
  size_t count = 0;
  for (char32_t c = 0x20; c < 0x10000; ++c) {
    if (c != '<' && faces[0]->FindSimpleGlyph(c).Index) Utf8::Add(letters, c), ++count;
  }
  EXPECT_GT(count, 6000u) << "nearly all that players read";
  // The combining mark has to be shaped.
  const TextLayout quick = Layout(letters), shaped = Layout(letters + "か\u3099");
  ASSERT_EQ(quick.Glyphs().size(), count);
  for (size_t i = 0; i < count; ++i) {
    const auto &a = quick.Glyphs()[i], &b = shaped.Glyphs()[i];
    ASSERT_EQ(std::tie(a.Character, a.Index, a.Advance, a.X, a.Y), std::tie(b.Character, b.Index, b.Advance, b.X, b.Y));
  }
  EXPECT_EQ(faces[1]->FindSimpleGlyph('A').Index, 0u) << "this face has kerning";
}

TEST_F(TextTest, IsAlignedByItsAnchor) {
  const TextLayout layout = Layout("あ");
  for (int anchor = 0; anchor < 9; ++anchor) {
    const auto& line = layout.Arrange({.FontSize = 10, .Align = TextAnchor(anchor)}, {30, 50}).front();
    const float top = line.Start.y + Font::Named("house").Faces[0]->Ascent * 10;
    EXPECT_THAT(line.Start.x, FloatNear(float(anchor % 3) * 10, 0.01)) << anchor;
    EXPECT_THAT(top, FloatNear(float(anchor / 3) * -20, 0.01)) << anchor;
  }
}

TEST_F(TextTest, ShrinksToFit) {
  const TextLayout layout = Layout("あいうえおかきくけこ");
  TextFormat format{.FontSize = 20, .BestFit = true};
  for (const bool wrap : {true, false}) {
    format.Wrap = wrap;
    layout.Arrange(format, {110, 30});
    EXPECT_THAT(layout.FitScale() * 20, FloatNear(wrap ? 13.5f : 11, 0.01)) << wrap;
  }
  layout.Arrange(format, {500, 50});
  EXPECT_EQ(layout.FitScale(), 1);
  EXPECT_EQ(layout.Arrange(format, {-4, 50}).front().Width, 0) << "there is no space";

  const TextLayout large = Layout("<size=200>あい");
  EXPECT_LE(large.Arrange(format, {110, 30}).front().Largest, 30.01f) << "whatever markup asks for";
}

TEST_F(TextTest, EndsWithAnEllipsisIfTheSmallestSizeIsTooLarge) {
  const TextLayout layout = Layout("あいうえおかきくけこさしすせそたちつてと");
  const auto seen = [&](const TextFormat& format, Vec2 size) {
    std::u32string text;
    for (auto& line : layout.Arrange(format, size)) {
      EXPECT_LE(line.Width, size.x + 0.01f);
      for (size_t i = line.First; i < line.Last; ++i) text += layout.Glyphs()[i].Character;
    }
    return text;
  };
  EXPECT_EQ(seen({.BestFit = true}, {30, 15}), U"あいうえおかきくけ…");
  EXPECT_EQ(seen({.Wrap = false, .BestFit = true}, {30, 15}), U"あいうえ…");
  EXPECT_EQ(seen({}, {500, 15}).size(), 20u) << "the whole text is still there";
}

TEST_F(TextTest, IsAlignedWithThePixelsAtRest) {
  GlyphAtlas atlas;
  const TextLayout layout = Layout("あい12");
  const TextFormat format{.FontSize = 11};
  TextQuads quads;
  const auto update = [&](float x, float scale) {
    quads.Update(atlas, layout, 1, format, {100, 20}, {}, {{scale, 0}, {0, scale}, {x, 50.3f}});
    return quads.Letters().front().Place;
  };
  const auto off = [&](float x, float scale) {
    float most = 0;
    for (auto& quad : quads.Letters()) {
      const float at = quad.Place.x * scale + x;
      most = std::max({most, std::abs(at - std::round(at)), std::abs(quad.Place.w * scale - float(quad.Glyph.Width))});
    }
    return most;
  };
  update(10.4f, 2);
  EXPECT_LT(off(10.4f, 2), 0.001f);
  const Box before = update(11.1f, 2.1f);
  EXPECT_GT(off(11.1f, 2.1f), 0.01f) << "keeps its glyphs while it moves";
  EXPECT_NE(update(11.1f, 2.1f), before);
  EXPECT_LT(off(11.1f, 2.1f), 0.001f);

  const size_t heap = CountHeapAllocations();
  for (int i = 0; i < 10; ++i) update(11.1f, 2.1f);
  EXPECT_EQ(CountHeapAllocations(), heap) << "a steady text takes no memory";
}

TEST_F(TextTest, AtlasEvictsOnlyUnusedGlyphs) {
  GlyphAtlas atlas;
  const TextFormat format{.FontSize = 180};
  TextQuads steady, other;
  const TextLayout seen = Layout("見");
  unsigned age = 0;
  const auto frame = [&](const TextLayout& text) {
    atlas.NextFrame();
    steady.Update(atlas, seen, 1, format, {}, {}, {});
    other.Update(atlas, text, ++age, format, {}, {}, {});
  };
  frame(Layout("あ"));
  const GlyphPicture place = steady.Letters().front().Glyph;
  for (char32_t c = 0x4E00; c < 0x4E00 + 3000; c += 20) {
    std::string text;
    for (char32_t i = 0; i < 20; ++i) Utf8::Add(text, c + i);
    frame(Layout(text));
  }
  EXPECT_GT(atlas.Generation(), 0u);
  EXPECT_LE(atlas.Pages(), size_t(GlyphAtlas::MAX_PAGES));
  EXPECT_EQ(steady.Letters().front().Glyph.X, place.X);
  EXPECT_EQ(steady.Letters().front().Glyph.Band, place.Band);

  GlyphAtlas idle;
  for (int minute = 0; minute < 20; ++minute) {  // another text each minute
    std::string text;
    for (char32_t i = 0; i < 20; ++i) Utf8::Add(text, char32_t(0x4E00 + minute * 20) + i);
    TextQuads().Update(idle, Layout(text), 1, format, {}, {}, {});
    for (int frame = 0; frame < 1800; ++frame) idle.NextFrame();
  }
  EXPECT_LE(idle.Pages(), 2u);
}

TEST_F(TextTest, KeepsOldGlyphsWhileTheFrameBudgetIsSpent) {
  GlyphAtlas atlas;
  const TextFormat format{.FontSize = 180};
  TextQuads waiting;
  const TextLayout seen = Layout("見");
  const auto show = [&](float scale) {
    waiting.Update(atlas, seen, 1, format, {}, {}, {{scale, 0}, {0, scale}, {}});
    return waiting.Letters().front().Glyph.Width;
  };
  std::string kana;
  for (char32_t c = U'あ'; c < U'あ' + 50; ++c) Utf8::Add(kana, c);
  const TextLayout others = Layout(kana);
  float size = 180;
  const auto drawOthers = [&] {  // rasterises more glyphs than one frame should
    atlas.NextFrame();
    TextQuads().Update(atlas, others, 1, {.FontSize = --size}, {}, {}, {});
    return atlas.Generation();
  };
  const int large = show(1);
  while (drawOthers() == 0) show(1);
  show(0.8f);  // the text moves, and is at rest in the next frame
  const unsigned before = atlas.Generation();
  EXPECT_GT(drawOthers(), before) << "glyphs are evicted";
  EXPECT_EQ(show(0.8f), large);
  atlas.NextFrame();
  EXPECT_LT(show(0.8f), large);
}

TEST_F(TextTest, SurvivesAnyInput) {
  EXPECT_EQ(FontFace::From("no font"), nullptr);
  EXPECT_EQ(FontFace::From(""), nullptr);
  EXPECT_FALSE(Font::Named("never heard of").Faces.empty());

  GlyphAtlas atlas;
  std::mt19937 random(1);
  const std::string pieces[] = {
      "<b>", "</b>",          "<size=400>", "<color=#", "\n", "あ", "\xE3", "\xF0\x9F\x98\x80",
      "ﷺ",   "e\u0301\u0301", "\u202E",     "か\u3099", " "};
  for (int round = 0; round < 200; ++round) {
    std::string text;
    for (int i = 0; i < 60; ++i) {
      if (random() % 3) text += pieces[random() % std::size(pieces)];
      else text += char(random());
    }
    const TextLayout layout = Layout(text);
    TextQuads quads;
    const TextFormat format{.FontSize = float(random() % 100), .BestFit = random() % 2 == 0};
    quads.Update(atlas, layout, 1, format, {float(random() % 200), float(random() % 200)}, {0, 3}, {});
    atlas.NextFrame();
  }

  std::string endless;
  for (int i = 0; i < 100'000; ++i) endless += i % 7 ? "あ" : "<b>a";
  const TextLayout layout = Layout(endless);
  EXPECT_GT(layout.PreferredSize({}, 300).y, 1000);
  TextQuads().Update(atlas, layout, 1, {.BestFit = true}, {300, 300}, {}, {});
}

}  // namespace
