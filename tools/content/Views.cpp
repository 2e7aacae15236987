// Views of gardens and places, for the design book and the map.
#include <fmt/format.h>

#include "tools/content/Bundles.h"

namespace Content {

using namespace Engine;

namespace {

/// Collects drawings on the ground and sorts them from back to front.
class View {
 public:
  explicit View(const SampleWorld& world) : _world(world) {}

  /// Adds furniture. `cell` is its first cell.
  void Put(const Any& row, const std::string& cell, int direction) {
    const auto [x, y, z] = Split(cell);
    std::string name = TextIn(row, "picture");
    if (name.empty()) name = TextIn(row, "code");
    bool isMirrored = direction % 2 == 1;
    if (direction >= 2 && _world.Find(name + ".f2")) name += ".f2";
    const std::string plain = name.substr(0, name.find(".f2"));
    if (isMirrored && _world.Find(plain + ".f1")) {
      name = plain + ".f1";
      isMirrored = direction == 3;
    }
    int left = INT_MAX, right = INT_MIN, back = INT_MAX, front = INT_MIN;
    for (const int i : {0, NumberIn(row, "width", 1) - 1}) {
      for (const int j : {0, NumberIn(row, "depth", 1) - 1}) {
        const auto [a, b] = direction == 0   ? std::pair(i, j)
                            : direction == 1 ? std::pair(j, -i)
                            : direction == 2 ? std::pair(-i, -j)
                                             : std::pair(-j, i);
        left = std::min(left, x + a), right = std::max(right, x + a);
        back = std::min(back, y + b), front = std::max(front, y + b);
      }
    }
    const Point at{32. * (left + right - back - front), 16. * (left + right + back + front + 2) - 2 * z};
    const bool isFlat = NumberIn(row, "height") == 0 && IsSet(row, "walk");
    Add(_world.LookAt("furniture", name, TextIn(row, "color")), at, isMirrored,
        {!isFlat, double(left + right + back + front), double(z)});
  }
  /// Adds a soil or a plant in the centre of a cell.
  void Put(const std::string& drawing, const std::string& cell, bool isFlat) {
    const auto [x, y, z] = Split(cell);
    Add(_world.LookAt("places", drawing), {64. * (x - y), 32. * (x + y + 1)}, false, {!isFlat, 2. * (x + y), 1});
  }
  std::string Svg() {
    std::ranges::stable_sort(_items, {}, &Item::Order);
    std::string svg;
    for (const Item& item : _items) svg += item.Svg;
    return svg;
  }

 private:
  using Order = std::tuple<bool, double, double>;
  struct Item {
    Content::View::Order Order;
    std::string Svg;
  };

  static std::tuple<int, int, int> Split(const std::string& cell) {
    int x = 0, y = 0, z = 0;
    std::sscanf(cell.c_str(), "%d_%d_%d", &x, &y, &z);
    return {x, y, z};
  }
  void Add(const SampleWorld::Look& look, Point at, bool isMirrored, Order order) {
    const Drawing drawing = look.Read();
    _items.push_back(
        {order, fmt::format(R"svg(<g transform="translate({} {}) scale({} 1) translate({} {})">{}</g>)svg", at.X, at.Y,
                            isMirrored ? -1 : 1, -drawing.Anchor.X, -drawing.Anchor.Y, drawing.Svg())});
  }

