// Tests of windows that several screens share, with pictures and skins that load late or fail.
#include "game/avatar/compose/AvatarCreator.h"
#include "game/avatar/compose/FolderAvatarLoader.h"
#include "game/content/ContentLoader.h"
#include "game/core/services/Settings.h"
#include "game/core/services/VeskClock.h"
#include "game/framework/Refetch.h"
#include "game/ui/toolkit/TextUtility.h"
#include "game/ui/toolkit/UIComponentFactory.h"
#include "game/ui/toolkit/UITest.h"
#include "game/ui/windows/FittingView.h"
#include "game/ui/windows/MigrationViews.h"
#include "game/ui/windows/MultipleTimeWindow.h"
#include "game/ui/windows/SkinUIFactory.h"
#include "game/ui/windows/TutorialHelper.h"
#include "game/ui/windows/YRStatusBar.h"
#include "game/ui/windows/YRWebView.h"

using namespace Halvo;

/// Downloads complete when the test resolves them.
struct Downloads final : Owner, ITextureLoader {
  std::map<std::string, AsyncResult<TextureRef>> loads;
  std::string released;
  Task<TextureRef> CreateLoadTask(std::string url) override { co_return co_await loads[url]; }
  bool ClearCacheFile(std::string_view url) override {
    released += std::string(url) + " ";
    return false;
  }
};

class Windows : public UITest {
 protected:
  void SetUp() override { UITest::SetUp(); }
  static std::string TextOf(const BaseUIComponent& in, std::string_view path) {
    return in.Host().Find(path)->Get<YRText>()->Text();
  }
  static std::exception_ptr Failure() { return std::make_exception_ptr(std::runtime_error("thrown by a test")); }

  Downloads downloads;
  Node& canvas = Node::Create("canvas");
};

TEST_F(Windows, ABonusTimeIsExplained) {
  Settings::Set("contentHost", "c");
  auto& window = *Template::Load("ui/MultipleTimeWindow")->Clone().Get<MultipleTimeWindow>();
  window.Initialize(downloads);
  const auto term = std::make_shared<TermData>();
  term->End = double(Time::ToMilliseconds(VeskClock::UtcNow())) + 7.2e6;
  window.UpdateData("multiple", 3, "material_harvest_apple", "apple", "", term);
  EXPECT_EQ(TextOf(window, "title") + TextOf(window, "description"),
            "3倍タイム3倍タイム中は下記アイテムが3倍になります");
  EXPECT_EQ(TextOf(window, "rightBackground/multiple"), "x3");
  EXPECT_TRUE(window.Host().Find("timeBar")->Active() && window.Host().Find("tipsBackground")->Active());
  EXPECT_FALSE(window.FaqButton().IsActive());
  const auto left = [&] { return window.Host().Find("leftItem")->Get<ItemThumbnail>()->Y(); };
  EXPECT_EQ(left(), -85);

  // Both thumbnails request the large picture. After its failure they share one request for the small one.
  const std::string url = "https://c/content/item/material/img/";
  downloads.loads.at(url + "2x/material_harvest_apple.png").TryFail(Failure());
  RunFrames(1);
  const Node& empty = *window.Host().Find("leftItem/empty");
  EXPECT_TRUE(empty.Active());
  downloads.loads.at(url + "material_harvest_apple.png")(Texture::From(Picture(2, 2)));
  RunFrames(1);
  EXPECT_FALSE(empty.Active());

  std::string faq;
  window.ShowFaq = [&](std::string code) { faq = code; };
  window.UpdateData("fishing", 2, "", "", "2times", nullptr);
  window.FaqButton().OnClick(Pointer());
  EXPECT_EQ(faq + TextOf(window, "title") + TextOf(window, "rightBackground/multiple"), "2times大漁タイム中x2");
  EXPECT_TRUE(left() == -80 && !window.Host().Find("timeBar")->Active());
}

