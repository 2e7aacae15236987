#include "tools/content/Sheet.h"

#include <fmt/format.h>

#include <pugixml.hpp>
#include <sstream>
#include <thread>

#include "engine/base/Files.h"
#include "engine/base/Strings.h"
#include "engine/data/Json.h"
#include "tools/atlas/Atlas.h"

namespace Content {

using namespace Engine;
using Halvo::TextureCoordinate;

namespace {

[[noreturn]] void Fail(const std::string& name, const std::string& why) { throw std::runtime_error(name + ": " + why); }

std::vector<double> Numbers(const char* text) {
  std::istringstream words(text);
  std::vector<double> numbers;
  for (double number; words >> number;) numbers.push_back(number);
  return numbers;
}

/// Shapes with the same skin tag, or without one.
struct Piece {
  std::string Tag;     // such as "x_skin0"; empty if the colour is fixed
  std::string Shapes;  // SVG elements
};

/// A top-level group of a drawing.
struct Group {
  std::string Name;
  std::vector<double> Joint;  // from "data-pivot"; empty if there is none
  std::vector<Piece> Pieces;
};

class Drawing {
 public:
  explicit Drawing(const SheetOptions& order) : _order(order) {
    if (const auto result = _document.load_string(order.Drawing.c_str()); !result)
      Fail(order.Name, result.description());
    const pugi::xml_node root = _document.child("svg");
    ViewBox = Numbers(root.attribute("viewBox").value());
    Anchor = Numbers(root.attribute("data-anchor").value());
    BackAnchor = Numbers(root.attribute("data-back").value());
    if (ViewBox.size() != 4 || Anchor.size() != 2) Fail(order.Name, "needs a viewBox and a data-anchor");
    if (BackAnchor.empty()) BackAnchor = Anchor;
    std::istringstream flags(root.attribute("data-flags").value());
    for (std::string flag; flags >> flag;) Flags.push_back(flag);
    for (const auto& attribute : root.attributes()) {
      const std::string_view name = attribute.name();
      if (name.starts_with("fill") || name.starts_with("stroke")) Style += Text(attribute);
    }
    const auto known = [this](pugi::xml_node node) {
      if (const std::string id = node.attribute("id").value(); !id.empty()) _byId[id] = node;
      return true;
    };
    struct Walker : pugi::xml_tree_walker {
      decltype(known) call;
      explicit Walker(decltype(known) call) : call(call) {}
      bool for_each(pugi::xml_node& node) override { return call(node); }
    } walker(known);
    _document.traverse(walker);

    for (const pugi::xml_node node : root.children("g")) {
      const std::string_view id = node.attribute("id").value();
      const size_t line = id.find('_');
      const std::string_view side = id.substr(0, std::min(line, id.size()));
      if (side != "f" && side != "b" && side != "rf" && side != "rb") continue;
      Group& group = Groups.emplace_back();
      group.Name = id;
      group.Joint = Numbers(node.attribute("data-pivot").value());
      for (const pugi::xml_node child : node.children()) Collect(child, Wrap(node), {}, group.Pieces, 0);
    }
  }

  std::vector<double> ViewBox, Anchor, BackAnchor;
  std::vector<std::string> Flags;
  std::string Style;
  std::vector<Group> Groups;

 private:
  struct Tag {
    std::string Text;
    size_t From = 0;  // identifies the element that has the tag
  };

  static std::string Text(const pugi::xml_attribute& attribute) {
    return fmt::format(" {}=\"{}\"", attribute.name(), attribute.value());
  }

  static std::string Attributes(const pugi::xml_node& node) {
    std::string text;
    const bool isCopy = node.name() == std::string_view("use");
    for (const auto& attribute : node.attributes()) {
      const std::string_view name = attribute.name();
      if (name == "id" || name == "display" || name.starts_with("data-")) continue;
      if (isCopy && (name == "href" || name == "x" || name == "y" || name == "transform")) continue;
      text += Text(attribute);
    }
    if (!isCopy) return text;
    return text + fmt::format(" transform=\"{} translate({} {})\"", node.attribute("transform").value(),
                              node.attribute("x").as_double(), node.attribute("y").as_double());
  }

  std::string Wrap(const pugi::xml_node& node) const { return "<g" + Attributes(node) + ">"; }

