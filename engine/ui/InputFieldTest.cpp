// Tests typing, editing and the input method.
#include <gmock/gmock.h>

#include "engine/base/Strings.h"
#include "engine/data/Resources.h"
#include "engine/scene/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/ScrollView.h"

using namespace Engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class InputFieldTest : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    if (const char* folder = std::getenv("TOBUVESK_ASSETS")) Resources::SetRoot(folder);
  }
  void SetUp() override {
    canvas.Add<Canvas>();
    node.Rectangle().SetPosition({});
    node.Add<Image>();
    text.Rectangle().SetPosition({});
    hint.Add<Image>();
    auto& shown = text.Add<Engine::Text>();
    shown.Wrap = false;
    field = &node.Add<InputField>();
    field->Label = shown;
    field->Placeholder = *hint.Get<Image>();
    field->Changed.Subscribe(*field, [this](const std::string& text) { changed.push_back(text); });
    field->EditingFinished.Subscribe(*field, [this](const std::string& text) { ended.push_back(text); });
    World::Step(0.03);
  }
  void TearDown() override {
    canvas.Destroy();
    World::Step(0.03);
  }
  /// Types a script: words as text, and names in <> as keys.
  void Write(std::string_view script) {
    static const OrderedMap<Key> KEYS{{"back", Key::Backspace}, {"del", Key::Delete}, {"left", Key::Left},
                                      {"right", Key::Right},    {"home", Key::Home},  {"end", Key::End},
                                      {"enter", Key::Enter},    {"esc", Key::Escape}, {"all", Key('a')},
                                      {"tab", Key::Tab}};
    while (!script.empty()) {
      const size_t open = script.find('<');
      if (open > 0) Input::QueueEvent({.Action = InputEvent::Type, .Text = std::string(script.substr(0, open))});
      if (open == script.npos) break;
      std::string_view name = script.substr(open + 1, script.find('>') - open - 1);
      const bool shift = name.starts_with('+');
      if (shift) name.remove_prefix(1);
      Input::QueueEvent(
          {.Action = InputEvent::KeyDown, .Code = *KEYS.Find(name), .Shift = shift, .Command = name == "all"});
      script.remove_prefix(script.find('>') + 1);
    }
    World::Step(0.03);
  }
  void Tap(Vec2 at) {
    Input::QueueEvent({.Action = InputEvent::Press, .Position = at});
    Input::QueueEvent({.Action = InputEvent::Release, .Position = at});
    for (int i = 0; i < 3; ++i) World::Step(0.03);
  }

  Node& canvas = Node::Create("canvas");
  Node& node = Node::Create("field", &canvas);
  Node& hint = Node::Create("hint", &node);
  Node& text = Node::Create("text", &node);
  InputField* field;
  std::vector<std::string> changed, ended;
};

}  // namespace

TEST_F(InputFieldTest, EditsTheText) {
  const struct {
    int limit;
    bool lines;
    const char *script, *expected;
  } CASES[] = {
      {0, false, "トマト<back>ト!", "トマト!"},
      {0, false, "abc<left><left><back>x<del>", "xc"},
      {0, false, "abc<home>1<end>2", "1abc2"},
      {0, false, "abc<+left><+left>X", "aX"},
      {0, false, "abc<all>X", "X"},
      {0, false, "two\nlines", "twolines"},
      {0, true, "two<enter>lines", "two\nlines"},
      {4, false, "あいうえお", "あいうえ"},
      {4, false, "abc😀", "abc"},  // the emoji needs two units, and only one is left
      {4, false, "ab😀", "ab😀"},
      {0, false, "か👨‍👩‍👧<back>", "か"},
      {0, false, "🇯🇵👍🏽<left><left>X", "X🇯🇵👍🏽"},
      {9, false, "ab👨‍👩‍👧", "ab"},  // the emoji needs eight units
      {0, true, "one<enter>two<home>X<end>Y", "one\nXtwoY"},
      {4, false, "abcd<+left>🍅", "abc"},
  };
  for (auto& one : CASES) {
    field->MaxLength = one.limit;
    field->Multiline = one.lines;
    field->Set("");
    field->Focus();
    Write(one.script);
    EXPECT_EQ(field->Get(), one.expected) << one.script;
    EXPECT_EQ(field->Label->Get(), one.expected);
    Input::SetFocus(nullptr);
  }
}

TEST_F(InputFieldTest, NotifiesOfChangesAndTheEnd) {
  field->Set("さくら");
  EXPECT_FALSE(hint.Get<Image>()->Enabled());
  Tap({10, 630});
  ASSERT_TRUE(field->Focused());
  Tap({900, 100});  // outside of the field
  EXPECT_FALSE(field->Focused());
  EXPECT_THAT(changed, IsEmpty());
  EXPECT_THAT(ended, ElementsAre("さくら"));

  field->Focus();
  Write("<all>もも<enter>");
  EXPECT_THAT(changed, ElementsAre("もも"));
  EXPECT_THAT(ended, ElementsAre("さくら", "もも"));
  ended.clear();
  field->Focus();
  std::string before;
  field->EditingCancelled.Subscribe(*field, [&](const std::string& text) { before = text; });
  Write("<back><esc>");  // Japanese players press Escape while composing; nothing is lost then
  EXPECT_EQ(before, "もも");
  EXPECT_THAT(ended, IsEmpty()) << "not notified, so the text is neither saved nor sent";
  EXPECT_EQ(field->Get(), "も");

  field->Set("かぶ");
  field->Focus();
  Write("ら");
  node.SetActive(false);
  EXPECT_EQ(Input::Focus(), nullptr);
  EXPECT_EQ(before, "かぶ") << "a page that closes by itself cancels the editing";
  EXPECT_THAT(ended, IsEmpty());
  node.SetActive(true);

  field->Focus();
  Write("い");
  field->Refresh("だいこん");
  EXPECT_EQ(field->Get(), "かぶらい") << "never overwrites what the player is typing";
  Write("<esc>");
  EXPECT_EQ(before, "だいこん");
  field->Refresh("だいこん");
  EXPECT_EQ(field->Get(), "だいこん");
  field->ReadOnly = true;
  Tap({10, 630});
  EXPECT_FALSE(field->Focused());
}

