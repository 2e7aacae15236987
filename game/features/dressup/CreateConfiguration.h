#pragma once
#include "engine/render/Sprite.h"
#include "game/protocol/records/AvatarData.h"

namespace Halvo {

/// A part that a face can have.
struct CreateItemData final : Record {
  std::string Category;     // tab of the list that shows the part
  std::string SubCategory;  // kind of mole or make-up
  int32_t Index = 0;        // number of the part, -1 for none; for make-up 1 if it is on
};

/// All parts of faces: which there are, in which order they are listed, and in which field of the body they are stored.
class CreateConfiguration {
 public:
  struct ColorChip {
    int32_t Index;  // index of the colour in the palette
    Colour Face;
  };

  static const OrderedMap<std::string> TabLabelDic;

  static DataList<CreateItemData> Items(const std::string& tab);
  static SpriteRef Picture(const CreateItemData& item);
  static Vec2 PictureSize(const std::string& tab);
  /// Returns whether there is a drawing of this very part. Parts without one look like another part.
  static bool IsDrawn(const CreateItemData& item);
  static bool IsUsed(const CreateItemData& item, const BodyData& body);
  /// Applies the part to the body. Returns whether that has changed anything.
  static bool Use(const CreateItemData& item, BodyData& body);

  /// Returns the colours of a tab or a kind of make-up. Most have none.
  static std::vector<ColorChip> Colors(const std::string& category);
  /// Returns the body's field for this colour, or null.
  static int32_t* ColorOf(const std::string& category, const BodyData& body);
  /// Returns the body's field for the vertical position of the tab's part, or null if it can't be moved.
  static int32_t* HeightOf(const std::string& tab, const BodyData& body);
};

}  // namespace Halvo
