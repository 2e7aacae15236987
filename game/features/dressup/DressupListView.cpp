#include "game/features/dressup/DressupListView.h"

#include "engine/base/Strings.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/framework/SetVisible.h"

namespace Halvo {

// ---- DressupItemThumbnailButton

void DressupItemThumbnailButton::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  _thumbnail->Initialize();
  _button->TakesDoubleClicks = true;
  _button->OnClick([this] {
    if (_data) OnTapItem(_data);
  });
}

void DressupItemThumbnailButton::UpdateData(const Data& item) {
  if (_data != item) _thumbnail->LoadItem(*item, _textureLoader);
  _data = item;
  Host().Name = item->Code;
  UpdateMarks();
}

void DressupItemThumbnailButton::UpdateMarks() {
  if (!_data) return;
  IsWorn(_data->Code) ? _thumbnail->Select() : _thumbnail->Unselect();
  _thumbnail->SetFavorite(_data->Favorite());
}

// ---- DressupListView

void DressupListView::Initialize(WeakRef<ITextureLoader> loader) {
  static const OrderedMap<std::string> TABS{
      {"wearing", "セット中"}, {"favorite", "お気に入り"}, {"all", "すべて"}, {"head", "あたま系"},
      {"wig", "かみがた"},     {"body", "ふく"},           {"foot", "くつ"},  {"eye", "目"},
      {"mouth", "くち"},       {"other", "その他"},        {"search", "検索"}};
  _tabsView->SetOffsetMax(ViewConfiguration::SafeAreaRight(), 0);
  _tabsView->Initialize().SetTabList(TABS);
  _pages.Initialize(*_scrollController, *_thumbnailButtonPrefab, *_dressupItemSeparatorTemplate, Width());
  _pages.Prepare = [this, loader](DressupItemThumbnailButton& button) {
    button.Initialize(loader);
    button.IsWorn = IsWorn;
    button.OnTapItem = [this](const Item& item) { OnTap(item); };
  };
  _scrollController->RequestNextPageHandler = [this] { PreparePage(); };
  _searchInputField->OnEndEdit = [this](const std::string& typed) {
    if (const std::string word(Strings::Trim(typed)); !word.empty()) RequestSearch(word);
  };
  _searchDeleteButton->OnClick([this] { _searchInputField->SetInputText(""); });
  UpdateCategory("");
}

void DressupListView::UpdateCategory(const std::string& tab) {
  const bool isSearch = tab == "search";
  if (isSearch && _tabsView->CurrentParentTabKey != tab) _searchInputField->SetInputText("");
  _tabsView->UpdateSelectTab(tab);
  SetVisible(*_searchInputField, isSearch);
  SetVisible(*_searchDeleteButton, isSearch);
  SetVisible(*_avatarEffectIcon, tab == "other");
  constexpr float WIDTH = 290,
                  // Width up to the bracket, which must begin a new line, since its icon has a fixed place.
      UNTIL_THE_BRACKET = 232;
  _otherText->SetSize(tab == "other" ? UNTIL_THE_BRACKET : WIDTH, _otherText->Height());
  _otherText->SetText(tab == "other" ? "その他のアイテムは6つまで身につける事ができます。(　 特殊アイテムは1つまで)"
                      : tab == "eye" || tab == "mouth" ? "顔パーツ（目・くち）はクローゼットへしまうことができません。"
                                                       : "");
  if (!isSearch) return;
  _emptyText->SetText("");
  _scrollController->ShowEmpty();
}

void DressupListView::SetItem(const UserClothListData& page) {
  if (page.Page == 1) _pages.Clear();
  if (!page.List.empty()) return _pages.Add(page.List, page.Total, page.Maxpage);
  if (!_pages.IsEmpty()) return;
  const std::string& tab = _tabsView->CurrentParentTabKey;
  _emptyText->SetText(tab == "favorite" ? "サムネイルをダブルタップすると\nお気に入りに登録/解除されます"
                      : tab == "search" ? "<color=#FF7C79>該当するきせかえアイテムは\n見つかりませんでした</color>"
                                        : "アイテムがありません");
  _scrollController->ShowEmpty();
}

void DressupListView::ResetScrollView() {
  ForgetTap();
  _pages.Clear();
}

// ---- Taps

void DressupListView::OnTap(const Item& item) {
  if (_singleTap.Active()) {
    _singleTap.Cancel();
    if (_tapped == item) return OnFavoriteItem(item);
    Select(_tapped);
  }
  _tapped = item;
  OnTouchedItem(item);
  _singleTap = Start(*this, SelectLater(item));
}

/// Waits for the end of the time in which a second tap would make the piece a favourite, and for the mirror.
Task<> DressupListView::SelectLater(Item item) {
  constexpr double DOUBLE_TAP = 0.2;
  co_await Seconds(DOUBLE_TAP);
  co_await Until([this] { return CanSelect(); });
  Select(item);
}

void DressupListView::EndTap() {
  if (!_singleTap.Active()) return;
  _singleTap.Cancel();
  Select(_tapped);
}

void DressupListView::Select(const Item& item) {
  OnSelectedItem(item);
  ShowName(*item);
}

void DressupListView::ShowName(const UserClothData& item) {
  const bool hasBoth = !item.Name.empty() && !item.Copyright.empty();
  const std::string text = item.Name + (hasBoth ? "\n" : "") + item.Copyright;
  _itemName->SetText(text);
  SetVisible(*_itemNameContainer, !text.empty());
}

REGISTER_COMPONENT(DressupItemThumbnailButton);
REGISTER_COMPONENT(DressupListView);

}  // namespace Halvo
