#include "game/features/designs/AreaDesignItemListView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/URLConfiguration.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/toolkit/Pictures.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

void AreaDesignItemThumbnail::Initialize(WeakRef<ITextureLoader> loader, const DesignPreviewItemData& item) {
  const std::string quantity = StringUtility::join(item.Stock, "/", item.Need);
  _quantityText->SetText(item.Stock < item.Need ? StringUtility::ColorTag(YRColor::PinkFF7C79, quantity) : quantity);
  _nameText->SetText(item.Name);
  using URL = URLConfiguration;
  Pictures::Replace(*_thumbnail, {URL::GetItemThumbnailURL(item, true), URL::GetItemThumbnailURL(item, false)},
                    std::move(loader));
}

static constexpr int COLUMNS = 6, ROWS = 2, PER_PAGE = COLUMNS * ROWS;

void AreaDesignItemListView::Initialize(WeakRef<ITextureLoader> loader) {
  constexpr float HEIGHT = 196, MARGIN = 10;
  using View = ViewConfiguration;
  _textureLoader = std::move(loader);
  const Margins margins{.Right = std::trunc(View::SafeAreaRight()) + MARGIN,
                        .Left = std::trunc(View::SafeAreaLeft()) + MARGIN};
  _pageController = UIComponentFactory::Instance().CreateYRScrollPageViewController(
      View::CanvasWidth(), HEIGHT, COLUMNS, ROWS, {88, 96}, margins, {4, 4},
      {*this, [this](int page) { PreparePageHandler(page); }});
  _pageController->AddTo(*_background);
  _pageController->SetPosition(0, -6);
  _title->SetPosition(_title->X() + View::SafeAreaLeft(), _title->Y());
  _closeButton->OnClick([this] { OnClose(); });
  Lower(false);
}

void AreaDesignItemListView::UpdateData(const DesignPreviewData& preview) {
  _items.clear();
  if (preview.Items) {
    _items = preview.Items->GetReplaceFurnitureList();
    const auto placed = preview.Items->GetPlaceFurnitureList();
    _items.insert(_items.end(), placed.begin(), placed.end());
  }
  _pageController->Reset();
  _pageController->UpdateMaxPage((int(_items.size()) + PER_PAGE - 1) / PER_PAGE, "使用されているアイテムはありません",
                                 ToUInt(YRColor::BrownCFC4A9));
  PreparePageHandler(1);
  PreparePageHandler(2);
}

/// Is also called before `_pageController` is set, since its creation requests the first page.
void AreaDesignItemListView::PreparePageHandler(int page) {
  const size_t first = size_t(page - 1) * PER_PAGE, end = std::min(first + PER_PAGE, _items.size());
  if (!_pageController || first >= end || _pageController->LoadedPage >= page) return;
  for (size_t i = first; i < end; ++i) {
    auto& thumbnail = Clone(*_areaDesignThumbnailTmp);
    thumbnail.Initialize(_textureLoader, *_items[i]);
    thumbnail.OnTappedHandler = {*this, [this, item = _items[i]] { ShowItemDetail(item); }};
    thumbnail.Show();
    _pageController->AddItem(thumbnail);
  }
  _pageController->Refresh(page == 1);
}

REGISTER_COMPONENT(AreaDesignItemThumbnail);
REGISTER_COMPONENT(AreaDesignItemListView);

}  // namespace Halvo