  void Collect(const pugi::xml_node& node, const std::string& around, Tag tag, std::vector<Piece>& pieces, int depth) {
    if (node.type() != pugi::node_element) return;
    if (depth > 20) Fail(_order.Name, "a copy contains itself");
    if (const auto own = node.attribute("data-skin"); own && !_order.InOnePiece) tag = {own.value(), node.hash_value()};
    if (node.name() == std::string_view("use")) {
      const std::string id = std::string(node.attribute("href").value()).substr(1);
      if (!_byId.contains(id)) Fail(_order.Name, "copies " + id + ", which isn't there");
      return Collect(_byId[id], around + Wrap(node), tag, pieces, depth + 1);
    }
    if (node.name() == std::string_view("g")) {
      for (const pugi::xml_node child : node.children()) Collect(child, around + Wrap(node), tag, pieces, depth + 1);
      return;
    }
    const auto tags = Strings::Split(tag.Text, ' ');
    if (tags.size() < 2) return Add(pieces, around, Shape(node), tag);
    // The first tag colours the fill, the second the outline.
    Add(pieces, around, Shape(node, "stroke"), {std::string(tags[0]), 0});
    Add(pieces, around, Shape(node, "fill"), {std::string(tags[1]), 0});
  }

  static std::string Shape(const pugi::xml_node& node, std::string_view without = {}) {
    std::string text = fmt::format("<{}", node.name());
    for (const auto& attribute : node.attributes()) {
      const std::string_view name = attribute.name();
      if (name != "id" && !name.starts_with("data-") && name != without) text += Text(attribute);
    }
    if (!without.empty()) text += fmt::format(" {}=\"none\"", without);
    return text + "/>";
  }

  void Add(std::vector<Piece>& pieces, const std::string& around, const std::string& shape, const Tag& tag) {
    const bool isSame =
        !pieces.empty() && tag.From == _last && pieces.back().Tag == tag.Text && !(tag.From == 0 && !tag.Text.empty());
    if (!isSame) pieces.push_back({tag.Text, {}});
    _last = tag.From;
    pieces.back().Shapes += around + shape;
    for (size_t at = 0; (at = around.find("<g", at)) != std::string::npos; ++at) pieces.back().Shapes += "</g>";
  }

