#pragma once
#include <map>

#include "game/features/skinset/SkinsetItemView.h"
#include "game/framework/BaseView.h"
#include "game/ui/toolkit/YRScrollPageViewController.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// The player's frames on a wall that rises from the lower edge, beginning with the plain one.
class SkinsetListView final : public BaseUIComponent {
 public:
  Callback<void(std::string code)> OnClickItem;

  void Initialize(WeakRef<ITextureLoader> loader);
  void SetData(const UserSkinsetListData& frames);
  /// Marks the frame in use. The plain one has no code.
  void SelectedItem(const std::string& code);
  void ShowUIMotion(Callback<void()> done);
  void HideUIMotion(Callback<void()> done);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _title);
  }

 private:
  void AddPlain(bool isWorn);
  void Add(const UserSkinsetData& frame, const std::string& code);
  void MoveContainer(float toY, float duration, Easing easing, Callback<void()> done);
  float ClosePosition() const;

  WeakRef<YRImage> _title;
  WeakRef<YRScrollPageViewController> _pageController;
  std::map<std::string, WeakRef<SkinsetItemView>> _selectedItemDic;
  WeakRef<ITextureLoader> _textureLoader;
};

class SkinsetView final : public BaseView {
 public:
  SkinsetListView& ListView() const { return *_listView; }
  YRThickButton& CloseButton() const { return *_closeButton; }
  void Initialize(const std::string& sceneName) override;

  void Describe(auto& field) {
    BaseView::Describe(field);
    FIELDS(field, _listView, _closeButton);
  }

 private:
  WeakRef<SkinsetListView> _listView;
  WeakRef<YRThickButton> _closeButton;
};

}  // namespace Halvo
