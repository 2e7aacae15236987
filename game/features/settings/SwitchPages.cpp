#include "game/features/settings/SwitchPages.h"

#include "engine/scene/ComponentRegistry.h"

namespace Halvo {

/// Returns the pulldown's entries by the keys that the server uses.
static OrderedMap<std::string> Contents(const std::array<const char*, 3>& labels) {
  return {{"0", labels[0]}, {"1", labels[1]}, {"2", labels[2]}};
}

static void Fit(YRScroll& scroll, const BaseUIComponent& content) {
  scroll.SetViewportSize(content.Width(), content.Height(), true);
}

// ---- Visitors

constexpr std::array LAND{"全員OK!", "庭ともはOK!", "誰もこないで…"};

static void Turn(GameSettingItem& item, bool on, const char* yes, const char* no) {
  on ? item.Switch().SelectRightState() : item.Switch().SelectLeftState();
  item.SetText(on ? yes : no);
}
static void TurnFriends(GameSettingItem& item, bool on) { Turn(item, on, "公開する", "公開しない"); }
static void TurnAccepted(GameSettingItem& item, bool on) { Turn(item, on, "受け入れる", "受け入れない"); }

void GameSettingView::Initialize() {
  Fit(*_scroll, *_scrollContainer);
  _landAccept->PullDown().SetContents(Contents(LAND));
  _landAccept->PullDown().SelectChild = [this] { RequestUserSettingSave(); };
  const std::pair<GameSettingItem&, void (*)(GameSettingItem&, bool)> switches[]{
      {*_friendsAccept, TurnFriends}, {*_recommendAccept, TurnAccepted}, {*_favoriteAccept, TurnAccepted}};
  for (auto& [item, turn] : switches) {
    item.Switch().OnChangedState = [this, &item = item, turn = turn] {
      turn(item, item.Switch().IsSelectedLeft);
      RequestUserSettingSave();
    };
  }
}

void GameSettingView::UpdateData(const UserSettingGetData& data) {
  TurnFriends(*_friendsAccept, data.FriendRequest);
  TurnAccepted(*_recommendAccept, data.Recommend);
  TurnAccepted(*_favoriteAccept, data.Favorite);
  _landAccept->PullDown().SetContents(Contents(LAND), std::to_string(int(data.Land)));
}

void GameSettingView::RequestUserSettingSave() const {
  const auto isOn = [](const GameSettingItem& item) { return !item.Switch().IsSelectedLeft; };
  UserSettingSave(isOn(*_friendsAccept), isOn(*_favoriteAccept), isOn(*_recommendAccept),
                  std::stoi(_landAccept->PullDown().SelectedKay()));
}

// ---- Chat and board

void TwoChoicesView::Initialize() {
  Fit(*_scroll, *_scrollContainer);
  Show(0, 0);
  for (auto& choice : Choices()) {
    choice.Item.PullDown().SelectChild = [this] {
      const auto choices = Choices();
      Save(choices[0].Item.PullDown().SelectedKay(), choices[1].Item.PullDown().SelectedKay());
    };
  }
}

void TwoChoicesView::Show(int first, int second) {
  const auto choices = Choices();
  choices[0].Item.PullDown().SetContents(Contents(choices[0].Words), std::to_string(first));
  choices[1].Item.PullDown().SetContents(Contents(choices[1].Words), std::to_string(second));
}

auto ChatSettingView::Choices() const -> std::array<Choice, 2> {
  return {{{*_onlineAccept, {"全員に公開", "庭ともだけ公開", "自分だけ公開"}},
           {*_chatAccept, {"全員OK", "庭ともだけOK", "チャット禁止"}}}};
}

auto BbsSettingView::Choices() const -> std::array<Choice, 2> {
  return {{{*_accessAccept, {"全員に公開", "庭ともだけ公開", "自分だけ公開"}},
           {*_postAccept, {"全員OK", "庭ともだけOK", "自分だけOK"}}}};
}

// ---- Notifications

auto NotificationSettingView::Switches() const -> std::array<std::pair<std::string_view, GameSettingItem&>, 8> {
  return {{{"announce", *_announce},
           {"stamina", *_stamina},
           {"staminaNight", *_staminaNight},
           {"plantGrowth", *_plantGrowth},
           {"plantGrowthNight", *_plantGrowthNight},
           {"eventStart", *_eventStart},
           {"friendRequestApproved", *_friendRequestApproved},
           {"friendRequestReceive", *_friendRequestReceive}}};
}

void NotificationSettingView::Initialize() {
  _scroll->SetContent(*_scrollContainer);
  Fit(*_scroll, *_scrollContainer);
  for (auto& [key, item] : Switches()) {
    item.Switch().OnChangedState = [this, key = std::string(key), &item = item] {
      OnClickNotificationSettingSwitch(key, item.Switch().IsSelectedLeft);
    };
  }
}

void NotificationSettingView::UpdateSwitch(std::string_view key, bool enable) {
  for (auto& [name, item] : Switches()) {
    if (name == key) enable ? item.Switch().SelectRightState(true) : item.Switch().SelectLeftState(true);
  }
}

void NotificationSettingView::UpdateData(const UserMessageSettingData& data, bool staminaNight, bool plantGrowthNight) {
  const std::pair<std::string_view, bool> states[]{{"announce", data.Announce},
                                                   {"stamina", data.Stamina},
                                                   {"staminaNight", staminaNight},
                                                   {"plantGrowth", data.PlantGrowth},
                                                   {"plantGrowthNight", plantGrowthNight},
                                                   {"eventStart", data.EventStart},
                                                   {"friendRequestApproved", data.FriendRequestApproved},
                                                   {"friendRequestReceive", data.FriendRequestReceive}};
  for (auto& [key, enable] : states) UpdateSwitch(key, enable);
}

REGISTER_COMPONENT(GameSettingItem);
REGISTER_COMPONENT(GameSettingView);
REGISTER_COMPONENT(ChatSettingView);
REGISTER_COMPONENT(BbsSettingView);
REGISTER_COMPONENT(NotificationSettingView);

}  // namespace Halvo
