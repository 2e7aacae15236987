#pragma once
#include "game/framework/BaseView.h"
#include "game/protocol/commands/Items.h"
#include "game/ui/toolkit/ItemThumbnail.h"
#include "game/ui/toolkit/VirtualGrid.h"
#include "game/ui/toolkit/YRWindow.h"

namespace Halvo {

/// A cell of the list. The layout's nodes have the names of the fields: `nameText` for `_nameText`.
class AlmanacItemView final : public BaseUIComponent {
 public:
  YRBaseButton& Button() const { return *_button; }
  void UpdateData(const UserItemData& thing, const WeakRef<ITextureLoader>& loader);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _item, _button, _nameText);
  }

 private:
  WeakRef<ItemThumbnail> _item;
  WeakRef<YRBaseButton> _button;
  WeakRef<YRText> _nameText;
};

class AlmanacView final : public BaseView {
 public:
  YRWindow& Window() const { return *_window; }
  VirtualGrid<AlmanacItemView, UserItemData>& List() { return _list; }
  void Initialize(const std::string& sceneName) override;

  void Describe(auto& field) {
    BaseView::Describe(field);
    FIELDS(field, _window, _things);
  }

 private:
  WeakRef<YRWindow> _window;
  WeakRef<YRFixedItemHScrollView> _things;
  VirtualGrid<AlmanacItemView, UserItemData> _list;
};

}  // namespace Halvo
