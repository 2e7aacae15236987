#include "game/area/objects/EditHandles.h"

#include "engine/data/Resources.h"
#include "engine/ui/HitShape.h"
#include "game/core/names/Constant.h"
#include "game/core/services/Logger.h"
#include "game/core/services/ModeUtility.h"
#include "game/core/services/ResourceLoader.h"
#include "game/ui/toolkit/UIConstant.h"

namespace Halvo {

/// Places a handle beside an object. It grows as the camera zooms out, so that it keeps its size on the screen.
static void PlaceHandle(Node& node, Vec3 base, Vec3 offset, float cameraZoomRate) {
  const float size = cameraZoomRate * 0.5f;
  node.SetScale({size, size});
  node.SetPosition(base + offset * (size * 0.8f));
}

// ---- Handle

MoveHandleBehaviour& MoveHandleBehaviour::Create() {
  constexpr float SIZE = 84;
  Node& node = Node::Create("MoveHandle");
  auto& handle = node.Add<MoveHandleBehaviour>();
  handle._renderer = &node.Add<SpriteRenderer>();
  handle._renderer->SortingLayer = SortingLayerDefine::Info;
  handle._renderer->Order = 2;
  handle._renderer->DrawnSize = {SIZE, SIZE};
  node.Add<HitShape>().Circle(SIZE * 0.6f);
  handle.HideHandle();
  return handle;
}

void MoveHandleBehaviour::ShowHandle(Vec3 baseHandlePosition, float cameraZoomRate) {
  _baseHandlePosition = baseHandlePosition;
  UpdateHandleSize(cameraZoomRate);
  SetMode();
  Host().SetActive(true);
}

void MoveHandleBehaviour::UpdateHandleSize(float cameraZoomRate) {
  PlaceHandle(Host(), _baseHandlePosition, {-40, -45}, cameraZoomRate);
}

void MoveHandleBehaviour::SetMode() {
  const SelectMode mode = ModeUtility::CurrentAreaMode;
  _renderer->Image = ResourceLoader::LoadSprite(mode == SelectMode::EditMoveXY  ? "edit-across"
                                                : mode == SelectMode::EditMoveZ ? "edit-height"
                                                                                : "edit-free");
}

// ---- Height label

ZTextBehaviour& ZTextBehaviour::Create() {
  Node& node = Node::Create("ZText");
  auto& label = node.Add<ZTextBehaviour>();
  WorldText& text = node.Add<WorldText>();
  text.SetFont(UIConstant::FontNameHiragino);
  text.FontSize = 40;
  text.CharacterSize = 8;
  text.LineSpacing = 0.7f;
  text.SortingLayer = SortingLayerDefine::Info;
  text.Order = 2;
  text.Material = Material::Of("Text");
  text.Overrides.Set(MaterialProperties::OutlineWidth, 0.3f);
  text.Overrides.Set(MaterialProperties::OutlineTint, Colour::Rgb(0x6D5738));
  label._text = &text;
  label.HideText();
  return label;
}

void ZTextBehaviour::UpdateCoordZ(int z) {
  const int before = std::exchange(_dispVal, z);
  _text->Set("高さ : " + std::to_string(z));
  _hide.Cancel();
  if (z == 0 && before == 0) return HideText();
  Host().SetActive(true);
  if (z == 0) _hide = After(*this, 1, [this] { HideText(); });
}

void ZTextBehaviour::SetBasePosition(Vec3 baseHandlePosition, float cameraZoomRate) {
  _basePosition = baseHandlePosition;
  UpdateSize(cameraZoomRate);
}

void ZTextBehaviour::UpdateSize(float cameraZoomRate) { PlaceHandle(Host(), _basePosition, {16, 18}, cameraZoomRate); }

void ZTextBehaviour::HideText() {
  _hide.Cancel();
  Host().SetActive(false);
}

// ---- Tool above furniture

ProductionFurnitureOptionBehaviour& ProductionFurnitureOptionBehaviour::Create(Node& furniture) {
  Node& node = Node::Create("ProductionFurnitureOption", &furniture);
  auto& option = node.Add<ProductionFurnitureOptionBehaviour>();
  Node& pose = Node::Create("production_option", &node);
  pose.SetPosition({0, 32});
  pose.SetScale({100, 100});
  option._skeleton = &pose.Add<Skeleton>();
  option._skeleton->SortingLayer = SortingLayerDefine::Object;
  option._skeleton->Show(Resources::Get<SkeletonData>("skeletons/production_option"));
  return option;
}

void ProductionFurnitureOptionBehaviour::ShowOption(std::string_view code, int order, bool isFront, bool isReverse) {
  Host().SetScale({isReverse ? -1.f : 1.f, 1});
  _skeleton->Order = order;
  _skeleton->Play(0, StringUtility::join(code, isFront ? "_f" : "_b"), false);
}

}  // namespace Halvo
