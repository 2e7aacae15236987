// Friends, favourites, helpers, and those whom one does not want to meet.
#include "game/protocol/commands/Friends.h"

#include "game/protocol/commands/Profile.h"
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

/// Refuses nobody, oneself and codes that nobody has.
std::string Other(Transaction& deed, const std::optional<std::string>& code) {
  if (!code || code->empty() || *code == deed.Code) throw Refused("friend.noUser");
  deed.Read<Player>(*code);
  return *code;
}

constexpr std::string_view FIRST_FRIEND = "npc_merle";  // everybody's

/// How many plants there the player may still water, as helping tells it, too. None where nothing is thirsty.
int32_t HelpsLeft(Transaction& deed, const std::string& owner, bool isAllowed) {
  if (!isAllowed || owner == deed.Code) return 0;
  const auto left = HelpLeft(deed, LandOf(owner));
  if (std::min(left->Today, left->Area) <= 0) return 0;
  const BotRow* const neighbour = Tables::Find(Tables::Get().Players, owner);
  const GardenSoils field = neighbour ? Regrown(deed, *neighbour) : deed.Read<GardenSoils>(owner);
  const auto isThirsty = [&](auto& entry) { return !WhyNotHelp(entry.second->Plant.get(), deed.Code, deed.Now); };
  return std::ranges::any_of(field.Soils, isThirsty) ? left->Area : 0;
}

/// No player, but on the list of all. Visits lead to where such people meet.
std::shared_ptr<FriendData> FirstFriend() {
  const auto& tables = Tables::Get();
  auto card = std::make_shared<FriendData>();
  card->Code = FIRST_FRIEND;
  card->Name = Tables::Find(tables.People, FIRST_FRIEND)->Name;
  card->IsFriend = card->IsAllowLand = true;
  card->AreaCode = std::ranges::find(tables.Places, "main", &PlaceRow::Map)->Code;
  return card;
}

std::shared_ptr<FriendData> ToCard(Transaction& deed, const std::string& code) {
  if (code == FIRST_FRIEND) return FirstFriend();
  const Player& player = deed.Read<Player>(code);
  const Relation relation(deed, code);
  const ConnectedClient* const guest = deed.World.FindClient(code);
  auto card = std::make_shared<FriendData>();
  card->Code = code;
  card->Name = player.Name;
  card->IsFriend = relation.IsFriend;
  card->SetPoint(deed.Read<Purse>(code).Status(player.IsTutorial, deed.Now, deed.World.StaminaInterval()));
  card->IsAllowLand = relation.IsAllowLand;
  card->Left = HelpsLeft(deed, code, relation.CanVisit());
  card->Skinset = player.Skinset;
  card->AreaCode = LandOf(code);
  card->IsBlocking = relation.IsBlocking;
  card->IsBlocked = relation.IsBlocked;
  card->Badges = player.Badges;
  card->IsAllowOnline = IsIn(deed.Read<Preferences>(code).Chat.Online, relation.IsFriend) && !relation.IsApart();
  card->IsOnline = card->IsAllowOnline && guest;
  if (const Relationships::Help* const help = deed.Read<Relationships>().HelpedBy.Find(code)) card->Count = help->Count;
  return card;
}

/// The latest first. Players who are gone are left out.
template <class T> std::vector<std::string> Latest(Transaction& deed, const OrderedMap<T>& since) {
  std::vector<std::string> codes;
  for (auto& [code, moment] : since) {
    if (deed.Has<Player>(code)) codes.insert(codes.begin(), code);
  }
  return codes;
}

FriendListData ToList(Transaction& deed, const std::vector<std::string>& codes, int32_t page, int32_t size) {
  FriendListData reply;
  const Relationships& circle = deed.Read<Relationships>();
  reply.FriendPoint = circle.Points;
  reply.Notification = std::make_shared<FriendNotificationData>();
  reply.Notification->Approved = circle.NewFriends;
  reply.Notification->Helped = circle.NewHelp;
  reply.Notification->Receive = int32_t(circle.AskedBy.size());
  Paginate(reply, DataList<FriendData>(codes.size()), page, size);
  const size_t begin = size_t(reply.Page - 1) * size_t(reply.Size);
  for (size_t i = 0; i < reply.List.size(); ++i) reply.List[i] = ToCard(deed, codes[begin + i]);
  return reply;
}

FriendRequestListData ToRequests(Transaction& deed, const Relationships::Since& since) {
  FriendRequestListData reply;
  for (const std::string& code : Latest(deed, since)) {
    const Player& player = deed.Read<Player>(code);
    auto card = std::make_shared<FriendRequestUserData>();
    card->Code = code;
    card->Name = player.Name;
    card->Message = player.Description;
    card->Skinset = player.Skinset;
    card->AreaCode = LandOf(code);
    card->Badges = player.Badges;
    reply.List.push_back(std::move(card));
  }
  return reply;
}

