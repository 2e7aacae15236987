#include "engine/scene/Node.h"

#include <memory_resource>

#include "engine/base/Memory.h"
#include "engine/scene/PendingDestruction.h"
#include "engine/scene/World.h"

namespace Engine {

// ---- Memory

static std::pmr::memory_resource& NodeMemory() {
  // Doesn't use a pool with AddressSanitizer, so that it detects use after free.
  if constexpr (Memory::IS_WATCHED) return *std::pmr::new_delete_resource();
  // Never destroyed, since static destructors may still free nodes.
  static auto* const pool = new std::pmr::unsynchronized_pool_resource;
  return *pool;
}

void* Pooled::operator new(size_t size) { return NodeMemory().allocate(size); }
void Pooled::operator delete(void* place, size_t size) { NodeMemory().deallocate(place, size); }

// ---- The tree

std::unique_ptr<Node> Node::Make(std::string name) {
  std::unique_ptr<Node> node(new Node);
  node->Name = std::move(name);
  node->_creator = HookState::waking;
  return node;
}

Node& Node::Create(std::string name, Node* parent) { return Insert(Make(std::move(name)), parent); }

Node::~Node() {
  while (_first) _first->Detach();
}

void Node::CheckParent(const Node& parent) const {
  if (parent.IsDestroyed()) throw DestroyedError("can't add anything to a destroyed node");
  if (parent.IsIn(*this)) throw std::logic_error("a node can't be its own descendant");
}

Node& Node::Insert(std::unique_ptr<Node> node, Node* parent) {
  if (!parent) parent = &World::AllScenes().front()->Top();
  node->CheckParent(*parent);
  node->Link(*parent, nullptr);
  node->UpdateActiveInTree(parent->_activeInTree);
  node->InvalidateTransform();
  return *node.release();
}

void Node::Link(Node& parent, Node* before) {
  _isIndexed = false;
  _parent = &parent;
  _after = before;
  _before = before ? before->_before : parent._last;
  (_before ? _before->_after : parent._first) = this;
  (_after ? _after->_before : parent._last) = this;
  ++HookState::changes;
}

void Node::Unlink() {
  (_before ? _before->_after : _parent->_first) = _after;
  (_after ? _after->_before : _parent->_last) = _before;
  _parent = _before = _after = nullptr;
}

std::unique_ptr<Node> Node::Detach() {
  if (_parent) Unlink();
  return std::unique_ptr<Node>(this);
}

void Node::SetParent(Node* parent, bool keepWorld) {
  if (IsDestroyed()) return;
  if (!parent) parent = &GetScene().Top();
  if (parent == _parent) return;
  CheckParent(*parent);
  const bool shown = _activeInTree, asleep = InTemplate();
  if (keepWorld) {
    const Vec3 position = WorldPosition();
    const float turn = WorldRotation();
    const auto stretch = [](const Affine& world) { return Vec2{world.X.Length(), world.Y.Length()}; };
    const Vec2 scale = stretch(GetWorldTransform().World);
    Insert(Detach(), parent);
    SetWorldRotation(turn);
    const Vec2 now = stretch(GetWorldTransform().World);
    SetScale({now.x ? _scale.x * scale.x / now.x : _scale.x, now.y ? _scale.y * scale.y / now.y : _scale.y});
    SetWorldPosition(position);
  } else {
    Insert(Detach(), parent);
  }
  if (_activeInTree != shown || asleep) UpdateState();
}

void Node::ToFront() {
  if (!_parent || !_after) return;
  Node& parent = *_parent;
  Unlink();
  Link(parent, nullptr);
}

void Node::ToBack() {
  if (!_parent || !_before) return;
  Node& parent = *_parent;
  Unlink();
  Link(parent, parent._first);
}

void Node::IndexAllNodes() {
  unsigned next = 0;
  for (auto& scene : World::AllScenes()) scene->Top().IndexSubtree(next);
  _isIndexed = true;
}

void Node::IndexSubtree(unsigned& next) const {
  _treeIndex = next++;
  for (const Node* child = _first; child; child = child->_after) child->IndexSubtree(next);
  _lastTreeIndex = next - 1;
}

std::vector<Node*> Node::Children() const {
  std::vector<Node*> children;
  for (Node* child = _first; child; child = child->_after) children.push_back(child);
  return children;
}

Node* Node::Find(std::string_view path) const {
  const std::string_view name = path.substr(0, path.find('/'));
  for (Node* child = _first; child; child = child->_after) {
    if (child->Name != name || child->_template) continue;
    if (name.size() == path.size()) return child;
    if (Node* found = child->Find(path.substr(name.size() + 1))) return found;
  }
  return nullptr;
}

Scene& Node::GetScene() const {
  for (const Node* node = this; node; node = node->_parent) {
    if (node->_scene) return *node->_scene;
  }
  throw DestroyedError("a destroyed node belongs to no scene");
}

bool Node::IsIn(const Node& tree) const {
  for (const Node* node = this; node; node = node->_parent) {
    if (node == &tree) return true;
  }
  return false;
}

std::string Node::DebugName() const {
  if (_scene) return _scene->Name;
  return (_parent ? _parent->DebugName() + "/" : "") + Name;
}

// ---- Hooks

void Node::SetActive(bool on) {
  if (_active == on) return;
  _active = on;
  UpdateActiveInTree(!_parent || _parent->_activeInTree);
  UpdateState();
}

void Node::UpdateActiveInTree(bool parentShown) {
  const bool shown = _active && parentShown;
  if (shown == _activeInTree) return;  // the descendants are up to date, too
  _activeInTree = shown;
  for (Node* child = _first; child; child = child->_after) child->UpdateActiveInTree(shown);
}

/// Lists all components in the order in which hooks run: those of descendants before those of their parents. If `nodes`
/// is given, also lists the nodes, and includes templates.
void Node::ListComponents(std::vector<Component*>& components, std::vector<Node*>* nodes) const {
  if (_template && !nodes) return;
  for (const Node* child = _first; child; child = child->_after) child->ListComponents(components, nodes);
  for (auto& component : _components) components.push_back(component.get());
  if (nodes) nodes->push_back(const_cast<Node*>(this));
}

void Node::UpdateState() {
  if (IsDestroyed() || InTemplate()) return;
  static auto& spare = *new std::vector<Component*>;  // reused, since this runs for each clone
  std::vector<Component*> components = std::exchange(spare, {});
  ListComponents(components, nullptr);
  const auto order = [](const Component* component) { return component->HookOrder; };
  if (!std::ranges::is_sorted(components, {}, order)) std::ranges::stable_sort(components, {}, order);
  for (Component* component : components) {
    if (!component->IsDestroyed()) component->UpdateState();
  }
  components.clear();
  spare = std::move(components);
}

Component& Node::CreateComponent(const ComponentType& type) {
  Component& component = *_components.emplace_back(type.make());
  component._type = &type;
  component._host = this;
  component._creator = HookState::waking;
  component._creationIndex = ++HookState::lastCreationIndex;
  return component;
}

Component& Node::Attach(const ComponentType& type) {
  if (IsDestroyed()) throw DestroyedError("can't add anything to a destroyed node");
  Component& component = CreateComponent(type);
  if (!InTemplate()) component.UpdateState();
  return component;
}

// ---- Destruction

PendingDestruction Node::ExtractForDestruction() {
  PendingDestruction pending;
  ListComponents(pending.components, &pending.nodes);
  pending.what = Detach();
  return pending;
}

void Node::Destroy() {
  if (!IsDestroyed()) World::Remove(ExtractForDestruction());
}

void Node::DestroyNow() {
  if (!IsDestroyed()) World::RunDestroyHooks(World::Remove(ExtractForDestruction()));
}

// ---- Transform

void Node::InvalidateTransform() {
  if (_isTransformStale) return;
  _isTransformStale = true;
  for (Node* child = _first; child; child = child->_after) child->InvalidateTransform();
}

Box Node::ParentArea() const { return _parent && _parent->_rect ? _parent->_rect->Area() : Box(); }

Affine Node::LocalTransform() const { return Affine::From(Position().Flat(), _scale, _rotation); }

void Node::UpdateWorldTransform() const {
  const WorldTransform* const outer = _parent ? &_parent->GetWorldTransform() : nullptr;
  if (_rect)
    _worldTransform.Size =
        ParentArea().Size() * (_rect->_values.anchorMax - _rect->_values.anchorMin) + _rect->_values.sizeDelta;
  _worldTransform.World = outer ? outer->World * LocalTransform() : LocalTransform();
  _worldTransform.Depth = _position.z + (outer ? outer->Depth : 0);
  _isTransformStale = false;
}

Vec3 Node::Position() const {
  return _rect ? Vec3(_rect->AnchorPoint(ParentArea()) + _rect->_values.position, _position.z) : _position;
}

void Node::SetPosition(Vec3 position) {
  if (_rect) {
    _rect->SetPosition(position.Flat() - _rect->AnchorPoint(ParentArea()));
    position = {_position.x, _position.y, position.z};
  }
  if (position == _position) return;
  _position = position;
  InvalidateTransform();
}

void Node::SetScale(Vec2 scale) {
  if (scale == _scale) return;
  _scale = scale;
  InvalidateTransform();
}

void Node::SetRotation(float degrees) {
  if (std::abs(degrees) >= 360) degrees = std::fmod(degrees, 360.f);
  if (degrees < 0) degrees += 360;
  if (degrees >= 360) degrees = 0;  // adding 360 to a tiny negative angle gives 360
  if (degrees == _rotation) return;
  _rotation = degrees;
  InvalidateTransform();
}

Vec3 Node::WorldPosition() const { return {GetWorldTransform().World.Origin, GetWorldTransform().Depth}; }

void Node::SetWorldPosition(Vec3 position) { SetPosition(_parent ? _parent->ToLocal(position) : position); }

/// Returns the angle in world coordinates. In a mirrored parent, rotation is reversed.
static float Within(const Affine& parent, float turn) {
  const bool mirrored = parent.X.x * parent.Y.y - parent.X.y * parent.Y.x < 0;
  return mirrored ? -turn : turn;
}

float Node::WorldRotation() const {
  const float turn =
      _parent ? _parent->WorldRotation() + Within(_parent->GetWorldTransform().World, _rotation) : _rotation;
  const float whole = std::fmod(turn, 360.f);
  return whole < 0 ? whole + 360 : whole;
}

void Node::SetWorldRotation(float degrees) {
  SetRotation(_parent ? Within(_parent->GetWorldTransform().World, degrees - _parent->WorldRotation()) : degrees);
}

Vec3 Node::ToLocal(Vec3 world) const {
  return {GetWorldTransform().World.InverseTransform(world.Flat()), world.z - GetWorldTransform().Depth};
}

Vec3 Node::ToWorld(Vec3 local) const {
  return {GetWorldTransform().World(local.Flat()), local.z + GetWorldTransform().Depth};
}

AnchoredRect& Node::Rectangle() {
  if (!_rect) {
    const Vec2 place = _position.Flat();
    _rect.reset(new AnchoredRect(*this));
    _rect->_values.position = place - _rect->AnchorPoint(ParentArea());  // keeps the node's position
    InvalidateTransform();
  }
  return *_rect;
}

}  // namespace Engine
