#include "engine/scene/Layout.h"

#include <set>

#include "engine/scene/World.h"

namespace Engine {

/// Creates the nodes of a layout file. It creates all nodes before it reads any component field, so that references can
/// point anywhere in the file.
class LayoutBuilder final : LayoutScope {
 public:
  explicit LayoutBuilder(const LayoutFile& file) : _file(file) {}

  std::unique_ptr<Node> MakeTemplate() {
    const LayoutElement& root = _file.Root;
    const bool extends = root.Attribute("template");  // extends another template
    auto node = extends ? CopyTemplate(root) : Node::Make("");
    if (node) {
      node->_template = true;
      node->Name = _file.Name.substr(_file.Name.rfind('/') + 1);  // default name, which the file can override
      if (extends) ApplyChanges(*node, root, node->_rect != nullptr);
      else FillNode(*node, root, HasRectangle(root));
    }
    ReadFields();
    return node;
  }

  void Fill(Node& top) {
    for (auto& element : _file.Root.Children) AddTo(top, element, false);
    ReadFields();
  }

  void Expect(std::string_view root) {
    if (_file.Root.Name != root) AddError(_file.Root, "expected <" + std::string(root) + ">");
    Finish();
  }

 private:
  struct Pending {
    Component* component;
    const LayoutElement* element;
  };
  struct Change {  // element that changes a node of a template
    Node* node;
    const LayoutElement* element;
  };

  Node& Find(std::string_view reference) const override {
    const std::string_view id = reference.substr(0, reference.find('/'));
    const auto found = _ids.find(id);
    Node* const node = found != _ids.end() ? found->second : _reader ? FindByName(*_reader, id.substr(1)) : nullptr;
    if (!node) throw FieldError("there is no " + std::string(reference));
    if (id.size() == reference.size()) return *node;
    if (Node* inner = node->Find(reference.substr(id.size() + 1))) return *inner;
    throw FieldError("there is no " + std::string(reference));
  }

  /// Finds a node by name below `top`, so that components added to a template's copy find its nodes by their ids.
  /// Direct children come before deeper ones.
  static Node* FindByName(const Node& top, std::string_view name) {
    for (Node* child = top._first; child; child = child->_after) {
      if (child->Name == name) return child;
    }
    for (Node* child = top._first; child; child = child->_after) {
      if (Node* below = FindByName(*child, name)) return below;
    }
    return nullptr;
  }

  void AddTo(Node& parent, const LayoutElement& element, bool inCanvas) {
    if (element.Name == "node") {
      FillNode(Node::Insert(Node::Make(""), &parent), element, inCanvas);
    } else if (element.Name == "canvas") {
      FillCanvas(Node::Insert(Node::Make(""), &parent), element);
    } else if (element.Name == "template") {
      auto node = Node::Make("");
      node->_template = true;
      FillNode(Node::Insert(std::move(node), &parent), element, inCanvas || HasRectangle(element));
    } else if (element.Name == "use") {
      Use(parent, element, inCanvas);
    } else {
      AddError(element, "there is no such element");
    }
  }

  void FillNode(Node& node, const LayoutElement& element, bool inCanvas) {
    // Places the node at the top left of its parent, whatever the parent's pivot is.
    if (inCanvas || HasRectangle(element)) node.Rectangle().SetPosition({});
    if (inCanvas) node.Layer = UI_LAYER;
    for (auto& [name, text] : element.Attributes) {
      if (!SetNode(node, element, name, text)) AddError(element, "there is no attribute " + std::string(name));
    }
    AddChildren(node, element, inCanvas);
    SetOrder(node, element);
  }

  void FillCanvas(Node& node, const LayoutElement& element) {
    node.Rectangle();
    node.Layer = UI_LAYER;
    if (Component* canvas = AddComponent(node, element, "Canvas")) _pending.push_back({canvas, &element});
    for (auto& [name, text] : element.Attributes) {
      // Skips the attributes of rectangles, which are fields of the canvas itself.
      if (!IsRectangular(name)) SetNode(node, element, name, text);
    }
    AddChildren(node, element, true);
    SetOrder(node, element);
  }

  void AddChildren(Node& node, const LayoutElement& element, bool inCanvas) {
    for (auto& child : element.Children) AddPart(node, child, inCanvas);
  }

  /// Adds a component if the element's name is capitalised, otherwise a child node.
  void AddPart(Node& node, const LayoutElement& part, bool inCanvas) {
    if (part.Name.empty() || !std::isupper(static_cast<unsigned char>(part.Name[0]))) {
      AddTo(node, part, inCanvas);
    } else if (Component* component = AddComponent(node, part, part.Name)) {
      _pending.push_back({component, &part});
      if (const auto* enabled = part.Attribute("enabled")) Set(part, "enabled", *enabled, component->_enabled);
    }
  }

  Component* AddComponent(Node& node, const LayoutElement& element, std::string_view name) {
    const auto* const entry = ComponentRegistry::Instance().Find(name);
    if (!entry) AddError(element, "there is no component " + std::string(name));
    return entry ? &node.CreateComponent(*entry->type) : nullptr;
  }

