#include "game/area/objects/PlaceChangableObject.h"

#include "engine/motion/Motion.h"
#include "game/area/objects/AreaObjectSorting.h"
#include "game/core/names/Constant.h"
#include "game/core/services/ModeUtility.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/effects/YREffectManager.h"

namespace Halvo {

void IPlaceChangableObject::Initialize(uint64_t id, std::string code, const Isometric::Grid& grid) {
  _id = id;
  _code = std::move(code);
  _grid = &grid;
}

void IPlaceChangableObject::SetLocalCoord(Vec3 coord) {
  _localCoord = coord;
  AdjustPosition();
}

void IPlaceChangableObject::SetHeld(bool held) {
  _isHeld = held;
  AdjustPosition();
}

void IPlaceChangableObject::Sort(Visual& picture, Vec3 cell, InnerOrder innerOrder, bool isFlat) const {
  static const LayerName HELD = SortingLayerDefine::Avatar, GROUND = SortingLayerDefine::Soil,
                         STANDING = SortingLayerDefine::Object;
  constexpr float FLOORS = 2;    // highest z at which a flat object counts as part of the ground
  constexpr int STOREY = 10000;  // larger than all orders of cells, so that a mat is drawn over the paving of all cells
  const bool isGround = isFlat && !_isHeld && cell.z <= FLOORS;
  picture.SortingLayer = _isHeld ? HELD : isGround ? GROUND : STANDING;
  picture.Order = AreaObjectSorting::SortingOrder(cell, innerOrder) + (isGround ? int(cell.z) * STOREY : 0);
}

AreaObjectVolume IPlaceChangableObject::Volume() const {
  AreaObjectVolume volume;
  for (auto& cell : _cells) volume.Add(DisplayCoord(*cell), cell->Height);
  return volume;
}

void IPlaceChangableObject::SetDirection(Halvo::Direction direction) {
  if (_direction == direction) return;
  _direction = direction;
  OnDirectionChanged();
}

void IPlaceChangableObject::SetDisplayState(Halvo::DisplayState state) {
  if (_displayState == state) return;
  _displayState = state;
  OnDisplayStateChanged();
}

bool IPlaceChangableObject::IsFurnishing() {
  const SelectMode mode = ModeUtility::CurrentAreaMode;
  return mode >= SelectMode::SelectFurniture && mode <= SelectMode::EditBulkRemove;
}

void IPlaceChangableObject::PlayHop(Node& node, float size, float rise) {
  const float y = node.Position().y;
  const auto step = [&](float scale, float height, float seconds, Ease ease) -> std::vector<Tween> {
    return {Motion::Scale(node, {scale, scale}, seconds).With(ease),
            Motion::MoveLocal(node, {0, height}, seconds, Channel::Y).With(ease)};
  };
  Motion::Sequence(node, {step(size, y + rise, 0.2f, Ease::OutExpo), step(1, y, 0.24f, Ease::OutBack)});
}

void IPlaceChangableObject::PlaySparkles(Vec3 place) const {
  const int order = SceneCanvasManager::Instance().GetSortingOrder(ProjectScene::GlobalUI().ToString(), 5);
  const float scale = ViewConfiguration::EffectCanvasScale;
  YREffectManager::Instance().Play(EffectType::CommonGlitterbutton, SortingLayerDefine::BaseUI, order, Host().Parent(),
                                   Host().Position() + place, {scale, scale});
}

}  // namespace Halvo
