#pragma once
#include "engine/render/Sprite.h"
#include "game/protocol/records/AvatarData.h"

namespace Halvo {

/// Something that a face can have.
struct CreateItemData final : Record {
  std::string Category;     // the tab
  std::string SubCategory;  // which mole, or which make-up
  int32_t Index = 0;        // the number of the part, -1 being none; of make-up whether it is on
};

/// All that faces are made of: what there is to choose from, in which order, and where a body keeps it.
class CreateConfiguration {
 public:
  struct ColorChip {
    int32_t Index;  // in the palette
    Colour Face;
  };

  static const OrderedMap<std::string> TabLabelDic;

  static DataList<CreateItemData> Items(const std::string& tab);
  static SpriteRef Picture(const CreateItemData& item);
  static Vec2 PictureSize(const std::string& tab);
  /// Others look like one that is, whoever wears them.
  static bool IsDrawn(const CreateItemData& item);
  static bool IsUsed(const CreateItemData& item, const BodyData& body);
  /// False if nothing has changed.
  static bool Use(const CreateItemData& item, BodyData& body);

  /// Of a tab or a make-up. Most have none.
  static std::vector<ColorChip> Colors(const std::string& category);
  /// Where the body keeps the colour, or null.
  static int32_t* ColorOf(const std::string& category, const BodyData& body);
  /// How far the part has been moved down. Null for those that stay where they are.
  static int32_t* HeightOf(const std::string& tab, const BodyData& body);
};

}  // namespace Halvo
