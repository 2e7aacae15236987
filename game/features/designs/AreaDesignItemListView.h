#pragma once
#include "game/protocol/commands/Designs.h"
#include "game/ui/toolkit/YRScrollPageViewController.h"
#include "game/ui/toolkit/YRThickButton.h"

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
class AreaDesignItemListView final : public BaseUIComponent {
 public:
  Callback<void()> OnClose;
  Callback<void(const std::shared_ptr<DesignPreviewItemData>&)> ShowItemDetail;

  void Initialize(WeakRef<ITextureLoader> loader);
  void UpdateData(const DesignPreviewData& preview);
  void Show() override { Upper(true); }
  void Hide() override;
  void Upper(bool doAnimation);
  void Lower(bool doAnimation);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _areaDesignThumbnailTmp, _container, _background, _title, _closeButton);
  }

 private:
  void PreparePageHandler(int page);
  void MoveContainer(float y, float seconds, Ease ease, Callback<void()> completed);
  void Put(float y) { _container->SetPosition(_container->X(), y); }

  WeakRef<AreaDesignItemThumbnail> _areaDesignThumbnailTmp;
  WeakRef<BaseUIComponent> _container;
  WeakRef<YRImage> _background, _title;
  WeakRef<YRBaseButton> _closeButton;
  WeakRef<YRScrollPageViewController> _pageController;
  WeakRef<ITextureLoader> _textureLoader;
  DataList<DesignPreviewItemData> _items;
};

}  // namespace Halvo
