#include "game/features/filmeditor/CinemaBehaviorEditView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

static constexpr float WIDTH = 150, PULLDOWN = 40;

void BehaviorEditPane::SetContent(BaseUIComponent& content) {
  _scroll->SetContent(content);
  content.SetPosition(0, 0);
  for (auto* field : content.Host().FindAllInSubtree<YRInputField>()) field->SetDragEventReceiver(*_scroll);
  _scroll->SetViewportSize(content.Width(), content.Height(), true);
}

void CinemaBehaviorEditView::Initialize() {
  _behaviorPulldown->SelectChild = [this](const std::string& behavior) { OnSelectPulldown(behavior); };
  _behaviorPulldown->SetContents(CinemaToolConstant::Instance().BehaviorDictionary);
}

void CinemaBehaviorEditView::UpdateData(Data data) {
  _data = std::move(data);
  _behaviorPulldown->Select(_data->Behavior, true);
}

void CinemaBehaviorEditView::OnSelectPulldown(const std::string& behavior) {
  if (!_data) return;
  for (auto& [kind, view] : _editViews) view->Hide();
  if (behavior != _data->Behavior) _data->Behavior.clear();  // UpdateData() then sets the new kind's defaults
  if (CinemaToolConstant::Instance().ValidateDictionary.Has(behavior)) {
    ShowEditView(behavior);
  } else {
    SetSize(WIDTH, PULLDOWN);
    OnUpdateData();
  }
  _behaviorPulldown->Host().ToFront();
  OnUpdateEditView();
}

void CinemaBehaviorEditView::ShowEditView(const std::string& behavior) {
  auto& view = _editViews[behavior];
  if (!view) {
    std::string layout = "film/kinds/" + behavior;
    layout[layout.rfind('/') + 1] ^= ' ';  // layout files begin with a capital letter
    view = UIComponentFactory::Make<BehaviorBaseEditView>(layout);
    view->AddTo(*this);
    static_cast<BehaviorEditHandlers&>(*view) = *this;
    view->Initialize();
  }
  view->UpdateData(_data);
  view->SetPosition(0, -PULLDOWN);
  SetSize(WIDTH, view->Height() + PULLDOWN);
  view->Show();
}

BehaviorCameraEditView* CinemaBehaviorEditView::CameraView() const {
  const auto* const view = _editViews.Find("camera");
  return view ? static_cast<BehaviorCameraEditView*>(view->Get()) : nullptr;
}

void CinemaBehaviorEditView::UpdateCameraPos(int x, int y) {
  if (auto* view = CameraView()) view->UpdateCameraPos(x, y);
}

void CinemaBehaviorEditView::UpdateCameraSize(int size) {
  if (auto* view = CameraView()) view->UpdateCameraSize(size);
}

REGISTER_COMPONENT(BehaviorEditPane);
REGISTER_COMPONENT(CinemaBehaviorEditView);

}  // namespace Halvo
