// Tests of the menus: badges, offers, and the screens that the buttons open.
#include "game/features/hud/HudTest.h"

using namespace Halvo;

namespace {

/// Account service that accepts or refuses every token.
struct FakeAccount final : PlatformService {
  bool refuses = false;
  AsyncResult<std::string> Call(std::string, std::string) override {
    const AsyncResult<std::string> answer;
    if (refuses) answer.TryFail(std::make_exception_ptr(DeviceError("thrown by a test")));
    else answer(R"({"user":{"token":"x"}})");
    return answer;
  }
};

class MenuTest : public HudTest {
 protected:
  void SetUp() override {
    const auto phone = std::make_shared<LocalDevice>(DeviceSettings{.Root = Folder});
    phone->Connect(Device::Service::Account, account);
    Device::Use(phone);
    Time::SetClock([this] { return now; });
    VeskClock::Adjust(Time::ToMilliseconds(now));
    HudTest::SetUp();
    menu = World::FindComponent<MenuView>();
    Call("ShowUIMotion");
    Wait(1);
  }

  void Later(int milliseconds) { now += std::chrono::milliseconds(milliseconds); }
  double In(int seconds) const { return double(Time::ToMilliseconds(now) + int64_t(seconds) * 1000); }
  /// Returns the numbers of the buttons beside the menu button, from left to right.
  std::string Out() const {
    std::map<float, int> out;
    for (int item = 1; item <= int(MenuItem::Pocket); ++item) {
      const auto& button = menu->Button(MenuItem(item));
      if (button.Enabled()) out[button.X()] = item;
    }
    std::string items;
    for (auto& [x, item] : out) items += std::to_string(item);
    return items;
  }
  template <class T> const T* Mark(MenuItem item) const {
    return menu->Button(item).Host().FindAllInSubtree<T>(false).empty()
               ? nullptr
               : menu->Button(item).Host().FindAllInSubtree<T>(false)[0];
  }
  bool HasBadge(MenuItem item) const { return Mark<NotificationBalloon>(item) != nullptr; }
  std::string RestTime(MenuItem item) const {
    const auto* balloon = Mark<MenuIconTargetBalloon>(item);
    return balloon ? balloon->CountText().Text() : "";
  }
  void Tap(MenuItem item) {
    menu->Button(item).OnClick(Pointer());
    Wait(0.5);
  }
  static std::shared_ptr<BaseItemData> Item(const char* type, const char* code) {
    auto item = std::make_shared<BaseItemData>();
    item->Type = type;
    item->Code = code;
    return item;
  }

  const std::shared_ptr<FakeAccount> account = std::make_shared<FakeAccount>();
  DateTime now = Time::FromMilliseconds(1'700'000'000'000);
  MenuView* menu = nullptr;
};

}  // namespace

TEST_F(MenuTest, TheMenuButtonOpensAndClosesTheMenu) {
  EXPECT_EQ(Out(), "");
  Tap(MenuItem::Menu);
  EXPECT_EQ(Out(), "1234567");
  EXPECT_EQ(TakeCalls(),
            "AreaUI.HideAllLockBalloon,False InformationUI.HideAllLockBalloon,False AreaUI.CloseGardeningMenu,0 "
            "Quest.CloseQuestView,True,True Apprise.CloseView,True,True Abundance.CloseAbundance,True,True "
            "Bbs.CloseBbs,True,True ");
  Call("CloseMenu", 0.3f);
  Call("CloseMenu", 0.f);
  EXPECT_FALSE(menu->IsMenuOpen());
  Tap(MenuItem::Menu);
  Wait(1);
  EXPECT_TRUE(menu->IsMenuOpen());  // the delayed closing was cancelled
  EXPECT_TRUE(Call("GoBack").As<bool>());
  EXPECT_FALSE(menu->IsMenuOpen());
  EXPECT_FALSE(Call("GoBack").As<bool>());
  Tap(MenuItem::Menu);
  Call("HideUIMotion", true);
  Wait(1);
  EXPECT_LT(menu->Button(MenuItem::Menu).X(), -27);
  EXPECT_EQ(Out(), "");
}

