#pragma once
#include "game/features/map/AreaListInteractiveContainer.h"
#include "game/features/map/AreaListPopup.h"
#include "game/framework/BaseView.h"

namespace Halvo {

/// The map itself. It rises from below, with clouds over its upper edge.
class AreaListMapView final : public BaseUIComponent {
 public:
  YRThickButton& CloseButton() const { return *_closeButton; }
  AreaListInteractiveContainer& Stories() const { return *_baseContainer; }
  AreaListInteractiveContainer& Events() const { return *_eventContainer; }
  void Initialize();
  void ShowUIMotion();
  void HideUIMotion(bool doMotion);
  void ShowNonEventIcon(bool on) { on ? _nonEvent->Show() : _nonEvent->Hide(); }
  void CalLineData();
  void SetInitialButtonPosition();
  void UpdateButtonPosition();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _background, _nonEvent, _closeButton, _eventContainer, _baseContainer, _clouds);
  }

 private:
  float HiddenOffset() const;
  void KillCloudAnimation();

  WeakRef<YRImage> _background, _nonEvent;
  WeakRef<YRThickButton> _closeButton;
  WeakRef<EventAreaListInteractiveContainer> _eventContainer;
  WeakRef<BaseQuestAreaListInteractiveContainer> _baseContainer;
  std::vector<WeakRef<YRImage>> _clouds;  // clouds, the middle one first
  std::vector<Vec2> _cloudPlaces;         // positions of the clouds after rising
};

class AreaListView final : public BaseView {
 public:
  bool IsOpen = false;
  bool HasData = false;  // whether the areas were loaded

  AreaListMapView& AreaMap() const { return *_areaMap; }
  AreaListPopup& Popup() const { return *_popup; }
  YRImage& LockLayer() const { return *_lockLayer; }
  void Initialize(const std::string& sceneName) override;
  void ShowUIMotion();
  void HideUIMotion(bool doMotion);

  void Describe(auto& field) {
    BaseView::Describe(field);
    FIELDS(field, _areaMap, _lockLayer, _popup);
  }

 private:
  WeakRef<AreaListMapView> _areaMap;
  WeakRef<YRImage> _lockLayer;
  WeakRef<AreaListPopup> _popup;
};

}  // namespace Halvo