TEST_F(Windows, ThumbnailsShowTheLatestRequest) {
  auto& thumbnail = UIComponentFactory::Instance().CreateItemThumbnail(96, 80, false);
  const Node &empty = *thumbnail.Host().Find("empty"), &item = *thumbnail.Host().Find("item");
  EXPECT_TRUE(item.RectangleOrNull()->OffsetMin() == Vec2(8, 8) &&
              empty.RectangleOrNull()->OffsetMin() == Vec2(20, 20));
  for (std::string url : {"old", "new"}) thumbnail.SetTexture(downloads.CreateLoadTask(url), nullptr, url, downloads);
  EXPECT_EQ(downloads.released, "old ");
  const auto wanted = Texture::From(Picture(2, 2));
  downloads.loads["new"](wanted);
  downloads.loads["old"](Texture::From(Picture(3, 3)));
  RunFrames(1);
  EXPECT_EQ(item.Get<Image>()->Picture->Source, wanted);
  EXPECT_TRUE(!empty.Active() && item.Get<Image>()->Tint.a == 1);

  EXPECT_FALSE(thumbnail.IsSelected() || thumbnail.IsFavorite());
  thumbnail.Select();
  thumbnail.SetFavorite(true);
  thumbnail.SetValueText(5, TextAnchor::LowerRight, {}, true);
  EXPECT_TRUE(thumbnail.IsSelected() && thumbnail.IsFavorite());
  thumbnail.SetImage(nullptr);
  EXPECT_TRUE(empty.Active()) << "there is no picture";
  thumbnail.Reset();
  EXPECT_FALSE(thumbnail.IsSelected() || thumbnail.IsFavorite());
  EXPECT_TRUE(empty.Active() && item.Get<Image>()->Tint.a == 0 && downloads.released == "old new ");
}

TEST_F(Windows, FailedThumbnailsAreLoadedAfterAReconnect) {
  Settings::Set("contentHost", "c");
  auto& thumbnail = UIComponentFactory::Instance().CreateItemThumbnail(96, 80, false);
  thumbnail.LoadItem("material_harvest_apple", downloads);
  for (int picture = 0; picture < 2; ++picture) {  // the large picture fails, then the small one
    for (auto& [url, load] : downloads.loads) load.TryFail(Failure());
    RunFrames(1);
  }
  EXPECT_EQ(std::exchange(downloads.loads, {}).size(), 2u);
  EXPECT_EQ(std::ranges::count(downloads.released, ' '), 2) << "failed pictures are released";
  Refetch();
  ASSERT_EQ(downloads.loads.size(), 1u);
  downloads.loads.begin()->second(Texture::From(Picture(2, 2)));
  RunFrames(1);
  EXPECT_FALSE(thumbnail.Host().Find("empty")->Active());
}

TEST_F(Windows, TimeBarsRunDown) {
  DateTime now = Time::FromMilliseconds(1'700'000'000'000);
  Time::SetClock([&] { return now; });
  VeskClock::Adjust(Time::ToMilliseconds(now));
  auto& bar = *Template::Load("ui/TimeBar")->Clone().Get<YRTimeBar>();
  const auto& text = *bar.Host().Find("text")->Get<YRText>();
  int ends = 0;
  bar.OnComplete = [&] { ++ends; };
  constexpr int MINUTE = 60, HOUR = 60 * MINUTE, DAY = 24 * HOUR;
  for (auto [seconds, expected] : {std::pair{2 * DAY + 5 * HOUR, "あと2日"},
                                   {5 * HOUR + 30 * MINUTE, "あと5時間"},
                                   {45 * MINUTE + 7, "あと45:07"},
                                   {9 * MINUTE + 59, "<size=8>もうすぐ終了</size>"},
                                   {1, "<size=8>もうすぐ終了</size>"}}) {
    TermData term;
    term.Start = 1.7e12;
    term.End = 1.7e12 + seconds * 1000.;
    bar.UpdateData(term);
    EXPECT_EQ(text.Text(), expected);
  }
  now += std::chrono::seconds(1);
  RunFrames(100);
  EXPECT_TRUE(text.Text() == "<size=8>終了しました</size>" && ends == 1);

  TermData month;
  month.Start = 1.7e12 - 5 * DAY * 1000.;
  month.End = month.Start + 30 * DAY * 1000.;
  now -= std::chrono::seconds(1);
  bar.UpdateData(month);
  EXPECT_NEAR(bar.Host().FindAllInSubtree<YRImage>().front()->X(), -110 / 6.f, 0.01f);
}

TEST_F(Windows, TextsAreCentred) {
  auto& factory = UIComponentFactory::Instance();
  auto& box = factory.CreateBaseComponent(300, 100);
  auto& text = factory.CreateText(100, 20, 10, UIConstant::FontNameHiragino, 0, 1, 1);
  text.SetText("にわ");
  const Vec2 place = TextUtility::CenteringTextByTextPreferred(box, text);
  EXPECT_TRUE(place == Vec2((300 - text.TextPreferredWidth()) / 2, 0) && text.UIRect().Position() == place);
}