TEST_F(MenuTest, TheMenuIsLockedDuringTheTutorial) {
  root->Model.IsTutorial = true;
  Call("WillEnterArea", true);
  Call("DidEnterArea", std::make_shared<AreaEnterAreaData>(), "");
  Call("RequestNotificationCheck", true, nullptr);
  Call("ShowSpotShop", "spot");
  TakeCalls();
  Tap(MenuItem::Menu);
  EXPECT_FALSE(menu->IsMenuOpen());
  EXPECT_NE(TakeCalls().find("AreaUI.CloseGardeningMenu"), std::string::npos);
  root->Model.IsTutorial = false;
  Call("UnlockMenu");
  Tap(MenuItem::Menu);
  EXPECT_TRUE(menu->IsMenuOpen());
}

TEST_F(MenuTest, ButtonsOpenTheirScenes) {
  struct Case {
    MenuItem item;
    std::string calls;
  };
  const std::string behindLoading = "CommonUI.HoldLoading,0,True CommonUI.HandOverLoading ";
  const Case cases[]{
      {MenuItem::Map,
       "Area.SetForceSelfAreaAvatarStatus,10 AreaUI.SetHideUIMode,True " + behindLoading + "AreaList.OpenAreaList "},
      {MenuItem::Friends, "Friends.OpenFriends AreaUI.SetFriendListMode "},
      {MenuItem::Appearance, "Area.SetForceSelfAreaAvatarStatus,9 " + behindLoading + "+Dressup "},
      {MenuItem::Skinset, "Skinset.OpenSkinset "},
      {MenuItem::Shop,
       "Area.SetForceSelfAreaAvatarStatus,12 " + behindLoading + "DedazavShop.OpenShop,npc_dedazav,,,, "},
      {MenuItem::Gacha,
       "Area.SetForceSelfAreaAvatarStatus,13 AreaUI.SetHideUIMode,True " + behindLoading + "Gacha.Open,,False, "},
      {MenuItem::Pocket, "Pocket.OpenPocket,, "},
  };
  for (auto& [item, calls] : cases) {
    Tap(MenuItem::Menu);
    TakeCalls();
    Tap(item);
    EXPECT_EQ(TakeCalls(), calls);
    if (menu->IsMenuOpen()) Tap(MenuItem::Menu);
  }
}

TEST_F(MenuTest, ARefusedTokenKeepsThePlayerInTheGarden) {
  account->refuses = true;
  Tap(MenuItem::Menu);
  TakeCalls();
  Tap(MenuItem::Gacha);
  EXPECT_TRUE(
      TakeCalls().ends_with("CommonUI.ReleaseLoading,True Area.SetForceSelfAreaAvatarStatus,0 AreaUI.SetShowUIMode "));
}

// ---- Badges

TEST_F(MenuTest, BadgesShowWhatIsNew) {
  Call("RequestNotificationCheck", false, nullptr);
  NotificationCheckData news;
  news.Menu = std::make_shared<NotificationMenuData>();
  news.Menu->Friend = true;
  news.Menu->Area = std::make_shared<NotificationBadgeData>();
  Answer(news);
  EXPECT_TRUE(HasBadge(MenuItem::Menu));
  EXPECT_FALSE(HasBadge(MenuItem::Friends));
  Tap(MenuItem::Menu);
  EXPECT_TRUE(HasBadge(MenuItem::Friends) && HasBadge(MenuItem::Map));
  EXPECT_FALSE(HasBadge(MenuItem::Menu) || HasBadge(MenuItem::Shop));
  Tap(MenuItem::Friends);
  Tap(MenuItem::Menu);
  EXPECT_TRUE(HasBadge(MenuItem::Map));
  EXPECT_FALSE(HasBadge(MenuItem::Friends));
}

TEST_F(MenuTest, ReceivedItemsShowTheBadgeOfTheirMenu) {
  Call("RequestNotificationCheck", false, nullptr);
  Answer(NotificationCheckData());
  struct Case {
    const char *type, *code;
    bool inMenu, inGarden;
  };
  for (auto& [type, code, inMenu, inGarden] : std::initializer_list<Case>{{"lune", "", true, false},
                                                                          {"skinset", "skinset_x", true, false},
                                                                          {"design", "design_x", false, true},
                                                                          {"item", "soil_x", false, true},
                                                                          {"itemset", "instant_x", true, false},
                                                                          {"item", "material_x", false, false},
                                                                          {"coin", "cloth_x", false, false}}) {
    menu->HideNotification(MenuItem::Menu);
    Later(400);
    Call("RequestNotificationCheck", true, DataList<BaseItemData>{Item(type, code)});
    TakeCalls();
    Answer(NotificationCheckData());
    EXPECT_EQ(HasBadge(MenuItem::Menu), inMenu) << type << code;
    EXPECT_EQ(TakeCalls().find("AreaUI.OnNotificationCheck") != std::string::npos, inGarden) << type << code;
  }
  const auto open = [&] {
    TakeCalls();
    Call("OnClickGachaButton", "a", "b");
    Wait(0.5);
    return TakeCalls();
  };
  // The second argument says whether there is a new rune.
  EXPECT_NE(open().find("Gacha.Open,a,True,b"), std::string::npos);
  EXPECT_NE(open().find("Gacha.Open,a,False,b"), std::string::npos);
}

