#pragma once
#include "game/protocol/commands/Designs.h"
#include "game/ui/toolkit/LayoutContainers.h"
#include "game/ui/toolkit/YRBaseButton.h"
#include "game/ui/toolkit/YRScroll.h"

namespace Halvo {

/// Entry in the column of designs. Locked entries can be tapped, too.
class AreaDesignListButton final : public YRBaseButton {
 public:
  YRImage& ThumbnailImage() const { return *_thumbnailImage; }
  void Fill(const AreaDesignData& design);
  void ShowOutline(bool on) { on ? _outline->Show() : _outline->Hide(); }
  bool IsOutlined() const { return _outline->IsActive(); }
  /// Hides the placeholder. Call this once the picture was loaded.
  void HideEmptyImage() { _emptyImage->Hide(); }

  void Describe(auto& field) {
    YRBaseButton::Describe(field);
    FIELDS(field, _outline, _thumbnailImage, _emptyImage, _lockContainer, _container, _addContainer, _newIcon,
           _titleText, _addPriceText);
  }

 private:
  WeakRef<YRImage> _outline, _thumbnailImage, _emptyImage, _lockContainer, _container, _addContainer, _newIcon;
  WeakRef<YRText> _titleText, _addPriceText;
};

/// Scrolling column of designs.
class AreaDesignListView final : public BaseUIComponent {
 public:
  using Design = std::shared_ptr<AreaDesignData>;

  YRBaseButton& ReadMoreButton() const { return *_readMoreButton; }
  void Initialize(WeakRef<ITextureLoader> loader);
  YRBaseButton& AddThumbnail(Design design);
  void SelectThumbnail(const AreaDesignData& design);
  /// Returns the slot of the selected design; empty for official designs.
  std::string GetSelectThumbnailCode() const;
  void UpdateThumbnailImage(const std::string& type, const std::string& code, const std::string& userCode);
  void Refresh(bool scrollPositionReset, bool hasMorePage);
  void Reset();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _scroll, _readMoreButton, _entry);
  }

 private:
  struct Entry {
    Design Data;
    WeakRef<AreaDesignListButton> Button;
  };

  WeakRef<YRScroll> _scroll;
  WeakRef<YRBaseButton> _readMoreButton;
  WeakRef<AreaDesignListButton> _entry;  // template for all entries
  WeakRef<VeskAutoLayoutContainerBehaviour> _scrollContent;
  WeakRef<ITextureLoader> _textureLoader;
  std::vector<Entry> _areaDesignList;
};

}  // namespace Halvo
