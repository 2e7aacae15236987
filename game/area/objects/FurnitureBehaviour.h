#pragma once
#include "engine/motion/Skeleton.h"
#include "game/area/objects/EditHandles.h"
#include "game/area/objects/FurnitureMetadata.h"
#include "game/area/objects/PlaceChangableObject.h"
#include "game/avatar/LoadingIndicatorBehaviour.h"
#include "game/framework/RetryTimer.h"

namespace Halvo {

/// A piece of furniture. Every layer of every part is a sprite of its own, so that avatars can walk in front of and
/// behind it. Turning it rebuilds its cells and sprites.
class FurnitureBehaviour final : public IFurniture {
 public:
  /// Without a loader the furniture never has pictures. `onSetupComplete` is called each time that its pictures were
  /// loaded.
  static FurnitureBehaviour& Create(uint64_t id, std::string code, Halvo::Direction direction,
                                    const Isometric::Grid& grid, WeakRef<ContentLoader> loader = {},
                                    Callback<void()> onSetupComplete = {});
  /// Creates furniture from a loaded description, so its cells exist immediately.
  static FurnitureBehaviour& Prepare(const FurniturePrepareData& data, const Isometric::Grid& grid,
                                     WeakRef<ContentLoader> loader);
  /// Creates an invisible obstacle.
  static FurnitureBehaviour& CreateTransparent(uint64_t id, std::string code, Halvo::Direction direction,
                                               const Isometric::Grid& grid);

  CellType Kind() const override { return CellType::FurniturePart; }
  /// Returns null until the description is loaded.
  const FurnitureMetadata* Metadata() const { return _description.Meta.get(); }
  const FurnitureDescription& Description() const { return _description; }

  /// Returns false and logs an error if the description can't be loaded.
  Task<bool> LoadMetadataAndCreateParts(bool useUpdateAddByte);
  /// Returns when the pictures are shown. Logs an error if they can't be loaded, and tries again later.
  Task<> LoadAndApplyImage(bool showIndicator, bool doMotion, bool useUpdateAddByte);

  void AdjustPosition() override;
  Vec3 GetHandlePosition() const override;
  void ApplySelectEffect() override;

  // ---- Overlays
  void ShowLoading();
  void HideLoading();
  /// Shows the tool in use: "knife", "squeeze", "simmer", "whip" or "craft_hammer".
  void ShowProductionFurnitureOption(std::string_view code);
  void HideProductionFurnitureOption();
  void SetNameLabel(TextureRef picture, Vec3 position);
  void ShowNameLabel();
  void HideNameLabel();
  /// Plays the animation for a tap, if the furniture is animated.
  void SetSkelTapAnimation();

 private:
  /// One sprite. The layers point into `_description`.
  struct Part {
    SpriteRenderer* Sprite;  // component on a child node
    const Isometric::Cell* Cell;
    const FurnitureImageMetadata::PartImageMetadata *PositionLayer, *DisplayLayer;
    std::vector<WeakRef<SkeletonPiece>>
        Pieces;  // pieces of the animation, shown instead of the sprite unless the furniture is selected
  };

  void SetDescription(FurnitureDescription description);
  void CreateFurnitureParts();
  Isometric::Cell& AddCell(const FurnitureMetadata::PartProperty& part);
  void AddPart(const Isometric::Cell& cell, const FurnitureImageMetadata::PartImageMetadata& position,
               const FurnitureImageMetadata::PartImageMetadata& display);
  void Place(const Part& part);
  /// Returns whether the furniture is a floor: no picture rises above the cells that it covers.
  bool IsFloor() const;
  void OnDirectionChanged() override;
  void OnDisplayStateChanged() override;
  void ShowState(const Part& part);
  bool Flipped() const { return _description.Meta->Properties.Mirrored && _direction != Halvo::Direction::FrontLeft; }

  void OnShown(bool doMotion);
  /// Returns false if no picture can be loaded.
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
  AtlasRef _atlas;      // atlas with the pictures, if the host has them as a bundle,
  TextureRef _picture;  // or else one texture with all pictures
  Callback<void()> _onSetupComplete;
  RetryTimer _nextTry;
  WeakRef<Skeleton> _skeleton;
  WeakRef<SpriteRenderer> _nameLabel;
  WeakRef<LoadingIndicatorBehaviour> _loading;
  WeakRef<ProductionFurnitureOptionBehaviour> _option;
};

}  // namespace Halvo