TEST_F(MenuTest, RequestsAreThrottled) {
  const auto check = [&](const char* code) {
    Call("RequestNotificationCheck", true, DataList<BaseItemData>{Item("item", code)});
  };
  check("cloth_a");
  EXPECT_EQ(TakeCalls(), "?notification.check ");
  Answer(NotificationCheckData());
  TakeCalls();
  Later(100);
  check("soil_a");
  check("cloth_b");
  Wait(0.15);
  EXPECT_EQ(TakeCalls(), "");
  Wait(0.1);
  EXPECT_EQ(TakeCalls(), "?notification.check ");
  menu->HideNotification(MenuItem::Menu);
  Answer(NotificationCheckData());
  EXPECT_TRUE(HasBadge(MenuItem::Menu));
  // The check without items covers both menus.
  EXPECT_NE(TakeCalls().find("AreaUI.OnNotificationCheck"), std::string::npos);
  Later(-3'600'000);
  check("cloth_c");
  Wait(0.35);
  EXPECT_EQ(TakeCalls(), "?notification.check ");

  const auto see = [&] { Call("RequestNotificationUpdate", std::make_shared<NotificationBadgeData>()); };
  for (int i = 0; i < 3; ++i) see();
  Answer(NotificationUpdateData());
  Wait(0.2);
  EXPECT_EQ(TakeCalls(), "?notification.update ");
  Wait(0.2);
  EXPECT_EQ(TakeCalls(), "?notification.update ");
  Answer(NotificationUpdateData());
  presenter->Close();
  Wait(1);
  EXPECT_EQ(TakeCalls(), "");
}

TEST_F(MenuTest, AFailedCheckCountsAsCompleted) {
  Call("RequestNotificationCheck", false, nullptr);
  EXPECT_FALSE(Call("IsCheckedNotification").As<bool>());
  Refuse();
  EXPECT_TRUE(Call("IsCheckedNotification").As<bool>());
  Later(1000);
  TakeCalls();
  Call("RequestNotificationCheck", false, nullptr);
  EXPECT_EQ(TakeCalls(), "?notification.check ");
  EXPECT_FALSE(Call("IsCheckedNotification").As<bool>());

  Call("RequestSpotShopCheck");
  EXPECT_TRUE(Call("GetFirstSpotShopCode").IsNull());
  Refuse();
  EXPECT_EQ(Call("GetFirstSpotShopCode").As<std::string>(), "");
  root->hasScenes = false;
  Call("ShowSpotShop", "spot");
  Wait(0.5);
  EXPECT_TRUE(Call("IsClosedFirstSpotShop").As<bool>());
  TakeCalls();
  Call("ShowSpotShop", "spot");  // with the garden's tools shown below
  Wait(0.5);
  EXPECT_NE(TakeCalls().find("AreaUI.SetShowUIMode "), std::string::npos);
}

// ---- Offers

TEST_F(MenuTest, RemainingTimesAreFormatted) {
  constexpr int MINUTE = 60, HOUR = 60 * MINUTE, DAY = 24 * HOUR;
  struct Case {
    int seconds;
    const char* text;
    bool isEnd;
  };
  for (auto& [seconds, text, isEnd] : std::initializer_list<Case>{{2 * DAY + 3 * HOUR, "あと2日", false},
                                                                  {HOUR + 5 * MINUTE, "あと1時間", false},
                                                                  {45 * MINUTE + 7, "あと45:07", false},
                                                                  {9 * MINUTE + 59, "もうすぐ終了", false},
                                                                  {0, "終了しました", true},
                                                                  {-DAY, "終了しました", true}}) {
    const auto rest = MenuOffers::GetRestTime(In(seconds));
    EXPECT_EQ(rest.Text, text);
    EXPECT_EQ(rest.IsEnd, isEnd) << text;
  }
  EXPECT_TRUE(MenuOffers::GetRestTime(0).IsEnd);
}

