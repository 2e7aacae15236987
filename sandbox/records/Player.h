#pragma once
#include "game/protocol/records/AvatarData.h"

namespace Sandbox {

using namespace Halvo;

/// Account of a device, with or without a player. Secrets are stored as hashes.
struct Account {
  static constexpr std::string_view KIND = "account";
  std::string Id, Token, Session;
  std::string Player;   // player code; empty until a player is created
  bool IsZamu = false;  // whether the account is linked with the older service

  void Describe(auto& field) { FIELDS(field, Id, Token, Session, Player, IsZamu); }
};

/// Identity and looks of a player.
struct Player {
  static constexpr std::string_view KIND = "player", MISSING = "user.noUser";
  std::string Code, Name, ZovivuriId;
  std::shared_ptr<BodyData> Body;
  bool IsTutorial = true;
  std::string Skinset = "default";    // frame in use
  std::vector<std::string> Skinsets;  // owned frames
  std::string Title, Description;
  bool HasAnimals = false;
  std::string Animal;  // animal in the garden
  std::vector<std::string> Roles, Badges;
  int64_t CreateTime = 0, BirthDate = 0;
  int64_t TutorialEnd = 0;  // 0 for players who finished the tutorial before this was stored
  std::string AdvertisingId;

  void Describe(auto& field) {
    FIELDS(field, Code, Name, ZovivuriId, Body, IsTutorial, Skinset, Skinsets, Title, Description, HasAnimals, Animal,
           Roles, Badges, CreateTime, BirthDate, TutorialEnd, AdvertisingId);
  }
  /// Returns when the player could begin to play freely, or `now` during the tutorial.
  int64_t FreeSince(int64_t now) const { return IsTutorial ? now : std::max(CreateTime, TutorialEnd); }
  bool IsGod() const { return std::ranges::find(Roles, "god") != Roles.end(); }
  bool Wears(std::string_view code) const;
};

}  // namespace Sandbox

COMPILED_JSON(Sandbox::Player)
