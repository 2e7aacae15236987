#include "game/features/garden/SelectedItemBalloon.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/features/garden/FurnitureCategories.h"
#include "game/ui/toolkit/Pictures.h"

namespace Halvo {

void SelectedItemBalloon::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  OnDownHandler = [this] {
    _isPickingFurniture = true;
    OnEnterSelectedFurniture();
  };
  OnUpHandler = [this] {
    _isPickingFurniture = false;
    OnPointerUpBalloon();
  };
  OnExitHandler = [this](const Pointer& pointer) {
    if (_isPickingFurniture) OnExitSelectedFurniture(pointer.Position);
  };
}

bool SelectedItemBalloon::SetItemData(const std::shared_ptr<FurnitureData>& furniture, int usableQuantity,
                                      int enableQuantity) {
  const bool isNew = std::exchange(SelectedItemCode, furniture->Code) != furniture->Code;
  Pictures::ShowItem(*_itemThumbnail, *furniture, _textureLoader);
  UpdateUsableQuantity(usableQuantity, enableQuantity);
  return isNew;
}

void SelectedItemBalloon::UpdateUsableQuantity(int usableQuantity, int enableQuantity) {
  _quantityText->SetText("×" + std::to_string(usableQuantity));
  Motion::Cancel(_pullOutArrow->Host(), Channel::Scale);
  _pullOutArrow->Host().SetScale({1, 1});
  const bool isLeft = usableQuantity > 0 && enableQuantity > 0;
  isLeft && !FurnitureCategories::IsPortal(SelectedItemCode) ? EnablePullOut() : DisablePullOut();
}

void SelectedItemBalloon::EnablePullOut() {
  _background->SetColor(0xFFFFFF, 0.8f);
  _quantityText->SetYRColor(YRColor::Brown6D5738).SetOutline(0xFFFFFF, 1, 1);
  _pullOutArrow->Show();
  Motion::Scale(_pullOutArrow->Host(), {1.12f, 1.12f}, 0.8f).With(Ease::InOutSine).Loops(0);
}

void SelectedItemBalloon::DisablePullOut() {
  _background->SetYRColor(YRColor::BlackDCDCDC);
  _quantityText->SetYRColor(YRColor::PinkFF7C79).SetOutline(ToUInt(YRColor::BlackE7E7E7), 1, 1);
  _pullOutArrow->Hide();
  _isPickingFurniture = false;
}

REGISTER_COMPONENT(SelectedItemBalloon);

}  // namespace Halvo