TEST_F(MenuTest, OffersStayVisibleAndCountDown) {
  const auto sell = [&](double expire) {
    ShopDedazavCheckData shop;
    shop.Expire = expire;
    Answer(shop);
    Wait(0.4);
  };
  const auto offer = [&](const char* label) {
    TargetGachaCheckData gacha;
    if (*label) {
      gacha.List.push_back(std::make_shared<TargetGachaData>());
      gacha.List[0]->Code = "mine";
      gacha.List[0]->Label = label;
      gacha.List[0]->Expire = In(7200);
    }
    Call("RequestTargetGachaCheck");
    Answer(gacha);
    Wait(0.4);
  };
  offer("target_x");
  EXPECT_EQ(Out(), "6");
  Call("RequestDedazavCheck");
  sell(In(3605));
  EXPECT_EQ(Out(), "56");
  EXPECT_EQ(RestTime(MenuItem::Shop), "あと1時間");
  menu->ShowBasketIcon();
  EXPECT_EQ(RestTime(MenuItem::Shop), "") << "what was earned is counted there";
  menu->UpdateItemFromDrop(1, true);
  Wait(4);
  EXPECT_NE(RestTime(MenuItem::Shop), "");
  TakeCalls();
  Tap(MenuItem::Gacha);
  EXPECT_NE(TakeCalls().find("Gacha.Open,,False,mine"), std::string::npos);
  Tap(MenuItem::Menu);
  EXPECT_EQ(Out(), "1234567");
  TakeCalls();
  Tap(MenuItem::Gacha);
  EXPECT_NE(TakeCalls().find("Gacha.Open,,False, "), std::string::npos);
  Tap(MenuItem::Menu);
  offer("");
  EXPECT_EQ(Out(), "5");

  Later(3'605'000);
  TakeCalls();
  Wait(1.1);
  EXPECT_EQ(RestTime(MenuItem::Shop), "終了しました");
  EXPECT_EQ(TakeCalls(), "?shop.dedazav.check ");
  sell(In(1200));  // the sale was prolonged
  EXPECT_EQ(RestTime(MenuItem::Shop), "あと20:00");
  Call("RequestDedazavCheck");
  sell(0);
  EXPECT_EQ(Out(), "");
}

// ---- Buttons at the upper right

TEST_F(MenuTest, PlayingModeShowsItsButtons) {
  const auto& top = *World::FindComponent<TRMenuView>();
  const Node& playing = top.PlayingModeButton->Host();
  const auto press = [&] {
    top.PlayingModeButton->OnClick(Pointer());
    Wait(1);
  };
  EXPECT_FALSE(top.ChatListButton->IsActive());
  press();
  EXPECT_TRUE(top.ChatListButton->IsActive() && top.AreaUserListButton->IsActive());
  EXPECT_TRUE(playing.Find("uiCloseImage")->Active());
  EXPECT_TRUE(TakeCalls().ends_with("Area.SetPlayingMode ?user.action.list "));
  Call("HideUIMotion", false);  // hides the menu, but not these buttons
  Wait(1);
  UITest::Tap(playing);
  Wait(1);
  EXPECT_FALSE(top.ChatListButton->IsActive() || top.AreaUserListButton->IsActive());
  EXPECT_TRUE(playing.Find("uiOpenImage")->Active());
  EXPECT_TRUE(TakeCalls().ends_with("Area.SetNormalMode "));

  const auto count = [&](int people) {
    Call("SetAreaUserCount", people);
    return top.AreaUserListButton->BaseImage->Host().Find("areaUserListCountText")->Get<YRText>()->Text();
  };
  EXPECT_EQ(count(4), "4/5");
  EXPECT_EQ(count(5), "満員");
}

TEST_F(MenuTest, ABalloonShowsTheOwnersChatSetting) {
  const Node& button = World::FindComponent<TRMenuView>()->ChatButton->Host();
  const auto isSeen = [&] { return button.Find("balloonAnchor/uiChatSettingBalloon")->Active(); };
  for (const int setting : {0, 1, 2}) {
    Call("ChangeChatUI", setting);
    EXPECT_FALSE(isSeen());
    Call("ShowChatUIBalloon", 1.f);
    Wait(5.5);
    EXPECT_EQ(isSeen(), setting != 0);
    Wait(1.5);
    EXPECT_FALSE(isSeen());
  }
}
