#pragma once
#include "game/avatar/compose/AvatarConfiguration.h"
#include "game/avatar/compose/LayerTexture.h"
#include "game/avatar/compose/PartSheet.h"
#include "game/avatar/rig/AvatarLayerConfiguration.h"
#include "game/core/services/SpriteData.h"
#include "game/protocol/records/AvatarData.h"

namespace Halvo {

/// Makes the layers of an avatar out of sheets of parts: cuts them, gives them the colours that the player has chosen,
/// lays them over each other and packs all layers of a rig into few pictures.
///
/// All of it may run on any thread.
class AvatarComposer {
 public:
  using Layers = OrderedMap<LayerTexture>;

  /// How fine the sheets are drawn, and what that means for the places on them.
  struct Quality {
    bool isLow = false;
    int Scale() const { return isLow ? 2 : 3; }
  };

  /// Which layer a part belongs to, and on which side of that it lies.
  struct PartName {
    std::string Layer;
    AvatarConfiguration::TexLayer Kind = AvatarConfiguration::TexLayer::None;
    bool IsReverseHand = false;
  };
  static PartName Parse(const std::string& name);
  /// Warns if it doesn't.
  static bool ContainsPart(const Picture& sheet, const TextureCoordinate& part, const std::string& sheetName);

  /// Sorts the parts of all sheets by the layers that the rig has. A sheet that has not arrived ends the list.
  static Layers AssortTexture(const std::vector<PartSheetRef>& partList, const AvatarFlag& flags,
                              const std::vector<AvatarLayerPosition>& nodes, const ColorData& color, Quality quality);
  /// Tags are "hair0", "skin2" and the like.
  static std::optional<SimpleColor> GetChooseColor(std::string_view tag, const ColorData& color);

  /// One look of a layer. Its parts belong to the layers that it was made from.
  struct LayerImage {
    SpriteData Data;  // still without a sprite
    LayerTexture::Parts Parts;
    std::shared_ptr<const Picture> Whole;  // or a picture that is ready
    Picture::Frame Area;                   // on that, or around the parts: from the node, y being the upper edge
  };
  /// All looks of all layers. The direction is "front" or "back".
  static std::vector<LayerImage> MargeTexture(const Layers& layers, std::string_view direction, Quality quality);
  static LayerImage MargeTextureC(const std::string& name, const LayerTexture& layer, bool isSit,
                                  std::string_view direction, bool isReverse, bool removeHandsItems, Quality quality);
  /// Adds the frames of the layer's animations.
  static void MargeTextureFrame(std::vector<LayerImage>& looks, const std::string& name, const LayerTexture& layer,
                                Quality quality);

  /// Those of a rig, with the one picture that they are on.
  struct Atlas {
    Picture Pixels;
    std::vector<SpriteData> Layers;
    std::vector<Picture::Frame> Places;
  };
  /// Throws if there is no room for them.
  static Atlas DrawAtlas(std::vector<LayerImage> looks);
  /// Makes the sprites, for the main thread.
  using SpriteFactory = std::function<DataList<SpriteData>()>;
  static SpriteFactory Pack(Atlas atlas);
  /// All of that, on several small pictures, each of which is quickly brought to the graphics card.
  static std::vector<SpriteFactory> PackAll(std::vector<LayerImage> looks);

  // ---- steps of that
  /// Draws a part with its upper left corner there, over what is there.
  static void DrawTexture(Picture& onto, int left, int top, const TextureInformation& part);
  /// Soft edges get the colour of what they end, so that no filter finds another one there.
  static void FillEdges(Picture& picture);
};

}  // namespace Halvo