TEST_F(Windows, UnlimitedStaminaIsGolden) {
  auto& bar = UIComponentFactory::Make<YRStaminaBar>("ui/StaminaBar");
  const auto filled = [&] { return bar.Host().Find("backgroundImage/barImage")->Get<BaseUIComponent>()->Width(); };
  const auto value = [&] { return TextOf(bar, "value/valueText"); };
  const Node& below = *bar.Host().Find("bottomContainer");
  StaminaData data;
  data.Value = 15, data.Max = 30, data.RecoveryTimeSec = 65;
  bar.UpdateData(data);
  EXPECT_EQ(value(), "15 / 30");
  EXPECT_EQ(filled(), std::trunc((bar.Width() - 7) / 2));
  EXPECT_TRUE(below.Active());
  data.Value = 40;  // presents can exceed the maximum
  data.RecoveryTimeSec = 0;
  bar.UpdateData(data);
  EXPECT_EQ(filled(), bar.Width() - 7);
  EXPECT_FALSE(below.Active());

  const SpriteRef plain = bar.IconImage().ImageComponent().Picture;
  data.UnlimitedStamina = std::make_shared<UnlimitedStaminaData>();
  data.UnlimitedStamina->IsActive = true;
  data.UnlimitedStamina->Expire = double(Time::ToMilliseconds(VeskClock::UtcNow())) + 30'000;
  bar.UpdateData(data);
  EXPECT_TRUE(bar.UnlimitedStaminaMode && !bar.RightButton->IsActive());
  EXPECT_EQ(value(), "もうすぐ終了");
  EXPECT_NE(bar.IconImage().ImageComponent().Picture, plain);
  data.UnlimitedStamina->Expire = 1;
  bar.UpdateUnlimitedStaminaData(data, false);
  EXPECT_EQ(value(), "終了しました");
  bar.UpdateData(data);
  EXPECT_TRUE(!bar.UnlimitedStaminaMode && bar.RightButton->IsActive());
  EXPECT_EQ(bar.IconImage().ImageComponent().Picture, plain);
}

TEST_F(Windows, ThePortraitIsTheLatestOneRequested) {
  Settings::Set("contentHost", "c");
  auto& thumbnail = UIComponentFactory::Make<SelfUserThumbnail>("ui/SelfUserThumbnail").Initialize(80);
  std::string results;
  const auto report = [&](bool shown) { results += shown ? "yes " : "no "; };
  thumbnail.LoadUserThumbnail("", downloads, report);
  EXPECT_EQ(std::exchange(results, ""), "no ");
  thumbnail.LoadUserThumbnail("oldplayer", downloads, report);
  thumbnail.LoadUserThumbnail("newplayer", downloads, report);
  ASSERT_EQ(downloads.loads.size(), 2u);
  const auto wanted = Texture::From(Picture(100, 50));
  for (auto& [url, load] : downloads.loads)
    load(url.find("newplayer") != url.npos ? wanted : Texture::From(Picture(2, 2)));
  RunFrames(1);
  EXPECT_EQ(results, "yes ");
  const auto images = thumbnail.Host().FindAllInSubtree<Image>();
  const auto shown =
      std::ranges::find_if(images, [&](auto& image) { return image->Picture && image->Picture->Source == wanted; });
  ASSERT_NE(shown, images.end());
  EXPECT_FLOAT_EQ((*shown)->Host().Rectangle().Size().x, 26.4f);

  thumbnail.LoadUserThumbnail("lostplayer", downloads, report);
  for (auto& [url, load] : downloads.loads) load.TryFail(Failure());
  RunFrames(1);
  EXPECT_EQ(results, "yes no ");
  EXPECT_NE(downloads.released.find("lostplayer"), std::string::npos);
  Refetch();
  EXPECT_EQ(downloads.loads.size(), 4u) << "it is requested again after a reconnect";

  const SpriteRef own = Sprite::FromTexture(Texture::From(Picture(3, 3)));
  thumbnail.OnLoadUserThumbnail(own);  // the player has changed clothes in the meantime
  for (auto& [url, load] : downloads.loads) load.TrySet(wanted);
  RunFrames(1);
  EXPECT_TRUE(std::ranges::any_of(images, [&](auto& image) { return image->Picture == own; }));
}

