// Commands for profiles, titles, frames and animals.
#include "game/protocol/commands/Profile.h"

#include <span>

#include "engine/base/Unicode.h"
#include "game/protocol/commands/FarmAnimals.h"
#include "game/protocol/commands/Share.h"
#include "sandbox/Boards.h"
#include "sandbox/News.h"
#include "sandbox/Pictures.h"
#include "sandbox/Places.h"
#include "sandbox/Residents.h"
#include "sandbox/Tasks.h"
#include "sandbox/records/Diary.h"
#include "sandbox/records/Preferences.h"
#include "sandbox/records/Purse.h"
#include "sandbox/records/Relationships.h"

namespace Sandbox {
namespace {

struct TitleRow : ThingRow {
  std::string Badge;
  Amounts Needs;

  void Describe(auto& field) {
    ThingRow::Describe(field);
    FIELDS(field, Badge, Needs);
  }
};
struct GreetingRow {
  std::string For, Message, Bubble, Action;

  void Describe(auto& field) { FIELDS(field, For, Message, Bubble, Action); }
};
struct OwnedAnimalRow {
  std::string Code, Animal, Name, Color, Buddy, BuddyName, BuddyColor;
  bool IsChild = false;

  void Describe(auto& field) { FIELDS(field, Code, Animal, Name, Color, Buddy, BuddyName, BuddyColor, IsChild); }
};
struct ShareTextRow {
  std::string Type, Text;

  void Describe(auto& field) { FIELDS(field, Type, Text); }
};
struct AnimalRow : ThingRow {
  DrawingColumn Colors, Wears;

  void Describe(auto& field) {
    ThingRow::Describe(field);
    FIELDS(field, Colors, Wears);
  }
};
struct ProfileRows {
  std::vector<TitleRow> Titles;
  std::vector<GreetingRow> Greetings;
  std::vector<OwnedAnimalRow> OwnedAnimals;
  std::vector<ShareTextRow> ShareTexts;
  std::vector<AnimalRow> Animals;
  std::vector<ThingRow> Actions;
  std::vector<DrawnThingRow> ShareBackgrounds;

