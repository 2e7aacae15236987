// Gardens, and who is in them.
#include "game/protocol/commands/Area.h"

#include "sandbox/Game.h"

namespace Sandbox {
namespace {

template <class T> std::shared_ptr<T> AvatarOf(const Player& player) {
  auto avatar = std::make_shared<T>();
  avatar->Code = player.Code;
  avatar->Name = player.Name;
  avatar->ZovivuriId = player.ZovivuriId;
  avatar->Body = player.Body;
  avatar->SkinSet = player.Skinset;
  return avatar;
}

void CheckEntry(const Player& visitor, const Player& owner) {
  const bool isFree = visitor.Code == owner.Code || Audience(owner.Setting.Land) == Audience::Everyone;
  if (!isFree) throw Refused(Audience(owner.Setting.Land) == Audience::Friends ? "area.friendOnly" : "area.privateOnly");
}

}  // namespace

COMMANDS(Area) {
  game.Add([&](Guest& guest, const AreaEnterCommand& asked) {
    const Player player = game.PlayerOf(guest);
    const auto garden = game.Saved.Find<Garden>(asked.Code.value_or(""));
    const auto owner = garden ? game.Saved.Find<Player>(garden->UserCode) : std::nullopt;
    if (!owner) throw Refused("area.noArea");
    CheckEntry(player, *owner);
    guest.Area = garden->AreaId;

    AreaEnterData reply;
    reply.Time = double(Now());
    reply.Area = std::make_shared<AreaEnterAreaData>(*garden);
    reply.Point = player.Status();
    for (const Player& present : game.PlayersIn(guest.Area)) reply.Users.push_back(AvatarOf<AreaAvatarData>(present));
    reply.Server = "sandbox";
    reply.Owner = AvatarOf<AvatarData>(*owner);
    reply.Skinset = owner->Skinset;
    return reply;
  });
}

}  // namespace Sandbox
