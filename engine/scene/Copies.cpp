#include "engine/scene/Departure.h"
#include "engine/scene/World.h"

namespace Engine {

Node& Node::Clone(Node* parent) const { return CloneInto(parent, nullptr, nullptr); }

/// Also returns the copy of component `wanted` in `*copy`.
Node& Node::CloneInto(Node* parent, const Component* wanted, Component** copy) const {
  Node& clone = Insert(Duplicate(wanted, copy), parent);
  clone.Settle();
  return clone;
}

/// Returns a copy without a parent, whose hooks haven't run yet.
std::unique_ptr<Node> Node::Duplicate(const Component* wanted, Component** copy) const {
  std::unique_ptr<Node> clone = Make({});
  Copies copies(*this);
  copies.Add(*this, *clone);
  copies.CopyFields(*this);
  if (wanted) *copy = wanted->_copy;
  clone->_template = false;
  return clone;
}

void Copies::RefuseField(std::string_view name) {
  throw std::logic_error("the field " + std::string(name) + " is no part of its component");
}

void Copies::Add(const Node& node, Node& copy) {
  // Skips what an OnWake in the original subtree added, since the copy's own OnWake adds it again.
  const auto addedByWake = [&](const WeakRef<Component>& maker) { return maker && maker->Host().IsIn(_original); };
  node._copy = &copy;
  copy.Name = node.Name;
  copy.Tag = node.Tag;
  copy.Layer = node.Layer;
  copy._active = node._active;
  copy._shown = node._active && (!copy._parent || copy._parent->_shown);
  copy._template = node._template;
  copy._position = node._position;
  copy._scale = node._scale;
  copy._turn = node._turn;
  if (node._rect) {
    copy._rect.reset(new AnchoredRect(copy));
    copy._rect->_kept = node._rect->_kept;
  }
  copy._components.reserve(node._components.size());
  for (auto& component : node._components) {
    if (addedByWake(component->_maker)) continue;
    Component& twin = copy.Equip(*component->_kind);
    twin.Rank = component->Rank;
    twin._enabled = component->_enabled;
    component->_copy = &twin;
  }
  for (const Node* child = node._first; child; child = child->_after) {
    if (addedByWake(child->_maker)) continue;
    Node& twin = *Node::Make({}).release();
    twin.Link(copy, nullptr);
    Add(*child, twin);
  }
}

void Copies::CopyFields(const Node& node) const {
  for (auto& component : node._components) {
    if (component->_copy) component->_kind->copyFields(*component, *component->_copy, *this);
  }
  for (const Node* child = node._first; child; child = child->_after) CopyFields(*child);
}

void Copies::Forget(const Node& node) {
  node._copy = nullptr;
  for (auto& component : node._components) component->_copy = nullptr;
  for (const Node* child = node._first; child; child = child->_after) Forget(*child);
}

Component* Copies::Of(Component* target) const {
  return target->_copy || target->Host().IsIn(_original) ? target->_copy : target;
}

Node* Copies::Of(Node* target) const { return target->_copy || target->IsIn(_original) ? target->_copy : target; }

Owner* Copies::Of(Owner* target) const {
  if (auto* component = dynamic_cast<Component*>(target)) return Of(component);
  if (auto* node = dynamic_cast<Node*>(target)) return Of(node);
  return target;
}

}  // namespace Engine
