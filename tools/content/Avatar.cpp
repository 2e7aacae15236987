#include "tools/content/Avatar.h"

#include <fmt/format.h>

#include "engine/base/Files.h"
#include "engine/base/Strings.h"
#include "engine/render/PicturePackage.h"
#include "game/avatar/npc/NPCFrontView.h"
#include "game/core/services/SpriteData.h"
#include "tools/content/IncrementalBuild.h"
#include "tools/content/Sheet.h"

namespace Content {

using namespace Engine;
using namespace Halvo;

namespace {

constexpr double UNIT = 180;  // units of the drawings per unit of the rig

/// Resolution of the sheets.
struct Quality {
  std::string Folder;  // prefix in paths
  int Scale;           // pixels per hundredth of the rig's unit
};
const Quality QUALITIES[]{{"", 3}, {"2x/", 2}};

/// Parts that players choose by number, with the number of choices. Those without a drawing use that of the next lower
/// number.
constexpr std::pair<std::string_view, int> NUMBERED[]{{"f_face", 9},       {"f_nose", 49},     {"f_eyebrow", 47},
                                                      {"f_eye", 96},       {"f_mouth", 56},    {"f_beard", 28},
                                                      {"b_beard", 28},     {"f_option", 10},   {"f_frontHair", 43},
                                                      {"b_frontHair", 43}, {"f_backHair", 56}, {"b_backHair", 56}};

/// Sheets that also ship with the client, so that avatars have a body and a face even if downloads fail.
constexpr std::string_view ALWAYS_THERE[]{"f_body",   "f_body_2", "body_back_3", "b_body",
                                          "f_face_0", "b_face_0", "f_eye_37",    "f_mouth_20"};

/// Returns the joint of a layer in any of the rigs. Layers that follow a moving part share its joint.
std::optional<Vec2> Joint(std::string_view layer) {
  static const auto joints = [] {
    std::map<std::string, Vec2, std::less<>> joints;
    for (const auto& rig : {NPCFrontLayerConfiguration::Shared(), AvatarFrontLayerConfiguration::Shared(),
                            AvatarBackLayerConfiguration::Shared()}) {
      std::map<std::string_view, Vec2> tops;
      for (const auto& node : rig->List()) {
        if (node.path.empty()) tops[node.code] = node.position.Flat();
      }
      for (const auto& [part, followers] : rig->ChildPartDic()) {
        for (const std::string& follower : followers) tops[follower] = tops[part];
      }
      for (const auto& node : rig->List()) {
        joints[node.code] = tops[node.path.empty() ? std::string_view(node.code)
                                                   : std::string_view(node.path).substr(0, node.path.find('/'))];
      }
    }
    return joints;
  }();
  const auto found = joints.find(layer);
  if (found == joints.end()) throw std::runtime_error("people have no layer " + std::string(layer));
  return found->second * float(UNIT);
}

/// A drawing, and the kind of sheet to make from it.
struct Job {
  std::string Name, Drawing;
  std::vector<std::string> Codes;  // codes of the items that use the sheet
  enum class Kind { Body, Cloth, Faceparts, Npc, Tool, AlwaysThere } What;

