#pragma once
#include "game/framework/YRCanvas.h"
#include "game/ui/drops/DropItemView.h"
#include "game/ui/toolkit/BalloonTurn.h"

namespace Halvo {

/// Counter that an icon adds to when it lands.
enum class DropGroup { None, Stamina, Coin, Garden, RankingPoint, Item, Furniture, Rare, Gem, Fishing };

/// Shows what the player has earned: an icon for each 1, 10, 100 and so on, in half-rings below the place where it was
/// earned. The icons keep their places in the garden when the camera moves.
class DropBurst final : public Component, public IDropListener {
 public:
  WeakRef<Node> Canvas;                                       // parent of the icons
  Callback<void()> DropStartHandler, CompleteDropAllHandler;  // an icon has fallen; the last icon has landed
  Callback<void()> OnStartManualCollectHandler, OnEndManualCollectHandler;
  // An icon begins to fly, so its counter should appear.
  Callback<void(DropGroup)> CollectStartHandler;
  // An icon has landed; `isLast` applies to items and rare items together.
  Callback<void(DropGroup, int amount, bool isLast)> CollectHandler;

  using Drops = std::vector<std::shared_ptr<DropData>>;
  /// `dropX` and `dropY`: screen position, measured right and down from the upper left corner. With `hasAbundanceRare`,
  /// half of the rare drops fall a little later, as a result of the harvest boost.
  void ShowDropItem(const Drops& drops, float dropX, float dropY, int waitMS, bool hasAbundanceRare);
  /// Makes all lying icons fly to their counters now.
  void CollectAllDrops();
  void OnMoveCamera(Vec2 centerPosition, Vec3 position, float orthographicSize, Vec2 limitDiff);
  void SetTextureLoader(WeakRef<ITextureLoader> loader) { _loader = std::move(loader); }

  struct ValueData {
    int value, count;
    bool operator==(const ValueData&) const = default;
  };
  /// Splits a value into decimal units, smallest first: 1234 becomes 4 x 1, 3 x 10, 2 x 100 and 1 x 1000.
  static void GetDivideDispValue(int value, std::vector<ValueData>& parts);

  int DropCount() const { return int(_drops.size()); }
  /// Returns how many icons of this group have yet to land.
  int RemainingCount(DropGroup group) const { return _left[size_t(group)]; }

  void OnDropStart() override { DropStartHandler(); }
  void OnCollectStart(const DropItemView& icon) override;
  void OnCollectComplete(DropItemView& icon) override;
  void OnStartManualCollect() override { OnStartManualCollectHandler(); }
  void OnEndManualCollect() override { OnEndManualCollectHandler(); }

  void Describe(auto& field) {
    Component::Describe(field);
    field("canvas", Canvas);
  }

 private:
  /// Drops of the same kind, merged into one.
  struct Entry {
    std::shared_ptr<DropData> Drop;
    int Value;
    int Place;  // position in the falling order
    bool IsAbundance;
  };
  void Collect(const Drops& drops, bool hasAbundanceRare);

  WeakRef<ITextureLoader> _loader;
  DropPictures _pictures;
  std::vector<WeakRef<DropItemView>> _drops;
  std::array<int, size_t(DropGroup::Fishing) + 1> _left{};
  std::vector<Entry> _entries;  // entries of the current burst; a member to reuse its memory
  std::vector<ValueData> _parts;
  BalloonTurn _turn;  // keeps speech balloons away while icons are visible
  Vec3 _prevPosition;
  float _prevOrthographicSize = 0;
};

}  // namespace Halvo
