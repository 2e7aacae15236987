// Pictures of people, quests, catches and news, name plates, films, music and prices.
#include <fmt/format.h>

#include "engine/base/Files.h"
#include "engine/base/Strings.h"
#include "game/protocol/commands/CutScenes.h"
#include "tools/content/Bundles.h"
#include "tools/sound/Sound.h"

namespace Content {

using namespace Engine;

namespace {

/// Adds a picture in its own size, or fitted into a square.
void AddPicture(IncrementalBuild& build, const SampleWorld& world, const std::string& path, const std::string& drawing,
                int square = 0, int scale = 2) {
  const auto look = world.LookAt("notices", drawing);
  build.Add("picture " + path, {look.File, std::to_string(square), std::to_string(scale)}, [=] {
    const Drawing read = look.Read();
    Picture picture = std::move(Draw({square ? read.Fitted(square) : read.Whole(float(scale))}).front());
    Bleed(picture);
    return Products{{"content/" + path + ".png", picture.ToPng()}};
  });
}

/// Adds a bundle with a single picture.
void AddSprite(IncrementalBuild& build, const SampleWorld& world, const std::string& path, const std::string& name,
               const std::string& drawing) {
  const auto look = world.LookAt("notices", drawing);
  build.Add("bundle " + path, look.Sources(), [=] {
    Picture picture = std::move(Draw({look.Read().Whole(2)}).front());
    Bleed(picture);
    BundleFile bundle;
    bundle.AddSprite(name, picture);
    return Products{{"asset/android/" + path + ".ab", bundle.Pack()}};
  });
}

/// Returns a name plate. `margin`: space below the plate, for characters with high hats.
SvgRegion Label(const Drawing& plate, const std::string& name, int margin, int density) {
  constexpr double HEIGHT = 36, SIZE = 18;
  constexpr double LEAF = 22, END = 18;  // widths of both ends of the plate, which aren't stretched
  // Both ends are whole pixels wide, so that no seams are visible.
  const double left = std::round(LEAF * HEIGHT / plate.Height), right = std::round(END * HEIGHT / plate.Height);
  const double text = SIZE * double(Engine::Utf8::Length(name)), width = left + text + 13;
  const auto part = [&](double x, double wide, double from, double size) {
    return fmt::format(
        R"svg(<svg x="{}" width="{}" height="{}" viewBox="{} 0 {} {}" preserveAspectRatio="none">{}</svg>)svg", x, wide,
        HEIGHT, from, size, plate.Height, plate.Svg());
  };
  const std::string svg =
      part(0, left, 0, LEAF) + part(left, width - left - right, plate.Width / 2, 1) +
      part(width - right, right, plate.Width - END, END) +
      fmt::format(
          R"svg(<text x="{}" y="{}" font-family="MotoyaLMaru" font-size="{}" text-anchor="middle" fill="#7F5835">{}</text>)svg",
          left - 1 + text / 2, HEIGHT / 2 + SIZE * 0.36, SIZE, name);
  return {svg, {0, 0}, width, HEIGHT + margin, double(density)};
}

bool HasDetails(const Halvo::ScenarioGambitData& film) {
  const Halvo::ScenarioGambitSceneData usual;
  const auto usesMore = [&](auto& step) { return step && (!step->Params.empty() || step->Ease != usual.Ease); };
  return !film.Events.empty() ||
         std::ranges::any_of(film.Scenes, [&](auto& scene) { return std::ranges::any_of(scene, usesMore); });
}

}  // namespace

void AddOthers(IncrementalBuild& build, const SampleWorld& world) {
  // People: portraits and name plates.
  const std::map<std::string, int> margins{
      {"npc_emily", 52}, {"npc_sitola", 52}, {"npc_mary", 50}, {"npc_nasark", 46}, {"npc_rodera", 32}};
  const auto label = [&](const std::string& code, const std::string& name, int density = 2) {
    const auto look = world.LookAt("people", "label");
    const int margin = margins.contains(code) ? margins.at(code) : 0;
    build.Add("label " + code, {look.File, name, std::to_string(margin), std::to_string(density)}, [=] {
      const Picture picture = std::move(Draw({Label(look.Read(), name, margin, density)}).front());
      return Products{{"content/npc/label/" + code + ".png", picture.ToPng()}};
    });
  };
  for (const Any& row : world.Rows("people", "people")) {
    const std::string code = TextIn(row, "code"), name = TextIn(row, "name");
    AddPicture(build, world, "npc/thumb/" + code, "thumb-" + code, 192);
    if (!name.empty()) label(code, name);
    const auto* const skins = std::get_if<Any::List>(&row["skins"].Data);
    for (const Any& skin : skins && !name.empty() ? *skins : Any::List())
      label(code + "_" + skin.As<std::string>(), name);
  }
  label("furniture_admin_gachastand-_-1908_area", "ガチャの き", 1);  // above furniture, one pixel is one unit

  // Catches, titles and tasks.
  for (const Any& row : world.Rows("fishing", "fish")) {
    const std::string code = TextIn(row, "code");
    AddPicture(build, world, "fishing/fish/" + code, code);
  }
  for (const auto& name : world.Names("fishing_area_")) {
    const bool isTitle = name.find("title") != name.npos;  // titles have three units per canvas unit
    AddPicture(build, world, std::string("fishing/area/") + (isTitle ? "title/" : "thumb/") + name, name, 0,
               isTitle ? 1 : 2);
  }
  for (const Any& row : world.Rows("shops", "gemProducts")) {
    const std::string code = TextIn(row, "code");
    AddPicture(build, world, "gemshop/img/" + code, code);
  }
  for (const auto& name : world.Names("trophy-")) AddPicture(build, world, "trophy/" + name.substr(7), name);
  for (const auto& name : world.Names("task-")) AddPicture(build, world, "quest/task/task_" + name.substr(5), name);
  for (const auto& name : world.Names("gacha_listbanner_")) {
    for (const std::string folder : {"gacha/listbanner/", "information/banner/"})
      AddPicture(build, world, folder + name, name);
  }

  // Bundles: banners and places of the map.
  for (const Any& row : world.Rows("shops", "gachas")) {
    const std::string code = TextIn(row, "code");
    AddSprite(build, world, "gacha/" + code, code, code);
  }
  for (const auto& name : world.Names("icon_area_icon_"))
    AddSprite(build, world, "area/" + name, name.substr(name.find('_') + 1), name);

  std::set<std::string> slides;
  for (const Any& row : world.Rows("notices", "help")) {
    for (const Any& slide : std::get<Any::List>(row["slides"].Data)) slides.insert(TextIn(slide, "picture"));
  }
  slides.erase("");
  for (const std::string& name : slides) AddSprite(build, world, "faq/" + name, name, name);

  // Films in binary form. Those that use more than this format supports exist only as text, and so does one more, as an
  // example.
  const std::string films = world.Path("sandbox/world/films");
  for (const auto& file : Engine::Files::List(films, "*.json")) {
    const std::string path = films + "/" + file, name = file.substr(0, file.size() - 5);
    build.Add("film " + name, {path}, [path, name] {
      const Bytes text = Engine::Files::Read(path).value();
      Products products{{"content/cinema/script/" + name + ".json", text}};
      if (name == "story01_01") return products;
      const JsonRef json = Engine::Json::Parse(text);
      Halvo::ScenarioGambitData film;
      Engine::ReadJson(*json, film);
      if (HasDetails(film)) return products;
      flatbuffers::FlatBufferBuilder builder;
      builder.Finish(film.ExportFBS(builder));
      products["content/cinema/script/" + name + ".bin"] = {reinterpret_cast<const char*>(builder.GetBufferPointer()),
                                                            builder.GetSize()};
      return products;
    });
  }

  const std::string scores = world.Path("assets/world/music");
  for (const auto& file : Engine::Files::List(scores, "*.score")) {
    const std::string path = scores + "/" + file, name = file.substr(0, file.size() - 6);
    build.Add("music " + name, {path}, [path, name] {
      BundleFile bundle;
      bundle.Add(name, "clip", "clip.ogg",
                 Sound::ToOgg(Sound::Play(Sound::ReadScore(Engine::Files::Read(path).value()))));
      return Products{{"asset/android/sound/" + name + ".ab", bundle.Pack()}};
    });
  }

  // Prices in the phone's shop.
  Any::List prices;
  for (const Any& row : world.Rows("shops", "gemProducts")) prices.push_back(NumberIn(row, "yen"));
  const std::string text = Any(Any::Map{{"apple", std::move(prices)}}).ToString();
  build.Add("price", {text}, [text] { return Products{{"content/price.json", text}}; });
}

}  // namespace Content
