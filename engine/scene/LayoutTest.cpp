// Tests of scenes and templates from layout files, and of the errors in broken ones.
#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>
#include <thread>

#include "engine/base/DuplicateNameError.h"
#include "engine/base/Files.h"
#include "engine/scene/ScenePreload.h"
#include "engine/scene/Scenes.h"

using namespace Engine;

enum class Mood { Calm, Merry };
constexpr auto EnumNames(Mood) { return std::array{"calm", "merry"}; }

struct Step {
  std::string title;
  int count = 0;
  void Describe(auto& field) {
    field("title", title);
    field("count", count);
  }
};

struct Label : Component {
  std::string text = "?";
  Colour tint;
  void Describe(auto& field) {
    field("text", text);
    field("tint", tint);
  }
};

struct Panel : Component {
  std::shared_ptr<const Template> tag;
  WeakRef<Label> title;
  WeakRef<Node> row, hint;
  std::vector<WeakRef<Label>> labels;
  std::vector<std::string> names;
  std::vector<Step> steps;
  std::optional<float> delay;
  Mood mood = Mood::Calm;
  bool started = false;
  std::string woke;

  void Describe(auto& field) {
    field("title", title);
    field("tag", tag, Optional);
    field("row", row, Optional);
    field("hint", hint, Optional);
    field("labels", labels);
    field("names", names);
    field("steps", steps);
    field("delay", delay);
    field("mood", mood);
  }
  void OnWake() override { woke = title->text; }
  void OnStart() override { started = true; }
};

class Layouts : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    ComponentRegistry::Instance().Add<Label>("Label");
    ComponentRegistry::Instance().Add<Panel>("Panel");
  }
  void SetUp() override { Resources::SetRoot(_folder); }
  void TearDown() override {
    World::Close();
    Files::Remove(_folder);
  }
  void Write(const std::string& name, std::string_view text) {
    Files::Write(_folder + "/layouts/" + name + ".xml", text);
  }

  static void PlayUntil(const auto& done) {
    for (int i = 0; i < 5000 && !done(); ++i) {
      World::Step(0.03);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
  }

  /// Loads a scene and returns the error, or an empty text.
  static std::string FaultOf(const std::string& scene) {
    std::string fault;
    bool done = false;
    Start(World::GlobalOwner(), [&]() -> Task<> {
      const auto opened = co_await Try(Scenes::Load(scene));
      done = true;
      try {
        if (opened.Error) std::rethrow_exception(opened.Error);
      } catch (const std::exception& e) {
        fault = e.what();
      }
    });
    PlayUntil([&] { return done; });
    return done ? fault : "never ended";
  }

 private:
  const std::string _folder = std::filesystem::temp_directory_path() / ("layouts" + std::to_string(getpid()));
};

