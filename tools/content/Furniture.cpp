// Furniture, and the surroundings of gardens and places.
#include <fmt/format.h>

#include "engine/base/Files.h"
#include "engine/base/Strings.h"
#include "tools/content/Bundles.h"

namespace Content {
namespace {

using namespace Engine;

constexpr int FACINGS = 4;
constexpr const char* NAMES[FACINGS]{"fl", "fr", "br", "bl"};
constexpr double HALF = 64, QUARTER = 32;  // half the width and half the height of a cell

/// A piece of furniture before it is drawn.
struct Piece {
  const Any* Row;
  std::string Code;
  int Width, Depth, Directions;  // in cells, for the first direction
  std::map<int, SampleWorld::Look> Looks;

  int Parts() const { return Width * Depth; }
  int CellsRight(int facing) const { return facing % 2 ? Depth : Width; }
  int CellsLeft(int facing) const { return facing % 2 ? Width : Depth; }
  /// Returns which part stands on a cell if the furniture is turned. Cells count from the back corner.
  int PartAt(int facing, int i, int j) const {
    const int a[]{i, Width - 1 - j, Width - 1 - i, j}, b[]{j, i, Depth - 1 - j, Depth - 1 - i};
    return a[facing] * Depth + b[facing];
  }
};

/// One direction of a piece of furniture. Its layers are drawn behind and in front of avatars.
struct Side {
  int Facing;
  bool IsMirrored;
  Point Anchor;  // from the upper left corner
  double Width, Height;
};

struct Strip {
  std::string Key;
  size_t Shot;
  double Left, Width, X, Y, Height;
};

SampleWorld::Look LookOfFacing(const SampleWorld& world, const Any& row, int facing) {
  const std::string picture = TextIn(row, "picture"), name = picture.empty() ? TextIn(row, "code") : picture,
                    color = TextIn(row, "color");
  std::vector<std::string> own;  // name suffixes of drawings for just this direction
  if (facing == 3) own.push_back(".f1");
  if (facing > 0) own.push_back(fmt::format(".f{}", facing == 3 ? 2 : facing));
  for (const auto& end : own) {
    if (world.Find(name + end)) return world.LookAt("furniture", name + end, color);
  }
  return world.LookAt("furniture", name, color);
}

bool IsMirrored(const SampleWorld::Look& look, int facing) {
  return facing == 3 || (facing == 1 && look.File.find(".f1.") == look.File.npos);
}

/// Divides a layer into a strip for each cell at its edge, so that avatars can walk around it.
void CutStrips(const Piece& piece, const Side& side, size_t shot, bool isBack, std::vector<Strip>& strips) {
  const int right = piece.CellsRight(side.Facing), left = piece.CellsLeft(side.Facing);
  for (int i = 0; i < right; ++i) {
    for (int j = 0; j < left; ++j) {
      if (isBack ? i > 0 && j > 0 : i < right - 1 && j < left - 1) continue;
      const double x = side.Anchor.X + HALF * (i - j) - HALF / 2 * (right - left);
      const double y = side.Anchor.Y + QUARTER * (i + j) - QUARTER / 2 * (right + left - 2);
      const double from = i == 0 && j == left - 1 ? 0 : std::clamp(x - HALF / 2, 0., side.Width);
      const double to = i == right - 1 && j == 0 ? side.Width : std::clamp(x + HALF / 2, from, side.Width);
      if (to <= from) continue;
      strips.push_back(
          {fmt::format("mc{}.p{}.{}", side.Facing, piece.PartAt(side.Facing, i, j), isBack ? "back" : "front"), shot,
           from, to - from, from - x, -y, side.Height});
    }
  }
}

Any::Map Properties(const Piece& piece) {
  const Any& row = *piece.Row;
  Any::List directions, parts;
  for (int f = 0; f < FACINGS; ++f) directions.push_back(int(f < piece.Directions));
  const std::string walls = TextIn(row, "walls");
  Any::List sides;
  for (const char side : {'s', 'e', 'n', 'w'}) sides.push_back(int(walls.find(side) != walls.npos));
  const auto* const free = std::get_if<Any::List>(&row["walkCells"].Data);
  for (int a = 0; a < piece.Width; ++a) {
    for (int b = 0; b < piece.Depth; ++b) {
      const bool isFree = free && std::ranges::find(*free, Any(fmt::format("{}_{}", a, b))) != free->end();
      Any::Map part{{"coordinate", Any::Map{{"x", a}, {"y", b}}},
                    {"wall", sides},
                    {"walk", isFree || IsSet(row, "walk")},
                    {"height", isFree ? 0 : NumberIn(row, "height")}};
      if (IsSet(row, "sit")) part["sit"] = true;
      if (IsSet(row, "put")) part["attach"] = true;
      parts.push_back(std::move(part));
    }
  }
  Any::Map properties{{"direction", std::move(directions)}, {"parts", std::move(parts)}};
  if (const std::string kind = TextIn(row, "production"); !kind.empty())
    properties["production"] = Any::Map{{"type", kind}};
  return properties;
}

// ---- Animated furniture

struct Bones {
  Any::List List;
  std::map<std::string, Point> Rest;  // positions in the drawing, by name
};

Bones ReadBones(const Piece& piece, const Any& moves, int facing, Point anchor) {
  const int right = piece.CellsRight(facing), left = piece.CellsLeft(facing);
  // The root is at the centre of the first cell, but the drawing at the centre of all cells.
  const double x = facing == 0 ? HALF / 2 * (right - left) : HALF / 2 * (right + left - 2);
  const double y = facing == 0 ? QUARTER / 2 * (right + left - 2) : QUARTER / 2 * (right - left);
  Bones bones{
      {Any::Map{{"name", "root"}, {"at", Any::List{x / 100, -y / 100}}, {"scale", Any::List{facing % 2 ? -1 : 1, 1}}}},
      {{"root", anchor}}};
  for (const Any& bone : std::get<Any::List>(moves["bones"].Data)) {
    Any::Map copy = std::get<Any::Map>(bone.Data);
    const std::string name = TextIn(bone, "name"), parent = TextIn(bone, "parent");
    if (parent.empty()) copy["parent"] = "root";
    const Point from = bones.Rest.at(parent.empty() ? "root" : parent);
    const bool isPlaced = bone.ContainsKey("at");
    bones.Rest[name] = {from.X + (isPlaced ? bone["at"][0].As<double>() * 100 : 0),
                        from.Y - (isPlaced ? bone["at"][1].As<double>() * 100 : 0)};
    bones.List.push_back(std::move(copy));
  }
  return bones;
}

/// A slot with its bone and picture.
struct Shape {
  std::string Slot, Bone;
  Point Pivot;
  size_t Region;       // index in `Regions`; strips beside each other share one picture, so that no seams are visible
  double Left, Width;  // the strip's part of the picture
};

constexpr double SCALE = 2;  // pixels per unit of animated drawings

/// Divides a drawing into slots. Groups that have the name of a bone are attached to it, all others don't move.
class Shapes {
 public:
  std::vector<SvgRegion> Regions;
  std::vector<Shape> List;
  std::map<std::string, std::vector<std::string>> SlotsOf;  // by the group's id