  void Use(Node& parent, const LayoutElement& element, bool inCanvas) {
    auto copy = CopyTemplate(element);
    if (!copy) return;
    Node& node = Node::Insert(std::move(copy), &parent);
    if (const Vec2 place = node._position.Flat(); inCanvas && !node._rect) node.Rectangle().SetPosition(place);
    if (inCanvas) BringToCanvas(node);
    ApplyChanges(node, element, inCanvas);
  }

  /// Moves nodes on the default layer to the UI layer, since the template may have been made for use outside a canvas.
  static void BringToCanvas(Node& node) {
    if (node.Layer == 0) node.Layer = UI_LAYER;
    for (Node* child = node._first; child; child = child->_after) BringToCanvas(*child);
  }

  /// Copies the template that the element names. Reports an error and returns null if there is none.
  std::unique_ptr<Node> CopyTemplate(const LayoutElement& element) {
    const std::string_view* const name = element.Attribute("template");
    if (!name) return AddError(element, "template is missing"), nullptr;
    try {
      return Template::Load(std::string(*name))->Original().Duplicate();
    } catch (const LayoutError& e) {
      return AddError(element, e.what()), nullptr;
    }
  }

  /// Applies changes and additions to the copy of a template.
  void ApplyChanges(Node& node, const LayoutElement& element, bool inCanvas) {
    Override(node, element);
    for (auto& child : element.Children) {
      if (child.Name != "set") {
        AddPart(node, child, inCanvas);
        continue;
      }
      const std::string_view* const at = child.Attribute("at");
      Node* const inner = at ? node.Find(*at) : nullptr;
      if (!inner) {
        AddError(child, at ? "there is no " + std::string(*at) + " in the template" : "at is missing");
        continue;
      }
      Override(*inner, child);
      for (auto& part : child.Children) {
        if (IsAdded(part)) AddTo(*inner, part, inCanvas);
      }
    }
  }

  /// Whether an element in a <set> adds a node. Other elements are values of fields.
  static bool IsAdded(const LayoutElement& element) { return element.Name == "node" || element.Name == "use"; }

  void Override(Node& node, const LayoutElement& element) {
    for (auto& [name, text] : element.Attributes) SetNode(node, element, name, text);
    SetOrder(node, element);
    _changes.push_back({&node, &element});
  }

  // ---- Attributes of nodes

  static bool IsRectangular(std::string_view name) {
    return name == "anchor" || name == "pivot" || name == "size" || name == "offsets";
  }

  static bool HasRectangle(const LayoutElement& element) {
    return std::ranges::any_of(element.Attributes, [](auto& attribute) { return IsRectangular(attribute.first); });
  }

  static bool IsForNodes(std::string_view name) {
    static constexpr std::array NAMES{"id",  "name",  "active", "layer",    "tag", "order",
                                      "pos", "scale", "turn",   "template", "at"};
    return std::ranges::find(NAMES, name) != NAMES.end() || IsRectangular(name);
  }

  bool SetNode(Node& node, const LayoutElement& element, std::string_view name, std::string_view text) {
    const auto numbers = [&](size_t min, size_t max) {
      try {
        return ReadNumbers({text, nullptr, *this}, min, max);
      } catch (const FieldError& e) {
        AddError(element, std::string(name) + ": " + e.what());
        return std::vector<float>(4);
      }
    };
    if (name == "id") {
      if (!_ids.emplace("#" + std::string(text), &node).second)
        AddError(element, "#" + std::string(text) + " is used twice");
      if (!element.Attribute("name")) node.Name = text;
    } else if (name == "name") {
      node.Name = text;
    } else if (name == "tag") {
      node.Tag = text;
    } else if (name == "active") {
      Set(element, name, text, node._active);
      node.UpdateActiveInTree(!node._parent || node._parent->_activeInTree);
    } else if (name == "layer") {
      Set(element, name, text, node.Layer);
      if (node.Layer < 0 || node.Layer > 31) AddError(element, "layer: expected 0 to 31");
    } else if (name == "pos") {
      const auto n = numbers(2, 3);
      const float z = n.size() == 3 ? n[2] : node._position.z;
      if (node._rect) node._rect->SetPosition({n[0], n[1]});
      node.SetPosition(node._rect ? Vec3(node.Position().Flat(), z) : Vec3(n[0], n[1], z));
    } else if (name == "scale") {
      const auto n = numbers(1, 2);
      node.SetScale({n[0], n.back()});
    } else if (name == "turn") {
      node.SetRotation(numbers(1, 1)[0]);
    } else if (IsRectangular(name)) {
      SetRectangle(node.Rectangle(), name, numbers(2, name == "anchor" || name == "offsets" ? 4 : 2), element);
    } else {
      return IsForNodes(name);
    }
    return true;
  }

