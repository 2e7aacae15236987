#include "game/ui/drops/DropBurst.h"

#include "engine/base/Random.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/drops/DropItemManager.h"

namespace Halvo {
namespace {

bool IsGoods(std::string_view type) {
  return type == "cloth" || type == "item" || type == "faceparts" || type == "furniture" || type == "itemset";
}

DropGroup GroupOf(std::string_view type, std::string_view code, bool isRare) {
  if (type == "stamina") return DropGroup::Stamina;
  if (type == "coin") return DropGroup::Coin;
  if (type == "garden") return DropGroup::Garden;
  if (type == "rankingPoint") return DropGroup::RankingPoint;
  if (type == "tesselCoin") return DropGroup::Gem;
  if (type == "lune") return DropGroup::Rare;
  if (type == "lunepart" || type == "skinset") return DropGroup::Item;
  if (type == "design" || type == "pcfarmanimal") return DropGroup::Furniture;
  if (!IsGoods(type)) return DropGroup::None;
  if (isRare) return DropGroup::Rare;
  if (code.starts_with("soil_") || code.starts_with("furniture_")) return DropGroup::Furniture;
  return code.starts_with("fishing_") ? DropGroup::Fishing : DropGroup::Item;
}

DropGroup GroupOf(const DropItemView& icon) { return GroupOf(icon.Data().Type, icon.Data().Code, icon.IsRare()); }

constexpr int ABUNDANCE_PLACE = 9;

/// Returns the position of a drop in the falling order, from 1 on; 0 if it isn't shown.
int PlaceOf(const DropData& drop) {
  // Positions by DropGroup. Drops from the harvest boost have position 9.
  constexpr std::array PLACES{0, 1, 2, 3, 4, 5, 6, 7, 8, 10};
  const bool isRare = !drop.Rare.empty() || drop.Code.starts_with("material_crystal");
  const DropGroup group = GroupOf(drop.Type, drop.Code, isRare);
  return PLACES[size_t(drop.Rare.empty() ? group : DropGroup::Rare)];
}

/// Positions on half-rings below the origin, filled from the left. Each ring has three rows.
class Rings {
 public:
  float Delay = 0, Longer = 0;  // seconds until the icons of this row fall, and seconds that their fall takes longer
  float Angle() const { return _angle * 0.01745329f; }
  Vec2 Place() const {
    return {_radius * std::cos(Angle()), _radius * std::sin(Angle()) - 8 * std::abs(std::sin(Angle()))};
  }

  void Next() {
    constexpr float APART = 23, STEP = 15.333333f;
    const float span = _begin - _end, length = span / 180 * 3.1415927f * _radius;
    _angle -= span / (std::ceil(length / APART) - 1);
    if (_angle >= _end - 5) return;
    Delay += 0.1f;
    if (++_row == 3) {
      _offset += STEP / 2;
      _radius = 50 + _offset;
      _row = 0;
      Longer = 0;
      _begin = 160, _end = 20;
    } else {
      if (_row == 2) _begin = 145, _end = 35;
      _radius += STEP;
      Longer += 0.04f;
    }
    _angle = _begin;
  }

