#pragma once
#include "engine/scene/ComponentRegistry.h"
#include "game/ui/toolkit/ItemThumbnail.h"
#include "game/ui/toolkit/YRBaseButton.h"
#include "game/ui/toolkit/YRTimeBar.h"

namespace Halvo {

/// Explains a bonus time, in which an item is multiplied or several fish bite at once.
class MultipleTimeWindow final : public BaseUIComponent {
 public:
  Callback<void(std::string faqCode)> ShowFaq;

  YRBaseButton& FaqButton() const { return *_faqButton; }
  YRBaseButton& CloseButton() const { return *_closeButton; }
  void Initialize(WeakRef<ITextureLoader> textureLoader);
  /// `type`: "multiple" or "fishing"; only the first uses the item. Without a term, everything else moves up.
  void UpdateData(std::string_view type, int multiple, const std::string& code, std::string name, std::string faqCode,
                  const std::shared_ptr<TermData>& term);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    field("timeBar", _timeBar);
    field("titleBackground", _titleBackground);
    field("title", _titleText);
    field("description", _descriptionText);
    field("leftItem", _leftItemThumbnail);
    field("rightItemBackground", _rightItemThumbnailBackground);
    field("rightItem", _rightItemThumbnail);
    field("arrow", _arrow);
    field("multiple", _multipleText);
    field("name", _nameText);
    field("tipsBackground", _tipsBackground);
    field("tips", _tipsText);
    field("faq", _faqButton);
    field("close", _closeButton);
    field("multipleTitle", _multipleTitle);
    field("fishingTitle", _multipleFishingTitle);
    field("fish", _fishImage);
  }

 private:
  void ShowMultiple(int multiple, const std::string& code, std::string name);
  void ShowFishing(int multiple);
  void ShowTitle(std::string text, const SpriteRef& background, Vec2 size);
  void UpdateTipsText(std::string text);
  void ShowTerm(const TermData* term);

  WeakRef<YRTimeBar> _timeBar;
  WeakRef<YRImage> _titleBackground;
  WeakRef<YRText> _titleText, _descriptionText;
  WeakRef<ItemThumbnail> _leftItemThumbnail;
  WeakRef<YRImage> _rightItemThumbnailBackground;
  WeakRef<ItemThumbnail> _rightItemThumbnail;
  WeakRef<YRImage> _arrow;
  WeakRef<YRText> _multipleText, _nameText;
  WeakRef<YRImage> _tipsBackground;
  WeakRef<YRText> _tipsText;
  WeakRef<YRBaseButton> _faqButton, _closeButton;
  SpriteRef _multipleTitle, _multipleFishingTitle, _fishImage;
  WeakRef<ITextureLoader> _textureLoader;
};

}  // namespace Halvo
