#pragma once
#include "game/features/profile/HonorItemView.h"
#include "game/framework/BaseView.h"
#include "game/ui/toolkit/YRLayouts.h"
#include "game/ui/toolkit/YRScroll.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// List of all titles in two columns, with the chosen one above.
class HonorListView final : public BaseUIComponent {
 public:
  using Title = HonorItemView::Title;

  Callback<void(Title)> OnClickItemHandler;

  YRThickButton& CancelButton() const { return *_cancelButton; }
  YRThickButton& CloseButton() const { return *_closeButton; }
  YRThickButton& SaveButton() const { return *_saveButton; }
  void Initialize(WeakRef<ITextureLoader> loader);
  void UpdateData(const UserTrophyListData& titles);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _scroll, _cancelButton, _closeButton, _saveButton, _currentHonorItemView, _description);
  }

 private:
  HonorItemView& Add(Title title);
  void OnClickItem(HonorItemView& item);
  void Preview(const Title& title);

  WeakRef<YRScroll> _scroll;
  WeakRef<YRGridLayout> _scrollContainer;
  WeakRef<YRThickButton> _cancelButton, _closeButton, _saveButton;
  WeakRef<HonorItemView> _currentHonorItemView;
  WeakRef<YRText> _description;
  std::vector<WeakRef<HonorItemView>> _items;
  WeakRef<ITextureLoader> _textureLoader;
};

class HonorView final : public BaseView {
 public:
  HonorListView& ListView() const { return *_listView; }
  void Initialize(const std::string& sceneName) override;

  void Describe(auto& field) {
    BaseView::Describe(field);
    FIELDS(field, _listView);
  }

 private:
  WeakRef<HonorListView> _listView;
};

}  // namespace Halvo