void CheckRoom(const Relationships& circle) {
  if (circle.Friends.size() >= MAX_FRIENDS) throw Refused("friend.overLimitRequest");
}

void Part(Transaction& deed, const std::string& other) {
  for (auto list : {&Relationships::Friends, &Relationships::Asked, &Relationships::AskedBy}) {
    (deed.Change<Relationships>().*list).Remove(other);
    (deed.Change<Relationships>(other).*list).Remove(deed.Code);
  }
}

}  // namespace

COMMANDS(Friends) {
  game.Add([](Transaction& deed, const FriendListCommand& asked) {
    std::vector<std::string> friends = Latest(deed, deed.Read<Relationships>().Friends);
    friends.emplace_back(FIRST_FRIEND);
    FriendListData reply = ToList(deed, friends, asked.Page, asked.Size);
    if (deed.Read<Relationships>().NewFriends > 0) deed.Change<Relationships>().NewFriends = 0;
    return reply;
  });
  game.Add([](Transaction& deed, const FavoriteListCommand& asked) {
    return ToList(deed, Latest(deed, deed.Read<Relationships>().Favorites), asked.Page, asked.Size);
  });
  game.Add([&](Transaction& deed, const RecommendListCommand&) {
    constexpr size_t MAX = 21;
    const Relationships& circle = deed.Read<Relationships>();
    std::vector<std::string> codes;
    for (const std::string& code : game.Saved.Keys<Player>()) {
      if (codes.size() == MAX) break;
      const bool isKnown =
          code == deed.Code || circle.Friends.Has(code) || circle.Asked.Has(code) || circle.AskedBy.Has(code);
      if (isKnown || !deed.Read<Preferences>(code).Garden.Recommend) continue;
      const BotRow* const neighbour = Tables::Find(Tables::Get().Players, code);
      const Relation relation(deed, code);
      const bool isOpen = relation.CanVisit() && relation.IsAllowRequest && !(neighbour && neighbour->Full);
      if (isOpen) codes.push_back(code);
    }
    return ToList(deed, codes, 1, 0);
  });

  game.Add([&](Transaction& deed, const FriendSearchCommand& asked) {
    constexpr int32_t SIZE = 100;  // clients ask for the first page only
    const std::string word = asked.Query.value_or("");
    std::vector<std::string> found;
    for (const std::string& code : game.Saved.Keys<Player>()) {
      const auto player = word.empty() ? std::nullopt : game.Saved.Find<Player>(code);
      if (player && (player->Name.find(word) != word.npos || player->ZovivuriId == word)) {
        found.push_back(code);
      }
    }
    FriendListData pages = ToList(deed, found, asked.Page, SIZE);
    FriendSearchData reply;
    reply.List = std::move(pages.List);
    reply.IsMoreData = pages.Page < pages.Maxpage;
    return reply;
  });

  game.Add([](Transaction& deed, const HelpListCommand& asked) {
    const Relationships& circle = deed.Read<Relationships>();
    HelpListData reply;
    reply.FriendPoint = circle.Points;
    DataList<HelpListUserData> cards;
    for (const std::string& code : Latest(deed, circle.HelpedBy)) {
      const Player& player = deed.Read<Player>(code);
      const Relation relation(deed, code);
      const Relationships::Help& help = *circle.HelpedBy.Find(code);
      auto card = std::make_shared<HelpListUserData>();
      card->Code = code;
      card->Name = player.Name;
      card->IsFavorite = relation.IsFavorite;
      card->IsFriend = relation.IsFriend;
      card->IsAllowLand = relation.IsAllowLand;
      card->Left = HelpsLeft(deed, code, relation.CanVisit());
      card->IsBlocking = relation.IsBlocking;
      card->IsBlocked = relation.IsBlocked;
      card->Count = help.Count;
      card->Time = double(help.Time);
      card->Skinset = player.Skinset;
      card->Badges = player.Badges;
      cards.push_back(std::move(card));
    }
    std::ranges::stable_sort(cards, std::greater(), [](auto& card) { return card->Time; });
    Paginate(reply, std::move(cards), asked.Page, asked.Size);
    if (circle.NewHelp > 0) deed.Change<Relationships>().NewHelp = 0;
    return reply;
  });

  // ---- requests

  game.Add([](Transaction& deed, const FriendReceiveListCommand&) {
    return ToRequests(deed, deed.Read<Relationships>().AskedBy);
  });
  game.Add([](Transaction& deed, const FriendRequestListCommand&) {
    return ToRequests(deed, deed.Read<Relationships>().Asked);
  });

  game.Add([](Transaction& deed, const FriendRequestCommand& asked) {
    const std::string other = Other(deed, asked.Code);
    const Relation relation(deed, other);
    if (relation.IsFriend) throw Refused("friend.alreadyFriend");
    if (relation.IsAsked) throw Refused("friend.alreadyRequest");
    if (relation.IsAsking) throw Refused("friend.alreadyReceive");
    if (!relation.IsAllowRequest || relation.IsApart()) throw Refused("friend.notAllow");
    Relationships& mine = deed.Change<Relationships>();
    CheckRoom(mine);
    if (mine.Asked.size() >= MAX_REQUESTS) throw Refused("friend.overLimit");
    mine.Asked[other] = deed.Now;
    deed.Change<Relationships>(other).AskedBy[deed.Code] = deed.Now;
  });
  game.Add([](Transaction& deed, const FriendRequestCancelCommand& asked) {
    const std::string other = Other(deed, asked.Code);
    if (!deed.Change<Relationships>().Asked.Remove(other)) throw Refused("friend.notRequest");
    deed.Change<Relationships>(other).AskedBy.Remove(deed.Code);
  });
  game.Add([](Transaction& deed, const FriendReceiveCancelCommand& asked) {
    const std::string other = Other(deed, asked.Code);
    if (!deed.Change<Relationships>().AskedBy.Remove(other)) throw Refused("friend.notReceive");
    deed.Change<Relationships>(other).Asked.Remove(deed.Code);
  });
  game.Add([](Transaction& deed, const FriendApproveCommand& asked) {
    const std::string other = Other(deed, asked.Code);
    Relationships &mine = deed.Change<Relationships>(), &theirs = deed.Change<Relationships>(other);
    if (!mine.AskedBy.Has(other)) throw Refused("friend.notReceive");
    CheckRoom(mine);
    CheckRoom(theirs);
    Part(deed, other);
    mine.Friends[other] = theirs.Friends[deed.Code] = deed.Now;
    theirs.NewFriends += 1;
    FriendApproveData reply;
    reply.Code = other;
    return reply;
  });
  game.Add([](Transaction& deed, const FriendRemoveCommand& asked) {
    const std::string other = Other(deed, asked.Code);
    if (!deed.Read<Relationships>().Friends.Has(other)) throw Refused("friend.notFriend");
    Part(deed, other);
  });

  game.Add([](Transaction& deed, const FavoriteAddCommand& asked) {
    const std::string other = Other(deed, asked.Code);
    const Relation relation(deed, other);
    if (!relation.IsAllowFavorite || relation.IsApart()) throw Refused("favorite.notAllow");
    Relationships& mine = deed.Change<Relationships>();
    if (mine.Favorites.size() >= MAX_FAVORITES) throw Refused("favorite.maxOver");
    mine.Favorites[other] = deed.Now;
  });
  game.Add([](Transaction& deed, const FavoriteRemoveCommand& asked) {
    deed.Change<Relationships>().Favorites.Remove(Other(deed, asked.Code));
  });

  // ---- blocking

  game.Add([&](Transaction& deed, const UserBlockCommand& asked) {
    const std::string other = Other(deed, asked.Code);
    Relationships& mine = deed.Change<Relationships>();
    if (asked.Block == mine.Blocked.Has(other)) {
      throw Refused(asked.Block ? "block.alreadyBlocked" : "block.notBlocking");
    }
    if (!asked.Block) {
      mine.Blocked.Remove(other);
    } else {
      if (mine.Blocked.size() >= MAX_BLOCKED) throw Refused("block.maxOver");
      mine.Blocked[other] = deed.Now;
      Part(deed, other);
      mine.Favorites.Remove(other);
      deed.Change<Relationships>(other).Favorites.Remove(deed.Code);
      ConnectedClient* const guest = game.FindClient(other);
      if (guest && guest->Area == LandOf(deed.Code)) ShowOut(deed, *guest);
      if (deed.Me.Area == LandOf(other)) ShowOut(deed, deed.Me);
    }
    UserBlockData reply;
    reply.Block = asked.Block;
    return reply;
  });
  game.Add([](Transaction& deed, const UserBlockListCommand&) {
    UserBlockListData reply;
    for (const std::string& code : Latest(deed, deed.Read<Relationships>().Blocked)) {
      reply.Users.push_back(std::make_shared<UserBlockUserData>());
      reply.Users.back()->Code = code;
      reply.Users.back()->Name = deed.Read<Player>(code).Name;
      reply.Users.back()->ZovivuriId = deed.Read<Player>(code).ZovivuriId;
    }
    return reply;
  });
}

}  // namespace Sandbox
