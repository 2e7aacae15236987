#pragma once
#include "game/avatar/compose/AvatarConfiguration.h"
#include "game/avatar/compose/LayerTexture.h"
#include "game/avatar/compose/PartSheet.h"
#include "game/avatar/rig/AvatarLayerConfiguration.h"
#include "game/core/services/SpriteData.h"
#include "game/protocol/records/AvatarData.h"

namespace Halvo {

/// Composes the sprites of an avatar from sheets of parts: cuts and colours the parts, merges those of each layer, and
/// packs all layers into a few textures.
///
/// Thread-safe.
class AvatarComposer {
 public:
  using Layers = OrderedMap<LayerTexture>;

  /// Resolution of the sheets.
  struct Quality {
    bool isLow = false;
    int Scale() const { return isLow ? 2 : 3; }
  };

  /// Layer to which a part belongs, and its place in that layer.
  struct PartName {
    std::string Layer;
    AvatarConfiguration::TexLayer Kind = AvatarConfiguration::TexLayer::None;
    bool IsReverseHand = false;
  };
  static PartName Parse(const std::string& name);
  /// Returns whether the part lies within its sheet. Logs a warning if it does not.
  static bool ContainsPart(const Picture& sheet, const TextureCoordinate& part, const std::string& sheetName);

  /// Groups the parts of all sheets by the layers in `nodes`. Stops at the first null sheet.
  static Layers AssortTexture(const std::vector<PartSheetRef>& partList, const AvatarFlag& flags,
                              const std::vector<AvatarLayerPosition>& nodes, const ColorData& color, Quality quality);
  /// `tag`: a colour and its shade, for example "hair0" or "skin2".
  static std::optional<SimpleColor> GetChooseColor(std::string_view tag, const ColorData& color);

  /// Variant of a layer. `Parts` point into the LayerTexture.
  struct LayerImage {
    SpriteData Data;  // all data except the sprite itself
    LayerTexture::Parts Parts;
    std::shared_ptr<const Picture> Whole;  // complete picture, which some layers have instead of parts
    Picture::Frame Area;  // bounds of the picture or the parts; X and Y are the upper left corner, relative to the node
  };
  /// Returns all variants of all layers. `direction`: "front" or "back".
  static std::vector<LayerImage> MargeTexture(const Layers& layers, std::string_view direction, Quality quality);
  static LayerImage MargeTextureC(const std::string& name, const LayerTexture& layer, bool isSit,
                                  std::string_view direction, bool isReverse, bool removeHandsItems, Quality quality);
  /// Adds the animation frames of a layer.
  static void MargeTextureFrame(std::vector<LayerImage>& looks, const std::string& name, const LayerTexture& layer,
                                Quality quality);

  /// Several layers in one picture.
  struct Atlas {
    Picture Pixels;
    std::vector<SpriteData> Layers;
    std::vector<Picture::Frame> Places;
  };
  /// Throws if the layers don't fit into the largest possible texture.
  static Atlas DrawAtlas(std::vector<LayerImage> looks);
  /// Creates texture and sprites. Must be called on the main thread.
  using SpriteFactory = std::function<DataList<SpriteData>()>;
  static SpriteFactory Pack(Atlas atlas);
  /// Packs all layers into several small textures, each of which can be uploaded quickly.
  static std::vector<SpriteFactory> PackAll(std::vector<LayerImage> looks);

  // ---- Steps, public for tests
  /// Draws a part over the existing pixels, with its upper left corner at this position.
  static void DrawTexture(Picture& onto, int left, int top, const TextureInformation& part);
  /// Gives almost transparent pixels the colour of their neighbours, so that texture filtering causes no fringes.
  static void FillEdges(Picture& picture);
};

}  // namespace Halvo
