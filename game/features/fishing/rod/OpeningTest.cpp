// Tests of opening and closing a fishing spot, and of its items.
#include <gmock/gmock.h>

#include "game/content/ContentTest.h"
#include "game/core/services/VeskClock.h"
#include "game/features/fishing/dialogs/FishingItemDialogs.h"
#include "game/features/fishing/rod/AnglerTest.h"
#include "game/features/fishing/rod/FishingAvatarView.h"
#include "game/features/fishing/rod/FishingHud.h"
#include "game/features/fishing/rod/FishingItemBar.h"
#include "game/features/fishing/rod/FishingOpening.h"
#include "game/features/fishing/rod/FishingShareView.h"
#include "game/features/fishing/water/FishingGroundView.h"

using namespace Halvo;
using testing::Contains;
using testing::ElementsAre;
using testing::Not;

namespace {

constexpr const char* SPOT = R"(<template anchor="0,0,1,1" pivot="0.5,0.5" offsets="0,0,0,0"><BaseUIComponent/>
  <FishingFishManager/><MistCurtain/><FishingOpening/><FishingItemBar/>
  <node id="groundView" anchor="0.5,0.5" pivot="0.5,0.5" size="0,0"><FishingGroundView/>
    <node id="tapArea" anchor="0.5,0.5" pivot="0.5,0.5" size="568,320"><YRImage/><Image tint="#FFFFFF00"/></node>
    <node id="areaRulerImage" anchor="0.5,0.5" pivot="0.5,0.5" size="387.5,220"><YRImage/><Image tint="#FFFFFF00" touchable="false"/></node>
  </node>
  <use template="fishing/Angler" id="avatarView"/>
  <use template="fishing/Hud" id="hud"/>
  <node id="titleImage"><YRImage/><Image/></node>
  <node id="itemUILockLayer" anchor="0,0,1,1" offsets="0,0,0,0" active="false"><YRImage/><Image/></node>
  <use template="fishing/Hint" id="useItemHintView"/>
  <use template="fishing/UILayer" id="uiLayer"/>
  <use template="fishing/ChumAlert" id="chumAlertView"/>
  <use template="fishing/ShellAlert" id="shellAlertView"/>
  <use template="fishing/ItemDetail" id="itemDetailView"/>
  <use template="ui/MultipleTimeWindow" id="multipleTimeWindow" active="false"/>
  <node id="mistRect" anchor="0,0,1,1" offsets="0,0,0,0" active="false"><YRImage/><Image/></node>
  <use template="ui/Mist" id="mistL"/>
  <use template="ui/Mist" id="mistR"/>
</template>)";

struct Presenter final : Owner, IFishingPresenter {
  std::vector<std::string> Calls;
  WeakRef<FishingAvatarView> Angler;
  std::shared_ptr<AvatarData> Player;
  bool Agrees = true;

  void ResetGardenArea() override { Calls.push_back("reset"); }
  void HideFishingInfoScene() override {}
  void SetLoadingText(std::string text) override { Calls.push_back(text); }
  void HideLoading() override { Calls.push_back("seen"); }
  Task<bool> CheckDownloadSize(std::string megabytes) override {
    Calls.push_back("download " + megabytes);
    co_return Agrees;
  }
  void SetupDownloadState(int64_t) override { Calls.push_back("downloading"); }
  Task<> AwaitPictures(Task<> loading) override { return loading; }
  void HideDownloadState() override {}
  void StartAvatarSetting() override {
    Angler->Initialize(4);
    Start(*Angler, Angler->SetAvatarData(Player));
  }
  void EndAvatarSetting() override {}
  void UpdateAvatarSortingOrder() override {}
  void EndAreaLoad() override {}
  void ShowErrorToast(std::string message) override { Calls.push_back(message); }
  int GetBaitCurrent() const override { return 1; }
  void ShowAbundanceWindow() override {}
  Task<> RequestFishingFishNibble(std::string) override { co_return; }
  Task<FishingCatch> RequestFishingCatch(std::string) override { co_return FishingCatch(); }
  Task<> RequestFishingCatchFailure(std::string) override { co_return; }
  Task<> RequestFishingAreaStatusNow() override { co_return; }
};

std::shared_ptr<AreaEnterData> SpotWith(std::string_view signs) {
  const auto entered = std::make_shared<AreaEnterData>();
  entered->Area = std::make_shared<AreaEnterAreaData>();
  entered->Area->AreaId = "fishing_1";
  auto& names = *(entered->Area->FishingSkelData = std::make_shared<AreaFishingSkelData>());
  names.Background = "fishing_1_background";
  names.OverBackground = "fishing_1_over";
  names.OverAvatar = "fishing_1_front";
  names.Buoy = "fishing_buoy";
  names.Sign = "fishing_sign";
  entered->Fishing = std::make_shared<FishingSignsGetData>();
  entered->Fishing->Signs = TestPond::SignsOf(signs);
  return entered;
}

