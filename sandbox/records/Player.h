#pragma once
#include "game/protocol/records/AvatarData.h"

namespace Sandbox {

using namespace Halvo;

/// A device that may play, before and after it has made a player. Secrets are kept as fingerprints.
struct Account {
  static constexpr std::string_view KIND = "account";
  std::string Id, Token, Session;
  std::string Player;   // code; empty before the start
  bool IsZamu = false;  // belongs to an account of the older service

  void Describe(auto& field) { FIELDS(field, Id, Token, Session, Player, IsZamu); }
};

/// Who somebody is.
struct Player {
  static constexpr std::string_view KIND = "player", MISSING = "user.noUser";
  std::string Code, Name, ZovivuriId;
  std::shared_ptr<BodyData> Body;
  bool IsTutorial = true;
  std::string Skinset = "default";    // of the screens
  std::vector<std::string> Skinsets;  // owned
  std::string Title, Description;
  bool HasAnimals = false;
  std::string Animal;  // the one that lives in the garden
  std::vector<std::string> Roles, Badges;
  int64_t CreateTime = 0, BirthDate = 0;
  std::string AdvertisingId;

  void Describe(auto& field) {
    FIELDS(field, Code, Name, ZovivuriId, Body, IsTutorial, Skinset, Skinsets, Title, Description, HasAnimals, Animal,
           Roles, Badges, CreateTime, BirthDate, AdvertisingId);
  }
  bool IsGod() const { return std::ranges::find(Roles, "god") != Roles.end(); }
  bool Wears(std::string_view code) const;
};

}  // namespace Sandbox

COMPILED_JSON(Sandbox::Player)
