// Gallery page with an avatar in front of a mirror, who tries on the item that was touched.
#include "engine/scene/ComponentRegistry.h"
#include "engine/ui/Text.h"
#include "game/avatar/ui/UIAvatarView.h"
#include "game/gallery/People.h"
#include "game/ui/windows/FittingView.h"

namespace Gallery {

class FittingRoom final : public Component {
 public:
  void Describe(auto& field) {
    Component::Describe(field);
    field("fitting", _fitting);
    field("row", _row);
    field("things", _things);
  }
  void OnStart() override;

 private:
  void TryOn(const Wearable& thing);

  WeakRef<Halvo::FittingView> _fitting;
  WeakRef<Node> _row;
  std::vector<Wearable> _things;
};

void FittingRoom::OnStart() {
  UseLocalContent();
  for (const Wearable& thing : _things) {
    Node& row = _row->Clone(&Host());
    row.Find("title")->Get<Engine::Text>()->Set(thing.Title);
    row.Get<Button>()->Clicked.Subscribe(*this, [this, &thing] { TryOn(thing); });
  }
  _fitting->Initialize();
  _fitting->OnClickBackButton = [this] { _fitting->Hide(); };
  TryOn(_things.front());
}

void FittingRoom::TryOn(const Wearable& thing) {
  constexpr float HEIGHT = 150;
  const auto data = MakeAvatarData("mei");
  for (const char* const worn : {"cloth_other_top-stripes_standard", "cloth_other_pants-jeans_standard"}) {
    Halvo::UIAvatarView::SetFittingItem(worn, *data);
  }
  Halvo::UIAvatarView::SetFittingItem(thing.Code, *data);
  Halvo::BaseItemData item;
  item.Name = thing.Title;
  _fitting->Show();
  _fitting->UpdateData(item);
  _fitting->UpdateAvatar(*data, HEIGHT, 5);
}

REGISTER_COMPONENT(FittingRoom);

}  // namespace Gallery