TEST_F(Windows, TheFrameMasksThePortrait) {
  const auto shape = std::make_shared<Sprite>(Sprite{.Source = Texture::From(Picture(408, 408)),
                                                     .Pixels = {0, 0, 408, 408},
                                                     .PixelsPerUnit = 2,
                                                     .Name = "mask_thumbnail"});
  const auto frame = std::make_shared<SkeletonData>();
  const auto images = std::make_shared<Atlas>();
  images->Add(shape);
  frame->Images = images;
  auto& thumbnail = UIComponentFactory::Make<SelfUserThumbnail>("ui/SelfUserThumbnail").Initialize(80);
  auto& skel = UIComponentFactory::Instance().CreateSkel("abundance_start", 1, 0, 0, false);
  skel.Skeleton().Show(frame);
  thumbnail.SetBackSkel(&skel);
  const auto parts = thumbnail.Host().FindAllInSubtree<Image>();
  const auto mask = std::ranges::find_if(parts, [&](auto& image) { return image->Picture == shape; });
  ASSERT_NE(mask, parts.end());
  EXPECT_FLOAT_EQ((*mask)->Host().Rectangle().Size().x, 68) << "independent of the resolution";
}

TEST_F(Windows, EmptySkinNamesMeanTheDefault) {
  auto& skins = SkinUIFactory::Instance();
  skins.Initialize("skin_default");
  SkinUIFactory::Masta first, again;
  const auto changes = Start(canvas, [&]() -> Task<> {
    first = co_await skins.ChangeAllSkin("");
    again = co_await skins.ChangeAllSkin("default");
  });
  RunUntil([&] { return !changes.Active(); });
  ASSERT_TRUE(first);
  EXPECT_FALSE(again);
  EXPECT_TRUE(skins.GetSelfUserThumbnail());
  EXPECT_EQ(&skins.CreateGardeningMenuButton(), &skins.CreateGardeningMenuButton());

  std::string errors;
  const auto listening = Engine::Log::Listen([&](const LogEntry& entry) {
    if (entry.Level == LogLevel::Error) errors += entry.Text;
  });
  Start(canvas, [&]() -> Task<> { co_await skins.ChangeAllSkin(""); });
  skins.Initialize("skin_default");  // the game restarts, and the portrait exists until its screen has closed
  RunFrames(2);
  EXPECT_EQ(errors, "");
}

/// Players may choose a frame and close the list before the frame has loaded.
TEST_F(Windows, ThePortraitArrivesWhileItsFrameChanges) {
  auto& skins = SkinUIFactory::Instance();
  skins.Initialize("skin_default");
  const auto created = Start(canvas, [&]() -> Task<> { co_await skins.CreateUserThumbnail(true); });
  RunUntil([&] { return !created.Active(); });
  Node& portrait = skins.GetSelfUserThumbnail()->Host();
  portrait.SetParent(&canvas);
  Motion::MoveX(portrait, 50, 0.5f);
  const auto changes = Start(canvas, [&]() -> Task<> { co_await skins.ChangeAllSkin(""); });
  RunUntil([&] { return !changes.Active(); });
  RunFrames(60);
  EXPECT_EQ(portrait.Position().x, 50);
}

TEST_F(Windows, OnlyTheLatestSkinIsApplied) {
  Settings::Set("contentHost", "localhost:1");  // no server listens there
  ContentLoader loader;
  auto& skins = SkinUIFactory::Instance();
  skins.Initialize("skin_default");
  skins.SetContentLoader(loader);
  SkinUIFactory::Masta slow, quick, lost, again;
  const auto change = [&](const char* skin, SkinUIFactory::Masta& masta) -> Task<> {
    masta = co_await skins.ChangeAllSkin(skin);
  };
  const auto first = Start(canvas, change("star", slow)), second = Start(canvas, change("default", quick));
  RunUntil([&] { return !first.Active() && !second.Active(); });
  EXPECT_TRUE(quick && !slow);
  for (auto* const masta : {&lost, &again}) {
    const auto next = Start(canvas, change("star", *masta));
    RunUntil([&] { return !next.Active(); });
  }
  EXPECT_TRUE(lost && again) << "a skin that failed to load is requested again";
  skins.SetContentLoader(nullptr);
}

