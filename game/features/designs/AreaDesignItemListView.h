#pragma once
#include "game/protocol/commands/Designs.h"
#include "game/ui/toolkit/YRScrollPageViewController.h"
#include "game/ui/toolkit/YRThickButton.h"
#include "game/ui/windows/SlidingDrawer.h"

namespace Halvo {

/// Cell of a piece that a design needs, with the owned and the needed number.
class AreaDesignItemThumbnail final : public InteractiveUIComponent {
 public:
  void Initialize(WeakRef<ITextureLoader> loader, const DesignPreviewItemData& item);

  void Describe(auto& field) {
    InteractiveUIComponent::Describe(field);
    FIELDS(field, _thumbnail, _quantityText, _nameText);
  }

 private:
  WeakRef<YRImage> _thumbnail;
  WeakRef<YRText> _quantityText, _nameText;
};

/// List of all pieces that a design needs. It slides up from the lower edge.
class AreaDesignItemListView final : public SlidingDrawer {
 public:
  Callback<void()> OnClose;
  Callback<void(const std::shared_ptr<DesignPreviewItemData>&)> ShowItemDetail;

  void Initialize(WeakRef<ITextureLoader> loader);
  void UpdateData(const DesignPreviewData& preview);

  void Describe(auto& field) {
    SlidingDrawer::Describe(field);
    FIELDS(field, _areaDesignThumbnailTmp, _background, _title);
  }

 private:
  void PreparePageHandler(int page);

  WeakRef<AreaDesignItemThumbnail> _areaDesignThumbnailTmp;
  WeakRef<YRImage> _background, _title;
  WeakRef<YRScrollPageViewController> _pageController;
  WeakRef<ITextureLoader> _textureLoader;
  DataList<DesignPreviewItemData> _items;
};

}  // namespace Halvo
