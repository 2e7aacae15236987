// Tests how the root presenter routes replies and pushes, and counts money and stamina.
#include "game/features/main/MainTest.h"

namespace Halvo {

TEST_F(MainTest, RoutesReplies) {
  StartGame();
  Root->Calls.clear();
  bool hasReply = false;
  Root->ExecuteCommand(Request(UserSettingGetCommand(), [&] { hasReply = true; }));
  Reply<UserSettingGetCommand>(R"({"user.stamina.update":[{"type":"heal","stamina":{"value":3,"max":9}}],
      "quest.complete":[{"questId":"q"}]})");
  EXPECT_TRUE(hasReply);
  EXPECT_EQ(Root->GetUserStamina()->Value, 3);
  EXPECT_TRUE(HasCall("Quest.OnQuestComplete(list,user.setting.get,) CommonUI.HideCallbackCommandLoader("))
      << Root->Calls;

  Root->ExecuteCommand(Request(UserSettingGetCommand(), [] { throw std::runtime_error("thrown by a test"); }));
  Root->Calls.clear();
  Reply<UserSettingGetCommand>("{}");
  EXPECT_TRUE(HasCall("HideCallbackCommandLoader")) << Root->Calls;

  EXPECT_FALSE(HasCall("CloseScreen"));
  Root->ExecuteCommand(Request(UserItemRemoveCommand(), [] {}));  // sending it twice would remove two items
  EXPECT_TRUE(HasCall("CommonUI.CloseScreen(")) << Root->Calls;

  Root->Calls.clear();
  Refuse<UserSettingGetCommand>("area.locked");
  EXPECT_TRUE(HasCall("ShowErrorToast(" + ErrorMessages::getMessage("area.locked") + ") Area.ResetMultiSelector"));
  Root->Calls.clear();
  Root->ExecuteCommand(Request(UserSettingGetCommand(), [] {}));
  Refuse<UserSettingGetCommand>("disconnected");
  EXPECT_FALSE(HasCall("Toast")) << "the reload window is shown already";
}

TEST_F(MainTest, EnteringCurrentAreaSaysSo) {
  EnterGarden();
  Root->Calls.clear();
  Root->RequestAreaEnter("me", true);
  EXPECT_EQ(Root->Calls,
            "Area.SetAreaEnterProcess() CommonUI.ShowErrorToast(いま いる ところです) Area.EndAreaEnterProcess() ");
}

TEST_F(MainTest, RoutesPushes) {
  StartGame();
  Push("area.user.kick", R"({"code":"a"})");
  EXPECT_EQ(Root->Calls, "Area.OnBroadcastAreaUserKick(record) GlobalUI.OnBroadcastAreaUserKick(record) ");
  Push("nobody.knows", "{}");
  EXPECT_EQ(Root->Calls, "");
  Push("error", R"({"name":"point.noStamina"})");
  EXPECT_TRUE(HasCall("Area.OnErrorPointNoStamina(") && HasCall("CommonUI.ShowErrorToast(")) << Root->Calls;
  Push("error", R"({"name":"any.reason"})");
  EXPECT_TRUE(HasCall("GlobalUI.GiveBackTalk(")) << Root->Calls;
  Push("area.updateCoin", R"({"coin":12})");
  EXPECT_EQ(Root->GetUserStatus()->Coin, 12);
  Push("area.updateCoin", "{}");
  EXPECT_EQ(Root->GetUserStatus()->Coin, 12);
  Push("call.request", R"({"command":"information.get","param":{"a":1}})");
  EXPECT_EQ(Root->Calls, "InformationUI.SetWaitCommand(information.get,map) InformationUI.WaitToRequest() ");
  Push("call.request", R"({"command":7})");
  EXPECT_EQ(Root->Calls, "");
  Push("server.stop", "");
  EXPECT_TRUE(Client->IsClosed && HasCall("CommonUI.HideAM5CountDown()"));
}

TEST_F(MainTest, LevelUpWaitsForGarden) {
  Connect();
  for (const bool isRestart : {false, true}) {
    Root->Answers["CommonUI.IsActiveLoading"] = true;
    Root->ExecuteCommand(Request(UserSettingGetCommand(), [] {}));
    Reply<UserSettingGetCommand>(R"({"user.levelup":[{"type":"garden","level":2}]})");
    EXPECT_FALSE(HasCall("CommonUI.PrepareShowLevelUp()")) << "the area is still loading";
    Root->Answers["CommonUI.IsActiveLoading"] = false;
    World::Step(0.1);
    EXPECT_TRUE(HasCall("CommonUI.PrepareShowLevelUp()")) << Root->Calls;
    if (isRestart) Root->Restart(true);
    Root->Calls.clear();
    for (int i = 0; i < 30; ++i) World::Step(0.1);
    EXPECT_EQ(HasCall("CommonUI.ShowLevelUp("), !isRestart);
  }
}

