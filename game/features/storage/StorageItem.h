#pragma once
#include <array>

#include "game/features/storage/StorageStock.h"
#include "game/ui/toolkit/ItemThumbnail.h"
#include "game/ui/toolkit/YRBaseButton.h"
#include "game/ui/toolkit/YRFixedItemHScrollView.h"

namespace Halvo {

using StoredThingRef = std::shared_ptr<StoredThing>;

/// Button with a stored or owned thing. A single tap selects it, a double tap makes it a favourite.
class StorageItem final : public BaseUIComponent {
 public:
  Callback<void(const StoredThingRef&)> OnClick, OnFavorite;

  void Initialize(WeakRef<ITextureLoader> loader);
  void UpdateData(StoredThingRef thing);
  void ShowMarks();
  /// Clears the button, so that it can show another thing.
  void Reset();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _thumbnail, _button, _usedLabel, _usedText);
  }

 private:
  void OnUp(const Pointer& pointer);
  void Select();

  WeakRef<ItemThumbnail> _thumbnail;
  WeakRef<YRBaseButton> _button;
  WeakRef<YRImage> _usedLabel;
  WeakRef<YRText> _usedText;
  WeakRef<ITextureLoader> _textureLoader;
  StoredThingRef _thing;
  ScopedSubscription _singleTap;
};

/// Group of ten buttons that scrolls as one.
class StorageItemGroup final : public BaseUIComponent, public IYRFixedContentScrollItem {
 public:
  static constexpr size_t COUNT = 10;
  struct Things : Record {
    std::vector<StoredThingRef> List;
  };

  void Initialize(const WeakRef<ITextureLoader>& loader, const Callback<void(const StoredThingRef&)>& click,
                  const Callback<void(const StoredThingRef&)>& favorite);

  BaseUIComponent& Element() override { return *this; }
  void UpdateData(const DataRef& data) override;
  std::string Code() const override { return {}; }
  bool IsUpdated() const override { return _isFilled; }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _item0, _item1, _item2, _item3, _item4, _item5, _item6, _item7, _item8, _item9, _separator);
  }

 private:
  std::array<StorageItem*, COUNT> Items() const;

  WeakRef<StorageItem> _item0, _item1, _item2, _item3, _item4, _item5, _item6, _item7, _item8, _item9;
  WeakRef<BaseUIComponent> _separator;  // line between this group and the previous one
  bool _isFilled = false;
};

}  // namespace Halvo
