#pragma once
#include "game/features/profile/HonorItemView.h"
#include "game/framework/BaseView.h"
#include "game/ui/toolkit/YRLayouts.h"
#include "game/ui/toolkit/YRScroll.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// All titles, two in a row, and the chosen one above them.
class HonorListView final : public BaseUIComponent {
 public:
  using Title = HonorItemView::Title;

  Callback<void(Title)> OnClickItemHandler;

  YRThickButton& CancelButton() const { return *_cancelButton; }
  YRThickButton& CloseButton() const { return *_closeButton; }
  YRThickButton& SaveButton() const { return *_saveButton; }
  void Initialize(Ref<ITextureLoader> loader);
  void UpdateData(const UserTrophyListData& titles);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _scroll, _cancelButton, _closeButton, _saveButton, _currentHonorItemView, _description);
  }

 private:
  HonorItemView& Add(Title title);
  void OnClickItem(HonorItemView& item);
  void Preview(const Title& title);

  Ref<YRScroll> _scroll;
  Ref<YRGridLayout> _scrollContainer;
  Ref<YRThickButton> _cancelButton, _closeButton, _saveButton;
  Ref<HonorItemView> _currentHonorItemView;
  Ref<YRText> _description;
  std::vector<Ref<HonorItemView>> _items;
  Ref<ITextureLoader> _textureLoader;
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
  Ref<HonorListView> _listView;
};

}  // namespace Halvo
