#include "game/features/filmeditor/BehaviorEditViews.h"

#include "engine/scene/ComponentRegistry.h"

namespace Halvo {

// ---- Base class

void BehaviorBaseEditView::Initialize(std::string behavior) {
  static constexpr float GAP = 10;
  _behavior = std::move(behavior);
  Setting();
  AddEdit();
  float height = _container->Height() + GAP;
  if (_previewButton) {
    _previewButton->SetPosition(0, _container->Y() - height);
    _previewButton->OnClick([this] { OnTappedPreviewButton(_data); });
    height += _previewButton->Height();
  }
  SetSize(_container->Width(), height);
  if (_addParamaterButton) _addParamaterButton->OnClick([this] { OnTappedParamaterButton(_data); });
}

void BehaviorBaseEditView::SortEdit(std::initializer_list<WeakRef<BaseUIComponent>> edits) {
  for (const auto& edit : edits) _container->AddLeft(*edit);
  _container->Refresh();
}

void BehaviorBaseEditView::UpdateData(Data data) {
  _data = std::move(data);
  if (_data->Behavior.empty()) DefaultValue(*_data);
  _data->Behavior = _behavior;
  for (const auto& refresh : _refreshes) refresh();
}

void BehaviorBaseEditView::AddChoice(ButtonEditComponent* edit, std::string list, Callback<std::string()> read,
                                     Callback<void(const std::string&)> write, std::string shownIfNone) {
  if (!edit) return;
  edit->Button().OnClick([=, this] {
    OnTappedSelectorButton(list, read(), {*this, [=, this](const std::string& code, const std::string& label) {
                                            write(code);
                                            edit->SetText(label);
                                            OnUpdateData();
                                          }});
  });
  _refreshes.push_back([=] {
    const std::string code = read();
    edit->SetText(
        CinemaToolConstant::Instance().GetLabel(list, code.empty() && !shownIfNone.empty() ? shownIfNone : code));
  });
}

void BehaviorBaseEditView::AddStepper(StepperEditComponent* edit, Steps steps, Callback<double()> read,
                                      Callback<void(float)> write) {
  if (!edit) return;
  auto& stepper = edit->Stepper();
  stepper.Initialize(steps.Interval, steps.Decimals).SetRange(steps.Min, steps.Max, true);
  stepper.OnChangeCount = [=, this](float count) {
    write(count);
    OnUpdateData();
  };
  _refreshes.push_back([=, &stepper] { stepper.SetCount(float(read())); });
}

template <class T> void BehaviorBaseEditView::AddStepper(const WeakRef<StepperEditComponent>& edit, Steps steps,
                                                         T ScenarioGambitSceneData::*value) {
  AddStepper(
      edit.Get(), steps, [=, this] { return double((*_data).*value); },
      [=, this](float count) { (*_data).*value = T(count); });
}

void BehaviorBaseEditView::AddText(const WeakRef<TextEditComponent>& edit, std::string ScenarioGambitSceneData::*text,
                                   Callback<void()> onWritten) {
  if (!edit) return;
  auto& field = edit->InputField();
  field.OnEndEdit = [=, this](std::string written) {
    if (!_data) return;
    (*_data).*text = std::move(written);
    onWritten();
    OnUpdateData();
  };
  _refreshes.push_back([=, this, &field] { field.SetInputText((*_data).*text); });
}

void BehaviorBaseEditView::AddCheck(CheckEditComponent* edit, Callback<bool*()> value) {
  if (!edit) return;
  auto& box = edit->CheckBox();
  box.OnClick([=, this, &box] {
    *value() = box.IsSelected();
    OnUpdateData();
  });
  _refreshes.push_back([=, &box] { *value() ? box.Select() : box.Unselect(); });
}

void BehaviorBaseEditView::AddEdit() {
  using Step = ScenarioGambitSceneData;
  const auto choose = [this](const WeakRef<ButtonEditComponent>& edit, std::string list, std::string Step::*code) {
    AddChoice(
        edit.Get(), std::move(list), [=, this] { return (*_data).*code; },
        [=, this](const std::string& chosen) { (*_data).*code = chosen; });
  };
  const Steps seconds{0.1f, 1, 0, 10}, milliseconds{50, 0, 0, 10000}, cells{1, 0, -99, 99}, places{1, 0, -2000, 2000};

  choose(_typeEdit, _behavior + "Type", &Step::Type);
  AddTargetEdit();
  AddStepper(_delayEdit, {0.05f, 2, 0, 10}, &Step::Delay);
  AddStepper(_durationEdit, _behavior == "wait" ? milliseconds : seconds, &Step::Duration);
  choose(_actionCodeEdit, "action", &Step::ActionCode);
  AddStepper(_xEdit, _behavior == "camera" ? places : cells, &Step::X);
  AddStepper(_yEdit, _behavior == "camera" ? places : cells, &Step::Y);
  AddStepper(_zEdit, cells, &Step::Z);
  AddChoice(
      _directionEdit.Get(), "direction", [this] { return std::to_string(_data->Direction); },
      [this](const std::string& code) { _data->Direction = ParseNumber<int32_t>(code).value_or(0); });
  AddStepper(
      _zoomEdit.Get(), {10, 0, 0, 1000}, [this] { return _data->Zoom; },
      [this](float count) { _data->Zoom = std::trunc(count); });
  AddText(_displayNameEdit, &Step::DisplayName);
  choose(_expressionCodeEdit, "expression", &Step::ExpressionCode);
  AddStepper(
      _displayTimeEdit.Get(), milliseconds, [this] { return _data->DisplayMs.value_or(4000); },
      [this](float count) { _data->DisplayMs = int32_t(count); });
  AddText(_messageEdit, &Step::Message);
  AddBalloonEdit();
  AddText(_joinTargetEdit, &Step::Code, [this] {
    if (_data->Code.empty()) return;
    _data->Type = "npc";
    _data->IsSelf = false;  // the step may have been one of the player's avatar
    CinemaToolConstant::Instance().TargetDictionary[_data->Code] = _data->Code;
  });
  AddText(_skinEdit, &Step::Skin);
  if (_itemsEdit) {
    _itemsEdit->Button().OnClick([this] { OnTappedOptionEditButton("items", _data); });
    _refreshes.push_back([this] {
      auto& mark = _itemsEdit->CheckBox();
      _data->Items.empty() ? mark.Unselect() : mark.Select();
    });
  }
  AddCheck(_isRemoveTargetEdit.Get(), [this] { return &_data->IsRemoveTarget; });
  AddStepper(_diffZoomEdit, {10, 0, -1000, 2000}, &Step::DiffZoom);
}

void BehaviorBaseEditView::AddTargetEdit() {
  AddChoice(
      _targetEdit.Get(), "target", [this] { return _data->IsSelf ? CinemaToolConstant::SELF : _data->Code; },
      [this](const std::string& code) {
        _data->IsSelf = code == CinemaToolConstant::SELF;
        _data->Code = _data->IsSelf ? "" : code;
        if (!_data->IsSelf && !_typeEdit) _data->Type = "npc";
      });
}

void BehaviorBaseEditView::AddBalloonEdit() {
  if (!_balloonEdit) return;
  const auto balloon = [this]() -> BalloonProperty& { return *_data->Balloon; };
  const Steps steps{0.05f, 2, -5, 5};
  _refreshes.push_back([this] {
    if (!_data->Balloon) _data->Balloon = std::make_shared<BalloonProperty>();
  });
  AddStepper(
      &_balloonEdit->XEdit(), steps, [=] { return balloon().X.value_or(0); },
      [=](float count) { balloon().X = count; });
  AddStepper(
      &_balloonEdit->YEdit(), steps, [=] { return balloon().Y.value_or(0); },
      [=](float count) { balloon().Y = count; });
  AddCheck(&_balloonEdit->IsReverseEdit(), [=] { return &balloon().IsReverse; });
  AddChoice(
      &_balloonEdit->NameLabelColorEdit(), "nameLabelColor", [=] { return balloon().NameLabelColor; },
      [=](const std::string& code) { balloon().NameLabelColor = code; }, "pink");
  AddChoice(
      &_balloonEdit->TypeEdit(), "balloonType", [=] { return balloon().Type; },
      [this](const std::string& code) { OnSelectedBalloonType(code); }, "normal_l");
}

// ---- Individual kinds

void BehaviorActionEditView::DefaultValue(ScenarioGambitSceneData& data) {
  data.IsSelf = true;
  data.ActionCode = "action_joy";
  data.Delay = 0;
}

void BehaviorCameraEditView::Setting() {
  SortEdit({_typeEdit, _addParamaterButton, _durationEdit, _xEdit, _yEdit, _delayEdit, _zoomEdit, _diffZoomEdit});
}

void BehaviorCameraEditView::UpdateCameraPos(int x, int y) {
  if (!_data) return;
  _xEdit->Stepper().SetCount(float(x));
  _yEdit->Stepper().SetCount(float(y));
}

void BehaviorCameraEditView::UpdateCameraSize(int size) {
  if (!_data) return;
  if (_data->Type == "zoom") _zoomEdit->Stepper().SetCount(float(size));
  else if (_data->Type == "fixedZoom") _diffZoomEdit->Stepper().SetCount(float(size));
}

void BehaviorTalkEditView::Setting() {
  SortEdit(
      {_targetEdit, _displayNameEdit, _expressionCodeEdit, _displayTimeEdit, _delayEdit, _messageEdit, _balloonEdit});
}

void BehaviorTalkEditView::OnSelectedBalloonType(const std::string& type) {
  struct Place {
    float X, Y;
  };
  struct Places {
    std::string_view Type;
    Place Usual, Skeletal;  // places for avatars, and for characters with a skeleton of their own
  };
  static constexpr Places PLACES[]{
      {"normal_s", {-0.65f, 1.4f}, {-1, 2.2f}},       {"normal_m", {-0.65f, 1.4f}, {-1, 2.2f}},
      {"normal_l", {-0.2f, 1.4f}, {-0.25f, 2.2f}},    {"surprise_s", {-0.5f, 1.45f}, {-0.8f, 2.3f}},
      {"surprise_m", {-0.35f, 1.45f}, {-0.5f, 2.3f}}, {"surprise_l", {-0.25f, 1.45f}, {-0.25f, 2.3f}},
      {"heart_s", {-0.45f, 1.4f}, {-0.6f, 2.2f}},     {"heart_m", {-0.45f, 1.4f}, {-0.6f, 2.2f}},
      {"heart_l", {-0.4f, 1.4f}, {-0.5f, 2.2f}},      {"", {0, 1.4f}, {0, 2.2f}},
  };
  const auto* const places =
      std::ranges::find_if(PLACES, [&](auto& one) { return one.Type == type || one.Type.empty(); });
  const Place place = _data->Code.starts_with("spine_npc") ? places->Skeletal : places->Usual;
  _balloonEdit->XEdit().Stepper().SetCount(_data->Balloon->IsReverse ? -place.X : place.X);
  _balloonEdit->YEdit().Stepper().SetCount(place.Y);
  BehaviorBaseEditView::OnSelectedBalloonType(type);
}

void BehaviorJoinEditView::Setting() {
  SortEdit({_joinTargetEdit, _skinEdit, _itemsEdit, _delayEdit, _xEdit, _yEdit, _zEdit, _directionEdit});
}

REGISTER_COMPONENT(BehaviorInfoEditView);
REGISTER_COMPONENT(BehaviorWarpEditView);
REGISTER_COMPONENT(BehaviorActionEditView);
REGISTER_COMPONENT(BehaviorCameraEditView);
REGISTER_COMPONENT(BehaviorMoveEditView);
REGISTER_COMPONENT(BehaviorTalkEditView);
REGISTER_COMPONENT(BehaviorUIEditView);
REGISTER_COMPONENT(BehaviorWaitEditView);
REGISTER_COMPONENT(BehaviorEffectEditView);
REGISTER_COMPONENT(BehaviorDirectionEditView);
REGISTER_COMPONENT(BehaviorChangeFaceEditView);
REGISTER_COMPONENT(BehaviorJoinEditView);
REGISTER_COMPONENT(BehaviorLeaveEditView);

}  // namespace Halvo
