#pragma once
#include "game/features/filmeditor/BehaviorEditViews.h"
#include "game/ui/toolkit/YRPulldown.h"

namespace Halvo {

/// Where the panel scrolls.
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

/// The panel that says what the chosen behaviour does: its kind, and below it the fields of that kind.
///
/// Made from the layout "film/Behavior". The behaviour stays where it is; each change is written into it at once.
class CinemaBehaviorEditView final : public BaseUIComponent, public BehaviorEditHandlers {
 public:
  Callback<void()> OnUpdateEditView;  // it has another size

  YRPulldown& BehaviorPulldown() const { return *_behaviorPulldown; }
  /// Once, with the handlers set.
  void Initialize();
  void UpdateData(Data data);
  // What the camera shows now. Nothing happens until a behaviour of the camera has been shown.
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
  OrderedMap<WeakRef<BehaviorBaseEditView>> _editViews;  // by kind, once they were needed
};

}  // namespace Halvo
