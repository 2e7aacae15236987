#include "game/gallery/PageShow.h"

#include "engine/data/Resources.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/gallery/ToolkitPage.h"

namespace Gallery {

static const char* const PICTURES[]{"tulip-4", "tomato-4", "lamb",  "bench", "lantern", "tree",
                                    "pond",    "fish",     "house", "fence", "flowers", "path"};
static constexpr int COUNT = int(std::size(PICTURES));

static SpriteRef Picture(int number) {
  return Resources::Get<Sprite>("garden/" + std::string(PICTURES[number % COUNT]));
}

void Sprout::UpdateData(const DataRef& data) {
  _plant = std::static_pointer_cast<const Plant>(data);
  _picture->SetImage(_plant ? _plant->Picture : nullptr);
  _picture->SetColor(0xFFFFFF, _plant ? 1 : 0);
  _number->SetText(_plant ? _plant->Name : "…");
}

void PageShow::OnStart() {
  ShowCells();
  ShowSwipe();
  ShowSlides();
  ShowRow();
}

void PageShow::ShowCells() {
  constexpr int LAST = 10;
  auto& card = AddPanel(*this, "ページ", {0, 0, 256, 156});
  _cells = Factory().CreateBaseComponent(0, 0).Host().Add<YRPageViewController>();
  const auto add = [](VeskAutoLayoutContainerBehaviour& grid) {
    grid.AddChild(Factory().CreateItemThumbnail(52, 44, true));
  };
  _cells->Initialize(240, 132, {*this, [this] { FillCells(FlickPages::Next, _cells->CurrentPage() + 1); }},
                     {*this, [this] { FillCells(FlickPages::Prev, _cells->CurrentPage() - 1); }});
  _cells->InitCell(add, {4, 2}, {52, 52}, {6, 6}, 4);
  _cells->PageUpdate(LAST);
  Put(card, *_cells, 8, -18);
  FillCells(FlickPages::Current, 1);
  FillCells(FlickPages::Next, 2);
}

void PageShow::FillCells(FlickPages::Page page, int number) {
  auto& cells = _cells->GetContainer(page).CellList;
  _cells->ViewSetup(number == 10 ? 5 : int(cells.size()), page);
  for (size_t i = 0; i < cells.size(); ++i) {
    auto& cell = static_cast<ItemThumbnail&>(*cells[i]);
    cell.SetImage(Picture(number * 5 + int(i)));
    cell.SetValueText(number);
  }
}

void PageShow::ShowSwipe() {
  const char* const words[]{"ゆびで よこへ ひっぱると", "つぎの ページが きます。", "これで おしまい。"};
  for (int i = 0; i < 3; ++i) {
    auto& page = *_pageTemplate->Clone().Get<BaseUIComponent>();
    page.Host().Find("picture")->Get<YRImage>()->SetImage(Picture(i + 2));
    page.Host().Find("words")->Get<YRText>()->SetText(words[i]);
    page.Show();
    _swipe->PageList.push_back(page);
  }
  _swipe->ShowPage(0);
}

void PageShow::ShowSlides() {
  std::vector<WeakRef<YRSlideItem>> slides;
  for (int i = 0; i < 7; ++i) {
    auto& slide = Clone(*_slideTemplate);
    slide.Host().Find("picture")->Get<YRImage>()->SetImage(Picture(i));
    slides.push_back(slide);
  }
  _slides->Initialize(_slides->Width(), _slides->Height(), false);
  _slides->Setup(240, 66, 12);  // keeps the neighbouring slides out of view
  _slides->SetData(std::move(slides));
  _slides->IsAutoSlide = true;
  _slides->WaitTime = 2;
  _slides->Next(true);
}

void PageShow::ShowRow() {
  constexpr int ENTRIES = 1000, VIEWS = 15;
  _row->Initialize(508, 66);
  _row->Reset();
  YRFixedItemHScrollView::Data plants;
  for (int i = 0; i < ENTRIES; ++i) {
    auto plant = std::make_shared<Sprout::Plant>();
    plant->Name = std::to_string(i + 1);
    plant->Picture = Picture(i);
    plants.push_back(std::move(plant));
  }
  std::vector<YRFixedItemHScrollView::Item> views;
  for (size_t i = 0; i < VIEWS; ++i) {
    Sprout& view = Clone(*_sprout, &_row->ScrollContainer().Host());
    view.Show();
    view.UpdateData(plants[i]);
    views.push_back(WeakRef<IYRFixedContentScrollItem>(view));
  }
  _row->SetContent(std::move(views), 4, ENTRIES, 1, std::move(plants), 4, 4);
}

REGISTER_COMPONENT(Sprout);
REGISTER_COMPONENT(PageShow);

}  // namespace Gallery
