#pragma once
#include "sandbox/Game.h"
#include "sandbox/Tables.h"
#include "sandbox/records/Garden.h"

namespace Sandbox {

/// Creates the garden and the first belongings of a new player.
void CreateGarden(Transaction& transaction, const Player& player, std::string_view garden, int32_t level = 1);

/// Recreates those records of a player that were damaged. All others stay.
void ReplaceMissing(Transaction& transaction, const Player& player);

/// Gives the player what they owned in the older service, and notifies the client.
void ImportOldAccount(Transaction& transaction);

/// Lets some bots make contact with a new player.
void IntroduceBots(Transaction& transaction);

/// Returns the soils of a bot's garden as its table describes them, with plants in every state. They are made anew for
/// each visitor.
GardenSoils GenerateSoils(Transaction& transaction, const BotRow& owner);

/// Fills in a player's name, look and title as others see them.
void DescribeAvatar(Transaction& transaction, AvatarData& avatar, std::string_view code);
std::shared_ptr<AreaAvatarData> Portray(Transaction& transaction, const ConnectedClient& client);
/// Returns the phrases of a player's avatar, or the default ones.
std::shared_ptr<UserReactionGetData> GreetingsOf(Transaction& transaction, std::string_view player);
/// Returns the animal in a player's garden, or null.
std::shared_ptr<PcFarmAnimalData> AnimalOf(Transaction& transaction, std::string_view owner);

/// Refuses looks with unknown parts or colours, since other clients couldn't draw them.
void CheckLook(const BodyData& body);

/// Returns the player code that the client sent. Refuses the command without one, since an empty code would mean the
/// sender's own records.
std::string RequirePlayerCode(const std::optional<std::string>& code);

/// Relation between the player who sent the command and another one.
struct Relation {
  Relation(Transaction& transaction, std::string_view other);

  bool IsFriend, IsFavorite;
  bool IsAsked, IsAsking;      // open friend requests: from this player, and from the other one
  bool IsBlocking, IsBlocked;  // this player blocks the other one, and the reverse
  bool IsAllowLand, IsAllowFavorite, IsAllowRequest;

  /// Returns whether one of the two blocks the other. Then nothing that one does reaches the other; everything that
  /// goes from player to player checks this.
  bool IsBlockedEitherWay() const { return IsBlocking || IsBlocked; }
  bool CanVisit() const { return IsAllowLand && !IsBlockedEitherWay(); }

  /// Fills in the fields of a profile.
  void Tell(auto& profile) const {
    profile.IsFriend = IsFriend;
    profile.IsFavorite = IsFavorite;
    profile.IsFriendRequest = IsAsked;
    profile.IsFriendReceive = IsAsking;
    profile.IsBlocking = IsBlocking;
    profile.IsBlocked = IsBlocked;
    profile.IsAllowLand = IsAllowLand;
    profile.IsAllowFavorite = IsAllowFavorite;
    profile.IsAllowFriendRequest = IsAllowRequest;
  }
};
/// Returns whether a player belongs to an audience: 0 everybody, 1 friends, 2 nobody.
bool IsInAudience(Audience audience, bool isFriend);

/// Makes the client of a player who is online check its menus' badges again.
void PushBadgeCheck(Transaction& transaction, std::string_view player);

/// Returns whether a text has words that are not allowed.
bool HasBadWord(std::string_view text);
/// Returns a single-line text that others will read. Refuses empty texts with "notEntered", longer ones than `most`
/// characters with "user.rangeInvalid", and bad words with `badWord`.
std::string CheckText(std::optional<std::string> text, size_t most, const char* badWord = "user.badword");
/// Like CheckText(), but for texts of several lines.
std::string CheckLines(const std::string& text, size_t most, const char* badWord = "user.badword");

}  // namespace Sandbox
