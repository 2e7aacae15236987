#pragma once
// Views that edit a step of a film, one for each kind of behaviour.
#include "game/features/filmeditor/BehaviorEditSelectorView.h"
#include "game/features/filmeditor/FieldEdits.h"

namespace Halvo {

/// Callbacks of the panel to the editor.
struct BehaviorEditHandlers {
  using Data = std::shared_ptr<ScenarioGambitSceneData>;

  /// Opens the list `type`. The handler receives the chosen value.
  Callback<void(std::string type, std::string currentKey, BehaviorEditSelectorView::Handler)> OnTappedSelectorButton;
  Callback<void(Data)> OnTappedPreviewButton;
  Callback<void(std::string editCode, Data)> OnTappedOptionEditButton;  // `editCode` is always "items"
  Callback<void(Data)> OnTappedParamaterButton;  // fills in the camera's current position or size
  Callback<void()> OnUpdateData;                 // called after each change
};

/// Edits a step of a film in place. The layout of the kind determines which fields exist.
class BehaviorBaseEditView : public BaseUIComponent, public BehaviorEditHandlers {
 public:
  /// Called once, after the handlers were set.
  virtual void Initialize() = 0;
  /// Shows a step. A step without a kind gets this one with its default values. Numbers are limited to their range.
  void UpdateData(Data data);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _container);
    field("previewButton", _previewButton, Optional);
    field("addParamaterButton", _addParamaterButton, Optional);
    field("typeEdit", _typeEdit, Optional);
    field("targetEdit", _targetEdit, Optional);
    field("delayEdit", _delayEdit, Optional);
    field("durationEdit", _durationEdit, Optional);
    field("actionCodeEdit", _actionCodeEdit, Optional);
    field("xEdit", _xEdit, Optional);
    field("yEdit", _yEdit, Optional);
    field("zEdit", _zEdit, Optional);
    field("directionEdit", _directionEdit, Optional);
    field("zoomEdit", _zoomEdit, Optional);
    field("displayNameEdit", _displayNameEdit, Optional);
    field("expressionCodeEdit", _expressionCodeEdit, Optional);
    field("messageEdit", _messageEdit, Optional);
    field("displayTimeEdit", _displayTimeEdit, Optional);
    field("balloonEdit", _balloonEdit, Optional);
    field("joinTargetEdit", _joinTargetEdit, Optional);
    field("skinEdit", _skinEdit, Optional);
    field("itemsEdit", _itemsEdit, Optional);
    field("isRemoveTargetEdit", _isRemoveTargetEdit, Optional);
    field("diffZoomEdit", _diffZoomEdit, Optional);
  }

 protected:
  void Initialize(std::string behavior);
  /// Adds the fields in their order.
  virtual void Setting() = 0;
  virtual void DefaultValue(ScenarioGambitSceneData&) {}
  virtual void OnSelectedBalloonType(const std::string& type) { _data->Balloon->Type = type; }
  void SortEdit(std::initializer_list<WeakRef<BaseUIComponent>> edits);

  Data _data;
  WeakRef<YRBaseButton> _previewButton, _addParamaterButton;
  WeakRef<ButtonEditComponent> _typeEdit, _targetEdit, _actionCodeEdit, _directionEdit, _expressionCodeEdit;
  WeakRef<StepperEditComponent> _delayEdit, _durationEdit, _xEdit, _yEdit, _zEdit, _zoomEdit, _displayTimeEdit,
      _diffZoomEdit;
  WeakRef<TextEditComponent> _displayNameEdit, _messageEdit, _joinTargetEdit, _skinEdit;
  WeakRef<BalloonEditComponent> _balloonEdit;
  WeakRef<OptionEditComponent> _itemsEdit;
  WeakRef<CheckEditComponent> _isRemoveTargetEdit;

 private:
  struct Steps {
    float Interval;
    int Decimals;
    float Min, Max;
  };

  void AddEdit();
  void AddTargetEdit();
  void AddBalloonEdit();
  // Each function connects a field with a value of the step. It does nothing if the layout lacks the field.
  void AddChoice(ButtonEditComponent* edit, std::string list, Callback<std::string()> read,
                 Callback<void(const std::string& code)> write, std::string shownIfNone = {});
  void AddStepper(StepperEditComponent* edit, Steps steps, Callback<double()> read, Callback<void(float)> write);
  template <class T>
  void AddStepper(const WeakRef<StepperEditComponent>& edit, Steps steps, T ScenarioGambitSceneData::*value);
  void AddText(const WeakRef<TextEditComponent>& edit, std::string ScenarioGambitSceneData::*text,
               Callback<void()> onWritten = {});
  void AddCheck(CheckEditComponent* edit, Callback<bool*()> value);

  std::string _behavior;
  WeakRef<YRVerticalLayout> _container;
  std::vector<Callback<void()>> _refreshes;  // updates of the fields, in their order
};

