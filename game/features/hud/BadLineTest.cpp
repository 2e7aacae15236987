// Tests that the HUD stays usable when requests fail or get no reply.
#include "game/core/services/ModeUtility.h"
#include "game/features/hud/GlobalUIPresenter.h"
#include "game/protocol/records/AreaData.h"
#include "game/ui/toolkit/SceneTest.h"

using namespace Halvo;

TEST_F(SceneTest, HudSurvivesFailedCommands) {
  Replies["Area.IsEndAreaEnterProcess"] = true;
  Open("GlobalUI", "WillEnterArea", true);
  Call("DidEnterArea", std::make_shared<AreaEnterAreaData>(), "");
  Wait(3);
  TRMenuView& menu = *World::FindComponent<GlobalUIView>()->TrMenu;
  ModeUtility::CurrentAreaMode = SelectMode::Playing;  // playing mode, with other players
  menu.ShowAreaPlayingModeButton();
  Wait(1);
  const auto& actions = World::FindComponent<HudVisitors>()->MiniProfile().Actions;
  const auto user = std::make_shared<AreaUserProfileGetData>();
  user->Code = "mame01";
  const auto confirm = [&](const Callback<void(VisitorActions::User)>& request) {
    request(user);
    Wait(1);
    Tap(*World::FindComponent<ChatUserConductView>()->SubmitButton);
  };
  CheckAllOutcomes({
      {"area.user.profile.list", [&] { Tap(*menu.AreaUserListButton); }},
      {"area.user.profile.get", [&] { Call("ShowUserMiniProfile", "mame01"); }},
      {"friend.request", [&] { confirm(actions.OnTappedRequestFriend); }},
      {"user.block", [&] { confirm(actions.OnTappedUserBlock); }},
      {"favorite.add", [&] { actions.OnTappedFavorite("mame01", true); }},
      {"chat.status", [&] { Tap(*menu.ChatButton); }},
      {"user.action.list",
       [&] {
         if (auto* const photo = World::FindComponent<AreaCameraView>()) photo->OnClose();
         Wait(1);
         Tap(*menu.CameraButton);
       }},
      {"chat.agreement.agree",
       [&] {
         Answers["chat.status"] = R"({"isAvailable":true,"isAgree":false})";
         if (!World::FindComponent<ChatAgreementView>()) Tap(*menu.ChatButton);
         Wait(0.5);
         Tap(*World::FindComponent<ChatAgreementView>()->SubmitButton);
       }},
  });
  ModeUtility::CurrentAreaMode = SelectMode::Normal;
}
