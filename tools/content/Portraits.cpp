#include "tools/content/Portraits.h"

#include <fmt/format.h>

#include <filesystem>
#include <thread>

#include "engine/base/Files.h"
#include "engine/base/Strings.h"
#include "engine/scene/World.h"
#include "game/avatar/compose/AvatarCreator.h"
#include "game/avatar/compose/FolderAvatarLoader.h"
#include "game/avatar/ui/UIAvatarView.h"

namespace Content {

using namespace Engine;
using namespace Halvo;

namespace {

constexpr int ROOM = 600, FEET = 50;  // size of the picture, and height of the feet above its lower edge

/// Assembles an avatar as the game does, and returns its picture.
class PortraitMaker : AvatarCreator {
 public:
  explicit PortraitMaker(std::shared_ptr<AvatarData> avatar) { _data = std::move(avatar); }

  /// Returns a portrait from the front, facing left, like those that clients upload.
  Task<SvgRegion> Take() {
    const auto& rig = *AvatarFrontLayerConfiguration::Shared();
    AvatarFlag flags;
    const BaseSheets base = co_await LoadBaseAvatarPartsTexture();
    const PartSheets items = co_await CreateItemPartsTexture(flags);
    const auto layers = AvatarComposer::AssortTexture(CreateAvatarPartsTextureList(base, items, flags), flags,
                                                      rig.List(), *_data->Body->Color, _quality);
    const auto atlas = AvatarComposer::DrawAtlas(AvatarComposer::MargeTexture(layers, rig.Type(), _quality));
    co_return Portrait(Assemble(rig, atlas));
  }

 private:
  /// Draws each layer at its node, back to front.
  Picture Assemble(const IAvatarConfiguration& rig, const AvatarComposer::Atlas& atlas) const {
    constexpr std::string_view INSIDE = "_tex";
    std::map<std::string, size_t, std::less<>> shown;
    for (size_t i = 0; i < atlas.Layers.size(); ++i) {
      const SpriteData& layer = atlas.Layers[i];
      if (!layer.IsFrontReverseLayer && !layer.IsRemoveHandsItemsLayer) shown[layer.Code] = i;
    }
    std::map<std::string, Vec2, std::less<>> places;
    std::map<std::string_view, const AvatarLayerPosition*> nodes;  // nodes that show a layer
    for (const auto& node : rig.List()) {
      const Vec2 parent = node.path.empty() ? Vec2() : places[node.path];
      places[node.path + node.code + "/"] = parent + node.position.Flat();
      nodes[std::string_view(node.code).substr(0, node.code.find(INSIDE))] = &node;
    }

    const float scale = Scale();
    const auto sheet = std::make_shared<const Picture>(atlas.Pixels);
    Picture all(ROOM, ROOM);
    for (const auto& node : rig.List()) {
      const std::string_view name = std::string_view(node.code).substr(0, node.code.find(INSIDE));
      const auto layer = shown.find(name);
      if (nodes[name] != &node || layer == shown.end() || IsOtherFace(name)) continue;
      const Picture::Frame& area = atlas.Places[layer->second];
      if (area.Width == 0 || area.Height == 0) continue;
      const Vec2 corner =
          ((node.path.empty() ? Vec2() : places[node.path]) + atlas.Layers[layer->second].Position.Flat()) * scale;
      TextureInformation part{.Sheet = sheet};
      part.Coord.X = area.X;
      part.Coord.Y = sheet->Height - area.Y - area.Height;
      part.Coord.Width = float(area.Width);
      part.Coord.Height = float(area.Height);
      AvatarComposer::DrawTexture(all, ROOM / 2 + int(std::lround(corner.x)), FEET + int(std::lround(corner.y)), part);
    }
    return all;
  }