  const SampleWorld& _world;
  std::vector<Item> _items;
};

const Any::List& ListIn(const Any& row, std::string_view key) {
  static const Any::List NONE;
  const Any* const value = row.TryGetValue(key);
  const auto* const list = value ? std::get_if<Any::List>(&value->Data) : nullptr;
  return list ? *list : NONE;
}

/// Returns the whole place as SVG, with the sky, in the game's drawing order.
std::string Draw(const SampleWorld& world, const Any& place) {
  std::map<std::string, const Any*> furniture;
  for (const Any& row : world.Rows("furniture", "furniture")) furniture[TextIn(row, "code")] = &row;
  View view(world);
  for (const Any& row : ListIn(place, "pieces")) {
    const auto piece = furniture.find(TextIn(row, "code"));
    if (piece == furniture.end() || IsSet(*piece->second, "hidden") || piece->first == "tf_1") continue;
    for (const Any& cell : ListIn(row, "cells"))
      view.Put(*piece->second, cell.As<std::string>(), NumberIn(row, "direction"));
  }
  for (const Any& row : ListIn(place, "soils")) {
    const std::string plant = TextIn(row, "plant");
    const int grown = NumberIn(row, "grown");
    for (const Any& cell : ListIn(row, "cells")) {
      view.Put(TextIn(row, "code"), cell.As<std::string>(), true);
      if (plant.empty()) continue;
      const std::string level = grown == 100 ? "-4" : "-3";
      view.Put(grown < 50 ? "plant_common_level1" : plant + level, cell.As<std::string>(), false);
    }
  }

  std::string svg;
  const auto surround = [&](const std::string& kind, const std::string& end) {
    const std::string code = TextIn(place, kind);
    const Drawing drawing =
        world.LookAt("places", (code.empty() ? "furniture_" + kind + "_1908_standard" : code) + end).Read();
    if (!drawing.Band.empty()) {
      std::string stops;
      for (size_t i = 0; i + 1 < drawing.Band.size(); i += 2) {
        stops += fmt::format(R"svg(<stop offset="{}%" stop-color="#{}"/>)svg", 100 - std::stoi(drawing.Band[i]),
                             drawing.Band[i + 1]);
      }
      svg += fmt::format(R"svg(<defs><linearGradient id="air" x2="0" y2="1">{}</linearGradient></defs>)svg"
                         R"svg(<rect x="-6144" y="-1956" width="12288" height="5332" fill="url(#air)"/>)svg",
                         stops);
    }
    svg += fmt::format(R"svg(<g transform="translate({} {})">{}</g>)svg", -drawing.Anchor.X, -drawing.Anchor.Y,
                       drawing.Svg());
  };
  surround("landsky", "_am");
  surround("foundation", "");
  surround("background", "");
  svg += view.Svg();
  surround("foreground", "");
  surround("foundation", "_front");
  return svg;
}

/// Returns everything that the view of a place depends on: its description and all drawings.
std::vector<std::string> DrawingsOf(const SampleWorld& world, const Any& place) {
  std::set<std::string> names{"plant_common_level1"};
  for (const char* const kind : {"landsky", "background", "foreground", "foundation"}) {
    const std::string code = TextIn(place, kind);
    names.insert(code.empty() ? fmt::format("furniture_{}_1908_standard", kind) : code);
  }
  for (const Any& row : ListIn(place, "pieces")) names.insert(TextIn(row, "code"));
  for (const Any& row : ListIn(place, "soils")) {
    names.insert(TextIn(row, "code"));
    if (const std::string plant = TextIn(row, "plant"); !plant.empty()) names.insert(plant);
  }
  for (const Any& row : world.Rows("furniture", "furniture")) {
    if (const std::string picture = TextIn(row, "picture"); names.contains(TextIn(row, "code")) && !picture.empty()) {
      names.insert(picture);
    }
  }
  std::vector<std::string> sources{place.ToString()};
  for (const std::string& name : names) {
    for (const std::string& drawing : world.Names(name)) sources.push_back(*world.Find(drawing));
  }
  return sources;
}

/// Returns the area around the entrance.
SvgRegion Around(const std::string& svg, const Any& place, double width, double height, double pixelsHigh) {
  const Any& entry = place["entry"];
  const double middle = std::max(NumberIn(place, "width", 28), 1) / 4.;
  const double x = (NumberIn(entry, "x") + middle) / 2, y = (NumberIn(entry, "y") + middle) / 2;
  return {svg, {64 * (x - y) - width / 2, 32 * (x + y) - height * 0.66}, width, height, pixelsHigh / height};
}

}  // namespace

void AddViews(IncrementalBuild& build, const SampleWorld& world) {
  const auto with = [&](const Any& place) { return DrawingsOf(world, place); };
  for (const Any& design : world.Rows("places", "designs")) {
    for (const Any& garden : world.Rows("places", "gardens")) {
      if (TextIn(garden, "code") != TextIn(design, "garden")) continue;
      const std::string code = TextIn(design, "code");
      build.Add("view " + code, with(garden), [&world, &garden, code] {
        // Aspect ratios of the frames in the design book.
        constexpr double HEIGHT = 800, WIDE = HEIGHT * 314 / 177, SMALL = HEIGHT * 92 / 49;
        const std::string svg = Draw(world, garden);
        const auto pictures = Draw({Around(svg, garden, WIDE, HEIGHT, 531), Around(svg, garden, SMALL, HEIGHT, 147)});
        return Products{{"content/design/thumb/" + code + ".png", pictures[0].ToPng()},
                        {"content/design/thumb/" + code + "_s.png", pictures[1].ToPng()}};
      });
    }
  }
  // Backgrounds for shared pictures.
  for (const Any& row : world.Rows("notices", "shareBackgrounds")) {
    const std::string code = TextIn(row, "code"), background = TextIn(row, "picture");
    const std::string land = background.substr(background.find("_background_") + 12);
    Any::Map place{{"background", background}};
    for (const std::string kind : {"landsky", "foreground", "foundation"})
      place[kind] = "furniture_" + kind + "_" + land;
    build.Add("view " + code, with(place), [&world, place = Any(std::move(place)), code] {
      const SvgRegion cut{Draw(world, place), {-1100, -500}, 2200, 1240, 640 / 1240.};
      return Products{{"content/profile/share/" + code + ".png", Draw({cut}).front().ToPng()}};
    });
  }
  for (const Any& place : world.Rows("places", "places")) {
    const std::string name = "area_thumbnail_" + TextIn(place, "code");
    if (ListIn(place, "pieces").empty()) continue;
    build.Add("view " + name, with(place), [&world, &place, name] {
      constexpr double HEIGHT = 720, WIDTH = HEIGHT * 156 / 110;
      BundleFile bundle;
      bundle.AddSprite(name, Draw({Around(Draw(world, place), place, WIDTH, HEIGHT, 220)}).front());
      return Products{{"asset/android/area/thumb_" + name + ".ab", bundle.Pack()}};
    });
  }
}

}  // namespace Content
