#pragma once
#include "sandbox/Game.h"
#include "sandbox/Tables.h"
#include "sandbox/records/Garden.h"

namespace Sandbox {

/// Gives a player that nobody knows yet a garden, and what belongs to a beginner.
void CreateGarden(Transaction& transaction, const Player& player, std::string_view garden, int32_t level = 1);

/// The same for who has played before and has lost some of it to a damaged record. All else stays.
void ReplaceMissing(Transaction& transaction, const Player& player);

/// What the player had in the older service, and tells of it.
void ImportOldAccount(Transaction& transaction);

/// Some of them know a newcomer at once.
void IntroduceBots(Transaction& transaction);

/// Their gardens look as in the tables whenever a visitor comes, with plants in every state.
GardenSoils GenerateSoils(Transaction& transaction, const BotRow& owner);

/// How others see somebody.
void DescribeAvatar(Transaction& transaction, AvatarData& avatar, std::string_view code);
std::shared_ptr<AreaAvatarData> Portray(Transaction& transaction, const ConnectedClient& client);
/// What the avatar says, the world's own words until the player has chosen others.
std::shared_ptr<UserReactionGetData> GreetingsOf(Transaction& transaction, std::string_view player);
/// The animal that lives in the garden. Null if there is none.
std::shared_ptr<PcFarmAnimalData> AnimalOf(Transaction& transaction, std::string_view owner);

/// What the numbers of a look may be. Others must show it.
void CheckLook(const BodyData& body);

/// The player whom a client has named. Refuses nobody: records without a code are those of who asks.
std::string RequirePlayerCode(const std::optional<std::string>& code);

/// How two players stand to each other.
struct Relation {
  Relation(Transaction& transaction, std::string_view other);

  bool IsFriend, IsFavorite;
  bool IsAsked, IsAsking;      // to become a friend: the other one, and by the other one
  bool IsBlocking, IsBlocked;  // the other one, and by the other one
  bool IsAllowLand, IsAllowFavorite, IsAllowRequest;

  /// One of them blocks the other: neither reaches the other, whatever they do. All that goes from player to player
  /// asks for this.
  bool IsBlockedEitherWay() const { return IsBlocking || IsBlocked; }
  bool CanVisit() const { return IsAllowLand && !IsBlockedEitherWay(); }

  /// As profiles tell it.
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
/// The setting's own words: 0 everybody, 1 friends, 2 nobody.
bool IsInAudience(Audience audience, bool isFriend);

/// What a text of the player's may not hold.
bool HasBadWord(std::string_view text);
/// A line that others read: something to see, at most so many signs, and no bad word. Refuses with "notEntered",
/// "user.rangeInvalid" or the key for a bad word.
std::string CheckText(std::optional<std::string> text, size_t most, const char* badWord = "user.badword");
/// The same for texts of several lines.
std::string CheckLines(const std::string& text, size_t most, const char* badWord = "user.badword");

}  // namespace Sandbox