  Shapes(const Piece& piece, const Drawing& drawing, int facing, const Bones& bones)
      : _piece(piece), _drawing(drawing), _facing(facing) {
    for (const auto& group : drawing.Root().children("g")) {
      const std::string id = group.attribute("id").value();
      const auto bone = id == "root" ? bones.Rest.end() : bones.Rest.find(id);
      if (bone == bones.Rest.end()) AddStill(group);
      else AddMoving(group, bone->second);
    }
  }

 private:
  void AddMoving(const pugi::xml_node& group, Point rest) {
    pugi::xml_document document;
    pugi::xml_node copy = document.append_copy(group);
    const Point at = copy.remove_attribute("transform") ? Point{0, 0} : rest;  // the bone already has this transform
    const std::string id = group.attribute("id").value();
    const int front = _piece.PartAt(_facing, _piece.CellsRight(_facing) - 1, _piece.CellsLeft(_facing) - 1);
    const std::string slot = fmt::format("p{}_f_{}", front, id);
    constexpr double REACH = 320;  // rotated shapes may extend in any direction from their bone
    List.push_back({slot, id, at, Regions.size(), 0, 2 * REACH});
    SlotsOf[id] = {slot};
    Regions.push_back(
        {_drawing.WithDefinitions(Drawing::TextOf(copy)), {at.X - REACH, at.Y - REACH}, 2 * REACH, 2 * REACH, SCALE});
  }

