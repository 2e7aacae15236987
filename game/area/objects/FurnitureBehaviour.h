#pragma once
#include "engine/motion/Skeleton.h"
#include "game/area/objects/EditHandles.h"
#include "game/area/objects/FurnitureMetadata.h"
#include "game/area/objects/PlaceChangableObject.h"
#include "game/avatar/LoadingIndicatorBehaviour.h"

namespace Halvo {

/// A piece of furniture. Each layer of each of its parts is a sprite of its own, so that avatars can walk behind and
/// before it. When it turns, its cells and sprites are made anew.
class FurnitureBehaviour final : public IFurniture {
 public:
  /// Without a loader it never has pictures. The callback comes each time that it got its pictures.
  static FurnitureBehaviour& Create(uint64_t id, std::string code, Halvo::Direction direction,
                                    const Isometric::Grid& grid, WeakRef<ContentLoader> loader = {},
                                    Callback<void()> onSetupComplete = {});
  /// Its cells are there at once.
  static FurnitureBehaviour& Prepare(const FurniturePrepareData& data, const Isometric::Grid& grid,
                                     WeakRef<ContentLoader> loader);
  /// Nobody sees it, and nobody gets past.
  static FurnitureBehaviour& CreateTransparent(uint64_t id, std::string code, Halvo::Direction direction,
                                               const Isometric::Grid& grid);

  CellType Kind() const override { return CellType::FurniturePart; }
  /// Null until it is loaded.
  const FurnitureMetadata* Metadata() const { return _description.Meta.get(); }
  const FurnitureDescription& Description() const { return _description; }

  /// False, and a line in the log, if its description can't be had.
  Task<bool> LoadMetadataAndCreateParts(bool useUpdateAddByte);
  /// Ends when they are shown or, with a line in the log, can't be had.
  Task<> LoadAndApplyImage(bool showIndicator, bool doMotion, bool useUpdateAddByte);

  void AdjustPosition() override;
  Vec3 GetHandlePosition() const override;
  void ApplySelectEffect() override;

  // ---- what is over it
  void ShowLoading();
  void HideLoading();
  /// The sign of a work: "knife", "squeeze", "simmer", "whip" or "craft_hammer".
  void ShowProductionFurnitureOption(std::string_view code);
  void HideProductionFurnitureOption();
  void SetNameLabel(TextureRef picture, Vec3 position);
  void ShowNameLabel();
  void HideNameLabel();
  /// If it has such a move.
  void SetSkelTapAnimation();

 private:
  /// One picture. Its layers belong to the description.
  struct Part {
    SpriteRenderer* Sprite;  // on a node below, which goes with the furniture
    const Isometric::Cell* Cell;
    const FurnitureImageMetadata::PartImageMetadata *PositionLayer, *DisplayLayer;
    std::vector<WeakRef<SkeletonPiece>> Pieces;  // shown instead of the sprite, except while it is chosen
  };

  void SetDescription(FurnitureDescription description);
  void CreateFurnitureParts();
  Isometric::Cell& AddCell(const FurnitureMetadata::PartProperty& part);
  void AddPart(const Isometric::Cell& cell, const FurnitureImageMetadata::PartImageMetadata& position,
               const FurnitureImageMetadata::PartImageMetadata& display);
  void Place(const Part& part);
  /// Floors do: nothing of them rises above the ground that they cover.
  bool LiesFlat() const;
  void OnDirectionChanged() override;
  void OnDisplayStateChanged() override;
  void ShowState(const Part& part);
  bool Flipped() const { return _description.Meta->Properties.Mirrored && _direction != Halvo::Direction::FrontLeft; }

  void OnShown(bool doMotion);
  /// False if it can't be had.
  Task<bool> LoadImage(bool useUpdateAddByte);
  Task<> ApplyAtlas(bool useUpdateAddByte);
  Task<> ApplyPicture(bool useUpdateAddByte);
  bool ApplyImage();
  Task<> LoadSkeleton(bool useUpdateAddByte);
  void ShowSkeleton(SkeletonRef data);
  Task<> LoadNameLabel();

  WeakRef<ContentLoader> _loader;
  FurnitureDescription _description;
  std::vector<Part> _parts;
  bool _isFlat = false;
  AtlasRef _atlas;      // its pictures, if they came from a bundle,
  TextureRef _picture;  // else all on one
  Callback<void()> _onSetupComplete;
  WeakRef<Skeleton> _skeleton;
  WeakRef<SpriteRenderer> _nameLabel;
  WeakRef<LoadingIndicatorBehaviour> _loading;
  WeakRef<ProductionFurnitureOptionBehaviour> _option;
};

}  // namespace Halvo
