#pragma once
#include "game/framework/YRCanvas.h"
#include "game/ui/drops/DropItemView.h"
#include "game/ui/toolkit/BalloonTurn.h"

namespace Halvo {

/// What an icon adds to when it lands.
enum class DropGroup { None, Stamina, Coin, Garden, RankingPoint, Item, Furniture, Rare, Gem, Fishing };

/// Shows what an answer of the server has brought: an icon for each 1, 10, 100 and so on, in half-rings below the place
/// where it was earned. The icons stay with the garden while the camera moves.
class DropBurst final : public Component, public IDropListener {
 public:
  WeakRef<Node> Canvas;                                       // what they lie on
  Callback<void()> DropStartHandler, CompleteDropAllHandler;  // one has fallen; the last one has landed
  Callback<void()> OnStartManualCollectHandler, OnEndManualCollectHandler;
  Callback<void(DropGroup)> CollectStartHandler;                      // its counter should be seen
  Callback<void(DropGroup, int amount, bool isLast)> CollectHandler;  // items and rare items share their last one

  using Drops = std::vector<std::shared_ptr<DropData>>;
  /// The place is one of the screen, to the right and down from its upper left corner. With the harvest boost, half of
  /// what is rare comes a little later.
  void ShowDropItem(const Drops& drops, float dropX, float dropY, int waitMS, bool hasAbundanceRare);
  /// All that lie there fly now.
  void CollectAllDrops();
  void OnMoveCamera(Vec2 centerPosition, Vec3 position, float orthographicSize, Vec2 limitDiff);
  void SetTextureLoader(WeakRef<ITextureLoader> loader) { _loader = std::move(loader); }

  struct ValueData {
    int value, count;
    bool operator==(const ValueData&) const = default;
  };
  /// The smallest first: 1234 is 4 x 1, 3 x 10, 2 x 100, 1 x 1000.
  static void GetDivideDispValue(int value, std::vector<ValueData>& parts);

  int DropCount() const { return int(_drops.size()); }
  /// How many of a group are still to land.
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
  /// Something earned, merged with others of its kind.
  struct Entry {
    std::shared_ptr<DropData> Drop;
    int Value;
    int Place;  // in the order of the kinds
    bool IsAbundance;
  };
  void Collect(const Drops& drops, bool hasAbundanceRare);

  WeakRef<ITextureLoader> _loader;
  DropPictures _pictures;
  std::vector<WeakRef<DropItemView>> _drops;
  std::array<int, size_t(DropGroup::Fishing) + 1> _left{};
  std::vector<Entry> _entries;  // of the present burst; they keep their memory
  std::vector<ValueData> _parts;
  BalloonTurn _turn;  // they would lie over balloons
  Vec3 _prevPosition;
  float _prevOrthographicSize = 0;
};

}  // namespace Halvo
