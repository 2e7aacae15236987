// Tests of the help, with the chapters of the local server.
#include <filesystem>
#include <regex>

#include "engine/base/Files.h"
#include "game/features/help/FaqPresenter.h"
#include "game/ui/toolkit/SceneTest.h"

using namespace Halvo;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class FaqTest : public SceneTest {
 protected:
  struct Slide {
    std::string Question, Text, Picture;
    void Describe(auto& field) { FIELDS(field, Question, Text, Picture); }
  };
  struct Chapter {
    std::string Code, Type, Name;
    std::vector<Slide> Slides;
    void Describe(auto& field) { FIELDS(field, Code, Type, Name, Slides); }
  };
  struct Notices {
    std::vector<Chapter> Help;
    void Describe(auto& field) { FIELDS(field, Help); }
  };

  void SetUp() override {
    SceneTest::SetUp();
    ReadJson(*Json::Parse(*Files::Read("sandbox/world/notices.json")), world);
  }

  std::string Pages(std::string_view type) const {
    FaqListData list;
    for (const Chapter& chapter : world.Help) {
      if (chapter.Type != type) continue;
      auto category = std::make_shared<FaqCategoryData>();
      category->Code = chapter.Code;
      category->Name = chapter.Name;
      category->Type = chapter.Type;
      for (const Slide& slide : chapter.Slides) {
        category->List.push_back(std::make_shared<FaqItemData>());
        category->List.back()->Question = slide.Question;
        category->List.back()->Answer = category->List.back()->Description = slide.Text;
      }
      list.List.push_back(category);
    }
    return ToJson(list);
  }
  static Node& Part(const char* name) { return *World::FindNode(name); }
  static std::string Title() { return Part("titleText").Get<YRText>()->Text(); }
  bool IsClosed() const { return !Main->IsLoadedScene(ProjectScene::Faq()); }
  void Close() {
    Tap(Part("closeButton"));
    RunUntil([&] { return IsClosed(); });
    RunFrames(3);
  }

  Notices world;
};

}  // namespace

TEST_F(FaqTest, OpensChaptersAndGoesBack) {
  Answers["faq.list"] = Pages("manual");
  Open("Faq", "Open");
  EXPECT_THAT(TakeCalls(), Contains("CommonUI.HideLoading,True")) << "who opens it may wait for it";
  EXPECT_EQ(Title(), "ヘルプとサポート");
  Tap(Part("manualButton"));
  Wait(0.3);
  EXPECT_EQ(Title(), "基本的な遊び方");
  const auto chapters = Part("categoryListView").FindAllInSubtree<FaqCategoryButton>(false);
  ASSERT_GT(chapters.size(), 20u);
  Tap(chapters[1]->Button());
  Wait(0.3);
  EXPECT_EQ(Title(), "みずやり");
  EXPECT_TRUE(Part("manualView").Active());
  Tap(Part("backButton"));
  Wait(0.3);
  EXPECT_EQ(Title(), "基本的な遊び方");
  Tap(Part("backButton"));
  EXPECT_EQ(Title(), "ヘルプとサポート");
  EXPECT_EQ(Sent.size(), 1u) << "it keeps what it has read";
  TakeCalls();
  Close();
  EXPECT_THAT(TakeCalls(), Contains("Quest.OnCheckArchiveTimeUp"));
}

TEST_F(FaqTest, DotsShowTheNumberOfPages) {
  Answers["faq.list"] = Pages("manual");
  Open("Faq", "OpenManualPage", "quest", 0.f);
  const auto look = [&] {
    Wait(1);
    std::string all;
    for (const YRImage* dot : Part("pager").FindAllInSubtree<YRImage>(false))
      all += dot->Color().Rgb() == PageDots().SelectedCellColor ? "o" : ".";
    return all;
  };
  EXPECT_EQ(look(), "o..");
  Tap(Part("slideController"));
  EXPECT_EQ(look(), ".o.");
}

TEST_F(FaqTest, TappingAQuestionShowsItsAnswer) {
  Answers["faq.list"] = Pages("qa");
  Open("Faq", "OpenQAPage", "option_sp", false, 0.24f);
  Wait(1);
  auto* const row = Part("qaView").FindAllInSubtree<FaqQAContentView>(false).at(0);
  const float folded = row->Height();
  Tap(*row->Host().Find("questionButton"));
  EXPECT_TRUE(row->IsOpen() && row->Height() > folded + 30);
  Wait(0.3);
  Tap(*row->Host().Find("questionButton"));
  EXPECT_TRUE(!row->IsOpen() && row->Height() == folded);
}

TEST_F(FaqTest, EveryHelpButtonHasItsChapter) {
  // Chapters that the code opens by a literal name, or chooses among.
  std::set<std::string> codes{"plant",
                              "water1",
                              "harvest1",
                              "help",
                              "item_boost",
                              "item_magical",
                              "item_shizukusan",
                              "bar",
                              "menu_shop",
                              "change",
                              "change_kindness",
                              "premium_wagon",
                              "memorialevent",
                              "quest_preceding",
                              "spot_quest",
                              "ranking",
                              "fishing",
                              "divur",
                              "menu_friend1",
                              "face_save",
                              "cook1",
                              "menu_gacha",
                              "lune",
                              "goodharvest_time",
                              "board",
                              "option_sp",
                              "blocklist_sp"};
  const std::regex pageCall(R"re((?:Open(?:Manual|QA)Page"|Hints::(?:Open|Connect)\([^;]*), "(\w+)")re");
  for (auto& file : std::filesystem::recursive_directory_iterator("game/features")) {
    if (file.path().extension() != ".cpp" || file.path().string().ends_with("Test.cpp")) continue;
    const std::string text = *Files::Read(file.path());
    for (std::sregex_iterator one(text.begin(), text.end(), pageCall), end; one != end; ++one) codes.insert((*one)[1]);
  }
  for (const std::string& code : codes) {
    const auto chapter = std::ranges::find(world.Help, code, &Chapter::Code);
    ASSERT_NE(chapter, world.Help.end()) << code << " is asked for, and nobody has written it";
    Answers["faq.list"] = Pages(chapter->Type);
    if (chapter->Type == "manual") Open("Faq", "OpenManualPage", code, 0.f);
    else Open("Faq", "OpenQAPage", code, false, 0.f);
    Wait(1);
    EXPECT_EQ(Title(), chapter->Name) << code;
    Close();
  }
}

TEST_F(FaqTest, ClosesIfItsChaptersAreMissing) {
  Answers["faq.list"] = "!cluster.notExist";
  Open("Faq", "OpenManualPage", "quest", 0.f);
  RunUntil([&] { return IsClosed(); });
  EXPECT_THAT(TakeCalls(), Contains(testing::StartsWith("CommonUI.ShowErrorToast")));
  Answers["faq.list"] = R"({"list":[]})";
  Open("Faq", "OpenManualPage", "quest", 0.f);
  Wait(1);
  EXPECT_EQ(Sent.size(), 2u);
  EXPECT_EQ(Title(), "基本的な遊び方");
}
