#pragma once
#include "engine/scene/ComponentRegistry.h"

namespace Engine {

/// Thrown for an invalid layout. Its text has a line for each error, with file, line, node and field.
struct LayoutError : std::runtime_error {
  using runtime_error::runtime_error;
};

/// Parsed layout file. Can be created on any thread.
class LayoutFile {
 public:
  /// Reads layouts/`name`.xml. Throws a LayoutError if it is missing or damaged.
  static std::shared_ptr<const LayoutFile> Read(const std::string& name);
  static std::shared_ptr<const LayoutFile> Parse(const std::string& name, std::string text);

  std::string Name;
  LayoutElement Root;
  std::vector<std::string> Templates;  // names of the templates that the layout uses

 private:
  std::shared_ptr<void> _document;
};

/// Inactive subtree that is cloned to create nodes. A template can extend another one: <template template="ui/Button">.
class Template {
 public:
  explicit Template(std::unique_ptr<Node> node) : _node(std::move(node)) {}
  /// Reads layouts/`name`.xml, or returns the cached template. Throws a LayoutError.
  static std::shared_ptr<const Template> Load(const std::string& name);
  Node& Clone(Node* parent = nullptr) const { return _node->Clone(parent); }
  const Node& Original() const { return *_node; }

 private:
  std::unique_ptr<Node> _node;
};

/// Creates the nodes of a scene below `top`, without calling any hooks yet.
void Build(const LayoutFile& file, Node& top);

}  // namespace Engine
