#pragma once
#include "game/protocol/commands/Outfits.h"
#include "game/ui/toolkit/ItemThumbnail.h"
#include "game/ui/toolkit/YRLayouts.h"
#include "game/ui/windows/SlidingDrawer.h"

namespace Halvo {

/// A piece of a look, with its name.
class StyleBookItemThumbnail final : public BaseUIComponent {
 public:
  YRBaseButton& Button() const { return *_button; }
  void Initialize(WeakRef<ITextureLoader> loader) { _textureLoader = std::move(loader); }
  void UpdateData(const BaseItemData& item);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _itemThumbnail, _button, _nameText);
  }

 private:
  WeakRef<ItemThumbnail> _itemThumbnail;
  WeakRef<YRBaseButton> _button;
  WeakRef<YRText> _nameText;
  WeakRef<ITextureLoader> _textureLoader;
};

/// Drawer at the lower edge with all pieces of the selected look.
class StyleBookItemListView final : public SlidingDrawer {
 public:
  using Item = std::shared_ptr<BaseItemData>;
  Callback<void(const Item&)> OnTappedItem;

  void Initialize(WeakRef<ITextureLoader> loader);
  void UpdateData(const CoordinateItemData& slot);

  void Describe(auto& field) {
    SlidingDrawer::Describe(field);
    FIELDS(field, _title, _layout, _styleBookThumbnailTemplate);
  }

 private:
  void CreateItem(const Item& item);

  WeakRef<YRImage> _title;
  WeakRef<YRGridLayout> _layout;
  WeakRef<StyleBookItemThumbnail> _styleBookThumbnailTemplate;
  WeakRef<ITextureLoader> _textureLoader;
};

}  // namespace Halvo