  bool Ships() const { return What == Kind::Tool || What == Kind::AlwaysThere; }
};

Bytes Finished(flatbuffers::FlatBufferBuilder& builder) {
  return Bytes(reinterpret_cast<const char*>(builder.GetBufferPointer()), builder.GetSize());
}

auto PngVector(flatbuffers::FlatBufferBuilder& builder, const Picture& picture) {
  const Bytes png = picture.ToPng();
  return builder.CreateVector(reinterpret_cast<const uint8_t*>(png.data()), png.size());
}

Bytes PartsFile(const std::string& code, const Sheet& sheet) {
  flatbuffers::FlatBufferBuilder builder;
  const auto png = PngVector(builder, sheet.Pixels);
  AvatarTextureMetadata meta;
  meta.Name = code;
  meta.TextureCoords = sheet.Parts;
  builder.Finish(FbsData::CreateAvatarMetaTextureFBS(builder, meta.ExportFBS(builder), png));
  return Finished(builder);
}

/// Returns the file of worn eyes or mouths, with a separate picture for each expression.
Bytes FacepartsFile(const std::string& code, const Sheet& sheet, const Quality& quality) {
  flatbuffers::FlatBufferBuilder builder;
  std::vector<flatbuffers::Offset<FbsData::SpriteFBSData>> parts;
  for (const TextureCoordinate& part : sheet.Parts) {
    const int y = sheet.Pixels.Height - part.Y - int(part.Height);
    const Picture pixels = sheet.Pixels.Crop(part.X, y, int(part.Width), int(part.Height));
    const float unit = 100 * float(quality.Scale);
    const auto add = [&](const std::string& name, const std::string& label, int frame) {
      const auto png = PngVector(builder, pixels);
      const auto code = builder.CreateString(name), text = builder.CreateString(label),
                 from = builder.CreateString(part.Name);
      const FbsData::Vec3 at(part.Left / unit, part.Top / unit, 0);
      parts.push_back(FbsData::CreateSpriteFBSData(builder, code, 0, &at, png, false, false, text, frame, from));
    };
    if (part.FrameNum < 2) add(part.Name, "", 0);
    if (part.FrameNum > 0) add(part.Name + "-frame", part.Label, part.FrameNum);
  }
  const auto name = builder.CreateString(code);
  builder.Finish(FbsData::CreateFacepartsItemFBSData(builder, name, builder.CreateVector(parts)));
  return Finished(builder);
}

/// Returns the path of a body part on the host.
std::string PlaceOf(const std::string& code, const Quality& quality) {
  const auto number = code.find_last_not_of("0123456789");
  std::string category = code.substr(0, code[number] == '_' ? number : number + 1);
  if (code.starts_with("cloth_")) category = "default_cloth";
  else if (code.find("body") != std::string::npos) category = "body";
  return "content/avatar/" + quality.Folder + category + "/" + code + ".bin";
}

Products Make(const Job& job, const Quality& quality) {
  const SheetOptions order{.Name = job.Name,
                           .Drawing = job.Drawing,
                           .Scale = 100 * quality.Scale / UNIT,
                           .Joint = Joint,
                           .InOnePiece = job.What == Job::Kind::Faceparts};
  const Sheet sheet = DrawSheet(order);
  const std::string& folder = quality.Folder;
  Products products;
  for (const std::string& code : job.Codes) {
    switch (job.What) {
      case Job::Kind::Body: products[PlaceOf(code, quality)] = PartsFile(code, sheet); break;
      case Job::Kind::Npc: products["content/npc/" + folder + code + ".png"] = sheet.Png(); break;
      case Job::Kind::Cloth: products["content/item/cloth/" + folder + code + ".png"] = sheet.Png(); break;
      case Job::Kind::Faceparts: {
        const std::string category(Strings::Split(code, '_')[1]);
        products["content/item/faceparts/" + category + "/" + folder + code + ".bin"] =
            FacepartsFile(code, sheet, quality);
        break;
      }
      case Job::Kind::Tool:  // tools are shown during an action, when there is no time for compressing their pictures
        PicturePackage(sheet.Whole(), CompressedPicture::Careful)
            .Write(products["Content/Option/" + folder + "option_" + code + ".picture"]);
        break;
      case Job::Kind::AlwaysThere: products["InitAvatar/iOS/" + folder + code + ".bin"] = PartsFile(code, sheet); break;
    }
  }
  return products;
}

// ---- Tools

struct Tool {
  std::string_view Drawing;
  std::vector<std::string_view> Moves;
};
const Tool TOOLS[]{
    {"sow",
     {"sow", "wait_sow", "run_sow", "ride_air_sow", "ride_balloon_sow", "ride_witch_sow", "action_fishing_item_feed"}},
    {"water", {"water", "wait_water", "run_water", "ride_air_water", "ride_balloon_water", "ride_witch_water"}},
    {"harvest", {"wait_harvest", "run_harvest", "ride_air_harvest", "ride_balloon_harvest", "ride_witch_harvest"}},
    {"abundance",
     {"wait_abundance", "run_abundance", "ride_air_abundance", "ride_balloon_abundance", "ride_witch_abundance"}},
    {"craft_hammer", {"craft_hammer"}},
    {"knife", {"knife"}},
    {"simmer", {"simmer"}},
    {"whip", {"whip"}},
    {"squeeze", {"squeeze"}},
    {"callrare", {"action_fishing_item_callrare"}}};
/// Potions and similar items are shown by their own picture, in one hand.
constexpr std::pair<std::string_view, std::string_view> GOODS[]{{"instant_stamina_s", "instant_heal_10"},
                                                                {"instant_stamina_m", "instant_heal_20"},
                                                                {"instant_stamina_l", "instant_heal_30"},
                                                                {"instant_booster", "instant_boost_60"},
                                                                {"instant_luck", "instant_luck_1"},
                                                                {"instant_abundance", "instant_abundance_10"},
                                                                {"instant_shizukusan", "instant_shizukusan_1"}};

/// Returns a drawing for the hand, 32 units wide.
std::string InHand(const std::string& drawing) {
  const size_t start = drawing.find('>', drawing.find("<svg")) + 1;
  const std::string shapes = drawing.substr(start, drawing.rfind("</svg>") - start);
  const auto held = [&](std::string_view part, double x, double y) {
    return fmt::format(R"g(<g id="{}"><g transform="translate({} {}) scale({})">{}</g></g>)g", part, x - 16, y - 32,
                       32.0 / 96, shapes);
  };
  return R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 160 200" data-anchor="82 186" fill="none")"
         R"( stroke-linecap="round" stroke-linejoin="round" stroke-width="3">)" +
         held("f_rightHand", 54.4, 145) + held("b_rightHand", 109.5, 155) + "</svg>";
}

std::string Read(const std::string& file) {
  auto bytes = Files::Read(file);
  if (!bytes) throw std::runtime_error(file + " is missing");
  return std::move(*bytes);
}

std::vector<Job> AllJobs(const std::string& assets) {
  const std::string folder = assets + "/world/avatar/";
  const Tones tones(assets + "/world/tones.json");
  std::vector<Job> jobs;
  std::map<std::string, std::set<int>, std::less<>> numbers;
  for (const std::string& file : Files::List(folder, "*.svg")) {
    const std::string name = file.substr(0, file.size() - 4), drawing = Read(folder + file);
    constexpr std::string_view PINK = "_pk_2010";
    if (name.starts_with("faceparts_")) {
      jobs.push_back({name, drawing, {name}, Job::Kind::Faceparts});
    } else if (name.starts_with("cloth_") && name.ends_with(PINK)) {
      const std::string stem = name.substr(0, name.size() - PINK.size());
      for (const std::string& colour : tones.Colours()) {
        const std::string code = stem + "_" + colour + "_2010";
        jobs.push_back({code, tones.Change(stem, drawing, colour), {code}, Job::Kind::Cloth});
      }
    } else if (name.starts_with("cloth_")) {
      jobs.push_back({name, drawing, {name}, Job::Kind::Cloth});
      if (name.starts_with("cloth_other_pants-_-")) jobs.push_back({name, drawing, {name}, Job::Kind::Body});
    } else if (!name.starts_with("option_")) {
      const size_t line = name.rfind('_');
      const std::string kind = name.substr(0, line);
      const auto numbered = std::ranges::find(NUMBERED, kind, &std::pair<std::string_view, int>::first);
      if (numbered != std::end(NUMBERED)) numbers[kind].insert(std::stoi(name.substr(line + 1)));
      else jobs.push_back({name, drawing, {name}, Job::Kind::Body});
      // The coarse folder has other names for these three sheets.
      constexpr std::pair<std::string_view, std::string_view> COARSE[]{
          {"f_body", "f_body_2"}, {"body_back_3", "b_body"}, {"f_shadow", "f_shadow_2"}};
      for (const auto& [fine, coarse] : COARSE) {
        if (name == fine) jobs.back().Codes.emplace_back(coarse);
      }
    }
  }
  for (const auto& [kind, count] : NUMBERED) {
    const std::string stem(kind);
    // Faces are chosen by the number of the front drawing. If that of the back is missing, it stays empty.
    const auto& drawn = numbers[kind == "b_beard" ? "f_beard" : stem];
    for (int number = 0; number < count;) {
      const auto next = drawn.upper_bound(number);
      const int end = next == drawn.end() ? count : std::min(*next, count);
      const std::string file =
          folder + stem + "_" + std::to_string(next == drawn.begin() ? -1 : *std::prev(next)) + ".svg";
      Job job{stem, R"(<svg viewBox="0 0 160 200" data-anchor="82 186"/>)", {}, Job::Kind::Body};
      if (Files::Exists(file)) job.Drawing = Read(file);
      for (; number < end; ++number) job.Codes.push_back(stem + "_" + std::to_string(number));
      jobs.push_back(std::move(job));
    }
  }
  jobs.push_back({"b_face_0", Read(folder + "b_face_0.svg"), {"b_face_0"}, Job::Kind::Body});
  for (const Tool& tool : TOOLS) {
    Job& job = jobs.emplace_back(Job{
        std::string(tool.Drawing), Read(folder + "option_" + std::string(tool.Drawing) + ".svg"), {}, Job::Kind::Tool});
    job.Codes.assign(tool.Moves.begin(), tool.Moves.end());
  }
  for (const auto& [move, thing] : GOODS) {
    const std::string file = assets + "/world/goods/" + std::string(thing) + ".svg";
    jobs.push_back({std::string(thing), InHand(Read(file)), {std::string(move)}, Job::Kind::Tool});
  }

  const std::string town = assets + "/world/people/";
  for (const std::string& file : Files::List(town, "npc_*.svg")) {
    const std::string name = file.substr(0, file.size() - 4);
    const bool isSheet = name.ends_with("_body") || name.ends_with("_aspect");
    if (isSheet) jobs.push_back({name, Read(town + file), {name}, Job::Kind::Npc});
  }

  for (size_t i = 0, count = jobs.size(); i < count; ++i) {
    Job job{jobs[i].Name, jobs[i].Drawing, {}, Job::Kind::AlwaysThere};
    std::ranges::copy_if(jobs[i].Codes, std::back_inserter(job.Codes),
                         [](auto& code) { return std::ranges::find(ALWAYS_THERE, code) != std::end(ALWAYS_THERE); });
    if (!job.Codes.empty()) jobs.push_back(std::move(job));
  }
  return jobs;
}

void Make(const std::string& assets, IncrementalBuild build, bool ships) {
  const std::vector<Job> jobs = AllJobs(assets);
  build.SetCode({THIS_PROGRAM});
  for (const Job& job : jobs) {
    if (job.Ships() != ships) continue;
    const std::string codes = Strings::Join(job.Codes, " ");
    for (const Quality& quality : QUALITIES) {
      build.Add(fmt::format("{}{} {}", quality.Folder, int(job.What), codes), {job.Name, job.Drawing, codes},
                [&job, &quality] { return Make(job, quality); });
    }
  }
  build.Run();
}

}  // namespace

void MakeAvatars(const std::string& assets, const std::string& host) {
  Make(assets, IncrementalBuild(host, "people"), false);
}
void MakeShippedAvatars(const std::string& assets, const std::string& client) {
  Make(assets, IncrementalBuild(client, "tools"), true);
}

}  // namespace Content