  void Describe(auto& field) {
    FIELDS(field, Titles, Greetings, OwnedAnimals, ShareTexts, Animals, Actions, ShareBackgrounds);
  }
};

constexpr size_t MAX_NAME_LENGTH = 10, MAX_DESCRIPTION_LENGTH = 60, MAX_GREETING_LENGTH = 40, MAX_CODE_LENGTH = 100;

std::shared_ptr<UserTrophyData> ToTitle(Transaction& transaction, const TitleRow& row, std::string_view owner) {
  auto title = std::make_shared<UserTrophyData>();
  title->Code = row.Code;
  title->Name = row.Name;
  title->Badge = row.Badge;
  title->Description = row.Description;
  title->IsSetting = transaction.Read<Player>(owner).Title == row.Code;
  if (title->IsSetting) return title;  // a title that is worn was earned before
  for (auto& [code, count] : row.Needs) {
    const int32_t* const harvested = transaction.Read<Diary>(owner).Harvested.Find(code);
    title->IsLocked |= (harvested ? *harvested : 0) < count;
  }
  return title;
}

std::shared_ptr<UserReactionData> DefaultGreeting(std::string_view occasion) {
  auto greeting = std::make_shared<UserReactionData>();
  for (const GreetingRow& row : ReadTables<ProfileRows>().Greetings) {
    if (row.For != occasion) continue;
    greeting->Message = row.Message;
    greeting->Bubble = row.Bubble;
    greeting->Action = row.Action;
  }
  return greeting;
}

int32_t OpenTitles(Transaction& transaction) {
  return int32_t(std::ranges::count_if(ReadTables<ProfileRows>().Titles, [&](auto& row) {
    return !ToTitle(transaction, row, transaction.Code)->IsLocked;
  }));
}

UserProfileData ProfileOf(const PersonRow& person) {
  UserProfileData reply;
  reply.Code = person.Profile;
  reply.Name = person.Name;
  reply.Description = person.Description;
  reply.LandName = person.LandName;
  reply.LandDescription = person.LandDescription;
  reply.Bbs = std::make_shared<UserProfileBbsData>();
  reply.Word = DefaultGreeting("word");
  return reply;
}

UserProfileData Profile(Transaction& transaction, const std::string& code) {
  const auto& people = Tables::Get().People;
  const auto person = std::ranges::find(people, code, &PersonRow::Profile);
  if (person != people.end()) return ProfileOf(*person);
  const Player& player = transaction.Read<Player>(code);
  UserProfileData reply;
  reply.Code = player.Code;
  reply.Name = player.Name;
  reply.Description = player.Description;
  reply.ZovivuriId = player.ZovivuriId;
  reply.Point =
      transaction.Read<Purse>(code).Status(player.IsTutorial, transaction.Now, transaction.World.StaminaInterval());
  reply.Body = player.Body;
  reply.IsSelf = code == transaction.Code;
  Relation(transaction, code).Tell(reply);
  reply.Bbs = std::make_shared<UserProfileBbsData>();
  reply.Bbs->IsAllowRead = CanRead(transaction, code);
  reply.IsNewTrophy = reply.IsSelf && OpenTitles(transaction) > transaction.Read<Diary>().TitlesSeen;
  reply.Word = GreetingsOf(transaction, code)->Word;
  reply.LandName = player.Name + "の お庭";
  if (const int64_t* const since = transaction.Read<Relationships>().Friends.Find(code))
    reply.FriendTime = double(*since);
  const TitleRow* const title = Tables::Find(ReadTables<ProfileRows>().Titles, player.Title);
  if (title) reply.Trophy = ToTitle(transaction, *title, code);
  reply.Badges = player.Badges;
  return reply;
}

// ---- Animals

std::shared_ptr<PcFarmAnimalData> ToAnimal(const OwnedAnimalRow& row, const Player& owner) {
  auto animal = std::make_shared<PcFarmAnimalData>();
  const ThingRow* const kind = Tables::Find(ReadTables<ProfileRows>().Animals, row.Animal);
  animal->Code = row.Code;
  animal->AnimalCode = row.Animal;
  animal->Name = row.Name;
  animal->AnimalName = kind ? kind->Name : "";
  animal->Color = std::make_shared<PcFarmAnimalColorData>();
  animal->Color->Code = row.Color;
  animal->IsChild = row.IsChild;
  animal->IsSetting = owner.Animal == row.Code;
  if (row.Buddy.empty()) return animal;
  animal->Buddy = std::make_shared<PcFarmAnimalBuddyData>();
  animal->Buddy->AnimalCode = row.Buddy;
  animal->Buddy->Name = row.BuddyName;
  animal->Buddy->Color = std::make_shared<PcFarmAnimalColorData>();
  animal->Buddy->Color->Code = row.BuddyColor;
  return animal;
}

/// Returns the player's animals. New players have only the first one.
std::span<const OwnedAnimalRow> AnimalsOf(const Player& player) {
  const std::span<const OwnedAnimalRow> all = ReadTables<ProfileRows>().OwnedAnimals;
  return player.HasAnimals ? all : all.first(1);
}

}  // namespace

std::shared_ptr<UserReactionGetData> GreetingsOf(Transaction& transaction, std::string_view player) {
  if (const auto& own = transaction.Read<Preferences>(player).Greetings) return own;
  auto greetings = std::make_shared<UserReactionGetData>();
  const auto fill = [](std::string_view occasion, std::shared_ptr<UserReactionData>& greeting) {
    greeting = DefaultGreeting(occasion);
  };
  greetings->Describe(fill);
  return greetings;
}

bool HasNewAnimals(Transaction& transaction) {
  return !IsBadgeSeen(transaction, "animals", std::to_string(AnimalsOf(transaction.Read<Player>()).size()));
}

std::shared_ptr<PcFarmAnimalData> AnimalOf(Transaction& transaction, std::string_view owner) {
  const Player& player = transaction.Read<Player>(owner);
  const OwnedAnimalRow* const row = Tables::Find(ReadTables<ProfileRows>().OwnedAnimals, player.Animal);
  return row ? ToAnimal(*row, player) : nullptr;
}

COMMANDS(Profiles) {
  game.Add([](Transaction& transaction, const UserProfileGetCommand& command) {
    return Profile(transaction, RequirePlayerCode(command.Code ? command.Code : transaction.Code));
  });

  game.Add([](Transaction& transaction, const UserNameUpdateCommand& command) {
    transaction.Change<Player>().Name = CheckText(command.Name, MAX_NAME_LENGTH);
  });
  game.Add([](Player& player, const UserDescriptionUpdateCommand& command) {
    player.Description =
        Unicode::IsBlank(command.Description) ? "" : CheckLines(command.Description, MAX_DESCRIPTION_LENGTH);
  });
  game.Add([&](const Player& player, const UserThumbnailSaveCommand& command) {
    SavePictures(game, player.Code, command.ThumbnailL, command.ThumbnailR);
    return UserThumbnailSaveData();
  });

  game.Add([](Transaction& transaction, const UserReactionGetCommand&) {
    return *GreetingsOf(transaction, transaction.Code);
  });
  game.Add([](Preferences& mine, const UserReactionSaveCommand& command) {
    auto greetings = std::make_shared<UserReactionGetData>(command.ReactionData);
    const auto check = [](std::string_view, const std::shared_ptr<UserReactionData>& greeting) {
      if (!greeting) return;
      if (!greeting->Message.empty()) CheckLines(greeting->Message, MAX_GREETING_LENGTH);
      if (std::max(greeting->Bubble.size(), greeting->Action.size()) > MAX_CODE_LENGTH) throw Refused("badRequest");
    };
    greetings->Describe(check);
    mine.Greetings = std::move(greetings);
  });
  game.Add([](const Player&, const UserActionListCommand&) {
    UserActionListData reply;
    for (const ThingRow& row : ReadTables<ProfileRows>().Actions) {
      reply.List.push_back(std::make_shared<UserActionData>());
      reply.List.back()->Code = row.Code;
      reply.List.back()->Name = row.Name;
      reply.List.back()->Order = int32_t(reply.List.size());
    }
    return reply;
  });

  game.Add([](Transaction& transaction, const UserTrophyListCommand&) {
    const int32_t open = OpenTitles(transaction);
    if (transaction.Read<Diary>().TitlesSeen != open) transaction.Change<Diary>().TitlesSeen = open;
    UserTrophyListData reply;
    for (const TitleRow& row : ReadTables<ProfileRows>().Titles)
      reply.List.push_back(ToTitle(transaction, row, transaction.Code));
    return reply;
  });
  game.Add([](Transaction& transaction, const UserTrophySaveCommand& command) {
    const std::string code = command.Code.value_or("");
    const TitleRow* const row = Tables::Find(ReadTables<ProfileRows>().Titles, code);
    if (!row && !code.empty()) throw Refused("trophy.notExist");
    if (row && ToTitle(transaction, *row, transaction.Code)->IsLocked) throw Refused("trophy.locked");
    transaction.Change<Player>().Title = code;
  });

  game.Add([](Transaction& transaction, const UserSkinsetListCommand&) {
    const Player& player = transaction.Read<Player>();
    const auto count = int32_t(player.Skinsets.size()), seen = transaction.Read<Diary>().FramesSeen;
    MarkItemsSeen(transaction, "skinset");
    UserSkinsetListData reply;
    for (const std::string& code : player.Skinsets) {
      reply.List.push_back(MakeItem<UserSkinsetData>(code));
      reply.List.back()->IsSetting = player.Skinset == code;
      reply.List.back()->IsNew = int32_t(reply.List.size()) > seen;  // the list is in the order of receipt
    }
    if (seen != count) transaction.Change<Diary>().FramesSeen = count;
    return reply;
  });
  game.Add([](Transaction& transaction, const UserSkinsetSaveCommand& command) {
    Player& player = transaction.Change<Player>();
    UserSkinsetSaveData reply;
    reply.Code = command.Code.value_or("");
    const bool isDefault = reply.Code.empty() || reply.Code == "default";
    if (!isDefault && std::ranges::find(player.Skinsets, reply.Code) == player.Skinsets.end()) {
      throw Refused("skinset.noSkinSet");
    }
    player.Skinset = isDefault ? "default" : reply.Code;
    AddTaskProgress(transaction, "skinsetSave");
    return reply;
  });

  game.Add([](Transaction& transaction, const PcFarmAnimalListCommand&) {
    const Player& player = transaction.Read<Player>();
    MarkBadgeSeen(transaction, "animals", std::to_string(AnimalsOf(player).size()));
    PcFarmAnimalListData reply;
    for (const OwnedAnimalRow& row : AnimalsOf(player)) reply.List.push_back(ToAnimal(row, player));
    return reply;
  });
  game.Add([](Transaction& transaction, const PcFarmAnimalSaveCommand& command) {
    const std::string code = command.Code.value_or("");
    const auto own = AnimalsOf(transaction.Read<Player>());
    if (!code.empty() && std::ranges::find(own, code, &OwnedAnimalRow::Code) == own.end())
      throw Refused("pcfarmanimal.noAnimal");
    transaction.Change<Player>().Animal = code;
    const auto animal = AnimalOf(transaction, transaction.Code);
    return animal ? *animal : PcFarmAnimalData();
  });

  game.Add([](const Player&, const ShareGetCommand& command) {
    ShareGetData reply;
    reply.Type = command.Type.value_or("");
    for (const ShareTextRow& row : ReadTables<ProfileRows>().ShareTexts) {
      if (row.Type == reply.Type) reply.Message = row.Text;
    }
    for (const ThingRow& row : ReadTables<ProfileRows>().ShareBackgrounds) reply.Background[row.Code] = row.Name;
    return reply;
  });
}

}  // namespace Sandbox
