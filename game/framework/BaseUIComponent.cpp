#include "game/framework/BaseUIComponent.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/names/Constant.h"
#include "game/core/services/Logger.h"
#include "game/foundation/qnkit/SafeLookup.h"

namespace Halvo {

void BaseUIComponent::OnWake() {
  Host().Layer = LayerDefine::UI;
  Host().Rectangle();
}

bool BaseUIComponent::IsStretchComponent() const { return QNKit::RectAnchorExtension::IsStretch(UIRect()); }

BaseUIComponent& BaseUIComponent::SetSize(float width, float height) {
  if (IsStretchComponent())
    Engine::Log::Warning("サイズが設定できません。offsetMin/Maxで設定するのでは？", DebugName());
  else UIRect().SetSizeDelta({width, height});
  return *this;
}

BaseUIComponent& BaseUIComponent::SetOffsetMin(float x, float y) {
  UIRect().SetOffsets({x, y}, UIRect().OffsetMax());
  return *this;
}

BaseUIComponent& BaseUIComponent::SetOffsetMax(float x, float y) {
  UIRect().SetOffsets(UIRect().OffsetMin(), {x, y});
  return *this;
}

BaseUIComponent& BaseUIComponent::SetPosition(Vec2 position) {
  UIRect().SetPosition(position);
  return *this;
}

BaseUIComponent& BaseUIComponent::SetAnchor(Vec2 min, Vec2 max) {
  UIRect().SetAnchors(min, max);
  return *this;
}

BaseUIComponent& BaseUIComponent::SetPivot(Vec2 pivot) {
  UIRect().SetPivot(pivot);
  return *this;
}

void BaseUIComponent::Show() {
  if (!IsDestroyed()) Host().SetActive(true);
}

void BaseUIComponent::Hide() {
  if (!IsDestroyed()) Host().SetActive(false);
}

void BaseUIComponent::AddTo(Node& parent, bool worldPositionStays) {
  Host().SetParent(&parent, worldPositionStays);
  Host().ToFront();
}

void BaseUIComponent::DetachChildren() {
  for (Node* child : Host().Children()) child->SetParent(nullptr, true);
}

void BaseUIComponent::RemoveChild(BaseUIComponent& child) { child.Host().Destroy(); }

void BaseUIComponent::RemoveAllChildren() {
  for (Node* child : Host().Children()) child->Destroy();
}

void BaseUIComponent::HideAllChildren() {
  for (Node* child : Host().Children()) {
    if (auto* element = child->Get<BaseUIComponent>()) element->Hide();
  }
}

namespace {

void Collect(Node& node, std::vector<WeakRef<Node>>& nodes) {
  nodes.push_back(node);
  for (Node* child : node.Children()) {
    if (child->Active()) Collect(*child, nodes);
  }
}

/// Destroys the nodes from last to first, each after the one before has been destroyed.
void DestroyFromTheEnd(std::vector<WeakRef<Node>> nodes, size_t start, Callback<void()> completed) {
  while (nodes.size() > start && !nodes.back()) nodes.pop_back();  // skips nodes that other code has destroyed
  if (nodes.size() <= start) return completed();
  const WeakRef<Node> last = nodes.back();
  nodes.pop_back();
  last->Destroyed.Subscribe(World::GlobalOwner(), [nodes = std::move(nodes), start, completed] {
    DestroyFromTheEnd(nodes, start, completed);
  });
  last->Destroy();
}

}  // namespace

void BaseUIComponent::SerializeDestroyChildren(Callback<void()> onDestroyCompleted, int startIndex) {
  if (IsDestroyed()) return;
  std::vector<WeakRef<Node>> nodes;
  Collect(Host(), nodes);
  DestroyFromTheEnd(std::move(nodes), size_t(std::max(startIndex, 0)), std::move(onDestroyCompleted));
}

REGISTER_COMPONENT(BaseUIComponent);

}  // namespace Halvo
