#pragma once
#include "game/protocol/records/AreaData.h"
#include "game/ui/toolkit/InteractiveUIComponent.h"
#include "game/ui/toolkit/YRImage.h"
#include "game/ui/toolkit/YRText.h"

namespace Halvo {

/// Balloon with the selected piece and its remaining number. Dragging it out of the balloon places it in the garden.
class SelectedItemBalloon final : public InteractiveUIComponent {
 public:
  Callback<void()> OnEnterSelectedFurniture, OnPointerUpBalloon;
  Callback<void(Vec2 screen)> OnExitSelectedFurniture;
  std::string SelectedItemCode;

  void Initialize(WeakRef<ITextureLoader> loader);
  /// Shows this piece. Returns whether the balloon has shown another piece before.
  bool SetItemData(const std::shared_ptr<FurnitureData>& furniture, int usableQuantity, int enableQuantity);
  /// `usableQuantity`: remaining pieces of this kind; `enableQuantity`: pieces that the garden can still take.
  void UpdateUsableQuantity(int usableQuantity, int enableQuantity);
  void Reset() { SelectedItemCode.clear(); }

  void Describe(auto& field) {
    InteractiveUIComponent::Describe(field);
    FIELDS(field, _background, _itemThumbnail, _quantityText, _pullOutArrow);
  }

 private:
  void EnablePullOut();
  void DisablePullOut();

  WeakRef<YRImage> _background, _itemThumbnail, _pullOutArrow;
  WeakRef<YRText> _quantityText;
  WeakRef<ITextureLoader> _textureLoader;
  bool _isPickingFurniture = false;
};

}  // namespace Halvo
