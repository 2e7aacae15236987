#include "game/area/objects/FurnitureBehaviour.h"

#include "engine/motion/Motion.h"
#include "engine/ui/HitShape.h"
#include "game/area/model/AreaUtility.h"
#include "game/area/model/FrameBudget.h"
#include "game/area/objects/AreaObjectManager.h"
#include "game/area/objects/AreaObjectSorting.h"
#include "game/area/objects/SpriteEffects.h"
#include "game/content/ContentLoader.h"
#include "game/core/names/Constant.h"
#include "game/core/services/LocalPreferences.h"

namespace Halvo {

using Facing = Halvo::Direction;

// ---- Creation

FurnitureBehaviour& FurnitureBehaviour::Create(uint64_t id, std::string code, Facing direction,
                                               const Isometric::Grid& grid, WeakRef<ContentLoader> loader,
                                               Callback<void()> onSetupComplete) {
  auto& furniture = Node::Create(code).Add<FurnitureBehaviour>();
  furniture.Initialize(id, std::move(code), grid);
  furniture._direction = direction;
  furniture._loader = std::move(loader);
  furniture._onSetupComplete = std::move(onSetupComplete);
  return furniture;
}

FurnitureBehaviour& FurnitureBehaviour::Prepare(const FurniturePrepareData& data, const Isometric::Grid& grid,
                                                WeakRef<ContentLoader> loader) {
  auto& furniture = Create(data.Id, data.Code, data.Direction, grid, std::move(loader));
  furniture.SetDescription(data.Description);
  return furniture;
}

FurnitureBehaviour& FurnitureBehaviour::CreateTransparent(uint64_t id, std::string code, Facing direction,
                                                          const Isometric::Grid& grid) {
  auto& furniture = Create(id, std::move(code), direction, grid);
  furniture.SetDescription(FurnitureDescription::Transparent());
  return furniture;
}

Task<bool> FurnitureBehaviour::LoadMetadataAndCreateParts(bool) {
  try {
    if (!_loader) throw std::runtime_error("there is nobody who loads");
    SetDescription(co_await FurnitureDescription::Load(*_loader, Code()));
  } catch (const std::exception& e) {
    Log::Error(Code(), " : ", e.what());
    co_return false;
  }
  co_return true;
}

void FurnitureBehaviour::SetDescription(FurnitureDescription description) {
  _description = std::move(description);
  Directions = _description.Meta->Properties.Directions;
  CreateFurnitureParts();
}

// ---- Cells and sprites

void FurnitureBehaviour::CreateFurnitureParts() {
  for (const Part& part : _parts) part.Sprite->Host().Destroy();
  if (_skeleton) _skeleton->Host().Destroy();
  _parts.clear();
  _cells.clear();
  const auto& cells = _description.Meta->Properties.Parts;
  const auto& pictures = _description.ImageMeta->ImageMetadata;
  for (size_t i = 0; i < cells.size(); ++i) {
    // In mirrored furniture, the cell two places further on has this cell's picture.
    const size_t from = Flipped() ? (i + 2) % cells.size() : i;
    const Isometric::Cell& cell = AddCell(cells[from]);
    if (from >= pictures[size_t(_direction)].size()) continue;
    const auto& layers = pictures[size_t(_direction)][from];
    const auto& shown = Flipped() ? pictures[size_t(Facing::FrontLeft)].at(i) : layers;
    for (size_t k = 0; k < layers.size(); ++k) AddPart(cell, layers[k], k < shown.size() ? shown[k] : layers[k]);
  }
  _isFlat = IsFloor();
  AdjustPosition();
  if (Code().starts_with("furniture_admin_gachastand") && !_nameLabel) Start(*this, LoadNameLabel());
}

Isometric::Cell& FurnitureBehaviour::AddCell(const FurnitureMetadata::PartProperty& part) {
  const auto turned = [&](std::optional<Facing> facing) {
    return facing ? std::optional(Isometric::Turn(*facing, _direction)) : std::nullopt;
  };
  const auto cell = std::make_shared<Isometric::Cell>(
      Isometric::Cell{.Coord = Isometric::Grid::Rotate(part.Coord.ToVector3(), _direction),
                      .Height = float(part.Height),
                      .Walkable = part.Walkable,
                      .Wall = AreaUtility::RotateWall(part.Wall, _direction),
                      .Sittable = part.Sittable,
                      .SitDirection = turned(part.SitDirection),
                      .Attachable = part.Attachable,
                      .AttachDirection = turned(part.StandDirection)});
  _cells.push_back(cell);
  return *cell;
}

void FurnitureBehaviour::AddPart(const Isometric::Cell& cell, const FurnitureImageMetadata::PartImageMetadata& position,
                                 const FurnitureImageMetadata::PartImageMetadata& display) {
  auto& sprite = Node::Create(position.Key, &Host()).Add<SpriteRenderer>();
  sprite.Material = SpriteEffects::AreaMaterial();
  sprite.FlipX = Flipped();
  _parts.push_back({&sprite, &cell, &position, &display, {}});
  ShowState(_parts.back());
}

bool FurnitureBehaviour::IsFloor() const {
  // Height of a floor, and how far its picture may rise above the ground, including transparent edges.
  constexpr float THICK = 1, EDGE = 6;
  if (std::ranges::any_of(_cells, [](auto& cell) { return cell->Height > THICK; })) return false;
  float ground = -INFINITY, top = -INFINITY;
  const auto middle = [&](const Isometric::Cell& cell) { return Grid().CoordToPosition(cell.Coord).y; };
  for (auto& cell : _cells) ground = std::max(ground, middle(*cell) + Grid().HalfCellSize().y);
  for (const Part& part : _parts) top = std::max(top, middle(*part.Cell) - part.PositionLayer->Y);
  return top <= ground + EDGE;
}

void FurnitureBehaviour::AdjustPosition() {
  Motion::Cancel(Host());
  Host().SetScale({1, 1});
  Host().SetPosition(Grid().CoordToPositionOfTopVertex(LocalCoord()));
  for (const Part& part : _parts) Place(part);
}

void FurnitureBehaviour::Place(const Part& part) {
  const auto& layer = *part.PositionLayer;
  const Vec3 middle = Grid().CoordToPosition(part.Cell->Coord), cell = DisplayCoord(*part.Cell);
  // Lower left corner of the picture, or lower right corner if it is flipped.
  Vec2 corner{part.Sprite->FlipX ? -part.DisplayLayer->X : layer.X, -(layer.Height + layer.Y)};
  if (const SpriteRef& image = part.Sprite->Image) {
    const Vec2 pivot = image->Pivot * image->Size();
    corner += {part.Sprite->FlipX ? -pivot.x : pivot.x, pivot.y};
  }
  const float depth = AreaObjectSorting::CalcPositionZ(cell.z);
  part.Sprite->Host().SetPosition({middle.Flat() + corner, depth});
  Sort(*part.Sprite, cell, layer.Order, _isFlat && layer.Order == InnerOrder::Back);
  for (auto& piece : part.Pieces) {
    piece->SortingLayer = part.Sprite->SortingLayer;
    piece->Order = part.Sprite->Order;
    piece->Host().SetPosition({0, 0, depth});
  }
}

void FurnitureBehaviour::OnDirectionChanged() {
  if (!_description.Meta) return;
  CreateFurnitureParts();
  if (ApplyImage()) Start(*this, LoadSkeleton(false));
  else Start(*this, LoadAndApplyImage(true, false, false));
}

void FurnitureBehaviour::OnDisplayStateChanged() {
  for (const Part& part : _parts) ShowState(part);
}

void FurnitureBehaviour::ShowState(const Part& part) {
  const bool isChosen =
      DisplayState() == Halvo::DisplayState::Selected || DisplayState() == Halvo::DisplayState::CanNotPut;
  SpriteEffects::ApplyEffect(*part.Sprite, isChosen ? ShaderType::SoftLightWhite : ShaderType::Normal);
  if (part.Pieces.empty()) return;
  const bool showsSprite = isChosen && part.Sprite->Image;  // without a picture the animation continues
  part.Sprite->SetEnabled(showsSprite);
  for (auto& piece : part.Pieces) piece->SetEnabled(!showsSprite);
}

Vec3 FurnitureBehaviour::GetHandlePosition() const {
  Vec2 front;
  for (auto& cell : _cells) front = {std::max(front.x, cell->Coord.x), std::max(front.y, cell->Coord.y)};
  const Vec2 size = AreaConstant::IsometricGridSize;
  return {size.x * (front.x - front.y + 1), -size.y * (front.x + front.y + 2)};
}

void FurnitureBehaviour::ApplySelectEffect() {
  for (const Part& part : _parts) Motion::Cancel(part.Sprite->Host());
  AdjustPosition();
  for (const Part& part : _parts) {
    PlayHop(part.Sprite->Host(), 1, 7);
    PlaySparkles(Grid().CoordToPositionOfTopVertex(part.Cell->Coord));
  }
  PlayHop(Host(), 1.2f, 0);
}

// ---- Pictures

Task<> FurnitureBehaviour::LoadAndApplyImage(bool showIndicator, bool doMotion, bool useUpdateAddByte) {
  if (!_loader) co_return;
  _nextTry.Cancel();
  const AsyncResult<bool> shown;  // outlives this task, which the caller may cancel
  Start(*this, [=, this]() -> Task<> { shown(co_await LoadImage(useUpdateAddByte)); });
  if (showIndicator && !shown.Ready()) ShowLoading();
  const bool isLoaded = co_await shown;
  if (isLoaded) OnShown(doMotion);
  co_await LoadSkeleton(useUpdateAddByte);
  // The animation alone is enough to show the furniture.
  if (!isLoaded && _skeleton) OnShown(doMotion);
  if (isLoaded || _skeleton) co_return _nextTry.Reset();
  _nextTry.Schedule(*this, [this] { Start(*this, LoadAndApplyImage(false, false, false)); });
}

void FurnitureBehaviour::OnShown(bool doMotion) {
  HideLoading();
  HideProductionFurnitureOption();
  if (doMotion) ApplySelectEffect();
  _onSetupComplete();
}

Task<bool> FurnitureBehaviour::LoadImage(bool useUpdateAddByte) {
  const bool prefersPicture = LocalDebugPreferences::PngFurnitureMode.Get();
  for (const bool isPicture : {prefersPicture, !prefersPicture}) {
    Task<> attempt = isPicture ? ApplyPicture(useUpdateAddByte) : ApplyAtlas(useUpdateAddByte);
    const auto result = co_await Try(std::move(attempt));
    if (result) co_return true;
    try {
      std::rethrow_exception(result.Error);
    } catch (const std::exception& e) {
      const std::string why = std::string(isPicture ? "家具Pngが見つかりません:" : "家具Atlasが見つかりません:") +
                              Code() + " : " + e.what();
      // Many pieces have only a picture or only an atlas, so only the second failure is an error.
      if (isPicture == prefersPicture) Log::Info(why);
      else Log::Error(why);
    }
  }
  co_return false;
}

Task<> FurnitureBehaviour::ApplyAtlas(bool useUpdateAddByte) {
  const auto grade = LocalPreferences::LowImageQuality.Get() ? GradeIndetifier::Normal : GradeIndetifier::High;
  const AtlasRef atlas = co_await _loader->LoadFurnitureAtlas(Code(), grade, useUpdateAddByte);
  if (atlas) {
    for (const auto& sprite : atlas->All()) co_await FrameBudget::WaitForUpload(sprite->Source);
  }
  _atlas = atlas;
  if (!ApplyImage()) throw std::runtime_error("its bundle lacks a picture");
}

Task<> FurnitureBehaviour::ApplyPicture(bool useUpdateAddByte) {
  _atlas = nullptr;
  _picture = co_await _loader->LoadFurnitureImage(Code(), useUpdateAddByte);
  ApplyImage();
}

/// Returns false if a picture is missing.
bool FurnitureBehaviour::ApplyImage() {
  if (!_atlas && !_picture) return false;
  const bool isTouched = Code().starts_with("furniture_bbs_") || (Metadata() && Metadata()->Properties.IsProduction());
  for (const Part& part : _parts) {
    part.Sprite->Image = _atlas ? _atlas->Get(part.PositionLayer->Key)
                                : AreaObjectManager::CreatePartSprite(_picture, *part.DisplayLayer);
    if (!part.Sprite->Image) return false;
    Place(part);
    Node& node = part.Sprite->Host();
    if (!isTouched) continue;
    HitShape* const shape = node.Get<HitShape>();
    (shape ? *shape : node.Add<HitShape>()).Outline(*part.Sprite);
  }
  return true;
}

// ---- Animation

Task<> FurnitureBehaviour::LoadSkeleton(bool useUpdateAddByte) {
  if (!_loader) co_return;
  try {
    const auto moving = co_await _loader->LoadAnimationFurnitureList();
    if (std::ranges::find(moving, Code()) == moving.end()) co_return;
    const Facing direction = _direction;
    const SkeletonRef data = co_await _loader->LoadFurnitureSkel(Code(), direction, useUpdateAddByte);
    if (data && direction == _direction) ShowSkeleton(data);
  } catch (const std::exception& e) {
    Log::Error(Code(), " stands still : ", e.what());
  }
}

/// Attaches each slot of the skeleton to the sprite with the same part and layer: "p0_f_lamp" and "p0_f" belong to
/// "mc1.p0.front".
void FurnitureBehaviour::ShowSkeleton(SkeletonRef data) {
  if (_skeleton) _skeleton->Host().Destroy();
  Node& node = Node::Create("animation", &Host());
  node.SetPosition({0, -Grid().HalfCellSize().y});
  node.SetScale({100, 100});
  _skeleton = node.Add<Skeleton>();
  _skeleton->Show(std::move(data));
  for (Part& part : _parts) part.Pieces.clear();
  for (auto& piece : _skeleton->SplitIntoPieces()) {
    const auto owner = std::ranges::find_if(_parts, [&](const Part& part) {
      const std::string& key = part.PositionLayer->Key;
      const size_t dot = key.find('.'), end = key.rfind('.');
      return (piece->Slot + "_").starts_with(key.substr(dot + 1, end - dot - 1) + "_" + key[end + 1] + "_");
    });
    if (owner != _parts.end()) owner->Pieces.push_back(piece);
    else Log::Error("Skel家具に使用できないパーツが含まれています: ", Code(), "の", piece->Slot);
  }
  for (const Part& part : _parts) {
    Place(part);
    ShowState(part);
  }
  _skeleton->Play(0, "animation", true);
}

void FurnitureBehaviour::SetSkelTapAnimation() {
  if (!_skeleton) return;
  _skeleton->Play(0, "tap", false);
  _skeleton->Queue(0, "animation", true, 0);
}

// ---- Overlays

void FurnitureBehaviour::ShowLoading() {
  if (!_loading) {
    _loading = LoadingIndicatorBehaviour::Create();
    _loading->Host().SetParent(&Host());
    std::vector<Vec3> places;
    for (auto& cell : _cells) places.push_back(Grid().CoordToPosition(cell->Coord));
    _loading->Host().SetPosition(AreaUtility::GetCenterOfBounding(places, true) + Vec3(0, 80));
  }
  _loading->StartLoading();
}

void FurnitureBehaviour::HideLoading() {
  if (_loading) _loading->Host().Destroy();
}

void FurnitureBehaviour::ShowProductionFurnitureOption(std::string_view code) {
  if (!_option) _option = ProductionFurnitureOptionBehaviour::Create(Host());
  int order = AreaObjectSorting::SortingOrder(LocalCoord(), InnerOrder::Front);
  for (const Part& part : _parts) order = std::max(order, part.Sprite->Order);
  _option->ShowOption(code, order, IsFront(_direction),
                      _direction == Facing::FrontRight || _direction == Facing::BackLeft);
}

void FurnitureBehaviour::HideProductionFurnitureOption() {
  if (_option) _option->Host().Destroy();
}

Task<> FurnitureBehaviour::LoadNameLabel() {
  if (!_loader) co_return;
  const TextureRef picture = co_await _loader->LoadNpcNameLabel(Code());
  SetNameLabel(picture, {0, 256});
  ShowNameLabel();
}

void FurnitureBehaviour::SetNameLabel(TextureRef picture, Vec3 position) {
  if (!_nameLabel) {
    Node& node = Node::Create("Label", &Host());
    node.SetPosition(position);
    _nameLabel = node.Add<SpriteRenderer>();
  }
  _nameLabel->Image = Sprite::FromTexture(std::move(picture), {0.5f, 0.5f}, 1);
}

void FurnitureBehaviour::ShowNameLabel() {
  if (_nameLabel) _nameLabel->Host().SetActive(true);
}
void FurnitureBehaviour::HideNameLabel() {
  if (_nameLabel) _nameLabel->Host().SetActive(false);
}

}  // namespace Halvo