  const SheetOptions& _order;
  pugi::xml_document _document;
  std::map<std::string, pugi::xml_node> _byId;
  size_t _last = 0;  // `Tag::From` of the last piece
};

/// Rectangle in whole pixels, from the upper left.
struct Area {
  int X = 0, Y = 0, Right = 0, Bottom = 0;
  bool Empty() const { return X >= Right; }
};

/// Returns the bounding box of all visible pixels within an area.
Area Ink(const Picture& picture, Area within) {
  Area ink{within.Right, within.Bottom, 0, 0};
  for (int y = within.Y; y < within.Bottom; ++y) {
    for (int x = within.X; x < within.Right; ++x) {
      if (picture.At(x, picture.Height - 1 - y).a == 0) continue;
      ink = {std::min(ink.X, x), std::min(ink.Y, y), std::max(ink.Right, x + 1), std::max(ink.Bottom, y + 1)};
    }
  }
  return ink;
}

std::string Head(double width, double height, const std::string& style) {
  return fmt::format(R"(<svg xmlns="http://www.w3.org/2000/svg" width="{0}" height="{1}" viewBox="0 0 {0} {1}"{2}>)",
                     width, height, style);
}

/// Returns the layer of a group: its name without the prefix "r", pose and frame.
std::string LayerOf(std::string_view name) {
  if (name.starts_with('r')) name.remove_prefix(1);
  name = name.substr(0, name.find('.'));
  name = name.substr(0, name.find("-sit"));
  for (const std::string_view side : {"_front", "_back"}) {
    if (name.ends_with(side)) name.remove_suffix(side.size());
  }
  return std::string(name);
}

/// A piece and its place on the sheet. Its joint lies on a whole pixel there, so that merged parts fit exactly.
struct Place {
  const Piece* What;
  const Group* From;
  Vec2 Joint;  // position of the joint in the drawing
  Area Box;    // in pixels of the sheet, relative to the joint; y points down
  int X = 0, Y = 0;
};

/// Finds the bounding boxes of all pieces by rendering them at a small size.
void Measure(const SheetOptions& order, const Drawing& drawing, std::vector<Place>& places) {
  constexpr double COARSE = 0.25;  // pixels per unit
  constexpr int COLUMNS = 8;
  // Parts may lie outside of the view box.
  const double margin = std::max(drawing.ViewBox[2], drawing.ViewBox[3]) * 1.3;
  const double left = drawing.ViewBox[0] - margin, top = drawing.ViewBox[1] - margin;
  const int width = int((drawing.ViewBox[2] + 2 * margin) * COARSE),
            height = int((drawing.ViewBox[3] + 2 * margin) * COARSE);
  const int rows = int(places.size() + COLUMNS - 1) / COLUMNS;
  std::string svg = Head(width * COLUMNS, height * rows, drawing.Style);
  for (size_t i = 0; i < places.size(); ++i) {
    svg += fmt::format(R"(<svg x="{}" y="{}" width="{}" height="{}" viewBox="{} {} {} {}">{}</svg>)",
                       int(i) % COLUMNS * width, int(i) / COLUMNS * height, width, height, left, top, width / COARSE,
                       height / COARSE, places[i].What->Shapes);
  }
  const Picture picture = Atlas::DrawSvg(order.Name, svg + "</svg>");
  for (size_t i = 0; i < places.size(); ++i) {
    const int x = int(i) % COLUMNS * width, y = int(i) / COLUMNS * height;
    const Area ink = Ink(picture, {x, y, x + width, y + height});
    if (ink.Empty()) continue;
    if (ink.X == x || ink.Y == y || ink.Right == x + width || ink.Bottom == y + height) {
      Fail(order.Name, places[i].From->Name + " reaches too far out");
    }
    const auto across = [&](int pixel) { return ((pixel - x) / COARSE + left - places[i].Joint.x) * order.Scale; };
    const auto down = [&](int pixel) { return ((pixel - y) / COARSE + top - places[i].Joint.y) * order.Scale; };
    places[i].Box = {int(std::floor(across(ink.X - 1))), int(std::floor(down(ink.Y - 1))),
                     int(std::ceil(across(ink.Right + 1))), int(std::ceil(down(ink.Bottom + 1)))};
  }
}

/// Places the pieces on the sheet and returns its size.
std::pair<int, int> Arrange(std::vector<Place>& places) {
  std::vector<Picture::Frame> frames;
  for (const Place& place : places) {
    frames.push_back({0, 0, place.Box.Right - place.Box.X, place.Box.Bottom - place.Box.Y});
  }
  const auto size = Picture::PackFrames(frames, 1, Picture::MAX_SIZE);
  for (size_t i = 0; i < places.size(); ++i) places[i].X = frames[i].X, places[i].Y = frames[i].Y;
  return {size.Width, size.Height};
}

}  // namespace

Sheet DrawSheet(const SheetOptions& order) {
  const Drawing drawing(order);
  Sheet sheet{.Flags = drawing.Flags};
  std::vector<Place> places;
  std::map<std::string, Vec2> joints;
  for (const Group& group : drawing.Groups) {
    const std::string layer = LayerOf(group.Name);
    const auto& anchor = layer.starts_with('b') ? drawing.BackAnchor : drawing.Anchor;
    Vec2 joint{float(anchor[0]), float(anchor[1])};
    const auto outside = order.Joint ? order.Joint(layer) : std::nullopt;
    if (group.Joint.size() == 2) {
      joint = {float(group.Joint[0]), float(group.Joint[1])};
    } else if (outside) {
      joint += Vec2{outside->x, -outside->y};
    } else {
      const auto like = std::ranges::find_if(joints, [&](const auto& known) { return layer.starts_with(known.first); });
      if (like == joints.end()) Fail(order.Name, layer + " has no data-pivot");
      joint = like->second;
    }
    // All parts of a layer use the joint of the first one.
    joint = joints.try_emplace(layer, joint).first->second;
    sheet.Joints[layer] = {joint.x - float(anchor[0]), float(anchor[1]) - joint.y};
    for (const Piece& piece : group.Pieces) places.push_back({&piece, &group, joint, {}});
  }

  if (!places.empty()) Measure(order, drawing, places);
  std::erase_if(places, [](const Place& place) { return place.Box.Empty(); });
  if (places.empty()) {
    sheet.Pixels = Picture(1, 1);
    return sheet;
  }

  const auto [width, height] = Arrange(places);
  std::string svg = Head(width, height, drawing.Style);
  for (const Place& place : places) {
    svg += fmt::format(R"g(<g transform="translate({} {}) scale({}) translate({} {})">{}</g>)g", place.X - place.Box.X,
                       place.Y - place.Box.Y, order.Scale, -place.Joint.x, -place.Joint.y, place.What->Shapes);
  }
  sheet.Pixels = Atlas::DrawSvg(order.Name, svg + "</svg>");

  for (const Place& place : places) {
    const int right = place.X + place.Box.Right - place.Box.X, bottom = place.Y + place.Box.Bottom - place.Box.Y;
    const Area ink = Ink(sheet.Pixels, {place.X, place.Y, right, bottom});
    if (ink.Empty()) continue;
    TextureCoordinate& part = sheet.Parts.emplace_back();
    const std::string& name = place.From->Name;
    const size_t dot = name.find('.');
    part.Name = name.substr(0, dot);
    if (dot != std::string::npos) {
      part.Label = name.substr(dot + 1);
      // Only blinking and talking have numbered frames: "smile2" is an expression of its own.
      const std::string moving = part.Label.substr(0, part.Label.find_last_not_of("0123456789") + 1);
      if (moving.size() < part.Label.size() && (moving == "blink" || moving.ends_with("talk"))) {
        part.FrameNum = std::stoi(part.Label.substr(moving.size()));
        part.Label = moving;
      }
    }
    part.Skin = place.What->Tag;
    part.X = ink.X, part.Y = ink.Y;
    part.Width = float(ink.Right - ink.X), part.Height = float(ink.Bottom - ink.Y);
    part.Left = float(place.Box.X + ink.X - place.X), part.Top = -float(place.Box.Y + ink.Y - place.Y);
  }
  return sheet;
}

// ---- Embedded descriptions

Picture Sheet::Whole() const {
  std::string text = R"({"itemCoords":[)";
  for (const TextureCoordinate& part : Parts) {
    text += fmt::format(R"({}{{"name":"{}","left":{:g},"top":{:g},"x":{},"y":{},"width":{:g},"height":{:g})",
                        &part == &Parts.front() ? "" : ",", part.Name, part.Left, part.Top, part.X, part.Y, part.Width,
                        part.Height);
    if (!part.Skin.empty()) text += fmt::format(R"(,"skin":"{}")", part.Skin);
    if (!part.Label.empty()) text += fmt::format(R"(,"label":"{}")", part.Label);
    if (part.FrameNum) text += fmt::format(R"(,"frameNum":{})", part.FrameNum);
    text += "}";
  }
  text += R"(],"flags":{)";
  for (const std::string& flag : Flags) text += fmt::format(R"({}"{}":true)", &flag == &Flags.front() ? "" : ",", flag);
  text += "}}";
  const size_t length = text.size();
  if (length > 0xFFFF) throw std::runtime_error("a sheet has too many parts to tell");
  text += {char(length >> 8), char(length & 0xFF), 'E', 'M', 'B'};

  // Additional rows below the drawing, whose pixels contain the text.
  const int rows = int((text.size() + 2) / 3 + size_t(Pixels.Width) - 1) / Pixels.Width;
  Picture picture(Pixels.Width, Pixels.Height + rows);
  picture.Paste(0, rows, Pixels);
  for (size_t i = 0; i < text.size(); ++i) {
    const int fromEnd = int(i / 3), x = picture.Width - 1 - fromEnd % picture.Width, y = fromEnd / picture.Width;
    Colour32& pixel = picture.At(x, y);
    (i % 3 == 0 ? pixel.b : i % 3 == 1 ? pixel.g : pixel.r) = uint8_t(text[text.size() - 1 - i]);
  }
  return picture;
}

// ---- Colours

Tones::Tones(const std::string& file) {
  const auto bytes = Files::Read(file);
  const JsonRef json = bytes ? Json::Parse(*bytes) : nullptr;
  if (!json) Fail(file, "is missing or damaged");
  for (const auto& [colour, tones] : (*json)["colors"].Map()) {
    _colours.emplace_back(colour);
    for (const std::string_view tone : Strings::Words(tones.Text())) _tones[std::string(colour)].emplace_back(tone);
  }
  for (const auto& [name, colours] : (*json)["shifts"].Map()) {
    for (const auto& [colour, by] : colours.Map()) {
      _shifts[fmt::format("{} {}", name, colour)] = {by.List()[0].Number(), by.List()[1].Number()};
    }
  }
}

std::string Tones::Change(std::string_view name, std::string drawing, const std::string& colour) const {
  const auto &from = _tones.at("pk"), &to = _tones.at(colour);
  for (size_t at = 0; (at = drawing.find('#', at)) != std::string::npos; ++at) {
    const auto tone = std::ranges::find(from, std::string_view(drawing).substr(at + 1, 6));
    if (tone != from.end()) drawing.replace(at + 1, 6, to[size_t(tone - from.begin())]);
  }
  const auto shift = _shifts.find(fmt::format("{} {}", name, colour));
  if (shift == _shifts.end()) return drawing;
  // Moves the content of the parts, but not the groups themselves, so that joints stay in place.
  pugi::xml_document document;
  document.load_string(drawing.c_str());
  for (pugi::xml_node part : document.child("svg").children("g")) {
    pugi::xml_node moved = part.append_child("g");
    moved.append_attribute("transform") =
        fmt::format("translate({} {})", shift->second.first, shift->second.second).c_str();
    while (part.first_child() != moved) moved.append_move(part.first_child());
  }
  std::ostringstream text;
  document.save(text);
  return text.str();
}

}  // namespace Content
