// Plants, soils, and thumbnails of all items.
#include <fmt/format.h>

#include "game/avatar/rig/AvatarLayerConfiguration.h"
#include "tools/content/Bundles.h"

namespace Content {

using namespace Engine;

// ---- Plants

static Products MakePlant(const SampleWorld& world, const std::string& code) {
  Any::Map document;
  Products products;
  for (const int level : {3, 4}) {
    const Drawing drawing(world.Drawn("plants", fmt::format("{}-{}", code, level)));
    // The client centres the picture on the cell, so the stem has to be in the middle.
    const double half = std::max(drawing.Anchor.X - drawing.At.X, drawing.At.X + drawing.Width - drawing.Anchor.X);
    const SvgRegion cut{drawing.Svg(), {drawing.Anchor.X - half, drawing.At.Y}, 2 * half, drawing.Height, 1};
    Picture picture = std::move(Draw({cut}).front());
    Bleed(picture);
    const std::string name = fmt::format("level{}", level - 1);
    document[name] = Any::Map{{"x", -picture.Width / 2},
                              {"y", drawing.At.Y - drawing.Anchor.Y},
                              {"width", picture.Width},
                              {"height", picture.Height}};
    products[fmt::format("content/item/plant/object/2x/{}_{}.png", code, name)] = picture.ToPng();
  }
  products["content/item/plant/json/" + code + ".json"] = Any(std::move(document)).ToString();
  return products;
}

void AddPlants(IncrementalBuild& build, const SampleWorld& world) {
  for (const Any& row : world.Rows("plants", "plants")) {
    const std::string code = TextIn(row, "code");
    build.Add(code, {world.Drawn("plants", code + "-3"), world.Drawn("plants", code + "-4")},
              [&world, code] { return MakePlant(world, code); });
  }
  for (const Any& row : world.Rows("plants", "soils")) {
    const std::string code = TextIn(row, "code"), file = world.Drawn("plants", code);
    build.Add(code, {file}, [code, file] {
      Picture picture = std::move(Draw({Drawing(file).Whole(1)}).front());
      Bleed(picture);
      return Products{{"content/item/soil/object/2x/" + code + ".png", picture.ToPng()}};
    });
  }
}

void AddSprouts(IncrementalBuild& build, const SampleWorld& world) {
  for (const std::string sprout : {"plant_common_level1", "plant_common_level2"}) {
    const std::string file = world.Drawn("plants", sprout);
    build.Add(sprout, {file}, [sprout, file] {
      Picture picture = std::move(Draw({Drawing(file).Whole(1)}).front());
      Bleed(picture);
      return Products{{"Content/Area/" + sprout + ".png", picture.ToPng()}};
    });
  }
}

// ---- Thumbnails

namespace {

constexpr int SMALL = 96, LARGE = 192;

/// Returns whether the item has a fine thumbnail. A few have none, so that the fallback to the coarse one is tested,
/// too.
bool HasFineOne(const std::string& code) { return uint32_t(HashForLists(code)) % 7 != 0; }

Products Thumbnails(const std::string& folder, const std::string& code,
                    const std::function<SvgRegion(int pixels)>& cut) {
  auto pictures = Draw({cut(SMALL), cut(LARGE)});
  Products products;
  for (const size_t i : {0, 1}) {
    Bleed(pictures[i]);
    if (i == 0 || HasFineOne(code)) products[folder + (i ? "2x/" : "") + code + ".png"] = pictures[i].ToPng();
  }
  return products;
}

/// Returns the thumbnail of scenery, which is far wider than high: the part above the garden, with rounded corners.
SvgRegion Scenery(const Drawing& drawing, int pixels) {
  const bool isSky = !drawing.Band.empty(), isFoundation = drawing.Name.find("_foundation_") != drawing.Name.npos;
  if (isFoundation) return drawing.Fitted(pixels);
  // The background is best shown by its part to the left of the lawn.
  const bool isLand = drawing.Name.find("_background_") != drawing.Name.npos;
  const double side = isLand ? 620 : std::min(drawing.Height, 2200.);
  const double left = drawing.At.X + drawing.Width / 2 - (isLand ? 1110 : side / 2);
  const double top = isSky ? drawing.At.Y + drawing.Height - side : drawing.At.Y;
  std::string behind = "#CDE9F4";
  if (isSky) behind = "#" + drawing.Band[1];
  const std::string print = fmt::format(
      R"svg(<defs><clipPath id="print"><rect x="{0}" y="{1}" width="{2}" height="{2}" rx="{3}"/></clipPath></defs>)svg"
      R"svg(<g clip-path="url(#print)"><rect x="{0}" y="{1}" width="{2}" height="{2}" fill="{4}"/>{5}</g>)svg",
      left, top, side, side / 6, behind, drawing.Svg());
  return {print, {left, top}, side, side, pixels / side};
}

/// Returns the thumbnail of clothes as worn by a standing avatar, from the front, or from behind if more can be seen
/// there.
SvgRegion Standing(const Drawing& drawing, int pixels) {
  // Adds the layers in the order of the rig, back to front.
  const auto body = [&](char side, const Halvo::IAvatarConfiguration& rig, bool isSeen = false) {
    std::string svg;
    for (const auto& node : rig.List()) {
      // Skips other expressions of the face.
      if (node.code.starts_with("f_eye_") || node.code.starts_with("f_mouth_")) continue;
      for (const auto& group : drawing.Root().children("g")) {
        const std::string_view id = group.attribute("id").value();
        if (isSeen && id == "f_bodyOutBack") continue;  // the body hides this layer
        if (id.starts_with(side) && (id == node.code || id == node.code + ".blink1")) svg += Drawing::TextOf(group);
      }
    }
    return drawing.WithDefinitions(svg);
  };
  constexpr double COARSE = 0.25, REACH = 480;
  const auto whole = [&](std::string svg) {
    return SvgRegion{
        std::move(svg), {drawing.Anchor.X - REACH, drawing.Anchor.Y - REACH}, 2 * REACH, 2 * REACH, COARSE};
  };
  const auto& front = *Halvo::AvatarFrontLayerConfiguration::Shared();
  const std::vector<SvgRegion> sides{whole(body('f', front)),
                                     whole(body('b', *Halvo::AvatarBackLayerConfiguration::Shared())),
                                     whole(body('f', front, true))};
  const auto coarse = Draw(sides);
  const auto count = [](const Picture& picture) {
    return std::ranges::count_if(picture.Pixels, [](auto pixel) { return pixel.a > 0; });
  };
  const size_t side = count(coarse[1]) > 2 * count(coarse[2]) ? 1 : 0;
  const auto shown = VisibleArea(coarse[side]);
  const double extent = std::max({shown.Width, shown.Height, 1}) / COARSE + 8;
  const Point middle{drawing.Anchor.X - REACH + (shown.X + shown.Width / 2.) / COARSE,
                     drawing.Anchor.Y - REACH + (coarse[side].Height - shown.Y - shown.Height / 2.) / COARSE};
  return {sides[side].Svg, {middle.X - extent / 2, middle.Y - extent / 2}, extent, extent, pixels / extent};
}

}  // namespace

void AddThumbnails(IncrementalBuild& build, const SampleWorld& world) {
  const auto add = [&](const std::string& folder, const std::string& code, const SampleWorld::Look& look, auto cut) {
    auto sources = look.Sources();
    sources.push_back(folder);
    build.Add("small " + folder + code, sources, [=] {
      const Drawing drawing = look.Read();
      return Thumbnails(folder, code, [&](int pixels) { return cut(drawing, pixels); });
    });
  };
  const auto fitted = [](const Drawing& drawing, int pixels) { return drawing.Fitted(pixels); };
  const auto folder = [](const std::string& category) { return "content/item/" + category + "/img/"; };

  for (const auto& [table, section] : std::initializer_list<std::pair<std::string, std::string>>{
           {"furniture", "furniture"}, {"plants", "soils"}, {"items", "items"}}) {
    for (const Any& row : world.Rows(table, section)) {
      const std::string code = TextIn(row, "code");
      // A hidden entrance has a thumbnail, since it can be bought.
      const bool isDrawn = !IsSet(row, "hidden") || world.Find(code);
      if (!isDrawn || code == "tf_1" || code.find(':') != code.npos) continue;
      add(folder(CategoryOf(code)), code, world.LookOf(table, row), fitted);
    }
  }
  for (const Any& row : world.Rows("plants", "plants")) {
    const std::string code = TextIn(row, "code");
    add(folder("plant"), code, world.LookAt("plants", code + "-4"), fitted);
  }
  for (const Any& row : world.Rows("furniture", "scenery")) {
    const std::string code = TextIn(row, "code"), drawing = code + (code.find("_landsky_") == code.npos ? "" : "_pm");
    add(folder("furniture"), code, world.LookAt("furniture", drawing), Scenery);
  }
  for (const Any& row : world.Rows("clothes", "clothes")) {
    const std::string code = TextIn(row, "code");
    // Effects are animated, so their thumbnail shows a drawing from their skeleton.
    const std::string effect =
        "spine_" + code.substr(code.rfind("_avatareffect") == code.npos ? 0 : code.find("avatareffect"));
    if (const auto skeleton = world.Skeletons().find(effect); skeleton != world.Skeletons().end()) {
      const SampleWorld::Look look{.File = skeleton->second +
                                           (code.find("star") != code.npos ? "/star.svg" : "/petal.svg")};
      add(folder("cloth"), code, look, fitted);
    } else {
      add(folder(CategoryOf(code)), code, world.LookOf("clothes", row), Standing);
    }
  }
  for (const Any& row : world.Rows("shops", "sets"))
    add(folder("itemset"), TextIn(row, "code"), world.LookOf("shops", row), fitted);

  // Currencies and other things that are counted.
  for (const auto& [icon, drawing] :
       std::initializer_list<std::pair<std::string, std::string>>{{"icon_niwa", "ui/level"},
                                                                  {"icon_ranking", "icon_ranking"},
                                                                  {"icon_stamina", "ui/stamina"},
                                                                  {"icon_divur", "ui/coin"},
                                                                  {"icon_gem", "ui/gem"},
                                                                  {"icon_lune", "icon_lune"},
                                                                  {"icon_lunepart", "icon_lunepart"},
                                                                  {"icon_design", "icon_design"}}) {
    const auto look = world.LookAt("items", drawing);
    build.Add("status " + icon, look.Sources(), [icon = icon, look] {
      constexpr double AIR = 0.35;  // margin: many icons appear at once and would hide the avatar
      const Drawing read = look.Read();
      auto pictures = Draw({read.Fitted(SMALL, AIR), read.Fitted(LARGE, AIR)});
      return Products{{"content/item/status/" + icon + ".png", pictures[0].ToPng()},
                      {"content/item/status/2x/" + icon + ".png", pictures[1].ToPng()}};
    });
  }
  for (const auto& name : world.Names("crystal_badge_"))
    add("content/item/crystal/img/", name, world.LookAt("items", name), fitted);

  // Items that avatars hold up when they use them.
  for (const Any& row : world.Rows("items", "items")) {
    const std::string code = TextIn(row, "code");
    if (!code.starts_with("instant_") || code.find(':') != code.npos) continue;
    const auto look = world.LookOf("items", row);
    build.Add("option " + code, look.Sources(), [look, code] {
      const Bytes png = Draw({look.Read().Fitted(SMALL)}).front().ToPng();
      Products products{{"content/item/instant/option/" + code + ".png", png}};
      for (const std::string shared : {"instant_boost", "instant_luck", "instant_shizukusan"}) {
        if (!code.starts_with(shared)) continue;
        products["content/item/instant/option/" + shared + "_all.png"] = png;
        products["content/item/instant/img/" + shared + "_all.png"] = png;
      }
      return products;
    });
  }
  const auto missing = world.LookAt("items", "ui/empty");
  build.Add("missing", missing.Sources(), [missing] {
    return Products{{"content/item/missing.png", Draw({missing.Read().Fitted(SMALL)}).front().ToPng()}};
  });
}

}  // namespace Content
