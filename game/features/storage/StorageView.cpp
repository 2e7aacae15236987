#include "game/features/storage/StorageView.h"

#include "engine/base/Strings.h"
#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

using View = ViewConfiguration;

static void SetGradient(const YRImage& image, uint32_t top, uint32_t bottom) {
  auto& gradient = *image.Host().Get<Gradient>();
  gradient.From = Colour::Rgb(top);
  gradient.To = Colour::Rgb(bottom);
}

void StorageTabButton::Show(const SpriteRef& image, Vec2 position, Colour text) {
  _button->SetImage(image);
  _button->BaseLabel->SetColor(text);
  SetSize(Width(), Width() * image->Pixels.h / image->Pixels.w);
  if (position != Vec2()) SetPosition(position);
}

// ---- StorageRoomView

void StorageRoomView::Initialize(WeakRef<ITextureLoader> loader) {
  constexpr float EDGE = 15, GAP = 6, ROWS = 150;
  _textureLoader = std::move(loader);
  const Vec2 left{View::SafeAreaLeft(), 0}, right{View::SafeAreaRight(), 0};
  for (const BaseUIComponent* part : std::initializer_list<const BaseUIComponent*>{
           _cloudBackground.Get(), _gradientFrameBackground.Get(), _categoryScroll.Get()}) {
    AnchoredRect& rect = part->UIRect();
    rect.SetOffsets(rect.OffsetMin() - left, rect.OffsetMax() + right);
  }
  for (auto& wall : {_closetWall, _trunkroomWall}) {
    wall->UIRect().SetOffsets({0, -View::SafeAreaBottom()}, {});
  }
  _rowEnd = _categoryScroll->UIRect().OffsetMax();
  const float room = ROWS + View::SafeAreaHeight() - View::BaseReferenceResolutionHeight;
  _itemScroll->InitializeEnlarged({View::CanvasWidth() - 2 * EDGE, room}, ROWS);
  _itemScroll->SetPosition((right.x - left.x) / 2, _itemScroll->Y());
  _itemScroll->RequestNextPageHandler = [this](int) { OnLoadPage(); };
  _categoryLayout->SetPadding(
      {.Left = left.x, .Right = right.x, .Paddings = {GAP}});  // the notch must not cover a category
  _categoryScroll->SetContent(*_categoryLayout);
  _searchInputField->OnEndEdit = [this](const std::string& word) { OnKeywordSearch(std::string(Strings::Trim(word))); };
  _searchDeleteButton->OnClick([this] {
    _searchInputField->SetInputText("");
    OnKeywordSearch("");
  });
}

void StorageRoomView::ApplyFormat(const std::string& type) {
  _type = type;
  const bool isCloset = type == "closet";
  _closetLook->Host().SetActive(isCloset);
  _trunkroomLook->Host().SetActive(!isCloset);
  _cloudBackground->SetColor(isCloset ? 0xFFF9E9 : 0xFFF3F3);
}

void StorageRoomView::SelectTab(bool isPull) {
  _isPull = isPull;
  isPull ? _pullTabButton->Select() : _pullTabButton->Unselect();
  isPull ? _pushTabButton->Unselect() : _pushTabButton->Select();
  _applyButton->SetText(isPull ? "取り出す" : "しまう");
  _applyAllButton->SetText(isPull ? "すべて取り出す" : "すべてしまう");
  _descriptionText->SetText(isPull ? "取り出すアイテムを選択してください" : "しまうアイテムを選択してください");
  _pushCheck->Host().SetActive(!isPull);
  _pullCheck->Host().SetActive(isPull);
  for (auto& text : {_descriptionText, _kindCountText}) text->SetColor(isPull ? 0xAE6AD7 : 0xFF6197);
  isPull ? SetGradient(*_gradientFrameBackground, 0xEFCBFF, 0xEFCBFF)
         : SetGradient(*_gradientFrameBackground, 0xFFBCC6, 0xFFAAC4);
  MakeMenu(isPull ? "storage/PullCategory" : "storage/PushCategory");
}

void StorageRoomView::MakeMenu(const char* button) {
  static const OrderedMap<std::string> CLOTHES{{"all", "すべて"}, {"head", "あたま系"}, {"wig", "かみがた"},
                                               {"body", "ふく"},  {"foot", "くつ"},     {"other", "その他"}},
      FURNITURE{{"favorite", "お気に入り"},
                {"all", "すべて"},
                {"soil", "畑"},
                {"furniture", "家具"},
                {"production", "機能付き家具"},
                {"goods", "雑貨"},
                {"other", "タイル/柵系"},
                {"tree", "木"},
                {"house", "家"},
                {"foundation", "土台"},
                {"landsky", "空"},
                {"foreground", "前景"},
                {"background", "背景"},
                {"search", "検索"}};
  _categoryLayout->ResetAll();
  _menuButtons.clear();
  for (const auto& [key, label] : _type == "closet" ? CLOTHES : FURNITURE) {
    auto& kind = UIComponentFactory::Make<StorageTabButton>(button);
    kind.SetLabel(label);
    kind.OnClick([this, key, label] { OnTappedMenuButton(key, label); });
    _categoryLayout->AddMiddle(kind);
    _menuButtons[key] = kind;
  }
}

