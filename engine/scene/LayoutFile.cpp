#include <pugixml.hpp>

#include "engine/base/Files.h"
#include "engine/scene/Layout.h"

namespace Engine {

namespace {

/// Converts positions in a text to line numbers. Positions must be passed in ascending order.
class Lines {
 public:
  explicit Lines(std::string_view text) : _text(text) {}
  int Of(ptrdiff_t place) {
    for (; _at < place; ++_at) _line += _text[_at] == '\n';
    return _line;
  }

 private:
  std::string_view _text;
  ptrdiff_t _at = 0;
  int _line = 1;
};

LayoutElement ParseElement(const pugi::xml_node& from, Lines& lines, std::vector<std::string>& templates,
                           int depth = 0) {
  constexpr int MAX_DEPTH = 200;
  if (depth > MAX_DEPTH) throw LayoutError("line " + std::to_string(lines.Of(from.offset_debug())) + ": too deep");
  LayoutElement element{.Name = from.name(), .Text = from.text().get(), .Line = lines.Of(from.offset_debug())};
  for (auto& attribute : from.attributes()) element.Attributes.emplace_back(attribute.name(), attribute.value());
  const bool copies = element.Name == "use" || (element.Name == "template" && element.Attribute("template"));
  if (copies) templates.push_back(from.attribute("template").value());
  for (auto& child : from.children()) {
    if (child.type() == pugi::node_element)
      element.Children.push_back(ParseElement(child, lines, templates, depth + 1));
  }
  return element;
}

}  // namespace

std::shared_ptr<const LayoutFile> LayoutFile::Read(const std::string& name) {
  if (!Files::IsSafePath(name)) throw LayoutError("invalid layout name \"" + name + "\"");
  auto text = Resources::Read("layouts/" + name + ".xml");
  if (!text) throw LayoutError("there is no layout " + name);
  return Parse(name, std::move(*text));
}

std::shared_ptr<const LayoutFile> LayoutFile::Parse(const std::string& name, std::string text) {
  auto file = std::make_shared<LayoutFile>();
  auto document = std::make_shared<pugi::xml_document>();
  Lines lines(text);
  const auto result = document->load_buffer(text.data(), text.size(), pugi::parse_default | pugi::parse_trim_pcdata,
                                            pugi::encoding_utf8);
  if (!result) {
    throw LayoutError(name + ".xml:" + std::to_string(lines.Of(result.offset)) + ": " + result.description());
  }
  file->Name = name;
  file->Root = ParseElement(document->document_element(), lines, file->Templates);
  file->_document = std::move(document);
  return file;
}

}  // namespace Engine
