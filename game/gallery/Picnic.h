#pragma once
#include <set>

#include "game/ui/toolkit/YRInputField.h"
#include "game/ui/toolkit/YRPulldown.h"
#include "game/ui/toolkit/YRRadioButtons.h"
#include "game/ui/toolkit/YRScrollPageViewController.h"
#include "game/ui/toolkit/YRStepper.h"
#include "game/ui/toolkit/YRSwitch.h"
#include "game/ui/toolkit/YRTabs.h"
#include "game/ui/toolkit/YRTextLink.h"

namespace Gallery {

using namespace Halvo;

/// Gallery page that plans a picnic with all controls for choosing.
class Picnic final : public Component {
 public:
  void Describe(auto& field) {
    Component::Describe(field);
    FIELDS(field, _tabs, _basket, _plan, _place, _weather, _people, _music, _friend, _clear);
  }
  void OnStart() override;

 private:
  static constexpr int PAGES = 4;

  void ShowKind(const std::string& kind);
  void Fill(int page);
  void Pack(const std::string& thing, bool on);
  void UpdateSummary();

  WeakRef<YRTabsViewController> _tabs;
  WeakRef<BaseUIComponent> _basket;
  WeakRef<YRText> _plan;
  WeakRef<YRPulldown> _place;
  WeakRef<YRRadioButtonsController> _weather;
  WeakRef<YRStepper> _people;
  WeakRef<YRSwitch> _music;
  WeakRef<YRInputField> _friend;
  WeakRef<YRTextLink> _clear;
  WeakRef<YRScrollPageViewController> _things;
  std::set<std::string> _packed;
};

}  // namespace Gallery