TEST_F(MainTest, DisplayedCountersExcludePendingDrops) {
  StartGame();
  Root->GetUserStatus()->Garden = std::make_shared<LevelData>();
  const auto counters = [this] {
    World::Step(0.03);
    World::Step(0.03);
    const UserStatusData& has = *Root->GetUserStatus();
    return StringUtility::join(has.DisplayCoin, "/", has.Coin, " ", has.DisplayGem, "/", has.TesselCoin->Balance, " ",
                               has.Garden->DisplayValue, "/", has.Garden->Exp);
  };
  DataList<DropData> harvest;  // held by the code that animates the drops
  const auto reap = [&](const char* answer) {
    Root->ExecuteCommand(Request(GridsHarvestCommand(), [&](auto& reply) { harvest = reply->Drops; }));
    Reply<GridsHarvestCommand>(answer);
  };
  Push("area.updateCoin", R"({"coin":100})");
  reap(R"({"drops":[{"type":"coin","value":10},{"type":"garden","value":5}],
      "quest.complete":[{"questId":"q","label":"spot","drops":[{"type":"tesselCoin","value":3}]}]})");
  EXPECT_EQ(counters(), "100/110 3/3 0/5") << "gems without an animation are displayed at once";
  Push("area.updateCoin", R"({"coin":90})");  // the player has spent 20 meanwhile
  EXPECT_EQ(counters(), "80/90 3/3 0/5");
  Root->OnEndDropItem(harvest);
  EXPECT_EQ(counters(), "90/90 3/3 5/5");
  Root->OnEndDropItem(harvest);
  EXPECT_EQ(counters(), "90/90 3/3 5/5");

  reap(R"({"drops":[{"type":"coin","value":7}]})");
  EXPECT_EQ(counters(), "90/97 3/3 5/5");
  harvest.clear();  // the drops can't fly any more
  Push("area.updateCoin", R"({"coin":97})");
  EXPECT_EQ(counters(), "97/97 3/3 5/5");

  const auto bought = std::make_shared<ShopItemData>();
  bought->Item = std::make_shared<ShopItemDetailData>();
  bought->Item->Code = "material_timesand_normal";
  bought->Item->Type = "material";
  bought->Item->Quantity = 2;
  Root->Stamina().OnBuy(bought);
  EXPECT_EQ(Root->GetUserStatus()->TimeSand, 2) << "counted before the animation";
}

TEST_F(MainTest, CountsDownStamina) {
  StartGame();
  const auto stamina = std::make_shared<StaminaData>();
  stamina->Value = 18;
  stamina->Max = 20;
  stamina->StaminaInterval = 180'000;
  const int64_t now = Time::ToMilliseconds(VeskClock::UtcNow());
  stamina->Time = now - 180'000 + 5'500;
  Root->Stamina().SetUserStaminaDataAndCheckTimer(stamina);
  EXPECT_EQ(stamina->RecoveryTimeSec, 6);
  EXPECT_EQ(stamina->AllRecoveryTimeSec, 186);
  const size_t sent = Client->Sent.size();
  stamina->Time = now - int64_t(30) * 86'400'000;  // 30 days without playing
  Root->Stamina().SetUserStaminaDataAndCheckTimer(stamina);
  Root->Stamina().SetUserStaminaDataAndCheckTimer(stamina);
  EXPECT_EQ(stamina->RecoveryTimeSec, 0);
  EXPECT_EQ(Client->Sent.size(), sent + 1);

  // A refill by a level-up is displayed once it has flown to the gauge.
  Root->GetUserStatus()->Stamina = stamina;
  const auto update = std::make_shared<UserStaminaUpdateData>();
  update->Type = "level";
  update->Stamina = std::make_shared<StaminaValueData>();
  update->Stamina->Value = update->Stamina->Max = 21;
  Root->Stamina().UpdateStamina({update});
  EXPECT_EQ(Root->GetUserStamina()->Value, 21);
  EXPECT_EQ(Root->GetUserStamina()->DisplayValue, 18);
  const auto drop = std::make_shared<DropData>();
  drop->Type = "stamina";
  drop->Value = 3;
  Root->OnEndDropItem({drop});
  EXPECT_EQ(Root->GetUserStamina()->DisplayValue, 21);
}

TEST_F(MainTest, NotificationsAreScheduledOnlyWhilePaused) {
  StartGame();
  UserSettings::NotificationSetting = std::make_shared<UserMessageSettingData>();
  UserSettings::NotificationSetting->Stamina = true;
  const auto stamina = std::make_shared<StaminaData>();
  stamina->Value = 18;
  stamina->Max = 20;
  stamina->StaminaInterval = 180'000;
  stamina->Time = Time::ToMilliseconds(VeskClock::UtcNow());
  Root->Stamina().SetUserStaminaDataAndCheckTimer(stamina);
  World::Pause(true);
  EXPECT_EQ(Device::Current().Scheduled().size(), 1u);
  World::Pause(false);
  EXPECT_TRUE(Device::Current().Scheduled().empty());
}

TEST_F(MainTest, LowMemoryKeepsVisibleTextures) {
  StartGame();
  Put("content/plant.png", Png(5));
  const TextureRef plant = *Wait(Root->ContentLoader()->LoadTexture(URLConfiguration::ContentRoot() + "plant.png"));
  World::LowMemory()();
  RunFrames(100);
  EXPECT_EQ(plant->Width(), 5);
}

}  // namespace Halvo