  void AddStill(const pugi::xml_node& group) {
    const bool isMirrored = _facing % 2;
    Side side{_facing, isMirrored, {_drawing.Anchor.X, _drawing.Anchor.Y}, _drawing.Width, _drawing.Height};
    if (isMirrored) side.Anchor.X = _drawing.Width - side.Anchor.X;
    std::vector<Strip> strips;
    CutStrips(_piece, side, 0, false, strips);
    const std::string id = group.attribute("id").value();
    for (const Strip& strip : strips) {
      const double from = isMirrored ? _drawing.Width - strip.Left - strip.Width : strip.Left;
      const std::string part = strip.Key.substr(4, strip.Key.rfind('.') - 4);
      const std::string slot = fmt::format("{}_f_{}", part, id.empty() ? "rest" : id);
      List.push_back({slot, "root", _drawing.Anchor, Regions.size(), from, strip.Width});
      SlotsOf[id].push_back(slot);
    }
    Regions.push_back(
        {_drawing.WithDefinitions(Drawing::TextOf(group)), {0, 0}, _drawing.Width, _drawing.Height, SCALE});
  }

  const Piece& _piece;
  const Drawing& _drawing;
  const int _facing;
};

/// A sheet with all shapes, and the skeleton's slots and skin that use it.
struct SkeletonSheet {
  Picture Sheet;
  Any::Map Sprites, Skin;
  Any::List Slots;
};

SkeletonSheet DrawShapes(const Shapes& shapes) {
  std::vector<Picture> kept;
  std::vector<Picture::Frame> shown, places;
  for (Picture& picture : Draw(shapes.Regions)) {
    shown.push_back(VisibleArea(picture));
    kept.push_back(picture.Crop(shown.back().X, shown.back().Y, shown.back().Width, shown.back().Height));
  }
  SkeletonSheet dress{.Sheet = PackSheet(kept, places)};
  for (const Shape& shape : shapes.List) {
    const SvgRegion& cut = shapes.Regions[shape.Region];
    const auto &seen = shown[shape.Region], &place = places[shape.Region];
    const double from = std::max<double>(shape.Left * SCALE, seen.X),
                 to = std::min<double>((shape.Left + shape.Width) * SCALE, seen.X + seen.Width);
    if (to <= from) continue;
    const double width = (to - from) / SCALE, height = place.Height / SCALE;
    const double x = cut.At.X + from / SCALE, low = cut.At.Y + cut.Height - seen.Y / SCALE;
    dress.Sprites[shape.Slot] = SpriteFacts(place.X + from - seen.X, place.Y, to - from, place.Height, width, height,
                                            {(shape.Pivot.X - x) / width, (low - shape.Pivot.Y) / height});
    dress.Slots.push_back(Any::Map{{"name", shape.Slot}, {"bone", shape.Bone}, {"image", shape.Slot}});
    dress.Skin[shape.Slot] = Any::Map{{shape.Slot, Any::Map{{"sprite", shape.Slot}}}};
  }
  return dress;
}

/// Replaces names of groups in animations by those of the skeleton's slots.
Any::Map NameSlots(const Any& animations, std::map<std::string, std::vector<std::string>> slotsOf) {
  Any::Map all;
  for (const auto& [name, animation] : std::get<Any::Map>(animations.Data)) {
    Any::Map copy = std::get<Any::Map>(animation.Data);
    if (const Any* const tinted = animation.TryGetValue("slots")) {
      Any::Map named;
      for (const auto& [group, keys] : std::get<Any::Map>(tinted->Data)) {
        for (const auto& slot : slotsOf[group]) named[slot] = keys;
      }
      copy["slots"] = std::move(named);
    }
    if (const Any* const orders = animation.TryGetValue("order")) {
      Any::List changes;
      for (const Any& order : std::get<Any::List>(orders->Data)) {
        Any::List named;
        for (const Any& group : std::get<Any::List>(order[1].Data)) {
          for (const auto& slot : slotsOf[group.As<std::string>()]) named.push_back(slot);
        }
        changes.push_back(Any::List{order[0], std::move(named)});
      }
      copy["order"] = std::move(changes);
    }
    all[name] = std::move(copy);
  }
  return all;
}

/// Adds the skeleton and atlas of one direction. The file beside the drawing defines bones and animations.
void AddMoves(BundleFile& bundle, const Piece& piece, const Any& moves, int facing) {
  const Drawing drawing = piece.Looks.at(facing).Read();
  Bones bones = ReadBones(piece, moves, facing, drawing.Anchor);
  const Shapes shapes(piece, drawing, facing, bones);
  SkeletonSheet dress = DrawShapes(shapes);
  const std::string atlas = fmt::format("{}_{}", piece.Code, NAMES[facing]);
  bundle.AddAtlas(atlas, dress.Sheet, std::move(dress.Sprites));
  const Any skeleton = Any::Map{{"atlas", atlas},
                                {"bones", std::move(bones.List)},
                                {"slots", std::move(dress.Slots)},
                                {"skins", Any::Map{{"default", std::move(dress.Skin)}}},
                                {"animations", NameSlots(moves["animations"], shapes.SlotsOf)}};
  bundle.Add(atlas + "_SkeletonData", "skeleton", atlas + ".json", skeleton.ToString());
}

// ---- Files of a piece of furniture

Products Make(const Piece& piece, const std::string& moves) {
  std::vector<Side> sides;
  std::vector<Strip> strips;
  std::vector<Picture> shots;
  for (const auto& [facing, look] : piece.Looks) {
    const Drawing drawing = look.Read();
    const bool isMirrored = IsMirrored(look, facing);
    const int right = isMirrored ? drawing.J : drawing.I, left = isMirrored ? drawing.I : drawing.J;
    if (right != piece.CellsRight(facing) || left != piece.CellsLeft(facing)) {
      throw std::runtime_error(fmt::format("{} is drawn for {} x {} cells", drawing.Name, drawing.I, drawing.J));
    }
    Side side{facing,
              isMirrored,
              {drawing.Anchor.X - drawing.At.X, drawing.Anchor.Y - drawing.At.Y},
              drawing.Width,
              drawing.Height};
    if (isMirrored) side.Anchor.X = side.Width - side.Anchor.X;
    for (const bool isBack : {true, false}) {
      if (isBack && !drawing.Has("back")) continue;
      SvgRegion cut = drawing.Whole(2);
      if (drawing.Has("back")) cut.Svg = drawing.Svg([&](std::string_view id) { return (id == "back") == isBack; });
      CutStrips(piece, side, shots.size(), isBack, strips);
      Picture shot = std::move(Draw({cut}).front());
      shots.push_back(isMirrored ? Mirrored(shot) : std::move(shot));
    }
  }

  // A sheet at 2 pixels per unit, and two with half the resolution of the one before.
  std::vector<Picture::Frame> places;
  Picture sheet = PackSheet(shots, places);
  const std::string name = piece.Code.substr(piece.Code.find('_') + 1);
  Any::Map document{{"properties", Properties(piece)}};
  BundleFile bundle;
  Products products;
  double scale = 2;
  for (const char* grade : {"h_", "n_", "l_"}) {
    Any::Map sprites;
    for (const Strip& strip : strips) {
      const auto& place = places[strip.Shot];
      sprites[strip.Key] = SpriteFacts(place.X * scale / 2 + strip.Left * scale, place.Y * scale / 2,
                                       strip.Width * scale, strip.Height * scale, strip.Width, strip.Height, {0, 0});
      if (scale != 1) continue;
      const double top = sheet.Height - place.Y / 2. - strip.Height;
      document[strip.Key] = Any::Map{{"x", strip.X},
                                     {"y", strip.Y},
                                     {"width", strip.Width},
                                     {"height", strip.Height},
                                     {"offsetX", place.X / 2. + strip.Left},
                                     {"offsetY", top}};
    }
    if (scale == 1) products["content/item/furniture/object/2x/" + piece.Code + ".png"] = sheet.ToPng();
    bundle.AddAtlas(grade + name, sheet, std::move(sprites));
    sheet = sheet.Half();
    scale /= 2;
  }
  if (!moves.empty()) {
    const Any how = Any::Deserialize(moves);
    for (const auto& [facing, look] : piece.Looks) AddMoves(bundle, piece, how, facing);
  }
  products["content/item/furniture/json/" + piece.Code + ".json"] = Any(std::move(document)).ToString();
  if (!IsSet(*piece.Row, "noBundle")) products["asset/android/furniture/" + name + ".ab"] = bundle.Pack();
  return products;
}

// ---- Scenery

/// Returns the position of a scenery picture as the client expects it: in pixels of half the size, with a vertical
/// offset.
Any::Map Place(const Drawing& drawing, double raised) {
  const double x = drawing.Width / 2 - (drawing.Anchor.X - drawing.At.X),
               y = (drawing.Anchor.Y - drawing.At.Y) - drawing.Height / 2;
  return {{"x", int(std::lround(x / 2))},
          {"y", int(std::lround(y / 2 + raised))},
          {"width", int(drawing.Width / 2)},
          {"height", int(drawing.Height / 2)}};
}

Products MakeScenery(const SampleWorld& world, const std::string& code) {
  constexpr double AREA = 448, SKY = 540;
  const bool isSky = code.find("_landsky_") != code.npos, isFoundation = code.find("_foundation_") != code.npos;
  Products products;
  const auto picture = [&](const std::string& name) {
    const Drawing drawing(world.Drawn("furniture", name));
    const double scale = isFoundation ? 1 : 0.5;
    Picture shot = std::move(Draw({drawing.Whole(scale)}).front());
    Bleed(shot);
    const std::string small = name.substr(name.find('_') + 1);
    BundleFile bundle;
    bundle.AddSprite(small, shot, {{"perUnit", scale}});
    products["asset/android/bundlefurniture/" + small + ".ab"] = bundle.Pack();
    products["content/item/furniture/object/1x/" + name + ".png"] = (isFoundation ? shot.Half() : shot).ToPng();
    return drawing;
  };
  Any::Map document;
  if (isSky) {
    for (const std::string time : {"am", "pm"}) {
      const Drawing drawing = picture(code + "_" + time);
      Any::Map slot = Place(drawing, SKY);
      Any::List stops;
      for (size_t i = 0; i + 1 < drawing.Band.size(); i += 2) {
        const int colour = std::stoi(drawing.Band[i + 1], nullptr, 16);
        stops.push_back(Any::Map{{"r", colour >> 16 & 255},
                                 {"g", colour >> 8 & 255},
                                 {"b", colour & 255},
                                 {"rampPoint", std::stoi(drawing.Band[i])}});
      }
      if (stops.size() < 3) throw std::runtime_error(drawing.Name + " needs three colours for the band behind it");
      slot["color"] = std::move(stops);
      document[time] = std::move(slot);
    }
  } else if (isFoundation) {
    document["base"] = Place(picture(code), AREA);
    if (world.Find(code + "_front")) document["front"] = Place(picture(code + "_front"), AREA);
  } else {
    document = Place(picture(code), AREA);
  }
  products["content/item/furniture/json/" + code + ".json"] = Any(std::move(document)).ToString();
  return products;
}

}  // namespace

void AddFurniture(IncrementalBuild& build, const SampleWorld& world) {
  Any::List moving;
  for (const Any& row : world.Rows("furniture", "furniture")) {
    const std::string code = TextIn(row, "code");
    if (code == "tf_1") continue;  // an invisible wall
    Piece piece{&row, code, NumberIn(row, "width", 1), NumberIn(row, "depth", 1), NumberIn(row, "directions", 2), {}};
    const std::string picture = TextIn(row, "picture");
    std::vector<std::string> sources{row.ToString()};
    if (!IsSet(row, "hidden") || world.Find(picture.empty() ? code : picture)) {
      for (int facing = 0; facing < piece.Directions; ++facing) {
        piece.Looks[facing] = LookOfFacing(world, row, facing);
        for (auto& source : piece.Looks[facing].Sources()) sources.push_back(source);
      }
    }
    std::string moves;
    if (IsSet(row, "animated")) {
      moving.push_back(code);
      const std::string drawing = piece.Looks.at(0).File, file = drawing.substr(0, drawing.size() - 4) + ".json";
      moves = Files::Read(file).value_or("");
      if (moves.empty()) throw std::runtime_error("furniture.json: there is no animation file for " + code);
      sources.push_back(file);
    }
    build.Add(code, sources, [piece, moves] { return Make(piece, moves); });
  }
  for (const Any& row : world.Rows("furniture", "scenery")) {
    const std::string code = TextIn(row, "code");
    std::vector<std::string> sources;
    for (const auto& name : world.Names(code)) sources.push_back(*world.Find(name));
    build.Add(code, sources, [&world, code] { return MakeScenery(world, code); });
  }
  const std::string list = Any(Any::Map{{"skel", std::move(moving)}}).ToString();
  build.Add("AnimationList", {list}, [list] { return Products{{"content/item/furniture/AnimationList.json", list}}; });
}

}  // namespace Content
