// Commands for friends, favourites, helpers and blocked players.
#include "game/protocol/commands/Friends.h"

#include "game/protocol/commands/Profile.h"
#include "sandbox/Identity.h"
#include "sandbox/Paginate.h"
#include "sandbox/Places.h"
#include "sandbox/Residents.h"
#include "sandbox/records/Garden.h"
#include "sandbox/records/Preferences.h"
#include "sandbox/records/Purse.h"
#include "sandbox/records/Relationships.h"

namespace Sandbox {
namespace {

constexpr size_t MAX_FRIENDS = 100, MAX_REQUESTS = 50, MAX_FAVORITES = 100, MAX_BLOCKED = 100;

/// Returns the code of another player. Refuses the player's own code and unknown ones.
std::string Other(Transaction& transaction, const std::optional<std::string>& code) {
  if (!code || code->empty() || *code == transaction.Code) throw Refused("friend.noUser");
  transaction.Read<Player>(*code);
  return *code;
}

constexpr std::string_view FIRST_FRIEND = "npc_merle";  // character on the friend list of every player

/// Returns how many plants the player can still water in that garden, for the hearts on its owner's card.
int32_t HelpsLeft(Transaction& transaction, const std::string& owner, bool isAllowed) {
  if (!isAllowed || owner == transaction.Code) return 0;
  const auto left = HelpLeft(transaction, GardenCodeOf(owner));
  const int32_t limit = std::min(left->Today, left->Area);
  if (limit <= 0) return 0;
  const BotRow* const bot = Tables::Find(Tables::Get().Players, owner);
  const GardenSoils field = bot ? GenerateSoils(transaction, *bot) : transaction.Read<GardenSoils>(owner);
  const auto isThirsty = [&](auto& entry) {
    return !HelpRefusal(entry.second->Plant.get(), transaction.Code, transaction.Now);
  };
  return std::min(limit, int32_t(std::ranges::count_if(field.Soils, isThirsty)));
}

/// Returns the card of a character who is everybody's friend. Visiting her leads to a public area.
std::shared_ptr<FriendData> FirstFriend() {
  const auto& tables = Tables::Get();
  auto card = std::make_shared<FriendData>();
  card->Code = FIRST_FRIEND;
  card->Name = Tables::Find(tables.People, FIRST_FRIEND)->Name;
  card->IsFriend = card->IsAllowLand = true;
  card->AreaCode = std::ranges::find(tables.Places, "main", &PlaceRow::Map)->Code;
  return card;
}

std::shared_ptr<FriendData> ToCard(Transaction& transaction, const std::string& code) {
  if (code == FIRST_FRIEND) return FirstFriend();
  const Player& player = transaction.Read<Player>(code);
  const Relation relation(transaction, code);
  const ConnectedClient* const client = transaction.World.FindClient(code);
  auto card = std::make_shared<FriendData>();
  card->Code = code;
  card->Name = player.Name;
  card->IsFriend = relation.IsFriend;
  card->SetPoint(
      transaction.Read<Purse>(code).Status(player.IsTutorial, transaction.Now, transaction.World.StaminaInterval()));
  card->IsAllowLand = relation.IsAllowLand;
  card->Left = HelpsLeft(transaction, code, relation.CanVisit());
  card->Skinset = player.Skinset;
  card->AreaCode = GardenCodeOf(code);
  card->IsBlocking = relation.IsBlocking;
  card->IsBlocked = relation.IsBlocked;
  card->Badges = player.Badges;
  card->IsAllowOnline = IsInAudience(transaction.Read<Preferences>(code).Chat.Online, relation.IsFriend) &&
                        !relation.IsBlockedEitherWay();
  card->IsOnline = card->IsAllowOnline && client;
  if (const Relationships::Help* const help = transaction.Read<Relationships>().HelpedBy.Find(code))
    card->Count = help->Count;
  return card;
}

/// Returns the codes, latest first, without deleted players.
template <class T> std::vector<std::string> Latest(Transaction& transaction, const OrderedMap<T>& since) {
  std::vector<std::string> codes;
  for (auto& [code, moment] : since) {
    if (transaction.Has<Player>(code)) codes.insert(codes.begin(), code);
  }
  return codes;
}

FriendListData ToList(Transaction& transaction, const std::vector<std::string>& codes, int32_t page, int32_t size) {
  FriendListData reply;
  const Relationships& circle = transaction.Read<Relationships>();
  reply.FriendPoint = circle.Points;
  reply.Notification = std::make_shared<FriendNotificationData>();
  reply.Notification->Approved = circle.NewFriends;
  reply.Notification->Helped = circle.NewHelp;
  reply.Notification->Receive = int32_t(circle.AskedBy.size());
  Paginate(reply, DataList<FriendData>(codes.size()), page, size);
  const size_t begin = size_t(reply.Page - 1) * size_t(reply.Size);
  for (size_t i = 0; i < reply.List.size(); ++i) reply.List[i] = ToCard(transaction, codes[begin + i]);
  return reply;
}

FriendRequestListData ToRequests(Transaction& transaction, const Relationships::Since& since) {
  FriendRequestListData reply;
  for (const std::string& code : Latest(transaction, since)) {
    const Player& player = transaction.Read<Player>(code);
    auto card = std::make_shared<FriendRequestUserData>();
    card->Code = code;
    card->Name = player.Name;
    card->Message = player.Description;
    card->Skinset = player.Skinset;
    card->AreaCode = GardenCodeOf(code);
    card->Badges = player.Badges;
    reply.List.push_back(std::move(card));
  }
  return reply;
}

void CheckRoom(const Relationships& circle) {
  if (circle.Friends.size() >= MAX_FRIENDS) throw Refused("friend.overLimitRequest");
}

void Part(Transaction& transaction, const std::string& other) {
  for (auto list : {&Relationships::Friends, &Relationships::Asked, &Relationships::AskedBy}) {
    (transaction.Change<Relationships>().*list).Remove(other);
    (transaction.Change<Relationships>(other).*list).Remove(transaction.Code);
  }
}

}  // namespace

COMMANDS(Friends) {
  game.Add([](Transaction& transaction, const FriendListCommand& command) {
    std::vector<std::string> friends = Latest(transaction, transaction.Read<Relationships>().Friends);
    friends.emplace_back(FIRST_FRIEND);
    FriendListData reply = ToList(transaction, friends, command.Page, command.Size);
    if (transaction.Read<Relationships>().NewFriends > 0) transaction.Change<Relationships>().NewFriends = 0;
    return reply;
  });
  game.Add([](Transaction& transaction, const FavoriteListCommand& command) {
    return ToList(transaction, Latest(transaction, transaction.Read<Relationships>().Favorites), command.Page,
                  command.Size);
  });
  game.Add([&](Transaction& transaction, const RecommendListCommand&) {
    constexpr size_t MAX = 21;
    const Relationships& circle = transaction.Read<Relationships>();
    std::vector<std::string> codes;
    for (const std::string& code : game.Saved.Keys<Player>()) {
      if (codes.size() == MAX) break;
      const bool isKnown =
          code == transaction.Code || circle.Friends.Has(code) || circle.Asked.Has(code) || circle.AskedBy.Has(code);
      if (isKnown || !transaction.Read<Preferences>(code).Garden.Recommend) continue;
      const BotRow* const bot = Tables::Find(Tables::Get().Players, code);
      const Relation relation(transaction, code);
      const bool isOpen = relation.CanVisit() && relation.IsAllowRequest && !(bot && bot->Full);
      if (isOpen) codes.push_back(code);
    }
    return ToList(transaction, codes, 1, 0);
  });

  game.Add([&](Transaction& transaction, const FriendSearchCommand& command) {
    constexpr int32_t SIZE = 100;  // clients request only the first page
    const std::string word = command.Query.value_or("");
    const std::string id = ReadTypedId(word);
    std::vector<std::string> found;
    for (const std::string& code : game.Saved.Keys<Player>()) {
      const auto player = word.empty() ? std::nullopt : game.Saved.Find<Player>(code);
      if (player && (player->Name.find(word) != word.npos || ReadTypedId(player->ZovivuriId) == id)) {
        found.push_back(code);
      }
    }
    FriendListData pages = ToList(transaction, found, command.Page, SIZE);
    FriendSearchData reply;
    reply.List = std::move(pages.List);
    reply.IsMoreData = pages.Page < pages.Maxpage;
    return reply;
  });

  game.Add([](Transaction& transaction, const HelpListCommand& command) {
    const Relationships& circle = transaction.Read<Relationships>();
    HelpListData reply;
    reply.FriendPoint = circle.Points;
    DataList<HelpListUserData> cards;
    for (const std::string& code : Latest(transaction, circle.HelpedBy)) {
      const Player& player = transaction.Read<Player>(code);
      const Relation relation(transaction, code);
      const Relationships::Help& help = *circle.HelpedBy.Find(code);
      auto card = std::make_shared<HelpListUserData>();
      card->Code = code;
      card->Name = player.Name;
      card->IsFavorite = relation.IsFavorite;
      card->IsFriend = relation.IsFriend;
      card->IsAllowLand = relation.IsAllowLand;
      card->Left = HelpsLeft(transaction, code, relation.CanVisit());
      card->IsBlocking = relation.IsBlocking;
      card->IsBlocked = relation.IsBlocked;
      card->Count = help.Count;
      card->Time = double(help.Time);
      card->Skinset = player.Skinset;
      card->Badges = player.Badges;
      cards.push_back(std::move(card));
    }
    std::ranges::stable_sort(cards, std::greater(), [](auto& card) { return card->Time; });
    Paginate(reply, std::move(cards), command.Page, command.Size);
    if (circle.NewHelp > 0) transaction.Change<Relationships>().NewHelp = 0;
    return reply;
  });

  // ---- Friend requests

  game.Add([](Transaction& transaction, const FriendReceiveListCommand&) {
    return ToRequests(transaction, transaction.Read<Relationships>().AskedBy);
  });
  game.Add([](Transaction& transaction, const FriendRequestListCommand&) {
    return ToRequests(transaction, transaction.Read<Relationships>().Asked);
  });

  game.Add([](Transaction& transaction, const FriendRequestCommand& command) {
    const std::string other = Other(transaction, command.Code);
    const Relation relation(transaction, other);
    if (relation.IsFriend) throw Refused("friend.alreadyFriend");
    if (relation.IsAsked) throw Refused("friend.alreadyRequest");
    if (relation.IsAsking) throw Refused("friend.alreadyReceive");
    if (!relation.IsAllowRequest || relation.IsBlockedEitherWay()) throw Refused("friend.notAllow");
    Relationships& mine = transaction.Change<Relationships>();
    CheckRoom(mine);
    if (mine.Asked.size() >= MAX_REQUESTS) throw Refused("friend.overLimit");
    mine.Asked[other] = transaction.Now;
    transaction.Change<Relationships>(other).AskedBy[transaction.Code] = transaction.Now;
    PushBadgeCheck(transaction, other);
  });
  game.Add([](Transaction& transaction, const FriendRequestCancelCommand& command) {
    const std::string other = Other(transaction, command.Code);
    if (!transaction.Change<Relationships>().Asked.Remove(other)) throw Refused("friend.notRequest");
    transaction.Change<Relationships>(other).AskedBy.Remove(transaction.Code);
  });
  game.Add([](Transaction& transaction, const FriendReceiveCancelCommand& command) {
    const std::string other = Other(transaction, command.Code);
    if (!transaction.Change<Relationships>().AskedBy.Remove(other)) throw Refused("friend.notReceive");
    transaction.Change<Relationships>(other).Asked.Remove(transaction.Code);
  });
  game.Add([](Transaction& transaction, const FriendApproveCommand& command) {
    const std::string other = Other(transaction, command.Code);
    Relationships &mine = transaction.Change<Relationships>(), &theirs = transaction.Change<Relationships>(other);
    if (!mine.AskedBy.Has(other)) throw Refused("friend.notReceive");
    CheckRoom(mine);
    CheckRoom(theirs);
    Part(transaction, other);
    mine.Friends[other] = theirs.Friends[transaction.Code] = transaction.Now;
    theirs.NewFriends += 1;
    PushBadgeCheck(transaction, other);
    FriendApproveData reply;
    reply.Code = other;
    return reply;
  });
  game.Add([](Transaction& transaction, const FriendRemoveCommand& command) {
    const std::string other = Other(transaction, command.Code);
    if (!transaction.Read<Relationships>().Friends.Has(other)) throw Refused("friend.notFriend");
    Part(transaction, other);
  });

  game.Add([](Transaction& transaction, const FavoriteAddCommand& command) {
    const std::string other = Other(transaction, command.Code);
    const Relation relation(transaction, other);
    if (!relation.IsAllowFavorite || relation.IsBlockedEitherWay()) throw Refused("favorite.notAllow");
    Relationships& mine = transaction.Change<Relationships>();
    if (mine.Favorites.size() >= MAX_FAVORITES) throw Refused("favorite.maxOver");
    mine.Favorites[other] = transaction.Now;
  });
  game.Add([](Transaction& transaction, const FavoriteRemoveCommand& command) {
    transaction.Change<Relationships>().Favorites.Remove(Other(transaction, command.Code));
  });

  // ---- Blocking

  game.Add([&](Transaction& transaction, const UserBlockCommand& command) {
    const std::string other = Other(transaction, command.Code);
    Relationships& mine = transaction.Change<Relationships>();
    if (command.Block == mine.Blocked.Has(other)) {
      throw Refused(command.Block ? "block.alreadyBlocked" : "block.notBlocking");
    }
    if (!command.Block) {
      mine.Blocked.Remove(other);
    } else {
      if (mine.Blocked.size() >= MAX_BLOCKED) throw Refused("block.maxOver");
      mine.Blocked[other] = transaction.Now;
      Part(transaction, other);
      mine.Favorites.Remove(other);
      transaction.Change<Relationships>(other).Favorites.Remove(transaction.Code);
      ConnectedClient* const client = game.FindClient(other);
      if (client && client->Area == GardenCodeOf(transaction.Code)) LeaveArea(transaction, *client);
      if (transaction.Client.Area == GardenCodeOf(other)) LeaveArea(transaction, transaction.ChangeClient());
    }
    UserBlockData reply;
    reply.Block = command.Block;
    return reply;
  });
  game.Add([](Transaction& transaction, const UserBlockListCommand&) {
    UserBlockListData reply;
    for (const std::string& code : Latest(transaction, transaction.Read<Relationships>().Blocked)) {
      reply.Users.push_back(std::make_shared<UserBlockUserData>());
      reply.Users.back()->Code = code;
      reply.Users.back()->Name = transaction.Read<Player>(code).Name;
      reply.Users.back()->ZovivuriId = transaction.Read<Player>(code).ZovivuriId;
    }
    return reply;
  });
}

}  // namespace Sandbox