Node& MakeSpot(const std::string& folder, Node& canvas) {
  Files::Write(folder + "/layouts/Spot.xml", SPOT);
  Resources::AddFolder(folder);
  Node& spot = UIComponentFactory::Make<BaseUIComponent>("Spot").Host();
  spot.SetParent(&canvas);
  return spot;
}

class OpeningTest : public AnglerTest {
 protected:
  void SetUp() override {
    AnglerTest::SetUp();
    if (IsSkipped()) return;
    Node& spot = MakeSpot(Folder, canvas);
    opening = spot.Get<FishingOpening>();
    bar = spot.Get<FishingItemBar>();
    hud = spot.FindAllInSubtree<FishingHud>()[0];
    ground = spot.FindAllInSubtree<FishingGroundView>()[0];
    angler = presenter.Angler = spot.FindAllInSubtree<FishingAvatarView>()[0];
    fish = spot.Get<FishingFishManager>();
    fish->AddFishAction = [this](BaseUIComponent& one) { one.AddTo(*ground); };
    fish->AddFishImageAction = [this](YRImage& image, bool) { image.AddTo(*ground); };
    presenter.Player = player;
    opening->Initialize(presenter, {});
    bar->Initialize({});
    RunFrames(1);
  }

  bool Open(std::shared_ptr<AreaEnterData> area, bool isOpenAlready = false) {
    std::optional<bool> isOpen;
    const auto open = [&]() -> Task<> { isOpen = co_await opening->ShowUIMotion(area, isOpenAlready); };
    Start(*opening, open);
    EXPECT_TRUE(RunUntilLoaded([&] { return isOpen.has_value(); }));
    return isOpen.value_or(false);
  }
  void Leave(bool isCancel) {
    const TaskHandle leaving = Start(*opening, opening->HideUIMotion(isCancel));
    RunUntil([&] { return !leaving.Active(); });
  }
  bool IsMisty() const { return canvas.Find("Spot/mistRect")->Active(); }

  Presenter presenter;
  WeakRef<FishingOpening> opening;
  WeakRef<FishingItemBar> bar;
  WeakRef<FishingHud> hud;
  WeakRef<FishingGroundView> ground;
  WeakRef<FishingAvatarView> angler;
  WeakRef<FishingFishManager> fish;
};

}  // namespace

TEST_F(OpeningTest, MistHidesOpeningAndClosing) {
  int hidden = 0;
  opening->OnHidden = [&] { ++hidden; };
  EXPECT_FALSE(ground->IsActive());
  ASSERT_TRUE(Open(SpotWith("abc")));
  EXPECT_THAT(presenter.Calls, ElementsAre("reset", "釣りエリア準備中", "自分のトブ準備中", "準備完了", "seen"));
  EXPECT_FALSE(IsMisty());
  EXPECT_TRUE(ground->IsActive() && hud->CloseButton->IsActive() && angler->IsActive());
  Wait(0.5);
  EXPECT_NEAR(angler->Host().Position().x, opening->Lines().Walkable + 28, 0.1);
  EXPECT_EQ(fish->GetSignsLength(), 3);

  presenter.Calls.clear();
  ASSERT_TRUE(Open(SpotWith(""), true));
  EXPECT_THAT(presenter.Calls, Not(Contains("自分のトブ準備中")));
  EXPECT_THAT(presenter.Calls, Contains("期間限定エリアは終了しました"));

  Leave(false);
  EXPECT_EQ(hidden, 1);
  EXPECT_FALSE(IsMisty() || ground->IsActive() || hud->BaitImage->IsActive() || angler->IsActive());
}

TEST_F(OpeningTest, FailsIfTheSpotCannotBeLoaded) {
  const auto damaged = SpotWith("a");
  damaged->Area->FishingSkelData->Buoy = "nowhere";
  for (const auto& area : {damaged, std::make_shared<AreaEnterData>(), std::shared_ptr<AreaEnterData>()}) {
    presenter.Calls.clear();
    EXPECT_FALSE(Open(area));
    EXPECT_THAT(presenter.Calls, Contains("サーバーエラー"));
    EXPECT_TRUE(IsMisty());
    Leave(true);
    EXPECT_FALSE(IsMisty() || ground->IsActive());
  }
}

/// Fixture for a spot whose scenery must be downloaded first.
class FarSpotTest : public ContentTest {
 protected:
  void SetUp() override {
    const char* const assets = std::getenv("TOBUVESK_ASSETS");
    if (!assets) GTEST_SKIP() << "needs the built assets";
    Resources::SetRoot(assets);
    RegisterUiTypes(ComponentRegistry::Instance());
  }
};

