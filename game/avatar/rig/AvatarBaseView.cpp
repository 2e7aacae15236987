#include "game/avatar/rig/AvatarBaseView.h"

#include <ranges>

#include "game/core/names/Constant.h"
#include "game/core/services/LocalPreferences.h"

namespace Halvo {

static constexpr std::string_view TEX = "_tex", OPTION_END = "_opt", SITTING = "-sit";

static const MaterialRef& SkewMaterial() {
  static const MaterialRef material = Material::Of("Avatar");
  return material;
}

void AvatarBaseView::OnWake() { _textureScale = LocalPreferences::LowAvatarQuality.Get() ? 2 : 3; }

void AvatarBaseView::Initialize(Config config, std::string direction) {
  _config = std::move(config);
  _direction = std::move(direction);
  SetupSpriteRenderer(_config->List());
  CollectParts();
}

/// Creates a node for each layer. A node whose name ends with "_tex" shows the layer of the same name without that
/// suffix.
void AvatarBaseView::SetupSpriteRenderer(const std::vector<AvatarLayerPosition>& list) {
  _dic.clear();
  for (const auto& [code, position, path] : list) {
    Node* const parent = path.empty() ? &Host() : Host().Find(path.substr(0, path.size() - 1));
    if (!parent) continue;
    Node& node = Node::Create(code, parent);
    node.Layer = Host().Layer;
    node.SetPosition(position);
    auto& renderer = node.Add<SpriteRenderer>();
    renderer.Material = SkewMaterial();
    renderer.SortingLayer = SortingLayerDefine::Avatar;
    _dic[code.substr(0, code.find(TEX))] = node;
  }
}

/// The order can change with the clothes.
void AvatarBaseView::SortLayers() {
  int order = 0;
  for (const auto& layer : _config->List()) {
    const Node* const node = Host().Find(layer.path + layer.code);
    if (auto* const renderer = node ? node->Get<SpriteRenderer>() : nullptr) renderer->Order = order;
    ++order;
  }
}

Node* AvatarBaseView::GetRenderer(std::string_view key) const {
  const WeakRef<Node>* const node = _dic.Find(key);
  return node ? node->Get() : nullptr;
}

void AvatarBaseView::ShowLayer(std::string_view key, bool on) {
  if (Node* const node = GetRenderer(key)) node->SetActive(on);
}

// ---- Sprites

void AvatarBaseView::SetSprite(const SpriteList& spriteList) {
  SortLayers();
  for (const auto& data : spriteList) {
    if (data->IsRemoveHandsItemsLayer) _workingPartsDic[data->Code] = data;
  }
  const bool isFrontLeft = _directionPrefix == "f" && _direction == "left";
  const bool isBackRight = _directionPrefix == "b" && _direction == "right";
  for (const auto& data : spriteList) {
    const std::string renderCode = data->Code.substr(0, data->Code.find(SITTING));
    if (data->IsRemoveHandsItemsLayer) continue;
    if ((isFrontLeft && data->IsFrontReverseLayer) || (isBackRight && data->IsBackReverseLayer)) continue;
    if (_workingPartsDic.Has(data->Code)) _ordinaryPartsDic[data->Code] = data;
    if (ContainsMienLayerKey(renderCode)) {
      SetSubLayer(data);
      if (ContainsMienSubLayerKey(renderCode)) continue;
    }
    if (auto* const sitting = _sitDic.Find(data->Code)) {
      *sitting = data;
      continue;
    }
    if (auto* const standing = _standDic.Find(data->Code)) *standing = data;

    Node* const node = GetRenderer(renderCode);
    if (!node) continue;
    node->SetPosition(data->Position);
    if (auto* const renderer = node->Get<SpriteRenderer>()) {
      renderer->Image = data->Sprite;
      node->SetScale({1 / _textureScale, 1 / _textureScale});
    }
  }
}

void AvatarBaseView::UpdateSprite(std::string_view code, const std::shared_ptr<SpriteData>& data) {
  Node* const node = data ? GetRenderer(code) : nullptr;
  auto* const renderer = node ? node->Get<SpriteRenderer>() : nullptr;
  if (!renderer || renderer->Image == data->Sprite) return;
  renderer->Image = data->Sprite;
  node->SetPosition(data->Position);
}

void AvatarBaseView::SetPoseLayers(std::initializer_list<const char*> layers) {
  for (const std::string layer : layers) {
    _standDic[layer];
    _sitDic[layer + std::string(SITTING)];
  }
}

void AvatarBaseView::ShowVariants(const Variants& variants) {
  for (const auto& [code, data] : variants) UpdateSprite(std::string_view(code).substr(0, code.find(SITTING)), data);
}

// ---- Poses

std::string_view AvatarBaseView::GetMienKey(size_t number) {
  static constexpr std::string_view KEYS[]{"sitMode",    "eyeBlink",   "eyebrowAngry", "eyebrowSad", "eyeCloseDown",
                                           "eyeCloseUp", "left90",     "mouthHe",      "mouthOpen",  "mouthSmile",
                                           "right90",    "soccerMode", "turn180"};
  return number < std::size(KEYS) ? KEYS[number] : std::string_view();
}

Node* AvatarBaseView::FindTopLevelNode(std::string_view name) const {
  for (Node* node = Host().FirstChild(); node; node = node->NextSibling()) {
    if (node->Name == name) return node;
  }
  return nullptr;
}

void AvatarBaseView::CollectParts() {
  _parts.assign(_config->ActionLayer().size(), {});
  const auto add = [&](Part& part, const std::string& name) {
    Node* const node = FindTopLevelNode(name);
    if (!node) return;
    Piece& piece = part.pieces.emplace_back(node);
    for (Node* child = node->FirstChild(); child; child = child->NextSibling()) {
      if (auto* const renderer = child->Get<SpriteRenderer>()) piece.renderers.emplace_back(renderer);
    }
  };
  for (size_t i = 0; i < _parts.size(); ++i) {
    const std::string& name = _config->ActionLayer()[i];
    add(_parts[i], name);
    if (const auto* const followers = _config->ChildPartDic().Find(name)) {
      for (const std::string& follower : *followers) add(_parts[i], follower);
    }
  }
}

/// Returns the number of parts for which the frame has all values.
static size_t CountParts(const TimelineActionFrame& frame) {
  return std::min(
      {frame.Flames.size(), frame.Positions.size(), frame.Scales.size(), frame.Rotations.size(), frame.Skew.size()});
}

static bool IsMoved(const TimelineActionFrame& frame, size_t part) {
  return float(frame.Flames[part].A) != float(TimelineActionMatrix::UNCHANGED);
}

const std::vector<TimelineActionFrame>& AvatarBaseView::Frames() const {
  return _directionPrefix == "f" ? _action->Front : _action->Back;
}

void AvatarBaseView::UpdatePartsPosition(const std::shared_ptr<const TimelineActionData>& action, size_t number) {
  if (_action != action) {
    ApplyMissedFrames();
    _action = action;
  }
  if (number >= Frames().size()) return;
  const TimelineActionFrame& frame = Frames()[number];
  _frame = number;
  _isPoseOutdated = !Host().ActiveInTree();
  const size_t count = _isPoseOutdated ? 0 : std::min(_parts.size(), CountParts(frame));
  for (size_t i = 0; i < count; ++i) {
    if (IsMoved(frame, i)) _parts[i].Place(frame, i);
  }
  for (size_t k = 0; k < frame.Flags.size(); ++k) {
    if (frame.Flags[k] == 1) ApplyMien(GetMienKey(k));
  }
}

/// Moves each part to its latest position in the frames that were skipped.
void AvatarBaseView::ApplyMissedFrames() {
  if (!std::exchange(_isPoseOutdated, false)) return;
  for (size_t i = 0; i < _parts.size(); ++i) {
    const auto movesPart = [i](const TimelineActionFrame& frame) { return i < CountParts(frame) && IsMoved(frame, i); };
    const auto seen = Frames() | std::views::take(_frame + 1) | std::views::reverse;
    if (const auto last = std::ranges::find_if(seen, movesPart); last != seen.end()) _parts[i].Place(*last, i);
  }
}

void AvatarBaseView::Part::Place(const TimelineActionFrame& frame, size_t number) {
  const Vec2 skew = frame.Skew[number].Flat();
  isSkewed |= skew != Vec2{};
  for (const Piece& piece : pieces) {
    Node* const node = piece.node.Get();
    if (!node) continue;
    node->SetPosition(frame.Positions[number]);
    node->SetScale(frame.Scales[number].Flat());
    node->SetRotation(frame.Rotations[number].z);
    if (!isSkewed) continue;
    for (const auto& kept : piece.renderers) {
      SpriteRenderer* const renderer = kept.Get();
      if (!renderer) continue;
      renderer->Overrides.Set(MaterialProperties::HorizontalSkew, skew.x);
      renderer->Overrides.Set(MaterialProperties::VerticalSkew, skew.y);
    }
  }
}

// ---- Tools

void AvatarBaseView::SetOptionItem(const std::string& code, const std::shared_ptr<OptionSpriteData>& item) {
  if (!item) return;
  const bool isComplete = item->LayerName.ends_with("attach") || item->LayerName.ends_with(OPTION_END);
  const std::string name = isComplete ? item->LayerName : item->LayerName + std::string(OPTION_END);
  Node* node = GetRenderer(name);
  if (!node) {
    Node* model = GetRenderer(item->LayerName);
    if (!model) model = GetRenderer(std::string(_directionPrefix) + "_leftHand");
    if (!model) return;
    node = &Node::Create(name, model->Parent());
    node->Layer = model->Layer;
    auto& renderer = node->Add<SpriteRenderer>();
    if (const auto* const like = model->Get<SpriteRenderer>()) {
      renderer.Material = like->Material;
      renderer.SortingLayer = like->SortingLayer;
      renderer.Order = like->Order;
    }
    _dic[name] = node;
  }
  if (auto* const renderer = node->Get<SpriteRenderer>()) renderer->Image = item->Sprite;
  node->SetPosition(item->Position);
  node->SetScale({1 / item->Density, 1 / item->Density});
  item->LayerName = name;
  _currentOption = item;
  node->SetActive(false);  // the tool is shown by the first frame of its action, or by ActiveOptionItem()
  if (!code.starts_with("ride_balloon_") && !code.starts_with("ride_witch_")) SetWorkingParts();
}

void AvatarBaseView::UnsetOptionItem() {
  if (!_currentOption) return;
  if (Node* const node = GetRenderer(_currentOption->LayerName)) {
    node->SetPosition({});
    node->SetScale({});
    if (auto* const renderer = node->Get<SpriteRenderer>()) renderer->Image = nullptr;
  }
  _currentOption = nullptr;
  SetOrdinaryParts();
}

void AvatarBaseView::ActiveOptionItem() {
  if (!_currentOption) return;
  ShowLayer(_currentOption->LayerName, true);
  SetWorkingParts();
}

void AvatarBaseView::UpdateOptionPartsPosition(const ITimelineActionInformation& action) {
  if (!_currentOption) return;
  if (action.GetIndex() == 0 || action.GetIndex() == 1) ShowLayer(_currentOption->LayerName, true);
  const auto* const frame = _directionPrefix == "f" ? action.GetFrontFrame() : action.GetBackFrame();
  Node* const node = FindTopLevelNode(_currentOption->LayerName);
  if (!node || !frame || frame->Flames.empty() || frame->Positions.empty() || frame->Scales.empty() ||
      frame->Rotations.empty() || float(frame->Flames[0].A) == float(TimelineActionMatrix::UNCHANGED)) {
    return;
  }
  node->SetPosition(frame->Positions[0]);
  node->SetScale(frame->Scales[0].Flat());
  node->SetRotation(frame->Rotations[0].z);
}

void AvatarBaseView::SetWorkingParts() {
  for (const auto& [code, data] : _workingPartsDic) UpdateSprite(code, data);
}

void AvatarBaseView::SetOrdinaryParts() {
  for (const auto& [code, data] : _ordinaryPartsDic) UpdateSprite(code, data);
}

void AvatarBaseView::EndAction(const std::string& code) {
  if (_currentOption && code == _currentOption->Code) UnsetOptionItem();
  else if (code == "harvest") SetOrdinaryParts();
}

}  // namespace Halvo