TEST_F(Layouts, CreateScenes) {
  Write("ui/Tag", R"(<template size="80,20"><node name="text"><Label text="tag"/></node></template>)");
  Write(
      "ui/Price",
      R"(<template template="ui/Tag" size="60,20"><set at="text" text="cheap"/><node name="coin" active="false"/></template>)");
  Write("ui/Dot", "<template/>");
  Write("Shop", R"(
    <scene name="Shop">
      <node id="shop" pos="3,4,5" tag="market" layer="2">
        <Panel title="#name" tag="ui/Tag" row="#row" labels="#name #tag/text" delay="0.5" mood="merry">
          <names><item>seed bag</item><item>hoe</item></names>
          <steps><item title="first" count="2"/><item title="second"/></steps>
        </Panel>
        <node id="name" active="false"><Label text="open" tint="#FF000080"/></node>
        <template id="row" pivot="0.5,0.5" size="280,40"><Label/><use template="ui/Dot" id="dot"/></template>
        <node name="outer" pivot="1,1"><node name="inner" pos="5,-6" size="10,10"/></node>
        <node name="all" anchor="0,0,1,1" offsets="1,2,-3,-4" pivot="0.5,0.5"/>
        <use template="ui/Price" id="tag" pos="10,-20"><set at="text" tint="#00FF00"><node name="pin"/></set></use>
      </node>
    </scene>)");

  bool loaded = false;
  WeakRef<Scene> scene;
  Start(World::GlobalOwner(), [&]() -> Task<> {
    scene = co_await Scenes::Load("Shop");
    loaded = scene->Roots()[0]->Get<Panel>()->started;  // OnStart has run when the task continues
  });
  PlayUntil([&] { return bool(scene); });
  ASSERT_TRUE(loaded);

  const Node& shop = *scene->Roots()[0];
  const Panel& panel = *shop.Get<Panel>();
  EXPECT_EQ(shop.Name + shop.Tag + std::to_string(shop.Layer), "shopmarket2");
  EXPECT_EQ(shop.WorldPosition(), Vec3(3, 4, 5));
  EXPECT_EQ(panel.woke, "open");  // the panel's fields were set, and the inactive label was already awake
  EXPECT_EQ(panel.title->tint, (Colour{1, 0, 0, 128 / 255.f}));
  ASSERT_EQ(panel.labels.size(), 2u);
  EXPECT_EQ(panel.labels[1]->text, "cheap");
  EXPECT_EQ(panel.labels[1]->tint, (Colour{0, 1, 0, 1}));
  EXPECT_EQ(panel.names, (std::vector<std::string>{"seed bag", "hoe"}));
  ASSERT_EQ(panel.steps.size(), 2u);
  EXPECT_EQ(panel.steps[0].title + std::to_string(panel.steps[0].count), "first2");
  EXPECT_TRUE(panel.delay == 0.5f && panel.mood == Mood::Merry && !panel.hint);
  const Node& row = panel.row->Clone(&panel.Host());
  EXPECT_EQ(row.RectangleOrNull()->Size(), (Vec2{280, 40}));
  EXPECT_EQ(row.Find("dot")->Rectangle().Position(), Vec2());  // at the top left by default
  EXPECT_EQ(row.Find("dot")->Layer, 5);                        // the UI layer
  EXPECT_EQ(shop.Find("outer/inner")->Rectangle().Position(), (Vec2{5, -6}));
  Assets::Trim();
  EXPECT_EQ(panel.tag, Template::Load("ui/Tag"));  // the template wasn't unloaded, since the panel still uses it
  EXPECT_EQ(shop.Find("all")->Rectangle().OffsetMin(), (Vec2{1, 2}));
  EXPECT_EQ(shop.Find("tag")->Rectangle().Position(), (Vec2{10, -20}));
  EXPECT_EQ(shop.Find("tag")->Rectangle().Size(), (Vec2{60, 20}));
  EXPECT_TRUE(shop.Find("tag/text/pin")->ActiveInTree());
  EXPECT_FALSE(shop.Find("tag/coin")->ActiveInTree());

  const WeakRef<Panel> seen = shop.Get<Panel>();
  Start(World::GlobalOwner(), Scenes::Unload(scene));
  EXPECT_TRUE(!scene && !seen && Scenes::All().empty());
}

TEST_F(Layouts, FindDirectChildrenBeforeDeeperNodes) {
  Write("ui/Row", R"(<template><node id="title"><Label text="row"/></node></template>)");
  Write("ui/Board", R"(<template><use template="ui/Row"/><node id="title"><Label text="board"/></node></template>)");
  Write("Shop", R"(<scene><use template="ui/Board"><Panel/></use></scene>)");
  EXPECT_EQ(FaultOf("Shop"), "");
  EXPECT_EQ(Scenes::All().front()->Roots()[0]->Get<Panel>()->woke, "board");
}

