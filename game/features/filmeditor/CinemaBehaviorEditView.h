#pragma once
#include "game/features/filmeditor/BehaviorEditViews.h"
#include "game/ui/toolkit/YRPulldown.h"

namespace Halvo {

/// Scroll area of the panel.
class BehaviorEditPane final : public BaseUIComponent {
 public:
  void SetContent(BaseUIComponent& content);
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _scroll);
  }

 private:
  WeakRef<YRScroll> _scroll;
};

/// Panel that edits the selected step: its kind, and below that the fields of the kind.
///
/// Created from the layout "film/Behavior". Each change is written into the step at once.
class CinemaBehaviorEditView final : public BaseUIComponent, public BehaviorEditHandlers {
 public:
  Callback<void()> OnUpdateEditView;  // called when the panel's size has changed

  YRPulldown& BehaviorPulldown() const { return *_behaviorPulldown; }
  /// Called once, after the handlers were set.
  void Initialize();
  void UpdateData(Data data);
  // Set the camera's current position or size. Do nothing until a camera step was shown.
  void UpdateCameraPos(int x, int y);
  void UpdateCameraSize(int size);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _behaviorPulldown);
  }

 private:
  void OnSelectPulldown(const std::string& behavior);
  void ShowEditView(const std::string& behavior);
  BehaviorCameraEditView* CameraView() const;

  Data _data;
  WeakRef<YRPulldown> _behaviorPulldown;
  OrderedMap<WeakRef<BehaviorBaseEditView>> _editViews;  // edit views by kind, created on demand
};

}  // namespace Halvo