class BehaviorInfoEditView final : public BehaviorBaseEditView {
 public:
  void Initialize() override { BehaviorBaseEditView::Initialize("info"); }

 private:
  void Setting() override { SortEdit({_targetEdit, _typeEdit, _isRemoveTargetEdit}); }
  void DefaultValue(ScenarioGambitSceneData& data) override { data.Type = "addAvatarCinemaInfo"; }
};

class BehaviorWarpEditView final : public BehaviorBaseEditView {
 public:
  void Initialize() override { BehaviorBaseEditView::Initialize("warp"); }

 private:
  void Setting() override { SortEdit({_targetEdit, _delayEdit, _xEdit, _yEdit, _zEdit, _directionEdit}); }
  void DefaultValue(ScenarioGambitSceneData& data) override { data.IsSelf = true; }
};

class BehaviorActionEditView final : public BehaviorBaseEditView {
 public:
  void Initialize() override { BehaviorBaseEditView::Initialize("action"); }

 private:
  void Setting() override { SortEdit({_targetEdit, _delayEdit, _actionCodeEdit}); }
  void DefaultValue(ScenarioGambitSceneData& data) override;
};

class BehaviorCameraEditView final : public BehaviorBaseEditView {
 public:
  void Initialize() override { BehaviorBaseEditView::Initialize("camera"); }
  void UpdateCameraPos(int x, int y);
  void UpdateCameraSize(int size);

 private:
  void Setting() override;
  void DefaultValue(ScenarioGambitSceneData& data) override { data.Type.clear(); }
};

class BehaviorMoveEditView final : public BehaviorBaseEditView {
 public:
  void Initialize() override { BehaviorBaseEditView::Initialize("move"); }

 private:
  void Setting() override {
    SortEdit({_targetEdit, _delayEdit, _durationEdit, _xEdit, _yEdit, _zEdit, _directionEdit});
  }
  void DefaultValue(ScenarioGambitSceneData& data) override { data.IsSelf = true; }
};

class BehaviorTalkEditView final : public BehaviorBaseEditView {
 public:
  void Initialize() override { BehaviorBaseEditView::Initialize("talk"); }

 private:
  void Setting() override;
  /// Selects the type, and moves the balloon to its usual place.
  void OnSelectedBalloonType(const std::string& type) override;
};

class BehaviorUIEditView final : public BehaviorBaseEditView {
 public:
  void Initialize() override { BehaviorBaseEditView::Initialize("ui"); }

 private:
  void Setting() override { SortEdit({_typeEdit}); }
  void DefaultValue(ScenarioGambitSceneData& data) override { data.Type = "hideSkip"; }
};

class BehaviorWaitEditView final : public BehaviorBaseEditView {
 public:
  void Initialize() override { BehaviorBaseEditView::Initialize("wait"); }

 private:
  void Setting() override { SortEdit({_durationEdit}); }
  void DefaultValue(ScenarioGambitSceneData& data) override { data.Type = "wait"; }
};

class BehaviorEffectEditView final : public BehaviorBaseEditView {
 public:
  void Initialize() override { BehaviorBaseEditView::Initialize("effect"); }

 private:
  void Setting() override { SortEdit({_typeEdit, _durationEdit, _delayEdit}); }
  void DefaultValue(ScenarioGambitSceneData& data) override { data.Type.clear(); }
};

class BehaviorDirectionEditView final : public BehaviorBaseEditView {
 public:
  void Initialize() override { BehaviorBaseEditView::Initialize("direction"); }

 private:
  void Setting() override { SortEdit({_targetEdit, _directionEdit, _delayEdit}); }
  void DefaultValue(ScenarioGambitSceneData& data) override { data.IsSelf = true; }
};

class BehaviorChangeFaceEditView final : public BehaviorBaseEditView {
 public:
  void Initialize() override { BehaviorBaseEditView::Initialize("changeFace"); }

 private:
  void Setting() override { SortEdit({_targetEdit, _expressionCodeEdit, _delayEdit, _displayTimeEdit}); }
  void DefaultValue(ScenarioGambitSceneData& data) override { data.IsSelf = true; }
};

class BehaviorJoinEditView final : public BehaviorBaseEditView {
 public:
  void Initialize() override { BehaviorBaseEditView::Initialize("join"); }

 private:
  void Setting() override;
};

class BehaviorLeaveEditView final : public BehaviorBaseEditView {
 public:
  void Initialize() override { BehaviorBaseEditView::Initialize("leave"); }

 private:
  void Setting() override { SortEdit({_targetEdit}); }
  void DefaultValue(ScenarioGambitSceneData& data) override { data.IsSelf = true; }
};

}  // namespace Halvo