TEST_F(FarSpotTest, AsksOnlyBeforeLargeDownloads) {
  Put("content/content.yr", List({}));
  Node& canvas = Node::Create("canvas");
  canvas.Add<Canvas>();
  FishingOpening& opening = *MakeSpot(Folder, canvas).Get<FishingOpening>();
  Presenter presenter;
  presenter.Agrees = false;
  opening.Initialize(presenter, {});
  const ContentLoader loader;
  for (const auto& [bytes, expected] : {std::pair((1 << 20) + 60'000, "download 1.1"), {1 << 20, "downloading"}}) {
    PutBundles("fishing", {{"fishing_1_background.ab", Bytes(size_t(bytes), 'x')}});
    EXPECT_FALSE(*Wait(opening.ShowUIMotion(SpotWith("a"), false)));
    EXPECT_THAT(presenter.Calls, Contains(expected));
    EXPECT_EQ(std::ranges::count(presenter.Calls, "downloading"), bytes == 1 << 20)
        << "a large download needs the player's consent";
  }
}

TEST_F(OpeningTest, ItemWindowsOfferToUseOrBuy) {
  FishingChumData chum;
  chum.Item = std::make_shared<ShopListItemData>();
  const auto lock = canvas.Find("Spot/itemUILockLayer");
  for (const int quantity : {0, 1}) {
    chum.Item->Quantity = quantity;
    bar->ShowChumConfirmView(chum, "fishing_1");
    const auto& dialog = quantity ? static_cast<BaseUIComponent&>(*hud->UseChumConfirmView) : *hud->BuyChumConfirmView;
    EXPECT_TRUE(dialog.Host().ActiveInTree() && dialog.Host().IsIn(*lock));
    quantity ? bar->HideUseChumConfirmView() : bar->HideBuyChumConfirmView();
    EXPECT_TRUE(!lock->Active() && !dialog.IsActive() && dialog.Host().IsIn(hud->ChumImage->Host()));
  }
  chum.IsActive = true;
  chum.Area = std::make_shared<FishingChumAreaData>();
  chum.Area->Code = "fishing_2";
  chum.Area->Name = "みずうみ";
  bar->ShowChumConfirmView(chum, "fishing_1");
  EXPECT_FALSE(lock->Active());
  EXPECT_TRUE(canvas.Find("Spot/chumAlertView")->Active());
  bar->HideChumAlertView();

  bar->DoChum();
  EXPECT_TRUE(bar->IsUseItemTapDelay());
  Wait(3.1);
  EXPECT_FALSE(bar->IsUseItemTapDelay());
  EXPECT_TRUE(fish->IsChum());
}

TEST_F(OpeningTest, ChumCountsDownToItsEnd) {
  for (const auto& [seconds, text] : {std::pair(12000, "あと3時間"),
                                      {3600, "あと01:00:00"},
                                      {61, "あと01:01"},
                                      {60, "<color=#FFDF5C>もうすぐ終了</color>"}}) {
    EXPECT_EQ(FishingItemBar::ChumTimeText(seconds), text);
  }
  int ended = 0;
  bar->EndChumCountDown = [&] { ++ended; };
  bar->StartChumCoundDown(double(Time::ToMilliseconds(VeskClock::UtcNow()) - 5));
  Wait(3);
  EXPECT_EQ(ended, 1) << "reported only once";
  bar->StartChumCoundDown(double(Time::ToMilliseconds(VeskClock::UtcNow()) + 90'000));
  EXPECT_TRUE(hud->ChumTimerDisplay->IsActive() && !hud->ChumImage->CountText->IsActive());
  bar->SetChumUsableMode();
  EXPECT_FALSE(hud->ChumTimerDisplay->IsActive());
}

TEST_F(OpeningTest, ThePhotoShowsTheCatch) {
  auto& card = FromLayout<FishingShareView>("fishing/Share");
  const auto part = [&](const char* name) -> Node& { return *card.PhotoImage().Host().Find(name); };
  FishingFishData fish;
  fish.Type = "fish";
  fish.Name = "ふな";
  fish.Size = 12;
  fish.Rarity = "superRare";
  fish.IsKingSize = true;
  card.UpdateData(fish);
  EXPECT_EQ(part("rareIcon").Rectangle().Size().x, 76);
  EXPECT_TRUE(part("kingSizeLabel").Active() && !part("newRecordLabel").Active());
  EXPECT_FALSE(part("sizeText").Get<YRText>()->Text().empty());
  fish.Type = "trash";
  fish.Rarity = "?";
  card.UpdateData(fish);
  EXPECT_EQ(part("rareIcon").Rectangle().Size().x, 76);
  EXPECT_TRUE(part("sizeText").Get<YRText>()->Text().empty());

  Node& photo = card.PhotoImage().Host();
  Node* const frame = photo.Parent();
  photo.SetParent(&canvas);
  photo.SetScale({3, 3});
  card.OnSavePhotoImage();
  EXPECT_TRUE(photo.Parent() == frame && photo.Scale() == Vec2(1, 1) && card.PhotoImage().X() == 0);
}
