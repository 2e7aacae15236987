#include "tools/content/Drawing.h"

#include <fmt/format.h>
#include <filesystem>
#include <sstream>

#include "engine/base/Files.h"
#include "engine/base/Strings.h"
#include "tools/atlas/Atlas.h"

namespace Content {

using namespace Engine;

// ---- Rendering

namespace {

/// Place of a region on the sheet on which all are rendered.
struct Placement {
  int X, Y, Width, Height;
};

}  // namespace

std::vector<Picture> Draw(const std::vector<SvgRegion>& regions) {
  constexpr int MAX = 5000;  // pixels of a side, unless a single region needs more
  std::vector<Picture> pictures;
  for (size_t next = 0; next < regions.size();) {
    std::vector<Placement> placements;
    std::string body;
    int width = 1, height = 1, x = 0, y = 0;  // size of the sheet, and position of the next region
    for (; next < regions.size(); ++next) {
      const SvgRegion& region = regions[next];
      Placement placement{x, y, int(std::ceil(region.Width * region.Scale - 1e-6)),
                          int(std::ceil(region.Height * region.Scale - 1e-6))};
      if (x > 0 && x + placement.Width > MAX) placement.X = 0, placement.Y = height;
      if (!placements.empty() && placement.Y + placement.Height > MAX) break;
      body += fmt::format(R"(<svg x="{}" y="{}" width="{}" height="{}" viewBox="{} {} {} {}">{}</svg>)", placement.X,
                          placement.Y, placement.Width, placement.Height, region.At.X, region.At.Y,
                          placement.Width / region.Scale, placement.Height / region.Scale, region.Svg);
      placements.push_back(placement);
      x = placement.X + placement.Width;
      y = placement.Y;
      width = std::max(width, x);
      height = std::max(height, y + placement.Height);
    }
    const Picture all = Atlas::DrawSvg(
        "a cut",
        fmt::format(R"(<svg xmlns="http://www.w3.org/2000/svg" width="{}" height="{}">{}</svg>)", width, height, body));
    for (const Placement& placement : placements) {
      pictures.push_back(
          all.Crop(placement.X, all.Height - placement.Y - placement.Height, placement.Width, placement.Height));
    }
  }
  return pictures;
}

// ---- Files

static std::string Exchanged(std::string text, const Colours& tones) {
  if (tones.empty()) return text;
  for (size_t at = 0; (at = text.find('#', at)) != text.npos; ++at) {
    const auto tone = tones.find(text.substr(at + 1, 6));
    if (tone != tones.end()) text.replace(at + 1, 6, tone->second);
  }
  return text;
}

Drawing::Drawing(const std::string& file, const Colours& exchange) : Name(std::filesystem::path(file).stem()) {
  const auto text = Files::Read(file);
  if (!text) throw std::runtime_error("there is no " + file);
  if (const auto read = _document->load_string(Exchanged(*text, exchange).c_str()); !read) {
    throw std::runtime_error(file + ": " + read.description());
  }
  const auto numbers = [&](const char* name, size_t count) {
    std::istringstream words(Root().attribute(name).value());
    std::vector<double> values;
    for (double value; words >> value;) values.push_back(value);
    if (!values.empty() && values.size() != count)
      throw std::runtime_error(fmt::format("{}: {} needs {} numbers", file, name, count));
    return values;
  };
  const auto box = numbers("viewBox", 4);
  if (box.empty()) throw std::runtime_error(file + " needs a viewBox");
  At = {box[0], box[1]};
  Width = box[2];
  Height = box[3];
  const auto anchor = numbers("data-anchor", 2), back = numbers("data-back", 2), cells = numbers("data-cells", 2);
  Anchor = anchor.empty() ? Point{At.X + Width / 2, At.Y + Height / 2} : Point{anchor[0], anchor[1]};
  Back = back.empty() ? Anchor : Point{back[0], back[1]};
  if (!cells.empty()) I = int(cells[0]), J = int(cells[1]);
  for (const auto word : Strings::Words(Root().attribute("data-flags").value())) Flags.emplace(word);
  for (const auto word : Strings::Words(Root().attribute("data-band").value())) Band.emplace_back(word);

  for (const auto& attribute : Root().attributes()) {
    const std::string_view name = attribute.name();
    if (name != "fill" && !name.starts_with("stroke")) continue;
    _style += fmt::format(R"( {}="{}")", name, attribute.value());
  }
}

std::string Drawing::TextOf(const pugi::xml_node& node) {
  std::ostringstream text;
  node.print(text, "", pugi::format_raw);
  return text.str();
}

std::string Drawing::WithDefinitions(const std::string& body) const {
  std::string defs;
  const auto isNeeded = [&](const std::string& id) {
    return std::ranges::any_of(std::array{body, defs}, [&](const std::string& text) {
      return text.find("#" + id + "\"") != text.npos || text.find("#" + id + ")") != text.npos;
    });
  };
  std::set<std::string> taken;
  for (size_t known = ~size_t(0); known != taken.size();) {  // definitions may need further definitions
    known = taken.size();
    for (const auto& node : Root().children()) {
      const std::string id = node.attribute("id").value(), kind = node.name();
      const bool isWanted =
          kind == "defs" ? taken.insert("defs").second : !id.empty() && !taken.contains(id) && isNeeded(id);
      if (!isWanted) continue;
      taken.insert(id);
      defs += TextOf(node);
    }
  }
  return fmt::format("<g{}>{}{}</g>", _style, defs.empty() ? "" : "<defs>" + defs + "</defs>", body);
}

std::string Drawing::Svg(const Which& which) const {
  std::string body;
  for (const auto& node : Root().children()) {
    const bool isDrawn = node.type() == pugi::node_element && node.name() != std::string_view("defs");
    if (isDrawn && which(node.attribute("id").value())) body += TextOf(node);
  }
  return WithDefinitions(body);
}

bool Drawing::Has(std::string_view id) const {
  return std::ranges::any_of(Root().children(), [&](const auto& node) { return node.attribute("id").value() == id; });
}

SvgRegion Drawing::Fitted(int pixels, double air) const {
  const double side = std::max(Width, Height) * (1 + air);
  return {Svg(), {At.X - (side - Width) / 2, At.Y - (side - Height) / 2}, side, side, pixels / side};
}

// ---- Pixels

Picture::Frame VisibleArea(const Picture& picture) {
  int left = picture.Width, right = 0, low = picture.Height, high = 0;
  for (int y = 0; y < picture.Height; ++y) {
    const Colour32* const row = &picture.At(0, y);
    int first = 0, last = picture.Width;
    while (first < last && row[first].a == 0) ++first;
    if (first == last) continue;
    while (row[last - 1].a == 0) --last;
    left = std::min(left, first);
    right = std::max(right, last);
    low = std::min(low, y);
    high = y + 1;
  }
  if (left >= right) return {};
  return {left, low, right - left, high - low};
}

Picture Mirrored(const Picture& picture) {
  Picture other = picture;
  for (int y = 0; y < other.Height; ++y) std::reverse(&other.At(0, y), &other.At(0, y) + other.Width);
  return other;
}

static void Bleed(Picture& picture, int steps) {
  if (steps == 0 || picture.Width < 2 || picture.Height < 2) return;
  Picture half = picture.Half();
  Bleed(half, steps - 1);
  for (int y = 0; y < picture.Height; ++y) {
    Colour32* const row = &picture.At(0, y);
    const Colour32* const from = &half.At(0, y / 2);
    for (int x = 0; x < picture.Width; ++x) {
      if (row[x].a == 0) row[x] = {from[x / 2].r, from[x / 2].g, from[x / 2].b, 0};
    }
  }
}
void Bleed(Picture& picture) { Bleed(picture, 3); }

}  // namespace Content
