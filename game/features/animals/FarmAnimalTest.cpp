// Tests of choosing an animal with answers of a server.
#include "game/features/animals/FarmAnimalListView.h"
#include "game/ui/toolkit/SceneTest.h"

using namespace Halvo;
using testing::Contains;
using testing::ElementsAre;
using testing::StartsWith;

namespace {

class FarmAnimalTest : public SceneTest {
 protected:
  void SetUp() override {
    SceneTest::SetUp();
    Answers["pcfarmanimal.list"] = R"({"list":[{"code":"a","name":"A"},{"code":"b","name":"B","isSetting":true}]})";
  }
  static auto Cells() {
    return World::FindComponent<FarmAnimalListView>()->Host().FindAllInSubtree<FarmAnimalItemView>(false);
  }
  /// Returns the names in the row, with "*" before the selected one.
  static std::string Seen() {
    std::string names;
    for (auto* cell : Cells()) {
      names += (cell->IsSelected() ? "*" : " ") + cell->Host().Find("nameText")->Get<YRText>()->Text();
    }
    return names;
  }
};

}  // namespace

TEST_F(FarmAnimalTest, ChoosesAnAnimalOrNone) {
  Open("FarmAnimal", "OpenFarmAnimal");
  EXPECT_EQ(Seen(), " おやすみ A*B");
  TakeCalls();
  Answers["pcfarmanimal.save"] = R"({"code":"a"})";
  Tap(Cells()[1]->Button());
  EXPECT_EQ(Seen(), " おやすみ*A B");
  EXPECT_THAT(TakeCalls(), ElementsAre(StartsWith("Area.UpdateFarmAnimal")));
  Answers["pcfarmanimal.save"] = "{}";
  Tap(Cells()[0]->Button());
  EXPECT_EQ(Seen(), "*おやすみ A B");
  EXPECT_THAT(TakeCalls(), ElementsAre(StartsWith("Area.UpdateFarmAnimal")));
  EXPECT_THAT(Sent, Contains(R"(pcfarmanimal.save:{"code":""})"));
}

TEST_F(FarmAnimalTest, ReopeningKeepsTheRowAndUpdatesIt) {
  Open("FarmAnimal", "OpenFarmAnimal");
  const auto view = World::FindComponent<FarmAnimalListView>();
  Tap(view->CloseButton());
  Answers["pcfarmanimal.list"] = R"({"list":[{"code":"c","name":"C"}]})";
  Open("FarmAnimal", "OpenFarmAnimal");
  EXPECT_EQ(World::FindComponent<FarmAnimalListView>(), view);
  EXPECT_EQ(Seen(), "*おやすみ C");
  Tap(view->CloseButton());
  Wait(1);
  EXPECT_FALSE(Main->IsLoadedScene(ProjectScene::FarmAnimal()));
}

TEST_F(FarmAnimalTest, KeepsCellsUnderAFinger) {
  const std::string animals = std::exchange(Answers["pcfarmanimal.list"], {});
  Answers.erase("pcfarmanimal.list");
  Open("FarmAnimal", "OpenFarmAnimal");
  EXPECT_THAT(Cells(), testing::IsEmpty());
  Answer("pcfarmanimal.list", animals);
  const auto cells = Cells();
  EXPECT_EQ(cells.size(), 3u);
  Call("AskAnew");
  Answer("pcfarmanimal.list", animals);
  EXPECT_EQ(Cells(), cells);
}
