#pragma once
// What the server keeps of those who play.
#include "game/protocol/commands/UserSetting.h"
#include "game/protocol/records/AreaData.h"

namespace Sandbox {

using namespace Halvo;

/// A device that may play, before and after it has made a player. Secrets are kept as fingerprints.
struct Account {
  static constexpr std::string_view KIND = "account";
  std::string Id, Token, Session;
  std::string Player;  // code; empty before the start

  void Describe(auto& field) { FIELDS(field, Id, Token, Session, Player); }
};

struct Player : Record {
  static constexpr std::string_view KIND = "player";
  static constexpr int32_t STAMINA_INTERVAL = 180'000;

  std::string Code, Name, ZovivuriId;
  std::shared_ptr<BodyData> Body;
  bool IsTutorial = true;
  std::string Skinset = "default";
  std::vector<std::string> Roles;
  int64_t CreateTime = 0, BirthDate = 0;
  std::string AdvertisingId;

  int32_t Coin = 1000;
  TesselCoinBreakdownData Gems;
  int32_t Level = 1, Exp = 0;
  StaminaValueData Stamina;  // as it was at its time
  OrderedMap<int32_t> Items;

  UserSettingGetData Setting;
  UserSettingChatGetData Chat;
  UserMessageSettingData Messages;
  bool HasMessageToken = false;

  Player();
  void Describe(auto& field) {
    FIELDS(field, Code, Name, ZovivuriId, Body, IsTutorial, Skinset, Roles, CreateTime, BirthDate, AdvertisingId, Coin,
           Gems, Level, Exp, Stamina, Items, Setting, Chat, Messages, HasMessageToken);
  }

  /// With the points that have grown by now.
  StaminaValueData StaminaNow() const;
  std::shared_ptr<UserStatusData> Status() const;
};

/// A player's own area.
struct Garden : AreaEnterAreaData {
  static constexpr std::string_view KIND = "garden";

  /// As a new player finds it.
  static Garden Of(const Player& owner);
};

/// Milliseconds since 1970.
int64_t Now();

}  // namespace Sandbox

COMPILED_JSON(Sandbox::Player)
COMPILED_JSON(Sandbox::Garden)
COMPILED_JSON(Sandbox::Account)