  void SetRectangle(AnchoredRect& rect, std::string_view name, const std::vector<float>& n,
                    const LayoutElement& element) {
    const Vec2 min = rect.OffsetMin(), max = rect.OffsetMax();
    if (name == "pivot") rect.SetPivot({n[0], n[1]});
    else if (name == "size") rect.SetSizeDelta({n[0], n[1]});
    else if (n.size() == 3 || (name == "offsets" && n.size() != 4))
      AddError(element, std::string(name) + ": expected 4 numbers");
    else if (name == "offsets") rect.SetOffsets({n[0], n[1]}, {n[2], n[3]});
    else rect.SetAnchors({n[0], n[1]}, {n[n.size() - 2], n[n.size() - 1]});
    // Keeps the offsets, whether "pivot" or "offsets" comes first.
    if (name == "pivot" && element.Attribute("offsets")) rect.SetOffsets(min, max);
  }

  void SetOrder(Node& node, const LayoutElement& element) {
    const std::string_view* const order = element.Attribute("order");
    if (!order) return;
    int value = 0;
    Set(element, "order", *order, value);
    for (auto& component : node._components) component->HookOrder = value;
  }

  template <class T> void Set(const LayoutElement& element, std::string_view name, std::string_view text, T& field) {
    try {
      ReadField({text, nullptr, *this}, field);
    } catch (const FieldError& e) {
      AddError(element, std::string(name) + ": " + e.what());
    }
  }

  // ---- Fields of components

  void ReadFields() {
    for (auto& [component, element] : _pending) {
      const bool canvas = element->Name == "canvas";
      _reader = &component->Host();
      FieldReader reader(*element, *this, true);
      ComponentRegistry::Instance().Of(*component)->read(*component, reader);
      for (auto& error : reader.Errors) AddError(*element, error, component->Host().DebugName());
      CheckNames(*element, reader.ReadNames, canvas, component->Host());
    }
    _reader = nullptr;
    for (auto& [node, element] : _changes) {
      std::vector<std::string_view> readNames;
      for (auto& component : node->_components) {
        FieldReader reader(*element, *this, false);
        ComponentRegistry::Instance().Of(*component)->read(*component, reader);
        for (auto& error : reader.Errors) AddError(*element, error, node->DebugName());
        readNames.insert(readNames.end(), reader.ReadNames.begin(), reader.ReadNames.end());
      }
      CheckNames(*element, readNames, true, *node);
    }
    Finish();
  }

  void CheckNames(const LayoutElement& element, const std::vector<std::string_view>& readNames, bool node,
                  const Node& host) {
    const auto isKnown = [&](std::string_view name) { return std::ranges::find(readNames, name) != readNames.end(); };
    for (auto& [name, text] : element.Attributes) {
      if (isKnown(name) || (node ? IsForNodes(name) : name == "enabled")) continue;
      AddError(element, "there is no field " + std::string(name), host.DebugName());
    }
    const bool set = element.Name == "set";
    if (node && !set) return;  // the children are nodes and components, not fields
    for (auto& child : element.Children) {
      if (isKnown(child.Name) || (set && IsAdded(child))) continue;
      AddError(child, "there is no field " + std::string(child.Name), host.DebugName());
    }
  }

  // ---- Errors

  void AddError(const LayoutElement& element, std::string_view what, std::string_view node = {}) {
    const std::string place = _file.Name + ".xml:" + std::to_string(element.Line) + ": ";
    _errors.insert({element.Line, place + (node.empty() ? "" : std::string(node) + ": ") + "<" +
                                      std::string(element.Name) + "> " + std::string(what)});
  }

  void Finish() {
    if (_errors.empty()) return;
    std::string all;
    for (auto& [line, text] : _errors) all += (all.empty() ? "" : "\n") + text;
    throw LayoutError(all);
  }

  static constexpr int UI_LAYER = 5;

  const LayoutFile& _file;
  std::map<std::string, Node*, std::less<>> _ids;
  const Node* _reader = nullptr;  // node of the component whose fields are being read
  std::vector<Pending> _pending;
  std::vector<Change> _changes;
  std::set<std::pair<int, std::string>> _errors;
};

void Build(const LayoutFile& file, Node& top) {
  LayoutBuilder builder(file);
  builder.Expect("scene");
  builder.Fill(top);
}

namespace {

std::map<std::string, std::shared_ptr<const Template>> templates;  // a template is null while it is being created

void ForgetTemplates() {
  std::erase_if(templates, [](auto& entry) { return entry.second.use_count() == 1; });
}

}  // namespace

std::shared_ptr<const Template> Template::Load(const std::string& name) {
  static Owner forgetting;
  static const auto FORGETS = Assets::Trimmed().Subscribe(forgetting, ForgetTemplates);
  static const bool CLEARS = (World::AddFrameFunction(Stage::Closed, [] { templates.clear(); }), true);
  (void)CLEARS;
  const auto [place, first] = templates.try_emplace(name);
  if (!first && !place->second) throw LayoutError(name + " contains itself");
  if (!first) return place->second;
  try {
    const auto file = LayoutFile::Read(name);
    LayoutBuilder builder(*file);
    builder.Expect("template");
    return templates[name] = std::make_shared<Template>(builder.MakeTemplate());
  } catch (...) {
    templates.erase(name);
    throw;
  }
}

}  // namespace Engine
