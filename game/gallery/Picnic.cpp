#include "game/gallery/Picnic.h"

#include "engine/data/Resources.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/gallery/ToolkitPage.h"
#include "game/ui/toolkit/YRInteractiveContainer.h"

namespace Gallery {

static const OrderedMap<std::vector<std::string>> THINGS{
    {"food", {"garden/tomato-4", "garden/fish", "ui/basket", "ui/bait"}},
    {"fun", {"garden/flowers", "garden/lantern", "ui/can", "ui/heart", "ui/icon-star"}},
    {"friends", {"garden/lamb", "ui/icon-squirrel", "garden/tulip-4"}},
};
static const OrderedMap<std::string> KINDS{{"food", "たべもの"}, {"fun", "あそび"}, {"friends", "ともだち"}},
    PLACES{{"hill", "おかの うえ"}, {"lake", "みずうみ"}, {"wood", "りんごの もり"}, {"home", "じぶんの にわ"}},
    WEATHERS{{"sun", "はれ"}, {"cloud", "くもり"}, {"rain", "あめ"}};

void Picnic::OnStart() {
  _tabs->SetTabList(KINDS).OnSelectTab = {*this,
                                          [this](const std::string& kind, const std::string&) { ShowKind(kind); }};
  _tabs->GetTab("friends").ShowNotificationIcon(3, "");
  _things = Factory().CreateYRScrollPageViewController(_basket->Width(), _basket->Height(), 4, 2, {58, 58},
                                                       Margins{8, 8, 8, 8}, {6, 6},
                                                       {*this, [this](int page) { Fill(page); }});
  Put(*_basket, *_things, 0, 0);

  const Callback<void()> update{*this, [this] { UpdateSummary(); }};
  _place->SetContents(PLACES, "lake");
  _place->SelectChild = _weather->OnSelect = _friend->OnEndEdit = update;
  _weather->SelectRadioButton("sun");
  _people->SetRange(1, 12, true).OnChangeCount = update;
  _music->SetTitle("♪", "♪").SelectRightState();
  _music->OnChangedState = {*this, [this] {
                              _music->IsSelectedLeft ? _music->SelectRightState(true) : _music->SelectLeftState(true);
                              UpdateSummary();
                            }};
  _clear->SetText("ぜんぶ だす");
  _clear->HitArea->OnClick({*this, [this] {
                              _packed.clear();
                              ShowKind(_tabs->CurrentParentTabKey);
                            }});
  ShowKind("food");
}

void Picnic::ShowKind(const std::string& kind) {
  _tabs->UpdateSelectTab(kind);
  _things->Reset();
  Fill(1);
  UpdateSummary();
}

/// Adds a page of items, as if it had been loaded from a server.
void Picnic::Fill(int page) {
  const auto* kind = THINGS.Find(_tabs->CurrentParentTabKey);
  if (!kind || !_things) return;
  for (int i = 0; i < 8; ++i) {
    const size_t number = size_t((page - 1) * 8 + i);
    const std::string& picture = (*kind)[number % kind->size()];
    const std::string name = picture + std::to_string(number);
    auto& thing = Factory().CreateItemThumbnail(58, 46, true);
    thing.SetImage(Resources::Get<Sprite>(picture));
    thing.SetValueText(int(number) + 1);
    if (_packed.contains(name)) thing.Select();
    auto& touch = Node::Create("touch").Add<YRInteractiveContainer>();
    touch.Initialize(&thing);
    touch.OnTappedHandler = {*this, [this, &thing, name] {
                               Pack(name, !thing.IsSelected());
                               thing.IsSelected() ? thing.Unselect() : thing.Select();
                             }};
    _things->AddItem(touch);
  }
  _things->UpdateMaxPage(PAGES);
  _things->Refresh();
}

void Picnic::Pack(const std::string& thing, bool on) {
  if (on) _packed.insert(thing);
  else _packed.erase(thing);
  UpdateSummary();
}

void Picnic::UpdateSummary() {
  const std::string friendName = _friend->GetInputText();
  std::string plan = *WEATHERS.Find(_weather->CurrentKey) + "なら " + *PLACES.Find(_place->SelectedKay()) + "へ ";
  if (!friendName.empty()) plan += friendName + "と ";
  plan += std::to_string(_people->Count) + "にんで いこう！ もちもの " + std::to_string(_packed.size()) + "こ";
  if (!_music->IsSelectedLeft) plan += " ♪";
  _plan->SetText(std::move(plan));
}

REGISTER_COMPONENT(Picnic);

}  // namespace Gallery
