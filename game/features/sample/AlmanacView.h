#pragma once
#include "game/framework/BaseView.h"
#include "game/protocol/commands/Items.h"
#include "game/ui/toolkit/ItemThumbnail.h"
#include "game/ui/toolkit/LongGrid.h"
#include "game/ui/toolkit/YRWindow.h"

namespace Halvo {

/// One thing of the list. The layout's nodes have the names of the fields: `nameText` for `_nameText`.
class AlmanacItemView final : public BaseUIComponent {
 public:
  YRBaseButton& Button() const { return *_button; }
  void UpdateData(const UserItemData& thing, const Ref<ITextureLoader>& loader);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _item, _button, _nameText);
  }

 private:
  Ref<ItemThumbnail> _item;
  Ref<YRBaseButton> _button;
  Ref<YRText> _nameText;
};

class AlmanacView final : public BaseView {
 public:
  YRWindow& Window() const { return *_window; }
  LongGrid<AlmanacItemView, UserItemData>& List() { return _list; }
  void Initialize(const std::string& sceneName) override;

  void Describe(auto& field) {
    BaseView::Describe(field);
    FIELDS(field, _window, _things);
  }

 private:
  Ref<YRWindow> _window;
  Ref<YRFixedItemHScrollView> _things;
  LongGrid<AlmanacItemView, UserItemData> _list;
};

}  // namespace Halvo
