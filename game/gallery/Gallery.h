#pragma once
#include "engine/scene/ComponentRegistry.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"

namespace Gallery {

using namespace Engine;

/// Makes a layout of the folder "gallery" a page, by its tab's title and its place among the others. Nobody else names
/// it.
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

/// The engine's visual test: tabs, and the page that was chosen last. Each page is a template that shows one ability.
class GalleryView final : public Component {
 public:
  /// From 0. Also called by name: "ShowPage".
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

  WeakRef<Node> _sky;   // covers the screen
  WeakRef<Node> _room;  // what a notch and the system leave free
  WeakRef<ScrollView> _strip;
  WeakRef<Image> _before, _after;  // over its ends
  WeakRef<Node> _tabs, _tab, _paper;
  std::vector<Page> _pages;
  WeakRef<Node> _shown;
};

}  // namespace Gallery
