#pragma once
#include "engine/scene/ComponentRegistry.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"

namespace Gallery {

using namespace Engine;

/// Makes a layout in the folder "gallery" a page of the gallery. Contains the tab's title and the position among the
/// pages.
class GalleryPage final : public Component {
 public:
  std::string Title;
  int Place = 0;

  void Describe(auto& field) {
    Component::Describe(field);
    field("title", Title);
    field("place", Place);
  }
};

/// Visual test of the engine: tabs, and the selected page. Each page is a template that shows one feature.
class GalleryView final : public Component {
 public:
  /// Page numbers begin at 0. Published as "ShowPage".
  void ShowPage(int page);

  void Describe(auto& field) {
    Component::Describe(field);
    field("sky", _sky);
    field("room", _room);
    field("strip", _strip);
    field("before", _before);
    field("after", _after);
    field("tabs", _tabs);
    field("tab", _tab);
    field("paper", _paper);
  }
  void Publish(MethodTable& methods) override;
  void OnWake() override;
  void OnUpdate(float) override;

 private:
  struct Page {
    int Place;
    std::string Title, Layout;
    auto operator<=>(const Page&) const = default;
  };
  static std::vector<Page> FindPages();
  void KeepClear();
  void SoftenEnds();

  WeakRef<Node> _sky;   // covers the whole screen
  WeakRef<Node> _room;  // area without notch and system bars
  WeakRef<ScrollView> _strip;
  WeakRef<Image> _before, _after;  // gradients at the ends of the strip
  WeakRef<Node> _tabs, _tab, _paper;
  std::vector<Page> _pages;
  WeakRef<Node> _shown;
};

}  // namespace Gallery
