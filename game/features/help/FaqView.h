#pragma once
#include "game/features/help/FaqPages.h"
#include "game/framework/BaseView.h"
#include "game/ui/toolkit/YRSkel.h"

namespace Halvo {

/// The help's window, with a character beside it.
class FaqView final : public BaseView {
 public:
  Callback<void()> OnClickClose;
  Callback<void(std::string category)> OnClickReturn;

  FaqTopView& Top() const { return *_topView; }
  FaqCategoryListView& CategoryList() const { return *_categoryListView; }

  using BaseView::Initialize;
  void Initialize(const std::string& sceneName, FaqManualContentView::PictureLoader loader);
  void ShowTop(bool doMotion);
  /// Shows a single chapter, without a way back to the list.
  void ShowShortcutUIMotion();
  void HideUIMotion(bool doMotion);
  void ShowCategoryList(const std::string& category);
  void ShowContentView(const FaqCategoryData& category, bool isShowBackButton);

  void Describe(auto& field) {
    BaseView::Describe(field);
    FIELDS(field, _window, _guide, _titleText, _topView, _categoryListView, _manualView, _qaView, _backButton,
           _closeButton);
  }

 private:
  enum class Page { None, Top, CategoryList, Content };

  void Turn(Page page, const BaseUIComponent* shown, std::string title, bool hasWayBack);
  void SlideIn(float guideX, float delay, float guideDelay);
  void OnClickBackButton();
  Task<> LoadGuide();

  WeakRef<BaseUIComponent> _window;
  WeakRef<YRSkel> _guide;
  WeakRef<YRText> _titleText;
  WeakRef<FaqTopView> _topView;
  WeakRef<FaqCategoryListView> _categoryListView;
  WeakRef<FaqManualView> _manualView;
  WeakRef<FaqQAView> _qaView;
  WeakRef<YRThickButton> _backButton, _closeButton;
  Page _page = Page::None;
  std::string _category;
};

}  // namespace Halvo
