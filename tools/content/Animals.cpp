#include "tools/content/Animals.h"

#include <fmt/format.h>

#include "engine/base/Files.h"
#include "game/avatar/timeline/AvatarAnimations.h"
#include "game/core/services/MetaTexture.h"
#include "game/protocol/records/FarmAnimalData.h"
#include "tools/content/IncrementalBuild.h"
#include "tools/content/Sheet.h"

namespace Content {

using namespace Engine;
using namespace Halvo;

namespace {

constexpr double UNIT = 180;                         // units of the drawings per unit of the rig
constexpr double FINE = 5 / 3.0, COARSE = 10 / 9.0;  // pixels per unit
constexpr std::string_view CHILD = "_child";

/// Body parts in the order of the matrices in a frame.
constexpr std::string_view PARTS[]{
    "head",         "body",         "rightEar", "leftEar",       "rightArmUpper", "rightArmLower", "rightHand",
    "leftArmUpper", "leftArmLower", "leftHand", "rightLegUpper", "rightLegLower", "rightFoot",     "leftLegUpper",
    "leftLegLower", "leftFoot",     "tail",     "shadow",        "neck",          "eye",           "mouth"};

std::optional<Vec2> ShadowOnly(std::string_view layer) {
  if (layer.ends_with("shadow")) return Vec2{-0.003f, 0.001f} * float(UNIT);
  return {};
}

Bytes SheetFile(const std::string& code, const Sheet& sheet) {
  flatbuffers::FlatBufferBuilder builder;
  const Bytes png = sheet.Pixels.ToPng();
  const auto pixels = builder.CreateVector(reinterpret_cast<const uint8_t*>(png.data()), png.size());
  std::string flags;
  for (const std::string& flag : sheet.Flags) flags += (flags.empty() ? "\"" : ",\"") + flag + "\":true";
  AnimalAvatarTextureMetadata meta;
  meta.Flag.Parse(*Json::Parse("{" + flags + "}"));
  meta.Name = code;
  meta.TextureCoords = sheet.Parts;
  builder.Finish(FbsData::CreateAnimalAvatarMetaTextureFBS(builder, meta.ExportFBS(builder), pixels));
  return Bytes(reinterpret_cast<const char*>(builder.GetBufferPointer()), builder.GetSize());
}

/// Returns the poses of an action as JSON. Young animals take smaller steps.
std::string Poses(const Json& tracks, bool isChild) {
  constexpr double SMALLER = 0.6;
  std::string text;
  for (const auto& [part, rows] : tracks.Map()) {
    text += fmt::format("{}\"{}\":[", text.empty() ? "" : ",", part);
    for (const Json& row : rows.List()) {
      text += &row == &rows.List().front() ? "[" : ",[";
      for (size_t i = 0; i < row.List().size(); ++i) {
        const Json& value = row.List()[i];
        if (i > 0) text += ",";
        if (value.GetKind() == Json::Kind::Text) text += fmt::format("\"{}\"", value.Text());
        else text += fmt::format("{:g}", value.Number() * (isChild && (i == 2 || i == 3) ? SMALLER : 1));
      }
      text += "]";
    }
    text += "]";
  }
  return text;
}

/// Returns an action, adapted to the joints of one kind of animal.
Bytes ActionFile(const std::string& code, const Json& moves, const Json& move, const Sheet& sheet, bool isChild) {
  const auto joint = [&](char side, std::string_view part) -> std::optional<Vec2> {
    const auto found = sheet.Joints.find(part == "shadow" ? "f_shadow" : fmt::format("{}_{}", side, part));
    if (found == sheet.Joints.end()) return {};
    return found->second / float(UNIT);
  };
  std::string rig;
  for (const std::string_view part : PARTS) {
    const Vec2 front = joint('f', part).value_or(Vec2()), back = joint('b', part).value_or(Vec2());
    rig += fmt::format(R"({}"{}":{{"front":[{},{}],"back":[{},{}],"on":"{}"}})", rig.empty() ? "" : ",", part, front.x,
                       front.y, back.x, back.y, moves["on"][part].Text());
  }
  const std::string text = fmt::format(R"({{"rig":{{{}}},"moves":{{"{}":{{"frames":{:g},"front":{{{}}}}}}}}})", rig,
                                       code, move["frames"].Number(), Poses(move["front"], isChild));
  auto data = *AvatarAnimations(Json::Parse(text)).Find(code);
  const auto leaveAlone = [&](std::vector<TimelineActionFrame>& frames, char side) {
    for (size_t i = 0; i < std::size(PARTS); ++i) {
      if (joint(side, PARTS[i])) continue;
      for (auto& frame : frames) frame.Flames[i].A = TimelineActionMatrix::UNCHANGED;
    }
  };
  leaveAlone(data.Front, 'f');
  leaveAlone(data.Back, 'b');
  flatbuffers::FlatBufferBuilder builder;
  builder.Finish(data.ExportFBS(builder));
  return Bytes(reinterpret_cast<const char*>(builder.GetBufferPointer()), builder.GetSize());
}

JsonRef ReadJson(const std::string& file) {
  const auto text = Files::Read(file);
  JsonRef json = text ? Json::Parse(*text) : nullptr;
  if (!json) throw std::runtime_error(file + " is missing or damaged");
  return json;
}

}  // namespace

void MakeAnimals(const std::string& assets, const std::string& host) {
  const std::string folder = assets + "/world/animals/", target = host + "/content/item/farmanimal/";
  const JsonRef moves = ReadJson(folder + "moves.json"), tones = ReadJson(assets + "/world/tones.json");
  const auto make = [&](const std::string& code) {
    SheetOptions order{
        .Name = code, .Drawing = *Files::Read(folder + code + ".svg"), .Scale = FINE, .Joint = ShadowOnly};
    const Sheet fine = DrawSheet(order);
    order.Scale = COARSE;
    const Sheet coarse = DrawSheet(order);
    if (code.starts_with("farmcloth_")) {
      return Products{{"content/item/farmcloth/" + code + ".png", fine.Png()},
                      {"content/item/farmcloth/2x/" + code + ".png", coarse.Png()}};
    }
    const std::string place = "content/item/farmanimal/";
    Products products{{place + "fbs/" + code + ".bin", SheetFile(code, fine)},
                      {place + "avatar/2x/" + code + ".png", coarse.Png()}};

    const bool isChild = code.ends_with(CHILD);
    const std::string kind = isChild ? code.substr(0, code.size() - CHILD.size()) : code;
    const std::string_view own = (*moves)["run"][kind].Text();
    const auto act = [&](std::string_view action, std::string_view move) {
      const std::string name = fmt::format("{}_{}{}", kind, action, isChild ? CHILD : "");
      products[place + "action/" + name + ".bin"] = ActionFile(name, *moves, (*moves)["moves"][move], fine, isChild);
    };
    act("stand", "stand");
    act("run", own.empty() ? "trot" : own);
    for (const auto& [action, move] : (*moves)["deeds"][kind].Map()) act(action, move.Text());
    return products;
  };
  IncrementalBuild build(host, "animals");
  build.SetCode({THIS_PROGRAM, folder + "moves.json"});
  for (const std::string& file : Files::List(folder, "*.svg")) {
    build.Add(file, {folder + file}, [&make, code = file.substr(0, file.size() - 4)] { return make(code); });
  }
  build.Run();

  for (const auto& [code, colours] : (*tones)["animals"].Map()) {
    FarmAnimalColorData set;
    set.Code = code;
    for (const auto& [tag, colour] : colours.Map()) {
      const auto one = std::make_shared<ColorCodeData>();
      one->Color = uint32_t(std::stoul(std::string(colour.Text()), nullptr, 16));
      one->Alpha = 1;
      set.Color[tag] = one;
    }
    flatbuffers::FlatBufferBuilder builder;
    builder.Finish(set.ExportFBS(builder));
    Files::Write(target + "color/" + set.Code + ".bin",
                 {reinterpret_cast<const char*>(builder.GetBufferPointer()), builder.GetSize()});
  }

  // Names of the animals are taken from the server's tables.
  std::string list;
  const JsonRef known = ReadJson(assets + "/../sandbox/world/people.json");
  for (const Json& animal : (*known)["animals"].List()) {
    std::string actions = R"("stand","run")";
    for (const auto& [action, move] : (*moves)["deeds"][animal["code"].Text()].Map()) {
      actions += fmt::format(R"(,"{}")", action);
    }
    for (const std::string_view young : {std::string_view(), CHILD}) {
      list += fmt::format(R"({}"{}{}":{{"animalName":"{}","actions":[{}]}})", list.empty() ? "" : ",",
                          animal["code"].Text(), young, animal["name"].Text(), actions);
    }
  }
  Files::Write(target + "action/farmanimal_config.json", R"({"list":{)" + list + "}}");
}

}  // namespace Content
