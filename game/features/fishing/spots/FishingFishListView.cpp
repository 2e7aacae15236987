#include "game/features/fishing/spots/FishingFishListView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/VeskClock.h"
#include "game/features/fishing/FishingPictures.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

static std::string Until(const TermData& term) { return DateUtility::EndTerm(term.End, 12, "まで", true); }

// ---- Fish

void FishingFishItemView::UpdateData(const Fish& fish) {
  _button->OnDown([this] { _nameBalloon->Show(); });
  _button->OnUp([this] { _nameBalloon->Hide(); });
  if (fish->Count < 1) return _nameText->SetText("？？？"), void();
  FishingPictures::LoadFish(*_thumbnail, fish->Code, _textureLoader);
  SetVisible(*_kingSizeIcon, fish->IsKingSize);
  FishingPictures::SetStars(*_rareIcon, fish->Rarity, {13, 16});
  _rareIcon->Show();
  _button->OnClick([this, fish] { OnTappedFish(fish); });
  _nameText->SetText(fish->Name);
  _nameBalloon->SetSize(_nameText->TextPreferredWidth() + 16, 23);
}

// ---- Section

void FishingFishItemContainer::Initialize(WeakRef<ITextureLoader> loader) {
  constexpr float CELL = 76;
  _textureLoader = std::move(loader);
  _container->Initialize(std::make_shared<GridLayoutStyle>(GridLayoutStyle{4, CELL, CELL}));
  _container->SetPadding({.Left = 16, .Right = 10});
  _container->SetItemPadding({.Left = 2, .Bottom = 24});
}

void FishingFishItemContainer::ApplyFormat(std::string_view kind, bool isLimitedArea) {
  const bool isPopup = kind == "popup";
  SetVisible(*_baseLabel, !isPopup);
  SetVisible(*_limitedLabel, isPopup);
  SetVisible(*_tipsImage, isPopup);
  _container->SetPosition(0, isPopup ? -55 : -30);
  _termText->SetPosition(isPopup ? Vec2{22, -24} : Vec2{124, -4});
  _diffMargin = isPopup ? int(_tipsImage->Height()) + 61 : 23;
  if (isPopup) return;
  _labelBackground->From = Colour::Rgb(isLimitedArea ? 0xBCF250 : 0x207DF6);
  _labelBackground->To = Colour::Rgb(0x22F6D7);
}

void FishingFishItemContainer::UpdateData(const FishingFishListListData& section, std::string_view label) {
  _container->ResetAll();
  for (auto& fish : section.List) {
    auto& cell = *_fishingFishItemViewTemplate->Clone().Get<FishingFishItemView>();
    cell.Initialize(_textureLoader);
    cell.OnTappedFish = [this](const FishingFishItemView::Fish& tapped) { OnTappedFish(tapped); };
    cell.UpdateData(fish);
    _container->Add(cell);
  }
  AddDotLines(section.List.size());
  _container->Refresh();
  _progress->SetText(StringUtility::join("達成数 <size=22>", section.Count, "/", section.Total, "</size>"));
  FishingPictures::SetPicture(*_baseLabel, label == "limited" ? _limitedFishLabelImage
                                           : label == "other" ? _otherLabelImage
                                                              : _baseLabelImage);
  if (section.Term) _termText->SetText(Until(*section.Term));
  _tipsImage->SetPosition(15, _container->Y() - _container->Height() - 17);
  SetSize(_container->Width(), _container->Height() + float(_diffMargin));
}

/// Adds a dotted line below each full row, if there are at least two full rows.
void FishingFishItemContainer::AddDotLines(size_t fish) {
  const size_t rows = fish / 4;
  for (size_t row = 0; rows > 1 && row < rows; ++row) {
    auto& line = *_fishingListDotLineTemplate->Clone(&_container->Host()).Get<YRImage>();
    line.SetSize(304, line.Height()).SetPosition(20, -88 - 100 * float(row));
    line.Host().ToBack();
  }
}

// ---- List

void FishingFishListView::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  const float height = ViewConfiguration::SafeAreaHeight();
  SetSize(360, height - 30);
  _scroll->SetSize(350, height - 110);
  SetPadding(4);
}

void FishingFishListView::SetPadding(float top) {
  _scrollContainer->SetPadding({.Top = top, .Bottom = 28, .Paddings = _paddings});
}

void FishingFishListView::ApplyFormat(std::string_view kind, const TermData* term) {
  const bool isLimited = kind == "limited";
  _titleLabel->SetImage(isLimited ? _titleLabel_Limited : _titleLabel_Base);
  SetVisible(*_limitedAreaLabel, isLimited);
  _limitedAreaTermText->SetText(isLimited && term ? Until(*term) : "");
}

void FishingFishListView::UpdateLimitedAreaTermData(const TermData& term) {
  _limitedAreaTermText->SetText(Until(term));
}

/// Fills the book. The label of a limited spot becomes part of the scrolling content, and is taken out before that is
/// cleared.
void FishingFishListView::UpdateData(const FishingFishListData& fish) {
  constexpr float BELOW_LABEL = 26;
  _limitedAreaLabel->AddTo(*this);
  _scrollContainer->ResetAll();
  if (_limitedAreaLabel->IsActive()) {
    _scrollContainer->Add(*_limitedAreaLabel);
    _paddings = {10, 28};
    SetPadding(BELOW_LABEL);
  }
  if (fish.Popup && !fish.Popup->List.empty()) SetPadding(BELOW_LABEL);
  AddSection(fish.Popup.get(), "popup", "");
  AddSection(fish.Base.get(), "base", "fish");
  AddSection(fish.Other.get(), "base", "other");
  AddSection(fish.Limited.get(), "base", "limited");
  _scrollContainer->Refresh();
  _scroll->SetViewportSize(_scrollContainer->Width(), _scrollContainer->Height(), true);
}

void FishingFishListView::AddSection(const FishingFishListListData* section, std::string_view kind,
                                     std::string_view label) {
  if (!section || section->List.empty()) return;
  auto& shelf = *_fishingFishItemContainerTemplate->Clone().Get<FishingFishItemContainer>();
  shelf.Initialize(_textureLoader);
  shelf.OnTappedFish = [this](const FishingFishItemView::Fish& fish) { OnTappedFish(fish); };
  shelf.ApplyFormat(kind, _limitedAreaLabel->IsActive());
  shelf.UpdateData(*section, label);
  _scrollContainer->Add(shelf);
}

REGISTER_COMPONENT(FishingFishItemView);
REGISTER_COMPONENT(FishingFishItemContainer);
REGISTER_COMPONENT(FishingFishListView);

}  // namespace Halvo
