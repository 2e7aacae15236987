#pragma once
#include "engine/motion/Motion.h"
#include "game/protocol/commands/Outfits.h"
#include "game/ui/toolkit/ItemThumbnail.h"
#include "game/ui/toolkit/YRBaseButton.h"
#include "game/ui/toolkit/YRLayouts.h"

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

/// What a look consists of, on a tray that slides up from the lower edge.
class StyleBookItemListView final : public BaseUIComponent {
 public:
  using Item = std::shared_ptr<BaseItemData>;
  Callback<void(const Item&)> OnTappedItem;

  void Initialize(WeakRef<ITextureLoader> loader);
  void UpdateData(const CoordinateItemData& slot);
  void Show() override;
  void Hide() override;

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _container, _title, _closeButton, _layout, _styleBookThumbnailTemplate);
  }

 private:
  void CreateItem(const Item& item);
  void Lower(bool animate);
  void MoveContainer(float y, float seconds, Ease ease, Callback<void()> completed);

  WeakRef<BaseUIComponent> _container;
  WeakRef<YRImage> _title;
  WeakRef<YRBaseButton> _closeButton;
  WeakRef<YRGridLayout> _layout;
  WeakRef<StyleBookItemThumbnail> _styleBookThumbnailTemplate;
  WeakRef<ITextureLoader> _textureLoader;
};

}  // namespace Halvo
