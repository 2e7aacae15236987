#pragma once
#include "game/area/model/AreaTypes.h"
#include "game/area/objects/MovingBehaviour.h"
#include "game/avatar/IAvatarView.h"

namespace Halvo {

struct AvatarData;

/// Places a character on the grid of an area: player, NPC or farm animal. It is a component beside the character's own
/// view (IAvatarView) and handles cell, draw order and walking speed.
class AreaAvatarView final : public Component {
 public:
  enum class Kind { Player, Npc, SkelNpc, FarmAnimal };
  static Kind KindOf(std::string_view code);
  /// Returns the key by which the area knows the character: its code, followed by its skin if it has one.
  static std::string KeyOf(const AvatarData& data);

  /// Creates the character that `data.Code` asks for below `layer` and loads it. Throws if loading fails; nothing is
  /// left in the scene then.
  static Task<WeakRef<AreaAvatarView>> Create(Node& layer, std::shared_ptr<AvatarData> data,
                                              const Isometric::Grid& grid, bool isUpdate, bool isSave,
                                              bool useUpdateAddByte);

  const std::string& Code() const { return _code; }
  IAvatarView& Avatar() const { return *_avatar; }
  MovingBehaviour& Moving() const { return *_moving; }
  const Isometric::Grid& Grid() const { return *_grid; }
  bool IsPlayer() const { return KindOf(_code) == Kind::Player; }
  bool IsSkelNpc() const { return KindOf(_code) == Kind::SkelNpc; }
  bool IsFarmAnimal() const { return KindOf(_code) == Kind::FarmAnimal; }
  /// Returns whether the character was drawn in the quality that the player has chosen now.
  bool IsInCurrentQuality() const;

  /// Cell on which the character stands, or which it last reached while walking.
  Vec3 Coord() const { return _coord; }
  void SetCoord(Vec3 coord);
  Halvo::Direction Direction() const;
  void ChangeDirection(Halvo::Direction direction);
  /// Turns the character and restarts its walking animation if the direction has changed.
  void WalkToward(Halvo::Direction direction);
  void HideBalloon() { _avatar->HideAreaAvatarBalloon(); }
  void StopMove(bool isExecuteComplete) { _moving->Stop(isExecuteComplete); }

  float GetSpeedRatio() const;
  static float GetAnimalSpeed(std::string_view animalCode);

 private:
  Task<> Dress(std::shared_ptr<AvatarData> data, bool isUpdate, bool isSave, bool useUpdateAddByte);

  std::string _code;
  WeakRef<IAvatarView> _avatar;
  WeakRef<MovingBehaviour> _moving;
  const Isometric::Grid* _grid = nullptr;
  bool _isLowQuality = false;
  Vec3 _coord;
};

}  // namespace Halvo
