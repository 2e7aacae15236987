// Composed pictures: animals, actions, skins for the screens, news, login bonuses and quests.
#include <fmt/format.h>

#include "engine/base/Files.h"
#include "engine/base/Strings.h"
#include "tools/content/Bundles.h"

namespace Content {

using namespace Engine;

namespace {

constexpr int SMALL = 96, LARGE = 192;

/// Returns a square around the visible part of a drawing.
SvgRegion Close(std::string svg, Point at, double width, double height, int pixels) {
  constexpr double EDGE = 3;
  const Picture whole = std::move(Draw({{svg, at, width, height, 1}}).front());
  const auto shown = VisibleArea(whole);
  const double side = std::max({shown.Width, shown.Height, 1}) + 2 * EDGE;
  const Point middle{at.X + shown.X + shown.Width / 2., at.Y + whole.Height - shown.Y - shown.Height / 2.};
  return {std::move(svg), {middle.X - side / 2, middle.Y - side / 2}, side, side, pixels / side};
}

void AddSquare(IncrementalBuild& build, const std::string& name, const std::string& path,
               std::vector<std::string> sources, std::function<SvgRegion(int pixels)> cut) {
  const size_t leaf = path.rfind('/') + 1;
  build.Add(name, std::move(sources), [=] {
    Products products;
    for (const int pixels : {SMALL, LARGE}) {
      Picture picture = std::move(Draw({cut(pixels)}).front());
      Bleed(picture);
      const std::string folder = path.substr(0, leaf) + (pixels == LARGE ? "2x/" : "");
      products[folder + path.substr(leaf) + ".png"] = picture.ToPng();
    }
    return products;
  });
}

// ---- Animals in their standing pose

/// Returns the colours to replace in a drawing to get a coat with these tones.
Colours Coat(const Drawing& drawing, const Any& tones) {
  Colours exchange;
  const std::function<void(const pugi::xml_node&)> read = [&](const pugi::xml_node& node) {
    std::vector<std::string> paints;
    for (const char* const key : {"fill", "stroke"}) {
      const std::string paint = node.attribute(key).value();
      if (paint.starts_with('#')) paints.push_back(paint.substr(1));
    }
    const std::string names = node.attribute("data-skin").value();
    const auto words = Strings::Words(names);
    for (size_t i = 0; i < words.size() && i < paints.size(); ++i) {
      const std::string tone = TextIn(tones, words[i]);
      if (!tone.empty()) exchange[paints[i]] = tone;
    }
    for (const auto& child : node.children()) read(child);
  };
  read(drawing.Root());
  return exchange;
}

SvgRegion Standing(const std::string& file, const Any& tones, int pixels) {
  const Drawing drawing(file, Coat(Drawing(file), tones));
  const auto isSeen = [](std::string_view id) {
    if (!id.starts_with("f_") || id == "f_shadow") return false;
    const bool isFace = id.starts_with("f_eye") || id.starts_with("f_mouth");
    return !isFace || id == "f_eye" || id == "f_eye.normal" || id == "f_mouth";
  };
  return Close(drawing.Svg(isSeen), drawing.At, drawing.Width, drawing.Height, pixels);
}

// ---- Skins for the screens

/// Returns a skeleton in its setup pose as SVG, with the root at the origin.
std::string AtRest(const std::string& folder, const Any& data) {
  constexpr double UNIT = 100;
  std::map<std::string, std::string> bones;  // transforms of the bones, by name
  for (const Any& bone : std::get<Any::List>(data["bones"].Data)) {
    const auto pair = [&](const char* key, double other) {
      const Any* const value = bone.TryGetValue(key);
      const auto* const list = value ? std::get_if<Any::List>(&value->Data) : nullptr;
      return list ? Point{(*list)[0].As<double>(), (*list)[1].As<double>()} : Point{other, other};
    };
    const Point at = pair("at", 0), scale = pair("scale", 1);
    const Any* const turn = bone.TryGetValue("turn");
    bones[TextIn(bone, "name")] =
        bones[TextIn(bone, "parent")] + fmt::format("translate({} {}) rotate({}) scale({} {})", at.X * UNIT,
                                                    -at.Y * UNIT, turn ? -turn->As<double>() : 0, scale.X, scale.Y);
  }
  std::string svg;
  for (const Any& slot : std::get<Any::List>(data["slots"].Data)) {
    const Any& image = data["skins"]["default"][TextIn(slot, "name")][TextIn(slot, "image")];
    const Drawing drawing(folder + "/" + TextIn(image, "sprite") + ".svg");
    svg += fmt::format(R"svg(<g transform="{} translate({} {})">{}</g>)svg", bones[TextIn(slot, "bone")],
                       -drawing.Anchor.X, -drawing.Anchor.Y, drawing.Svg());
  }
  return svg;
}

void AddFrame(IncrementalBuild& build, const SampleWorld& world, const std::string& code, const std::string& name) {
  const std::string thumbnail = world.Skeletons().at(code + "_thumbnail"),
                    button = world.Skeletons().at(code + "_button");
  AddSquare(build, "frame " + code, "content/item/skin/img/" + code, {thumbnail + "/skeleton.json"}, [=](int pixels) {
    constexpr double REACH = 200;
    const Any data = Any::Deserialize(Engine::Files::Read(thumbnail + "/skeleton.json").value());
    return Close(AtRest(thumbnail, data), {-REACH, -REACH}, 2 * REACH, 2 * REACH, pixels);
  });
  const std::string picture = button + "/GardeningButton.svg";
  build.Add("skin " + code, {picture, name}, [=] {
    const Drawing drawing(picture);
    const Picture sheet = std::move(Draw({drawing.Whole(2)}).front());
    BundleFile bundle;
    bundle.Add(code, "skin", "skin.json",
               Any(Any::Map{{"name", name},
                            {"atlas", code + "_atlas"},
                            {"gardeningButtonFrontSkelKey", code + "_button"},
                            {"userThumbnailSkelKey", code + "_thumbnail"}})
                   .ToString());
    const Any::Map place = SpriteFacts(0, 0, sheet.Width, sheet.Height, drawing.Width, drawing.Height, {0.5, 0.5});
    bundle.AddAtlas(code + "_atlas", sheet, {{"GardeningButton", place}});
    return Products{{"asset/android/skin/" + code + ".ab", bundle.Pack()}};
  });
}

// ---- News

/// Returns twice the size of a node in a layout, for pictures that are shown there without scaling.
Point PageSize(const std::string& layout, const char* node) {
  constexpr double DENSITY = 2;
  pugi::xml_document page;
  page.load_file(layout.c_str());
  const auto found =
      page.find_node([&](const pugi::xml_node& one) { return one.attribute("id").value() == std::string(node); });
  const auto size = Strings::Split(found.attribute("size").value(), ',');
  if (size.size() != 2) throw std::runtime_error(layout + " tells no size of " + node);
  return {std::round(std::stod(std::string(size[0])) * DENSITY), std::round(std::stod(std::string(size[1])) * DENSITY)};
}

/// Returns a card with rounded corners: two hills, a drawing, and words. Without words, the drawing avoids the areas
/// that the game covers with other elements. If `isSmall` is set, it is small and lies at the lower edge.
SvgRegion Card(const Drawing& thing, const std::string& title, const std::string& text, double width, double height,
               bool isSmall) {
  const bool isGround = title.empty() && text.empty() && !isSmall, isTall = height * 2 > width;
  const double size = isSmall ? height * 0.2 : std::min(height * (isGround ? 0.4 : 0.9), width * 0.42);
  const double edge = height * (isGround ? 0.04 : 0.12);
  // A tall card has a separate line for the text below.
  double middle = height * (isTall && !text.empty() ? 0.44 : 0.52);
  if (isGround) middle = height * 0.84 - size / 2;
  if (isSmall) middle = height * 0.87;
  const double textWidth = width - size - 3 * edge, scale = size / std::max(thing.Width, thing.Height);
  const auto words = [&](const std::string& line, double y, double letter, const char* fill) {
    constexpr const char* FORM =
        R"svg(<text x="{0}" y="{1}" font-family="MotoyaLMaru" font-size="{2}" fill="{3}" stroke="{4}" stroke-width="{5}" stroke-linejoin="round">{6}</text>)svg";
    return fmt::format(fmt::runtime(FORM), edge * 1.5, y, letter, "none", "#FFFFFF", letter / 4, line) +
           fmt::format(fmt::runtime(FORM), edge * 1.5, y, letter, fill, "none", 0, line);
  };
  const auto letter = [](const std::string& line, double max, double length) {
    return std::min(max, length / std::max(1., double(Utf8::Length(line))));
  };
  std::string svg = fmt::format(
      R"svg(<defs><clipPath id="card"><rect width="{0}" height="{1}" rx="20"/></clipPath></defs><g clip-path="url(#card)">)svg"
      R"svg(<rect width="{0}" height="{1}" fill="#B4E6F0"/><circle cx="{2}" cy="{3}" r="{4}" fill="#FFFFFF" opacity=".35"/>)svg"
      R"svg(<path d="M0 {5}Q{6} {7} {2} {5}T{0} {3}V{1}H0Z" fill="#A4DAC4"/><path d="M0 {8}Q{6} {9} {2} {8}T{0} {8}V{1}H0Z" fill="#A9D56F"/>)svg",
      width, height, width * 0.55, height * 0.5, height * 0.6, height * 0.6, width * 0.25, height * 0.35, height * 0.84,
      height * 0.68);
  svg += fmt::format(R"svg(<g transform="translate({} {}) scale({}) translate({} {})">{}</g></g>)svg",
                     width - edge - size / 2, middle, scale, -thing.At.X - thing.Width / 2,
                     -thing.At.Y - thing.Height / 2, thing.Svg());
  if (!title.empty())
    svg += words(title, height * (text.empty() ? 0.58 : 0.46), letter(title, height * 0.22, textWidth), "#9E4547");
  if (!text.empty())
    svg += words(text, height * (isTall ? 0.93 : 0.72),
                 letter(text, height * 0.13, isTall ? width - 3 * edge : textWidth), "#7F5835");
  return {svg, {0, 0}, width, height, 1};
}

}  // namespace

void AddCards(IncrementalBuild& build, const SampleWorld& world) {
  const Any& coats = world.Tones()["animals"];
  for (const Any& row : world.Rows("people", "animals")) {
    const auto add = [&](const std::string& drawing, const std::string& code, const Any& tones) {
      const std::string file = world.Drawn("people", drawing);
      AddSquare(build, "animal " + code, "content/item/farmanimal/img/" + code, {file, tones.ToString()},
                [=](int pixels) { return Standing(file, tones, pixels); });
    };
    const std::string code = TextIn(row, "code");
    for (const std::string age : {"", "_child"}) {
      if (!world.Find(code + age)) continue;
      add(code + age, code + age, Any::Map());
      for (const auto& [color, tones] : std::get<Any::Map>(coats.Data)) {
        if (color.starts_with(code + "_")) add(code + age, color + age, tones);
      }
    }
  }
  for (const Any& row : world.Rows("people", "actions")) {
    const std::string code = TextIn(row, "code"), file = world.Drawn("people", code);
    build.Add("action " + code, {file}, [=] {
      return Products{
          {"content/item/action/img/" + code + ".png", Draw({Drawing(file).Fitted(LARGE)}).front().ToPng()}};
    });
  }
  for (const Any& row : world.Rows("notices", "frames")) {
    AddFrame(build, world, TextIn(row, "code"), TextIn(row, "name"));
  }

  const auto card = [&](const std::string& path, const Any& row, const std::string& picture, Point size,
                        const char* table = "notices", bool isSmall = false) {
    const auto look = world.LookAt(table, picture);
    const std::string title = TextIn(row, "title"), text = TextIn(row, "text");
    build.Add("card " + path,
              {look.File, title, text, fmt::format("{} x {}{}", size.X, size.Y, isSmall ? " small" : "")}, [=] {
                const Picture drawn =
                    std::move(Draw({Card(look.Read(), title, text, size.X, size.Y, isSmall)}).front());
                return Products{{"content/information/" + path + ".png", drawn.ToPng()}};
              });
  };
  for (const Any& row : world.Rows("notices", "banners")) {
    card("banner/" + TextIn(row, "code"), row, TextIn(row, "picture"), {560, 140});  // height of banners in the game
  }
  const Point pickup = PageSize(world.Path("assets/layouts/notice/Pickup.xml"), "pickup");
  for (const Any& row : world.Rows("notices", "pickups")) {
    card("pickup/" + TextIn(row, "code"), row, TextIn(row, "picture"), pickup);
  }
  const Point bonus = PageSize(world.Path("assets/layouts/notice/BonusPage.xml"), "backgroundImage");
  for (const auto& [type, picture] :
       std::initializer_list<std::pair<std::string, std::string>>{{"beginner", "thumb-npc_merle"},
                                                                  {"normal", "thumb-spine_npc_non"},
                                                                  {"special", "material_crystal_star"},
                                                                  {"comeback", "thumb-spine_npc_grandpa"}}) {
    // The card "beginner" covers the first seven days. On all others the game shows tomorrow's gift on top.
    card("loginbonus/loginbonus_" + type, Any::Map(), picture, bonus, "notices", type != "beginner");
  }

  const auto icon = [&](const std::string& code, const std::string& picture) {
    const auto look = world.LookAt("quests", picture);
    build.Add("quest " + code, look.Sources(), [=] {
      return Products{
          {"content/information/quest/" + code + ".png", Draw({look.Read().Fitted(SMALL)}).front().ToPng()}};
    });
  };
  const Point page = PageSize(world.Path("assets/layouts/quest/TopPage.xml"), "topicImage");
  const auto topic = [&](const Any& row, const std::string& picture) {
    card("pickup/topic_" + TextIn(row, "code"), row, picture, page, "quests");
  };
  for (const Any& row : world.Rows("quests", "stories")) {
    icon(TextIn(row, "code"), TextIn(row, "picture"));
    topic(row, TextIn(row, "picture"));
  }
  for (const Any& row : world.Rows("quests", "events")) {
    const std::string picture = "icon_area_icon_" + TextIn(row, "place");
    icon("quest_icon_" + TextIn(row, "code"), picture);
    topic(row, picture);
  }
}

}  // namespace Content