TEST_F(InputFieldTest, DrawsTheCaretBetweenPlaceholderAndText) {
  field->Focus();
  std::vector<std::string> order;
  for (Node* child : node.Children()) order.push_back(child->Name);
  EXPECT_THAT(order, ElementsAre("hint", "caret", "text"));
}

TEST_F(InputFieldTest, TabFocusesTheNextField) {
  auto& letter = Node::Create("letter", &canvas).Add<InputField>();
  letter.Multiline = true;
  letter.Label = Node::Create("words", &letter.Host()).Add<Engine::Text>();
  World::Step(0.03);
  letter.Set("two\nlines");
  field->Set("name");
  field->Focus();
  Write("<tab>!<tab>X");
  EXPECT_EQ(letter.Get(), "two\nlines!");  // the text of a field with several lines isn't selected
  EXPECT_EQ(field->Get(), "X");

  letter.Host().Destroy();
  Node& page = Node::Create("page");  // below the window of `canvas`
  page.Add<Canvas>();
  page.Add<InputField>().Set("title");
  World::Step(0.03);
  Write("<tab>Y");
  EXPECT_EQ(field->Get(), "XY");
  EXPECT_EQ(page.Get<InputField>()->Get(), "title");
  page.Destroy();
}

TEST_F(InputFieldTest, TabScrollsToTheField) {
  Node& form = Node::Create("form", &canvas);
  form.Rectangle().SetSizeDelta({200, 100});
  auto& scroll = form.Add<ScrollView>();
  Node& content = Node::Create("content", &form);
  content.Rectangle().SetPosition({});
  content.Rectangle().SetSizeDelta({200, 500});
  scroll.Content = content;
  for (const float down : {10.f, 300.f}) {
    Node& entry = Node::Create("entry", &content);
    entry.Rectangle().SetPosition({0, -down});
    entry.Rectangle().SetSizeDelta({100, 30});
    entry.Add<InputField>();
  }
  World::Step(0.03);
  content.Children().front()->Get<InputField>()->Focus();
  Write("<tab>");
  EXPECT_NEAR(content.Rectangle().Position().y, 230, 0.1);
  Write("<+tab>");
  EXPECT_NEAR(content.Rectangle().Position().y, 10, 0.1);
}

TEST_F(InputFieldTest, ShowsTheComposedText) {
  field->Focus();
  Write("みず<left>");
  Input::QueueEvent({.Action = InputEvent::Compose, .Text = "かk"});
  World::Step(0.03);
  EXPECT_EQ(field->Label->Get(), "みかkず");
  EXPECT_EQ(field->Get(), "みず");
  Write("<back>");  // handled by the input method
  Write("か");
  EXPECT_EQ(field->Get(), "みかず");
  Input::QueueEvent({.Action = InputEvent::Compose, .Text = "き"});
  World::Step(0.03);
  Tap({900, 100});  // commits the composed text
  EXPECT_EQ(field->Get(), "みかきず");
  EXPECT_THAT(ended, ElementsAre("みかきず"));
  field->Focus();
  Input::QueueEvent({.Action = InputEvent::Compose, .Text = "。"});
  World::Step(0.03);
  node.SetActive(false);
  node.SetActive(true);
  EXPECT_EQ(field->Get(), "みかき。ず") << "a draft keeps all words";
  field->Password = true;
  field->Set("pass");
  EXPECT_EQ(field->Label->Get(), "●●●●");
  field->Focus();
  Input::QueueEvent({.Action = InputEvent::Compose, .Text = "か"});
  World::Step(0.03);
  EXPECT_EQ(field->Label->Get(), "●●●●●");
}

TEST_F(InputFieldTest, ScrollsToTheCaret) {
  const float home = text.Rectangle().Position().x, room = text.Rectangle().Area().w;
  field->Focus();
  Write(std::string(60, 'W'));
  const float shift = home - text.Rectangle().Position().x;
  EXPECT_NEAR(shift, field->Label->PreferredSize().x - room, 3);
  Write("<home><end><back><back>");
  EXPECT_NEAR(home - text.Rectangle().Position().x, field->Label->PreferredSize().x - room, 3);
  Write("<home>");
  EXPECT_EQ(text.Rectangle().Position().x, home);

  field->Multiline = field->Label->Wrap = true;
  field->Set("more than one line" + std::string(60, ' '));  // the trailing spaces go beyond the end of the line
  EXPECT_EQ(text.Rectangle().Position().x, home);
}
