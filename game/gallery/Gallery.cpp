#include "game/gallery/Gallery.h"

#include "engine/base/Files.h"
#include "engine/render/Window.h"
#include "engine/scene/ComponentRegistry.h"
#include "engine/scene/Layout.h"
#include "engine/ui/Canvas.h"
#include "game/gallery/GalleryComponents.h"
#include "game/gallery/SampleShop.h"
#include "game/gallery/Showroom.h"

namespace Gallery {

void GalleryView::Publish(MethodTable& methods) { methods.Add("ShowPage", *this, &GalleryView::ShowPage); }

std::vector<GalleryView::Page> GalleryView::FindPages() {
  std::vector<Page> pages;
  for (auto& name : Files::List(Resources::Root() + "/layouts/gallery", "*.xml")) {
    const std::string layout = "gallery/" + name.substr(0, name.rfind('.'));
    const auto file = LayoutFile::Read(layout);
    const LayoutElement* const page = file->Root.Child("GalleryPage");
    if (!page) continue;  // template that several pages use
    const std::string_view *const title = page->Attribute("title"), *const place = page->Attribute("place");
    pages.push_back({place ? ParseNumber<int>(*place).value_or(0) : 0, std::string(title ? *title : name), layout});
  }
  std::ranges::sort(pages);
  return pages;
}

void GalleryView::OnWake() {
  _pages = FindPages();
  float x = 0;
  for (size_t i = 0; i < _pages.size(); ++i) {
    Node& tab = _tab->Clone(_tabs.Get());
    auto& title = *tab.FindAllInSubtree<Text>().front();
    title.Set(_pages[i].Title);
    const float width = title.PreferredSize().x + 8;
    tab.Rectangle().SetX(x);
    tab.Rectangle().SetWidth(width);
    x += width + 1;
    tab.Get<Button>()->Clicked.Subscribe(*this, [this, i] { ShowPage(int(i)); });
  }
  _tabs->Rectangle().SetWidth(x - 1);
  KeepClear();
  ShowPage(0);
}

void GalleryView::ShowPage(int page) {
  if (page < 0 || size_t(page) >= _pages.size()) return;
  if (_shown) _shown->Destroy();
  _shown = Template::Load(_pages[size_t(page)].Layout)->Clone(_paper.Get());
  const auto tabs = _tabs->Children();
  for (size_t i = 0; i < tabs.size(); ++i) tabs[i]->Find("on")->SetActive(int(i) == page);

  // Scrolls the selected tab as near to the middle as possible.
  const AnchoredRect& tab = tabs[size_t(page)]->Rectangle();
  const float room = _strip->Host().Rectangle().Size().x, hidden = _tabs->Rectangle().Size().x - room;
  if (hidden > 0)
    _strip->SetPosition({std::clamp((tab.Position().x + tab.Size().x / 2 - room / 2) / hidden, 0.f, 1.f), 1});
}

void GalleryView::OnUpdate(float) {
  KeepClear();
  SoftenEnds();
}

/// Fades the ends of the tab strip where it continues.
void GalleryView::SoftenEnds() {
  constexpr float SOFT = 8;
  const float hidden = _tabs->Rectangle().Size().x - _strip->Host().Rectangle().Size().x,
              left = _strip->Position().x * hidden;
  _before->Tint.a = std::clamp(left / SOFT, 0.f, 1.f);
  _after->Tint.a = std::clamp((hidden - left) / SOFT, 0.f, 1.f);
}

void GalleryView::KeepClear() {
  const Vec2 screen = Screen::Size();
  const Margins covered = Screen::Insets();
  const Vec2 edges{covered.Left + covered.Right, covered.Top + covered.Bottom}, free = screen - edges;
  const float unit = std::min(free.x / 568, free.y / 320);  // pixels per unit
  if (unit <= 0) return;
  Host().Get<Canvas>()->SetReference(Vec2{568, 320} + edges / unit);
  _room->Rectangle().SetOffsets(Vec2{covered.Left, covered.Bottom} / unit, Vec2{-covered.Right, -covered.Top} / unit);
  const Vec2 sky{760, 428}, all = screen / unit;
  _sky->Rectangle().SetSize(sky * std::max({all.x / sky.x, all.y / sky.y, 1.f}));
}

REGISTER_COMPONENT_AS(GalleryView, "Gallery");
REGISTER_COMPONENT(GalleryPage);

}  // namespace Gallery