TEST_F(Windows, TheTutorialHighlightsControls) {
  TutorialHelper& helper = TutorialHelper::Instance();
  EXPECT_FALSE(helper.GetIcon("tap"));
  InteractiveUIComponent& tap = helper.Tap("right", 0, 50);
  const auto finger = [](const BaseUIComponent& root) { return root.Host().Children()[1]->Rectangle().Position(); };
  EXPECT_EQ(&helper.Tap("up", 3, 50), &tap);
  EXPECT_EQ(finger(tap), Vec2(-24, -12));
  tap.Host().Destroy();  // destroys the icon, as closing its scene does
  RunFrames(1);
  EXPECT_EQ(finger(helper.Tap("left", 0, 50)), Vec2(24, -12));
  EXPECT_TRUE(&helper.Tracing("left", 0, 70) != &helper.TracingS() && helper.GetIcon("tracing_s"));

  const BaseUIComponent& reward = helper.LabelArrow("reward", "right", 100, 40);
  EXPECT_EQ(reward.Host().Children()[1]->Rectangle().Position(), Vec2(38.5f, 40));
  EXPECT_EQ(helper.Label("help").Host().Children()[1]->Get<YRText>()->Text(), "お手伝いする植物を3個選びましょう！");
  EXPECT_EQ(helper.Label("else").Host().Children()[1]->Get<YRText>()->Text(), "");
}

TEST_F(Windows, DialogsOfWebPagesAreShownAsWindows) {
  RegisterPageTypes(ComponentRegistry::Instance());
  canvas.Add<Canvas>();
  auto& web = UIComponentFactory::Make<YRWebView>("ui/WebView");
  web.Host().SetParent(&canvas);
  RunFrames(1);
  PageView& page = *web.Host().FindAllInSubtree<PageView>().front();
  const auto texts = [&] {
    std::string all;
    for (auto& text : page.Host().FindAllInSubtree<YRText>(false)) all += text->Text() + "|";
    return all;
  };
  page.Page.DialogOpened("Hi!", true);
  RunFrames(1);
  EXPECT_EQ(texts(), "Hi!|いいえ|はい|");
  Tap(*page.Host().FindAllInSubtree<YRThickButton>().front());
  RunFrames(1);
  EXPECT_EQ(texts(), "");
  page.Page.ShowChoices({{"りんご", 0, false}, {"かぶ", 2, true}});
  RunFrames(1);
  EXPECT_EQ(texts(), "りんご|かぶ|");
  Tap(*page.Host().FindAllInSubtree<YRBaseButton>().front());
  RunFrames(1);
  EXPECT_EQ(texts(), "");
}

TEST_F(Windows, MigrationPasswordsStartEmpty) {
  auto& view = UIComponentFactory::Make<MigrationPrepareView>("settings/MigrationPrepare");
  view.Initialize();
  view.Show();
  const auto fields = view.Host().FindAllInSubtree<YRInputField>();
  ASSERT_EQ(fields.size(), 2u);
  for (auto* const field : fields) field->SetInputText("first1");
  view.Hide();
  view.Show();
  for (const auto* const field : fields) EXPECT_EQ(field->GetInputText(), "");
}

TEST_F(Windows, OnlyTheLatestChoiceIsTriedOn) {
  FolderAvatarLoader sheets;
  AvatarCreator::SetLoader(&sheets);
  auto& fitting = UIComponentFactory::Make<FittingView>("ui/Fitting");
  fitting.Initialize();
  int backs = 0;
  fitting.OnClickBackButton = [&] { ++backs; };
  fitting.Host().Find("backButton")->Get<YRBaseButton>()->OnClick(Pointer());
  EXPECT_EQ(backs, 1);
  BaseItemData hat;
  hat.Name = "ぼうし";
  fitting.UpdateData(hat);
  EXPECT_EQ(TextOf(fitting, "nameText"), "ぼうし");

  AvatarData player;
  player.IsSelf = true;
  player.Body = std::make_shared<BodyData>();
  player.Body->Part = std::make_shared<PartData>();
  player.Body->Color = std::make_shared<ColorData>();
  fitting.UpdateAvatar(player, 120, 5);
  RunFrames(1);
  fitting.UpdateAvatar(player, 150, 5);
  const Node& stage = *fitting.Host().Find("avatarContainer");
  const auto scale = [&] { return stage.FindAllInSubtree<AvatarView>().back()->Host().Scale().y; };
  RunUntil([&] { return scale() == 150; });
  EXPECT_EQ(stage.FindAllInSubtree<AvatarView>().size(), 1u);
  EXPECT_TRUE(player.IsSelf);
  AvatarCreator::SetLoader(nullptr);
}