  SvgRegion Portrait(const Picture& figure) const {
    using Frame = PortraitFrame;
    const std::string svg = fmt::format(R"(<image width="{0}" height="{0}" href="data:image/png;base64,{1}"/>)", ROOM,
                                        Base64::Encode(figure.ToPng()));
    const double unit = Scale() / Frame::SIZE, height = 2 * Frame::HALF_HEIGHT * unit,
                 width = height * Frame::WIDTH / Frame::HEIGHT, middle = ROOM - FEET - Frame::MIDDLE * unit;
    return {svg, {(ROOM - width) / 2, middle - height / 2}, width, height, Frame::HEIGHT / height};
  }

  float Scale() const { return 100 * float(_quality.Scale()); }

  static bool IsOtherFace(std::string_view layer) {
    return layer.starts_with("f_eye_close") || layer.starts_with("f_mouth_") || layer.starts_with("f_eyebrow_");
  }
};

template <class T> T Wait(Task<T> task) {
  std::optional<Outcome<T>> outcome;
  Owner owner;
  Start(owner, [&]() -> Task<> { outcome = co_await Try(std::move(task)); });
  while (!outcome) {
    Engine::World::Step(0);
    std::this_thread::sleep_for(std::chrono::microseconds(100));
  }
  if (outcome->Error) std::rethrow_exception(outcome->Error);
  return std::move(*outcome->Value);
}

std::shared_ptr<BodyData> BodyOf(const SampleWorld& world, const Any& look) {
  const auto body = std::make_shared<BodyData>();
  for (const Any& sample : world.Rows("crowd", "looks")) {
    if (TextIn(sample, "code") == TextIn(look, "preset")) ReadJson(*Json::Parse(sample["body"].ToString()), *body);
  }
  if (!body->Color) throw std::runtime_error("there is no preset " + TextIn(look, "preset"));
  body->Color->Hair = body->Color->Eyebrow = body->Color->Beard = NumberIn(look, "hair");
  body->Color->Skin = NumberIn(look, "skin");
  for (const Any& item : std::get<Any::List>(look["items"].Data)) body->Item.push_back(item.As<std::string>());
  return body;
}

}  // namespace

static Products Portraits(const SampleWorld& world, const std::string& host) {
  FolderAvatarLoader sheets(host + "/content/");
  AvatarCreator::SetLoader(&sheets);
  std::vector<std::string> codes;
  std::vector<SvgRegion> regions;
  const auto take = [&](std::string code, std::shared_ptr<BodyData> body) {
    const auto avatar = std::make_shared<AvatarData>();
    avatar->Body = std::move(body);
    codes.push_back(std::move(code));
    regions.push_back(Wait(PortraitMaker(avatar).Take()));
  };
  for (const Any& row : world.Rows("crowd", "players")) take(TextIn(row, "code"), BodyOf(world, row["look"]));
  // Portrait for players who skip the first steps, and so have taken none.
  const auto first = std::make_shared<BodyData>();
  ReadJson(*Json::Parse(world.Rows("crowd", "looks").front()["body"].ToString()), *first);
  first->Item = {"cloth_other_top-_-1908_standard", "cloth_body_standard-overall_bg_1711",
                 "cloth_foot_standard-boots_kh_1711", "cloth_other_standard-scarf_kh_1711"};
  take("newcomer", first);
  AvatarCreator::SetLoader(nullptr);
  const auto pictures = Draw(regions);
  Products products;
  for (size_t i = 0; i < codes.size(); ++i) {
    const std::string& code = codes[i];
    const std::string file = "/" + code.substr(0, 2) + "/" + code.substr(2, 2) + "/" + code + ".png";
    products["upcontent/thumb/body/left" + file] = pictures[i].ToPng();
    products["upcontent/thumb/body/right" + file] = Mirrored(pictures[i]).ToPng();
  }
  return products;
}

void MakePortraits(const SampleWorld& world, const std::string& host) {
  IncrementalBuild build(host, "portraits");
  build.SetCode({THIS_PROGRAM});
  // All portraits are made again when any clothes have changed.
  build.Add("portraits", {world.Path("sandbox/world/crowd.json"), std::filesystem::absolute(host + "/people.made")},
            [&] { return Portraits(world, host); });
  build.Run();
}

}  // namespace Content
