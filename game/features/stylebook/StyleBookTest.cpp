// Tests of the style book, over a dress-up screen that only records calls.
#include "game/core/services/LocalPreferences.h"
#include "game/features/stylebook/StyleBookView.h"
#include "game/ui/toolkit/SceneTest.h"

using namespace Halvo;
using testing::Contains;
using testing::HasSubstr;

namespace {

class StyleBookTest : public SceneTest {
 protected:
  void SetUp() override {
    SceneTest::SetUp();
    const auto self = std::make_shared<AvatarData>();
    self->Code = "me";
    self->Body = std::make_shared<BodyData>();
    Main->SetSelfAvatarData(self, true);
    Answers = {{"coordinate.list", R"({"list":[
                  {"code":"coordinate-me-1","order":1,"title":"はる","isSelected":true,
                   "body":{"item":[{"code":"cloth_head_a","name":"ぼうし"}],"faceparts":{"mouth":{"code":"faceparts_mouth_a"}}}},
                  {"code":"coordinate-me-2","order":2,"title":"なつ","body":{}},
                  {"code":"coordinate-me-3","order":3,"isClear":true},
                  {"code":"coordinate-me-4","order":4,"isClear":true,"isLocked":true,"tesselCoin":300}]})"},
               {"coordinate.remove", "{}"},
               {"coordinate.expand", "{}"},
               {"coordinate.title.update", "{}"},
               {"coordinate.apply", R"({"item":["cloth_foot_a"]})"}};
  }
  void OpenAlbum() {
    Open("StyleBook", "Open");
    view = World::FindComponent<StyleBookView>();
    Wait(1.2);
  }
  StyleBookItemView& Card(size_t place) { return *view->Host().FindAllInSubtree<StyleBookItemView>(false).at(place); }
  void SetGems(int count) {
    const auto status = std::make_shared<UserStatusData>();
    status->TesselCoin->Balance = count;
    Main->Model.SetUserStatusData(status);
  }
  static void Press(YRBaseButton& button) {
    if (button.Enabled() && button.IsActive()) button.OnClick(Pointer());
  }

  WeakRef<StyleBookView> view;
};

}  // namespace

TEST_F(StyleBookTest, PutsOnASavedLookAndUpdatesTheDressupScene) {
  OpenAlbum();
  EXPECT_EQ(Card(1).Host().FindAllInSubtree<YRInputField>()[0]->InputField().Label->Get(), Card(1).Data()->Title);
  Press(Card(1).SelectButton());
  Press(view->ApplyButton());
  Wait(0.1);
  EXPECT_THAT(Sent, Contains(HasSubstr(R"(coordinate.apply:{"code":"coordinate-me-2"})")));
  EXPECT_EQ(Main->GetSelfAvatarData()->Body->Item, std::vector<std::string>{"cloth_foot_a"});
  EXPECT_THAT(TakeCalls(), Contains("Dressup.UpdateDressup"));
  auto& window = view->ConfirmView();
  Press(window.SubmitButton());
  EXPECT_TRUE(window.IsActive()) << "the mirror is still at work";
  Call("EnableConfirmButtons");
  Press(window.AllCloseButton());
  Wait(1);
  EXPECT_THAT(TakeCalls(), Contains("Dressup.BackFromStyleBookScene,True"));
  EXPECT_FALSE(Main->IsLoadedScene(ProjectScene::StyleBook()));
}

TEST_F(StyleBookTest, PutsOnALookAfterALostAnswer) {
  OpenAlbum();
  Press(Card(1).SelectButton());
  Answers["coordinate.apply"] = "!disconnected";
  Press(view->ApplyButton());
  Wait(0.1);
  EXPECT_TRUE(Main->GetSelfAvatarData()->Body->Item.empty());
  Answers["coordinate.apply"] = R"({"item":["cloth_foot_a"]})";
  Call("AskAnew");
  Wait(0.1);
  EXPECT_THAT(TakeCalls(), Contains("Dressup.UpdateDressup"));
  EXPECT_EQ(Main->GetSelfAvatarData()->Body->Item, std::vector<std::string>{"cloth_foot_a"});
}

