#pragma once
#include "game/area/model/AreaTypes.h"
#include "game/area/objects/MovingBehaviour.h"
#include "game/avatar/IAvatarView.h"

namespace Halvo {

struct AvatarData;

/// A character that stands on the grid of an area: a player, somebody of the town, or an animal. It lies beside the
/// view of the character and gives it its place, its order among all things there, and its way of walking.
class AreaAvatarView final : public Component {
 public:
  enum class Kind { Player, Npc, SkelNpc, FarmAnimal };
  static Kind KindOf(std::string_view code);
  /// Under this it is known in the area: its code, with its skin if it has one.
  static std::string KeyOf(const AvatarData& data);

  /// Makes the character of that kind under a node and loads it. If that fails nothing is left, and it throws.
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

  /// The cell where it stands, or from which it walks.
  Vec3 Coord() const { return _coord; }
  void SetCoord(Vec3 coord);
  Halvo::Direction Direction() const;
  void ChangeDirection(Halvo::Direction direction);
  /// Turns, and goes on walking.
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
  Vec3 _coord;
};

}  // namespace Halvo
