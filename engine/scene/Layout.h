#pragma once
#include "engine/scene/ComponentRegistry.h"

namespace Engine {

/// All that is wrong with a layout, a line for each fault: file, line, node and field.
struct LayoutError : std::runtime_error {
  using runtime_error::runtime_error;
};

/// A layout file, read and taken apart. Needs no main thread.
class LayoutFile {
 public:
  /// Throws a LayoutError. The name goes without folder and ending: "ui/CloseButton".
  static std::shared_ptr<const LayoutFile> Read(const std::string& name);
  static std::shared_ptr<const LayoutFile> Parse(const std::string& name, std::string text);

  std::string Name;
  LayoutElement Root;
  std::vector<std::string> Templates;  // that it uses

 private:
  std::shared_ptr<void> _document;
};

/// A subtree that sleeps. Only its clones live. A file with <template template="ui/Button"> varies another one, as
/// <use> does.
class Template {
 public:
  explicit Template(std::unique_ptr<Node> node) : _node(std::move(node)) {}
  /// From layouts/<name>.xml. Throws a LayoutError.
  static std::shared_ptr<const Template> Load(const std::string& name);
  Node& Clone(Node* parent = nullptr) const { return _node->Clone(parent); }
  const Node& Original() const { return *_node; }

 private:
  std::unique_ptr<Node> _node;
};

/// Puts the nodes of a scene below its top. They have not woken yet.
void Build(const LayoutFile& file, Node& top);

}  // namespace Engine