TEST_F(StyleBookTest, AsksForANewPortraitBeforeSavingALook) {
  OpenAlbum();
  LocalPreferences::ArePortraitsOld.Set(true);
  Press(Card(2).SelectButton());
  EXPECT_THAT(TakeCalls(), Contains("Dressup.UpdateDressup"));
  EXPECT_FALSE(view->ConfirmView().IsActive()) << "it would save a picture of the old clothes";
  LocalPreferences::ArePortraitsOld.Set(false);
  Call("EnableConfirmButtons");
  EXPECT_TRUE(view->ConfirmView().IsActive());
}

TEST_F(StyleBookTest, KeepsTheTitleThatIsBeingWrittenDuringAReconnect) {
  OpenAlbum();
  auto& title = *Card(1).Host().FindAllInSubtree<YRInputField>().front();
  title.Focus();
  Input::QueueEvent({.Action = InputEvent::Type, .Text = "まつり"});
  RunFrames(1);
  Call("AskAnew");
  Wait(0.1);
  EXPECT_EQ(title.GetInputText(), "なつまつり");
  Input::SetFocus(nullptr);
  RunFrames(2);
  EXPECT_EQ(Card(1).Data()->Title, "なつまつり");
}

TEST_F(StyleBookTest, RenamesAndRemovesLooksAndBuysSlots) {
  OpenAlbum();
  Press(Card(0).InformationButton());
  EXPECT_EQ(view->ItemList().Host().FindAllInSubtree<StyleBookItemThumbnail>(false).size(), 2u);
  EXPECT_EQ(StyleBookItemView::CutTitle("\nなつまつりの🍉ゆかた"), "なつまつりのゆ");

  Press(view->RemoveButton());
  Answers["coordinate.remove"] = R"({"success":false})";
  Press(view->ConfirmView().SubmitButton());
  Wait(0.1);
  EXPECT_TRUE(!Card(0).Data()->IsClear && view->ConfirmView().IsActive()) << "it is still there";
  EXPECT_THAT(TakeCalls(), Contains(HasSubstr("ShowErrorToast")));
  Answers["coordinate.remove"] = "{}";
  Press(view->ConfirmView().SubmitButton());
  Wait(0.1);
  EXPECT_THAT(Sent, Contains(HasSubstr(R"(coordinate.remove:{"code":"coordinate-me-1"})")));
  EXPECT_TRUE(Card(0).Data()->IsClear && !view->ApplyButton().Enabled() && !view->ConfirmView().IsActive());

  SetGems(299);
  Press(Card(3).SelectButton());
  EXPECT_TRUE(view->ConfirmView().BuyGemButton().IsActive() && !view->ConfirmView().SubmitButton().IsActive());
  SetGems(300);
  for (const char* const no : {"!design.closedStorage", R"({"success":false})"}) {
    Answers["coordinate.expand"] = no;
    Press(view->ConfirmView().SubmitButton());
    Wait(0.1);
    EXPECT_TRUE(view->ConfirmView().IsActive() && Card(3).Data()->IsLocked) << "it can be tried again";
  }
  Answers["coordinate.expand"] = "{}";
  Press(view->ConfirmView().SubmitButton());
  Wait(0.1);
  EXPECT_FALSE(view->ConfirmView().IsActive());
}

TEST_F(StyleBookTest, UnlocksTheDressupSceneAfterClosing) {
  OpenAlbum();
  TakeCalls();
  Press(view->BackButton());
  Wait(0.3);
  EXPECT_THAT(TakeCalls(), testing::IsEmpty()) << "a second touch would open the album that is about to close";
  Wait(0.5);
  EXPECT_THAT(TakeCalls(), Contains("Dressup.BackFromStyleBookScene,False"));
  EXPECT_FALSE(Main->IsLoadedScene(ProjectScene::StyleBook()));
}

TEST_F(StyleBookTest, ClosesIfItsListCantBeLoaded) {
  Answers["coordinate.list"] = "!cluster.timeout";
  Open("StyleBook", "Open");
  Wait(1);
  EXPECT_THAT(TakeCalls(), Contains("Dressup.BackFromStyleBookScene,False"));
  EXPECT_FALSE(Main->IsLoadedScene(ProjectScene::StyleBook()));
}
