#pragma once
// Pages with privacy settings and notifications. They only report changes; the presenter saves them.
#include "game/protocol/commands/Bbs.h"
#include "game/protocol/commands/UserSetting.h"
#include "game/ui/toolkit/YRPulldown.h"
#include "game/ui/toolkit/YRSwitch.h"

namespace Halvo {

/// Row with a switch and a text for its state, or with a pulldown.
class GameSettingItem final : public BaseUIComponent {
 public:
  YRSwitch& Switch() const { return *_switch; }
  YRPulldown& PullDown() const { return *_pullDown; }
  void SetText(std::string text) { _text->SetText(std::move(text)); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _text, _switch, _pullDown);
  }

 private:
  WeakRef<YRText> _text;
  WeakRef<YRSwitch> _switch;
  WeakRef<YRPulldown> _pullDown;
};

/// Page that sets who may visit, befriend or favour the player.
class GameSettingView final : public BaseUIComponent {
 public:
  Callback<void(bool friendRequest, bool favorite, bool recommend, int land)> UserSettingSave;

  void Initialize();
  void UpdateData(const UserSettingGetData& data);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _scroll, _scrollContainer, _friendsAccept, _recommendAccept, _favoriteAccept, _landAccept);
  }

 private:
  void RequestUserSettingSave() const;

  WeakRef<YRScroll> _scroll;
  WeakRef<YRVerticalLayout> _scrollContainer;
  WeakRef<GameSettingItem> _friendsAccept, _recommendAccept, _favoriteAccept, _landAccept;
};

/// Base class of pages with two pulldowns that are saved together.
class TwoChoicesView : public BaseUIComponent {
 public:
  void Initialize();

 protected:
  using Labels = std::array<const char*, 3>;  // labels for everybody, friends only, and nobody
  struct Choice {
    GameSettingItem& Item;
    Labels Words;
  };
  virtual std::array<Choice, 2> Choices() const = 0;
  virtual void Save(const std::string& first, const std::string& second) const = 0;
  void Show(int first, int second);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _scroll, _scrollContainer);
  }

 private:
  WeakRef<YRScroll> _scroll;
  WeakRef<YRVerticalLayout> _scrollContainer;
};

/// Page that sets who can see that the player is online, and who may chat.
class ChatSettingView final : public TwoChoicesView {
 public:
  Callback<void(std::string online, std::string chat)> ChatSettingSave;
  void UpdateData(const UserSettingChatGetData& data) { Show(int(data.Online), int(data.Chat)); }

  void Describe(auto& field) {
    TwoChoicesView::Describe(field);
    FIELDS(field, _onlineAccept, _chatAccept);
  }

 private:
  std::array<Choice, 2> Choices() const override;
  void Save(const std::string& online, const std::string& chat) const override { ChatSettingSave(online, chat); }

  WeakRef<GameSettingItem> _onlineAccept, _chatAccept;
};

/// Page that sets who may read the player's board and who may write on it.
class BbsSettingView final : public TwoChoicesView {
 public:
  Callback<void(std::string read, std::string write)> BbsSettingSave;
  void UpdateData(const BbsTopicSettingGetData& data) { Show(int(data.Read), int(data.Write)); }

  void Describe(auto& field) {
    TwoChoicesView::Describe(field);
    FIELDS(field, _accessAccept, _postAccept);
  }

 private:
  std::array<Choice, 2> Choices() const override;
  void Save(const std::string& read, const std::string& write) const override { BbsSettingSave(read, write); }

  WeakRef<GameSettingItem> _accessAccept, _postAccept;
};

/// Page that sets which notifications the player gets outside the game. A switch moves once the server has saved its
/// state.
class NotificationSettingView final : public BaseUIComponent {
 public:
  Callback<void(std::string key, bool enable)> OnClickNotificationSettingSwitch;

  void Initialize();
  void UpdateData(const UserMessageSettingData& data, bool staminaNight, bool plantGrowthNight);
  void UpdateSwitch(std::string_view key, bool enable);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _scroll, _scrollContainer, _announce, _stamina, _staminaNight, _plantGrowth, _plantGrowthNight,
           _eventStart, _friendRequestApproved, _friendRequestReceive);
  }

 private:
  std::array<std::pair<std::string_view, GameSettingItem&>, 8> Switches() const;

  WeakRef<YRScroll> _scroll;
  WeakRef<BaseUIComponent> _scrollContainer;
  WeakRef<GameSettingItem> _announce, _stamina, _staminaNight, _plantGrowth, _plantGrowthNight, _eventStart,
      _friendRequestApproved, _friendRequestReceive;
};

}  // namespace Halvo