void StorageRoomView::UpdateMenuButton(const std::string& key, bool isPositionReset) {
  constexpr float TILT = 8;
  for (auto& [kind, button] : _menuButtons) {
    const bool isSelected = kind == key;
    isSelected ? button->Select() : button->Unselect();
    button->ApplyLabelRotate(isSelected ? TILT : 0);
  }
  const bool isSearch = key == "search";
  _searchInputField->SetInputText("");
  _searchContainer->Host().SetActive(isSearch);
  // The category row is narrower while the search field is shown.
  const Vec2 room{isSearch ? _searchContainer->Width() + View::SafeAreaRight() : 0, 0};
  _categoryScroll->UIRect().SetOffsets(_categoryScroll->UIRect().OffsetMin(), _rowEnd - room);
  _categoryLayout->Refresh();
  _categoryScroll->SetViewportSize(_categoryLayout->Width(), _categoryLayout->Height(), isPositionReset);
  if (isSearch) _categoryScroll->SetHorizontalScrollPosition(1);
}

// ---- Things

void StorageRoomView::SetPage(const StoredThings& page, bool keepsPlace) {
  YRFixedItemHScrollView::Data groups;
  for (size_t first = 0; first < page.List.size(); first += StorageItemGroup::COUNT) {
    const auto group = std::make_shared<StorageItemGroup::Things>();
    const size_t end = std::min(page.List.size(), first + StorageItemGroup::COUNT);
    group->List.assign(page.List.begin() + int(first), page.List.begin() + int(end));
    groups.push_back(group);
  }
  if (page.Page > 1) {
    _itemScroll->UpdateDataList(groups);
    return _itemScroll->RetryUpdateData();
  }
  const Vec2 place = _itemScroll->Scroll().GetScrollPosition();
  Build(page);
  for (auto& group : _itemScroll->List) {
    if (size_t(group->Index) < groups.size()) group->UpdateData(groups[size_t(group->Index)]);
  }
  _itemScroll->DataList = std::move(groups);
  if (keepsPlace) _itemScroll->Scroll().SetScrollPosition(place);
}

void StorageRoomView::ShowMarks() {
  for (auto* const item : _itemScroll->Host().FindAllInSubtree<StorageItem>(false)) item->ShowMarks();
}

void StorageRoomView::Build(const StoredThings& first) {
  constexpr int GROUPS = 4;
  constexpr float GAP = 16, EDGE = 8, TOP = -6;
  _kindCountText->SetText(
      StringUtility::join(_isPull ? "収納" : "所持", "種類数：", StringUtility::Digit3Separator(first.Total)));
  _itemScroll->Reset();
  if (first.List.empty()) return _itemScroll->ShowEmpty();
  _itemScroll->HideEmpty();
  const int total = (first.Total + int(StorageItemGroup::COUNT) - 1) / int(StorageItemGroup::COUNT);
  std::vector<YRFixedItemHScrollView::Item> groups;
  for (int i = 0; i < std::min(GROUPS, total); ++i) {
    auto& group = UIComponentFactory::Make<StorageItemGroup>("storage/StorageItemGroup");
    group.AddTo(_itemScroll->ScrollContainer());
    group.Initialize(_textureLoader, OnClickItem, OnFavoriteItem);
    group.Index = i;
    group.UpdateData(nullptr);
    groups.push_back(WeakRef<IYRFixedContentScrollItem>(group));
  }
  _itemScroll->SetContent(std::move(groups), GAP, total, first.Maxpage, {}, EDGE + View::SafeAreaLeft(),
                          EDGE + View::SafeAreaRight(), TOP);
}

// ---- Opening and closing

void StorageRoomView::ShowUIMotion() {
  constexpr float SECONDS = 1;
  HideUIMotion(false);
  Motion::MoveY(Host(), 0, SECONDS).With(MotionParameter::Instance().UIAreaDesignShowYEase);
}

void StorageRoomView::HideUIMotion(bool doMotion, Callback<void()> complete) {
  constexpr float SECONDS = 0.46f;
  Motion::Cancel(Host());
  if (doMotion) {
    Motion::MoveY(Host(), -View::CanvasHeight() * 1.2f - View::SafeAreaBottom(), SECONDS)
        .With(MotionParameter::Instance().UIAreaDesignShowYEase)
        .OnEnd(std::move(complete));
  } else {
    SetPosition(X(), -View::CanvasHeight() * 1.4f - View::SafeAreaBottom());
    complete();
  }
}

// ---- StorageConfirmView

void StorageConfirmView::UpdateData(bool isPull, const std::string& categoryName, std::optional<int> count) {
  _applyButton->SetText(isPull ? "取り出す" : "しまう");
  _warnText->SetText(_typeLabel + "のアイテムはしまうことができません");
  _warnText->Host().SetActive(!isPull && !count);
  isPull ? SetGradient(*_background, 0xEFD4FF, 0xD996FF) : SetGradient(*_background, 0xFFCBD5, 0xFFC7DD);
  const std::string what = count ? StringUtility::join("【 ", StringUtility::Digit3Separator(*count), "種類 】\n")
                                 : StringUtility::join("【 ", categoryName, " 】\nすべて");
  _descriptionText->SetText(
      StringUtility::join(what, "のアイテムを", isPull ? "取り出します。" : "しまいます。", "\nよろしいですか？"));
}

REGISTER_COMPONENT(StorageTabButton);
REGISTER_COMPONENT(StorageRoomView);
REGISTER_COMPONENT(StorageConfirmView);
REGISTER_COMPONENT(StorageView);

}  // namespace Halvo
