#include "game/avatar/compose/AvatarComposer.h"

#include <climits>

#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "game/avatar/compose/AvatarConfiguration.h"

namespace Halvo {

using TexLayer = AvatarConfiguration::TexLayer;

// ---- Cutting

namespace {

template <size_t SHADES> std::optional<SimpleColor> Shade(const std::vector<std::array<SimpleColor, SHADES>>& palette,
                                                          int32_t entry, size_t shade) {
  if (entry < 0 || size_t(entry) >= palette.size() || shade >= SHADES) return {};
  return palette[size_t(entry)][shade];
}
std::optional<SimpleColor> Shade(const std::vector<SimpleColor>& palette, int32_t entry) {
  if (entry < 0 || size_t(entry) >= palette.size()) return {};
  return palette[size_t(entry)];
}

}  // namespace

AvatarComposer::PartName AvatarComposer::Parse(const std::string& full) {
  std::string_view name = full;
  if (name.starts_with('r')) name.remove_prefix(1);
  if (name.find("b_beard_front") != std::string_view::npos) name = "b_beardFront";
  if (name.find("b_beard_back") != std::string_view::npos) name = "b_beardBack";
  PartName part{.IsReverseHand = full.starts_with('r') && full.find("Hand") != std::string::npos};
  for (const auto kind : {TexLayer::BackSit, TexLayer::FrontSit, TexLayer::Sit, TexLayer::Back, TexLayer::Front}) {
    const std::string_view end = AvatarConfiguration::LayerNameDic[size_t(kind)];
    if (!name.ends_with(end)) continue;
    name.remove_suffix(end.size());
    part.Kind = kind;
    break;
  }
  part.Layer = name;
  return part;
}

bool AvatarComposer::ContainsPart(const Picture& sheet, const TextureCoordinate& part, const std::string& sheetName) {
  constexpr float FARTHEST = 4096;  // maximum distance from the layer; players can move parts of the face
  if (part.X >= 0 && part.Y >= 0 && part.Width >= 0 && part.Height >= 0 && part.X + part.Width <= float(sheet.Width) &&
      part.Y + part.Height <= float(sheet.Height) && std::abs(part.Left) <= FARTHEST &&
      std::abs(part.Top) <= FARTHEST) {
    return true;
  }
  Engine::Log::Warning("The sheet " + sheetName + " has no room for its part " + part.Name);
  return false;
}

std::optional<SimpleColor> AvatarComposer::GetChooseColor(std::string_view tag, const ColorData& color) {
  if (tag == "cheek") return Shade(AvatarConfiguration::CheekList, color.Cheek);
  if (tag == "eyeshadow") return Shade(AvatarConfiguration::EyeShadowList, color.Eyeshadow);
  if (tag.empty() || tag.back() < '0' || tag.back() > '9') return {};
  const size_t shade = size_t(tag.back() - '0');
  tag.remove_suffix(1);
  if (tag == "skin") return Shade(AvatarConfiguration::BodySkinList, color.Skin, shade);
  if (tag == "eye") return Shade(AvatarConfiguration::EyeList, color.Eye, shade);
  if (tag == "hair") return Shade(AvatarConfiguration::HairList, color.Hair, shade);
  if (tag == "eyebrow") return Shade(AvatarConfiguration::HairList, color.Eyebrow, shade);
  if (tag == "beard") return Shade(AvatarConfiguration::HairList, color.Beard, shade);
  if (tag == "lip") return Shade(AvatarConfiguration::LipList, color.Lip, shade);
  return {};
}

AvatarComposer::Layers AvatarComposer::AssortTexture(const std::vector<PartSheetRef>& partList, const AvatarFlag& flags,
                                                     const std::vector<AvatarLayerPosition>& nodes,
                                                     const ColorData& color, Quality quality) {
  std::set<std::string_view> names;
  for (const auto& node : nodes) names.insert(node.code);

  Layers layers;
  for (const PartSheetRef& sheet : partList) {
    if (!sheet) break;
    const AvatarTextureMetadata& meta = sheet->Metadata;
    if (!meta.TextureCoords) continue;
    for (const TextureCoordinate& coord : *meta.TextureCoords) {
      const auto has = [&](std::string_view text) { return coord.Name.find(text) != std::string::npos; };
      if (flags.RemoveLeg && (has("leftLeg") || has("rightLeg"))) continue;
      const PartName name = Parse(coord.Name);
      if (!names.contains(name.Layer)) continue;
      if (!ContainsPart(*sheet->Pixels, coord, meta.Name)) continue;
      if (!layers.Has(name.Layer)) layers[name.Layer].First = coord;
      LayerTexture& layer = layers[name.Layer];

      TextureInformation part{.Name = meta.Name,
                              .Sheet = sheet->Pixels,
                              .Coord = coord,
                              .HasFrontReverseLayer = meta.HasFrontReverse,
                              .HasBackReverseLayer = meta.HasBackReverse,
                              .RemoveHandsItems = meta.Flag.RemoveHandsItems || name.IsReverseHand};

      if (name.Kind != TexLayer::None && name.Kind != TexLayer::Sit) {
        // Parts in front of or behind a layer are relative to its first part.
        part.Coord.Left += std::trunc(layer.First.Left);
        part.Coord.Top += std::trunc(layer.First.Top);
        if (coord.Name == "b_body_back" || coord.Name == "b_body_front") part.Coord.Top += quality.isLow ? 5 : 8;
        const bool isBack = name.Kind == TexLayer::Back || name.Kind == TexLayer::BackSit;
        isBack ? layer.AddBackLayerList(std::move(part)) : layer.AddFrontLayerList(std::move(part));
        continue;
      }

      const auto tags = Strings::Split(coord.Skin, '_');
      if (tags.size() > 1) part.Paint = GetChooseColor(tags[1], color);
      if (tags.size() > 2 && !part.Paint) part.Paint = GetChooseColor(tags[2], color);
      if (tags.size() > 1 && !part.Paint && tags[1] == "eyeshadow")
        continue;  // this part is only visible if the player has chosen a colour

      if (coord.FrameNum < 1 && coord.Label.empty()) {
        layer.AddBaseLayerList(std::move(part));
        continue;
      }
      part.HasFrontReverseLayer = part.HasBackReverseLayer = part.RemoveHandsItems = false;
      // The first frame is also shown while there is no animation.
      if (coord.FrameNum == 1 && (coord.Label.empty() || coord.Label == "blink")) layer.AddBaseLayerList(part);
      layer.AddTimelineLayerList(coord.Label, coord.FrameNum, std::move(part));
    }
  }
  return layers;
}

// ---- Merging

namespace {

/// Sets the bounding box of all parts and the resulting position.
void Surround(AvatarComposer::LayerImage& look, int scale) {
  int left = INT_MAX, top = INT_MIN, right = INT_MIN, bottom = INT_MAX;
  float leftmost = 0, topmost = 0;  // positions are rounded relative to these, including the node at 0
  for (const TextureInformation* part : look.Parts) {
    const TextureCoordinate& coord = part->Coord;
    const int width = int(coord.Width), height = int(coord.Height);
    leftmost = std::min(leftmost, coord.Left);
    topmost = std::max(topmost, coord.Top);
    if (width == 0 || height == 0) continue;
    left = std::min(left, int(coord.Left));
    right = std::max(right, int(coord.Left) + width);
    top = std::max(top, int(coord.Top));
    bottom = std::min(bottom, int(coord.Top) - height);
  }
  if (left < right) look.Area = {left, top, right - left, top - bottom};
  const float x = leftmost - std::trunc(leftmost) + float(look.Area.X),
              y = topmost - std::trunc(topmost) + float(look.Area.Y);
  look.Data.Position = {x / 100 / float(scale), y / 100 / float(scale)};
}

}  // namespace

AvatarComposer::LayerImage AvatarComposer::MargeTextureC(const std::string& name, const LayerTexture& layer, bool isSit,
                                                         std::string_view direction, bool isReverse,
                                                         bool removeHandsItems, Quality quality) {
  LayerImage look;
  LayerTexture::Parts lists[]{layer.GetBackLayerList(isSit, isReverse, removeHandsItems),
                              layer.GetBaseLayerList(isSit, isReverse, removeHandsItems),
                              layer.GetFrontLayerList(isSit, isReverse, removeHandsItems)};
  if (direction != "front") std::swap(lists[0], lists[2]);  // seen from behind, parts in front are at the bottom
  for (const auto& list : lists) look.Parts.insert(look.Parts.end(), list.begin(), list.end());
  look.Data.Code = isSit ? name + "-sit" : name;
  look.Data.Name = layer.First.Name;
  Surround(look, quality.Scale());

  // Earrings have nodes of their own, so their layer's position must be corrected.
  constexpr std::pair<std::string_view, Vec2> EARRINGS[]{
      {"f_rightEaring", {-0.278f, 0.177f}}, {"f_leftEaring", {0.253f, 0.088f}}, {"b_rightEaring", {0.2135f, 0.112f}}};
  for (const auto& [earring, at] : EARRINGS) {
    if (look.Data.Name.find(earring) != std::string::npos) look.Data.Position += at;
  }
  return look;
}

void AvatarComposer::MargeTextureFrame(std::vector<LayerImage>& looks, const std::string& name,
                                       const LayerTexture& layer, Quality quality) {
  for (const auto& [label, frames] : layer.Timeline()) {
    for (const auto& [number, frame] : frames) {
      LayerImage& look = looks.emplace_back();
      look.Parts = frame.GetBaseLayerList(false, false, false);
      look.Data.Code = name + "-frame";
      look.Data.Label = label;
      look.Data.FrameNum = number;
      Surround(look, quality.Scale());
    }
  }
}

std::vector<AvatarComposer::LayerImage> AvatarComposer::MargeTexture(const Layers& layers, std::string_view direction,
                                                                     Quality quality) {
  std::vector<LayerImage> looks;
  for (const auto& [name, layer] : layers) {
    const char other = direction == "back" ? 'f' : 'b';
    if (name.starts_with(other) && name != "f_shadow") continue;
    const auto add = [&](bool isSit, bool isReverse, bool removeHandsItems) -> SpriteData& {
      looks.push_back(MargeTextureC(name, layer, isSit, direction, isReverse, removeHandsItems, quality));
      return looks.back().Data;
    };
    add(false, false, false);
    if (layer.HasSitFlag) add(true, false, false);
    if (layer.HasFrontReverseLayer || layer.HasBackReverseLayer) {
      for (const bool isSit : {false, true}) {
        if (isSit && !layer.HasSitFlag) continue;
        SpriteData& data = add(isSit, true, false);
        data.IsFrontReverseLayer = layer.HasFrontReverseLayer;
        data.IsBackReverseLayer = layer.HasBackReverseLayer;
      }
    }
    if (layer.HasRemoveHandsItems) add(false, true, true).IsRemoveHandsItemsLayer = true;

    MargeTextureFrame(looks, name, layer, quality);
  }
  return looks;
}

// ---- Drawing

namespace {

Colour32 Over(Colour32 above, Colour32 below) {
  const int a = above.a * 255, rest = below.a * (255 - above.a), all = a + rest;
  const auto mix = [&](int up, int down) { return uint8_t((up * a + down * rest + all / 2) / all); };
  return {mix(above.r, below.r), mix(above.g, below.g), mix(above.b, below.b), uint8_t((all + 127) / 255)};
}

}  // namespace

void AvatarComposer::DrawTexture(Picture& onto, int left, int top, const TextureInformation& part) {
  const Picture& sheet = *part.Sheet;
  const int width = int(part.Coord.Width), height = int(part.Coord.Height);
  if (width == 0) return;
  const int from = int(float(sheet.Height) - float(part.Coord.Y) - part.Coord.Height);
  const Colour32 paint =
      part.Paint ? Colour32{uint8_t(part.Paint->R), uint8_t(part.Paint->G), uint8_t(part.Paint->B), 0} : Colour32{};
  for (int row = 0; row < height; ++row) {
    const Colour32* source = &sheet.At(part.Coord.X, from + row);
    Colour32* target = &onto.At(left, top - height + row);
    for (const Colour32* const end = source + width; source != end; ++source, ++target) {
      if (source->a == 0) continue;
      const Colour32 colour = part.Paint ? Colour32{paint.r, paint.g, paint.b, source->a} : *source;
      *target = source->a == 255 || target->a == 0 ? colour : Over(colour, *target);
    }
  }
}

void AvatarComposer::FillEdges(Picture& picture) {
  constexpr uint8_t SOFT = 127;
  const int width = picture.Width;
  std::vector<Colour32> before, row;
  for (int y = 0; y < picture.Height; ++y) {
    Colour32* const pixels = &picture.At(0, y);
    const Colour32* const after = y + 1 < picture.Height ? pixels + width : nullptr;
    row.assign(pixels, pixels + width);
    for (int x = 0; x < width; ++x) {
      if (row[size_t(x)].a >= SOFT) continue;
      const Colour32* const around[]{x > 0 ? &row[size_t(x) - 1] : nullptr,
                                     x + 1 < width ? &row[size_t(x) + 1] : nullptr, after ? after + x : nullptr,
                                     y > 0 ? &before[size_t(x)] : nullptr};
      for (const Colour32* const pixel : around) {
        if (!pixel || pixel->a == 0) continue;
        pixels[x] = {pixel->r, pixel->g, pixel->b, pixels[x].a};
        break;
      }
    }
    before.swap(row);
  }
}

AvatarComposer::Atlas AvatarComposer::DrawAtlas(std::vector<LayerImage> looks) {
  constexpr int GAP = 4;  // pixels between layers, so that mipmaps don't mix them
  constexpr int MAX_SIZE = 4096;
  Atlas atlas;
  for (const LayerImage& look : looks) atlas.Places.push_back(look.Area);
  const auto size = Picture::PackFrames(atlas.Places, GAP, MAX_SIZE);
  atlas.Pixels = Picture(size.Width, size.Height);
  for (size_t i = 0; i < looks.size(); ++i) {
    LayerImage& look = looks[i];
    const auto& place = atlas.Places[i];
    if (look.Whole) atlas.Pixels.Paste(place.X, place.Y, *look.Whole);
    for (const TextureInformation* part : look.Parts) {
      const int right = int(part->Coord.Left) - look.Area.X, down = look.Area.Y - int(part->Coord.Top);
      DrawTexture(atlas.Pixels, place.X + right, place.Y + place.Height - down, *part);
    }
    atlas.Layers.push_back(std::move(look.Data));
  }
  FillEdges(atlas.Pixels);
  return atlas;
}

AvatarComposer::SpriteFactory AvatarComposer::Pack(Atlas atlas) {
  return [make = Texture::Prepare(std::exchange(atlas.Pixels, {}), false), atlas = std::move(atlas)] {
    const TextureRef texture = make();
    DataList<SpriteData> sprites;
    for (size_t i = 0; i < atlas.Layers.size(); ++i) {
      auto& data = *sprites.emplace_back(std::make_shared<SpriteData>(atlas.Layers[i]));
      const auto& place = atlas.Places[i];
      if (place.Width == 0 || place.Height == 0) continue;
      data.Sprite = std::make_shared<const Sprite>(
          Sprite{.Source = texture,
                 .Pixels = {float(place.X), float(place.Y), float(place.Width), float(place.Height)},
                 .Pivot = {0, 1}});
    }
    return sprites;
  };
}

std::vector<AvatarComposer::SpriteFactory> AvatarComposer::PackAll(std::vector<LayerImage> looks) {
  constexpr int64_t MAX = 1 << 17;  // maximum pixels per texture, unless a single layer is larger
  std::vector<SpriteFactory> makers;
  std::vector<LayerImage> some;
  int64_t pixels = 0;
  const auto pack = [&] {
    if (!some.empty()) makers.push_back(Pack(DrawAtlas(std::exchange(some, {}))));
    pixels = 0;
  };
  for (LayerImage& look : looks) {
    const int64_t more = int64_t(look.Area.Width) * look.Area.Height;
    if (pixels + more > MAX) pack();
    pixels += more;
    some.push_back(std::move(look));
  }
  pack();
  return makers;
}

}  // namespace Halvo
