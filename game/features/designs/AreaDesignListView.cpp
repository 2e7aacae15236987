#include "game/features/designs/AreaDesignListView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/URLConfiguration.h"
#include "game/features/designs/AreaDesignUtility.h"
#include "game/framework/SetVisible.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

void AreaDesignListButton::Fill(const AreaDesignData& design) {
  const bool isForSale = design.IsLocked && design.TesselCoin > 0, isFree = design.Title.empty();
  _titleText->SetText(isFree ? "+" : design.Title);
  Colour ink = _titleText->TextColor();
  ink.a = isFree ? 0.3f : 1;
  _titleText->SetColor(ink);
  _addPriceText->SetText(StringUtility::Digit3Separator(design.TesselCoin));
  SetVisible(*_lockContainer, design.IsLocked);
  SetVisible(*_container, !isForSale);
  SetVisible(*_addContainer, isForSale);
  SetVisible(*_newIcon, design.IsNew);
  _outline->Hide();
}

static constexpr Vec2 ENTRY{102, 74};

void AreaDesignListView::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  _scrollContent = UIComponentFactory::Instance().CreateAutoLayoutContainer(
      ENTRY, std::make_shared<Margins>(Margins{.Top = 10, .Bottom = 10}), {0, 6}, ENTRY.x);
  _scroll->SetContent(*_scrollContent);
  _scrollContent->SetPosition((_scroll->Width() - ENTRY.x) / 2, 0);
}

YRBaseButton& AreaDesignListView::AddThumbnail(Design design) {
  auto& entry = Clone(*_entry);
  entry.Fill(*design);
  entry.Show();
  _scrollContent->AddChild(entry);
  _areaDesignList.push_back({std::move(design), entry});
  return entry;
}

void AreaDesignListView::SelectThumbnail(const AreaDesignData& design) {
  for (auto& [data, button] : _areaDesignList) {
    button->ShowOutline((!data->StorageCode.empty() && data->StorageCode == design.StorageCode) ||
                        (!data->Code.empty() && data->Code == design.Code));
  }
}

std::string AreaDesignListView::GetSelectThumbnailCode() const {
  for (auto& [data, button] : _areaDesignList) {
    if (button->IsOutlined()) return data->StorageCode;
  }
  return {};
}

void AreaDesignListView::UpdateThumbnailImage(const std::string& type, const std::string& code,
                                              const std::string& userCode) {
  using URL = URLConfiguration;
  const bool isUser = type == "user";
  for (auto& [data, button] : _areaDesignList) {
    if ((isUser ? data->StorageCode : data->Code) != code) continue;
    std::vector<std::string> urls{URL::GetOfficialDesignThumbnailURL(code + "_s"),
                                  URL::GetOfficialDesignThumbnailURL(code)};
    if (isUser) urls = {URL::GetUserAreaDesignThumbnailURL(code, userCode)};
    AreaDesignUtility::ShowPicture(button->ThumbnailImage(), std::move(urls), _textureLoader,
                                   [entry = button] { entry->HideEmptyImage(); });
    return;
  }
}

void AreaDesignListView::Refresh(bool scrollPositionReset, bool hasMorePage) {
  constexpr float BUTTON = 30;
  _scrollContent->Refresh();
  hasMorePage ? _readMoreButton->Show() : _readMoreButton->Hide();
  _scroll->SetViewportSize(_scroll->Width(), _scrollContent->Height() + (hasMorePage ? BUTTON : 0),
                           scrollPositionReset);
}

void AreaDesignListView::Reset() {
  _readMoreButton->Hide();
  _scrollContent->RemoveAllChildren();
  _areaDesignList.clear();
}

REGISTER_COMPONENT(AreaDesignListButton);
REGISTER_COMPONENT(AreaDesignListView);

}  // namespace Halvo