TEST_F(Layouts, ReportEachError) {
  Write("Broken", R"(<scene name="Broken">
  <node id="a" colour="red" pos="1">
    <Panel labels="#b" mood="sad" size="3" tag="ui/None">
      <names><item>a</item><itme>b</itme></names><steps><item tilte="a" count="many"/></steps>
    </Panel>
    <Label tint="red"><note/></Label>
    <Lable/>
  </node>
  <node id="a"/>
  <use template="ui/None"/>
  <use template="ui/Label"><set at="inner" text="a"><txet>b</txet></set></use>
</scene>)");
  Write("ui/Label", R"(<template><node name="inner"><Label/></node></template>)");
  const std::string fault = FaultOf("Broken");
  for (const char* expected : {
           "Broken.xml:2: <node> there is no attribute colour",
           "Broken.xml:2: <node> pos: expected 2 numbers, got \"1\"",
           "Broken.xml:3: Broken/a: <Panel> title is missing",
           "Broken.xml:3: Broken/a: <Panel> labels: there is no #b",
           "Broken.xml:3: Broken/a: <Panel> mood: expected a name of the enum, got \"sad\"",
           "Broken.xml:3: Broken/a: <Panel> there is no field size",
           "Broken.xml:3: Broken/a: <Panel> tag: expected the path of an existing asset",
           "<Panel> names: expected <item>, got <itme>",
           "<Panel> steps: count: expected a whole number in range, got \"many\"; there is no field tilte",
           "Broken.xml:6: Broken/a: <Label> tint: expected #RRGGBB or #RRGGBBAA, got \"red\"",
           "Broken.xml:6: Broken/a: <note> there is no field note",
           "Broken.xml:7: <Lable> there is no component Lable",
           "Broken.xml:9: <node> #a is used twice",
           "Broken.xml:10: <use> there is no layout ui/None",
           "Broken.xml:11: Broken/Label/inner: <txet> there is no field txet",
       }) {
    EXPECT_NE(fault.find(expected), std::string::npos) << expected << "\nis missing in\n" << fault;
  }
  EXPECT_TRUE(Scenes::All().empty());

  Write("ui/Loop", R"(<template><use template="ui/Loop"/></template>)");
  Write("Loop", R"(<scene><use template="ui/Loop"/></scene>)");
  Write("Cut", "<scene>\n<node");
  EXPECT_NE(FaultOf("Loop").find("ui/Loop contains itself"), std::string::npos);
  EXPECT_NE(FaultOf("Cut").find("Cut.xml:2: "), std::string::npos);
  Write("Wide", std::string("\xFF\xFE<\0s\0c\0e\0n\0e\0/\0>\0", 18));  // in UTF-16
  EXPECT_NE(FaultOf("Wide"), "");
  std::string deep;
  for (int i = 0; i < 20'000; ++i) deep += "<node>";
  for (int i = 0; i < 20'000; ++i) deep += "</node>";
  Write("Deep", "<scene>" + deep + "</scene>");
  EXPECT_NE(FaultOf("Deep").find("too deep"), std::string::npos);
  EXPECT_EQ(FaultOf("None"), "there is no layout None");
  EXPECT_EQ(FaultOf("../None"), "invalid layout name \"../None\"");
}

TEST_F(Layouts, RejectDuplicateComponentNames) {
  EXPECT_NO_THROW(ComponentRegistry::Instance().Add<Label>("Label"));
  EXPECT_THAT([] { ComponentRegistry::Instance().Add<Panel>("Label"); },
              testing::ThrowsMessage<DuplicateNameError>(testing::HasSubstr("\"Label\": Label and Panel")));
}

TEST_F(Layouts, OpenWhenTheirAssetsAreLoaded) {
  static std::set<std::string> paths;
  static AsyncResult<> arrived;
  ScenePreload::AddFinder([](const std::set<std::string>& found, std::vector<Task<ScenePreload::Asset>>& loads) {
    paths = found;
    loads.push_back([]() -> Task<ScenePreload::Asset> {
      co_await arrived;
      co_return nullptr;
    }());
  });
  Write("ui/Coin", R"(<template><Label text="shop/coin"/></template>)");
  Write("Shop", R"(<scene><use template="ui/Coin" id="coin"/><node><Label text="ui/star"/></node></scene>)");
  WeakRef<Scene> scene;
  Start(World::GlobalOwner(), [&]() -> Task<> { scene = co_await Scenes::Load("Shop"); });
  PlayUntil([&] { return !paths.empty(); });
  EXPECT_EQ(paths, (std::set<std::string>{"shop/coin", "ui/Coin", "ui/star"}));
  for (int i = 0; i < 3; ++i) World::Step(0.03);
  EXPECT_FALSE(scene);
  arrived();
  PlayUntil([&] { return bool(scene); });
  EXPECT_TRUE(scene);
}
