#pragma once
// Pages of the help window.
#include "game/protocol/commands/Faq.h"
#include "game/ui/toolkit/FlickPages.h"
#include "game/ui/toolkit/YRLayouts.h"
#include "game/ui/toolkit/YRScroll.h"
#include "game/ui/toolkit/YRSlideController.h"
#include "game/ui/toolkit/YRText.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Types of chapters, as the server names them.
struct FaqConst {
  static constexpr const char *CategoryManual = "manual", *CategoryQA = "qa";
};

/// First page, with buttons to the manual and to the questions.
class FaqTopView final : public BaseUIComponent {
 public:
  Callback<void(std::string type)> OnClickCategory;

  void Initialize();
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _manualButton, _qaButton);
  }

 private:
  WeakRef<YRThickButton> _manualButton, _qaButton;
};

/// Button of a chapter. On the same node as its YRThickButton.
class FaqCategoryButton final : public BaseUIComponent {
 public:
  YRThickButton& Button() const { return *Host().Get<YRThickButton>(); }
  void SetIconText(std::string text) { _iconText->SetText(std::move(text)); }
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _iconText);
  }

 private:
  WeakRef<YRText> _iconText;
};

/// Scrolling column. On the same node as its YRScroll.
class FaqColumn : public BaseUIComponent {
 public:
  void Refresh(bool toTop = false);

 protected:
  void Initialize(float gap);
  YRScroll& Scroll() const { return *Host().Get<YRScroll>(); }

  WeakRef<YRVerticalLayout> _scrollContainer;
};

/// List of the chapters.
class FaqCategoryListView final : public FaqColumn {
 public:
  YRVerticalLayout& ScrollContainer() const { return *_scrollContainer; }
  void Initialize() { FaqColumn::Initialize(16); }
  YRThickButton& AddCategoryButton(const FaqCategoryData& category);
};

/// Slide of the manual, with a picture and a text.
class FaqManualContentView final : public YRSlideItem {
 public:
  using PictureLoader = std::function<Task<SpriteRef>(std::string name)>;
  std::string Question;

  /// Starts loading the picture after `loadStartDelay` seconds.
  void UpdateData(const FaqItemData& item, const PictureLoader& load, float loadStartDelay);
  void OnClose() { _loading.Cancel(); }

  void Describe(auto& field) {
    YRSlideItem::Describe(field);
    FIELDS(field, _descriptionText, _figureImage);
  }

 private:
  Task<> LoadPicture(std::string name, PictureLoader load, float delay);

  WeakRef<YRText> _descriptionText;
  WeakRef<YRImage> _figureImage;
  ScopedSubscription _loading;
};

/// Chapter of the manual: slides that the player turns.
class FaqManualView final : public BaseUIComponent {
 public:
  void Initialize(FaqManualContentView::PictureLoader loader);
  void UpdateContent(const FaqCategoryData& category);
  void ResetContent();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _slideController, _pager);
  }

 private:
  WeakRef<YRSlideController> _slideController;
  WeakRef<BaseUIComponent> _pager;  // container of the page dots
  WeakRef<PageDots> _dots;
  FaqManualContentView::PictureLoader _loadPicture;
  std::vector<WeakRef<YRSlideItem>> _slides;
};

/// Text with a letter in a coloured dot.
class FaqQAContentItem final : public BaseUIComponent {
 public:
  void SetItem(std::string iconText, YRColor color, std::string text);
  float TextHeight() const { return _text->TextPreferredHeight(); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _iconBackground, _iconText, _text);
  }

 private:
  WeakRef<YRImage> _iconBackground;
  WeakRef<YRText> _iconText, _text;
};

/// Question that shows its answer when clicked.
class FaqQAContentView final : public BaseUIComponent {
 public:
  Callback<void(FaqQAContentView&)> TappedQuestionHandler;

  void Initialize();
  void UpdateData(const FaqItemData& item);
  void ShowAnswer();
  void HideAnswer();
  bool IsOpen() const { return _isOpen; }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _questionButton, _questionItem, _answerItem, _answerBackground);
  }

 private:
  WeakRef<YRThickButton> _questionButton;
  WeakRef<FaqQAContentItem> _questionItem, _answerItem;
  WeakRef<YRImage> _answerBackground;
  bool _isOpen = false;
};

/// Chapter of questions and answers.
class FaqQAView final : public FaqColumn {
 public:
  void Initialize() { FaqColumn::Initialize(13); }
  void UpdateContent(const FaqCategoryData& category);
  void ResetContent();

 private:
  void OnTappedQuestion(FaqQAContentView& row);
};

}  // namespace Halvo
