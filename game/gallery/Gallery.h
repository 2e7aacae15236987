#pragma once
#include "engine/scene/Kinds.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"

namespace Gallery {

using namespace Engine;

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
    field("pages", _pages);
  }
  void Publish(Calls& calls) override;
  void OnWake() override;
  void OnUpdate(float) override;

 private:
  struct Page {
    std::string Title, Layout;
    void Describe(auto& field) {
      field("title", Title);
      field("layout", Layout);
    }
  };
  void KeepClear();
  void SoftenEnds();

  Ref<Node> _sky;   // covers the screen
  Ref<Node> _room;  // what a notch and the system leave free
  Ref<ScrollView> _strip;
  Ref<Image> _before, _after;  // over its ends
  Ref<Node> _tabs, _tab, _paper;
  std::vector<Page> _pages;
  Ref<Node> _shown;
};


}  // namespace Gallery