 private:
  float _angle = 160, _begin = 160, _end = 20, _radius = 50, _offset = 0;
  int _row = 0;
};

}  // namespace

void DropBurst::GetDivideDispValue(int value, std::vector<ValueData>& parts) {
  parts.clear();
  for (int unit = 10000; unit > 0 && value > 0; unit /= 10) {
    if (value >= unit) parts.push_back({unit, value / unit});
    value %= unit;
  }
  std::ranges::reverse(parts);
}

/// Merges drops of the same kind into one entry each. Doesn't change the records.
void DropBurst::Collect(const Drops& drops, bool hasAbundanceRare) {
  _entries.clear();
  for (auto& drop : drops) {
    if (!drop || drop->Type == "lost") continue;
    const auto same = std::ranges::find_if(
        _entries, [&](const Entry& known) { return known.Drop->Type == drop->Type && known.Drop->Code == drop->Code; });
    if (same != _entries.end()) same->Value += drop->Value;
    else if (const int place = PlaceOf(*drop)) _entries.push_back({drop, drop->Value, place, false});
  }
  if (hasAbundanceRare) {
    for (size_t i = 0, count = _entries.size(); i < count; ++i) {
      Entry& entry = _entries[i];
      if (entry.Drop->Rare.empty() || entry.Value < 2) continue;
      entry.Value /= 2;
      _entries.push_back({entry.Drop, entry.Value, ABUNDANCE_PLACE, true});
    }
  }
  // Stable sort by falling order.
  for (size_t i = 1; i < _entries.size(); ++i) {
    for (size_t j = i; j > 0 && _entries[j].Place < _entries[j - 1].Place; --j) std::swap(_entries[j], _entries[j - 1]);
  }
}

void DropBurst::ShowDropItem(const Drops& drops, float dropX, float dropY, int waitMS, bool hasAbundanceRare) {
  Collect(drops, hasAbundanceRare);
  const Vec2 home = ViewConfiguration::ToCanvas(Vec2{dropX, dropY}) * Vec2{1, -1};
  Rings rings;
  bool hasAbundance = false;
  for (const Entry& entry : _entries) {
    if (entry.IsAbundance && !std::exchange(hasAbundance, true)) rings.Delay += 0.68f;
    GetDivideDispValue(entry.Value, _parts);
    for (const ValueData& part : _parts) {
      for (int i = 0; i < part.count; ++i, rings.Next()) {
        DropItemView* const icon = DropItemManager::Instance().GetDropItemView();
        if (!icon) return;
        icon->Host().SetParent(Canvas.Get());
        icon->Initialize({.Data = entry.Drop,
                          .Picture = _pictures.Get(*entry.Drop, _loader),
                          .DispValue = part.value,
                          .IsAbundanceRare = entry.IsAbundance,
                          .Wait = waitMS > 0 ? float(waitMS) / 1000 + 0.2f : 0,
                          .Origin = home,
                          .Landing = rings.Place(),
                          .ShowAjstTime = rings.Delay,
                          .DurationAjstTime = rings.Longer,
                          .DropAjstTime = (1 + std::cos(rings.Angle())) / 2 * 0.2f},
                         *this);
        ++_left[size_t(GroupOf(*icon))];
        _drops.push_back(icon);
      }
    }
  }
  _entries.clear();
  if (!_drops.empty()) _turn.TakeFirst();
}

// ---- flying icons

void DropBurst::OnCollectStart(const DropItemView& icon) { CollectStartHandler(GroupOf(icon)); }

void DropBurst::OnCollectComplete(DropItemView& icon) {
  const DropGroup group = GroupOf(icon);
  --_left[size_t(group)];
  const bool isBasket = group == DropGroup::Item || group == DropGroup::Rare;
  const int left = isBasket ? RemainingCount(DropGroup::Item) + RemainingCount(DropGroup::Rare) : RemainingCount(group);
  const int amount = icon.Plan().DispValue;
  std::erase_if(_drops, [&](const WeakRef<DropItemView>& drop) { return drop.Get() == &icon; });
  DropItemManager::Instance().ReturnDropItemView(icon);
  CollectHandler(group, amount, left < 1);
  if (!_drops.empty()) return;
  _turn.End();
  _pictures.Trim();
  CompleteDropAllHandler();
}

void DropBurst::CollectAllDrops() {
  for (auto& drop : _drops) {
    After(*this, Random::Fraction() * 0.2, [drop] {
      if (drop) drop->CollectAuto();
    });
  }
}

void DropBurst::OnMoveCamera(Vec2 centerPosition, Vec3 position, float orthographicSize, Vec2 limitDiff) {
  const float height = ViewConfiguration::CanvasHeight(),
              before = std::exchange(_prevOrthographicSize, orthographicSize);
  const Vec2 from = std::exchange(_prevPosition, position).Flat();
  if (before <= 0 || orthographicSize <= 0) return;
  const float zoom = before / orthographicSize;
  const Vec2 pan = from * (height / (2 * before)) - position.Flat() * (height / (2 * orthographicSize));
  // Position relative to the upper left corner.
  const Vec2 centre = ViewConfiguration::ToCanvas(centerPosition) - Vec2{0, height};
  for (auto& drop : _drops) {
    if (!drop) continue;
    const Vec2 home = drop->DefaultPosition();
    drop->UpdatePosition(zoom == 1 ? home + pan : limitDiff + centre + (home - centre) * zoom);
  }
}

REGISTER_COMPONENT(DropBurst);

}  // namespace Halvo
