#include "engine/scene/PendingDestruction.h"
#include "engine/scene/World.h"

namespace Engine {

Node& Node::Clone(Node* parent) const { return CloneInto(parent, nullptr, nullptr); }

/// Clones the node, and also returns the copy of component `tracked` in `*copy`.
Node& Node::CloneInto(Node* parent, const Component* tracked, Component** copy) const {
  Node& clone = Insert(Duplicate(tracked, copy), parent);
  clone.UpdateState();
  return clone;
}

/// Returns a copy without a parent, whose hooks haven't run yet.
std::unique_ptr<Node> Node::Duplicate(const Component* tracked, Component** copy) const {
  std::unique_ptr<Node> clone = Make({});
  CloneMap clones(*this);
  clones.Add(*this, *clone);
  clones.CopyFields(*this);
  if (tracked) *copy = tracked->_copy;
  clone->_template = false;
  return clone;
}

void CloneMap::ThrowInvalidField(std::string_view name) {
  throw std::logic_error("the field " + std::string(name) + " isn't a member of its component");
}

void CloneMap::Add(const Node& node, Node& copy) {
  // Skips what an OnWake in the original subtree added, since the copy's own OnWake adds it again.
  const auto addedByWake = [&](const WeakRef<Component>& creator) {
    return creator && creator->Host().IsIn(_original);
  };
  node._copy = &copy;
  copy.Name = node.Name;
  copy.Tag = node.Tag;
  copy.Layer = node.Layer;
  copy._active = node._active;
  copy._activeInTree = node._active && (!copy._parent || copy._parent->_activeInTree);
  copy._template = node._template;
  copy._position = node._position;
  copy._scale = node._scale;
  copy._rotation = node._rotation;
  if (node._rect) {
    copy._rect.reset(new AnchoredRect(copy));
    copy._rect->_values = node._rect->_values;
  }
  copy._components.reserve(node._components.size());
  for (auto& component : node._components) {
    if (addedByWake(component->_creator)) continue;
    Component& clone = copy.CreateComponent(*component->_type);
    clone.HookOrder = component->HookOrder;
    clone._enabled = component->_enabled;
    component->_copy = &clone;
  }
  for (const Node* child = node._first; child; child = child->_after) {
    if (addedByWake(child->_creator)) continue;
    Node& clone = *Node::Make({}).release();
    clone.Link(copy, nullptr);
    Add(*child, clone);
  }
}

void CloneMap::CopyFields(const Node& node) const {
  for (auto& component : node._components) {
    if (component->_copy) component->_type->copyFields(*component, *component->_copy, *this);
  }
  for (const Node* child = node._first; child; child = child->_after) CopyFields(*child);
}

void CloneMap::Forget(const Node& node) {
  node._copy = nullptr;
  for (auto& component : node._components) component->_copy = nullptr;
  for (const Node* child = node._first; child; child = child->_after) Forget(*child);
}

Component* CloneMap::CloneOf(Component* target) const {
  return target->_copy || target->Host().IsIn(_original) ? target->_copy : target;
}

Node* CloneMap::CloneOf(Node* target) const {
  return target->_copy || target->IsIn(_original) ? target->_copy : target;
}

Owner* CloneMap::CloneOf(Owner* target) const {
  if (auto* component = dynamic_cast<Component*>(target)) return CloneOf(component);
  if (auto* node = dynamic_cast<Node*>(target)) return CloneOf(node);
  return target;
}

}  // namespace Engine
