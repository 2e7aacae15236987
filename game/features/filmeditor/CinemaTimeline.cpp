#include "game/features/filmeditor/CinemaTimeline.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/features/filmeditor/CinemaToolConstant.h"

namespace Halvo {
namespace {

constexpr uint32_t CHOSEN = 0xFFFF90, COMPLETE = 0x8DDBDB, UNFINISHED = 0xFFDDDD;
constexpr int NAME = 9, LABEL = 10;  // maximum lengths of texts

std::string Short(const std::string& text, int length) {
  std::string line = StringUtility::ApplyEllipsis(text, size_t(length), "…");
  std::ranges::replace(line, '\n', ' ');
  return line;
}

/// Returns the name of who acts, or an empty string if nobody is chosen.
std::string GetAnchor(const ScenarioGambitSceneData& step) {
  if (step.IsSelf) return CinemaToolConstant::SELF_NAME;
  const std::string* const name = CinemaConstants().TargetDictionary.Find(step.Code);
  return name && !step.Code.empty() ? Short(*name, NAME) : step.Code;
}

bool HasTypes(const std::string& behavior) {
  return behavior == "info" || behavior == "ui" || behavior == "effect" || behavior == "camera";
}

bool IsComplete(const ScenarioGambitSceneData& step) {
  const std::string& what = step.Behavior;
  if (what == "wait") return step.Duration != 0;
  const bool hasActor = !GetAnchor(step).empty();
  if (HasTypes(what))
    return (hasActor || what != "info") && CinemaConstants().GetDictionary(what + "Type").Has(step.Type);
  if (!hasActor) return false;
  if (what == "talk") return !step.Message.empty();
  if (what == "changeFace") return !step.ExpressionCode.empty();
  if (what == "action") return !step.ActionCode.empty();
  if (what == "direction") return CinemaConstants().DirectionDictionary.Has(std::to_string(step.Direction));
  return what == "move" || what == "warp" || what == "join" || what == "leave";
}

std::string Describe(const ScenarioGambitSceneData& step) {
  const std::string& what = step.Behavior;
  if (what.empty()) return "--";
  const std::string* const kind = CinemaConstants().BehaviorDictionary.Find(what);
  const std::string head = "【" + (kind ? *kind : what) + "】";
  const auto lines = [&](const auto&... rest) { return (head + ... + ("\n" + std::string(rest))); };
  const auto place = [&] { return StringUtility::join("(", step.X, ", ", step.Y, ", ", step.Z, ")"); };
  const std::string actor = GetAnchor(step);
  if (what == "move" || what == "warp") return lines(actor, place());
  if (what == "join") return lines(step.Code, place());
  if (what == "leave") return lines(actor);
  if (what == "talk") return step.Message.empty() ? head : lines(actor, Short(step.Message, NAME));
  if (what == "changeFace") return lines(actor, Short(step.ExpressionCode, NAME));
  if (what == "direction") return lines(actor, CinemaConstants().GetLabel("direction", std::to_string(step.Direction)));
  if (what == "wait") return lines(std::to_string(int64_t(step.Duration)));
  if (what == "action") {
    auto& actions = CinemaConstants().ActionDictionary;
    if (!step.ActionCode.empty() && !actions.Has(step.ActionCode)) actions[step.ActionCode] = step.ActionCode;
    return lines(actor, Short(CinemaConstants().GetLabel("action", step.ActionCode), LABEL));
  }
  if (!HasTypes(what)) return head;
  const std::string type = CinemaConstants().GetLabel(what + "Type", step.Type);
  if (what == "info") return lines(actor, Short(type, LABEL));
  return type.empty() ? head : lines(type);
}

}  // namespace

// ---- Submenu

void CinemaTimelineMenu::SetActions(Actions actions) {
  _actions = std::move(actions);
  _subMenuButton->OnClick([this] { Toggle(); });
}

void CinemaTimelineMenu::Toggle() {
  if (_subMenuContainer) return _subMenuContainer->IsActive() ? _subMenuContainer->Hide() : _subMenuContainer->Show();
  Node& menu = _subMenuTemplate->Clone(&Host());
  _subMenuContainer = menu.Get<BaseUIComponent>();
  for (auto& [button, act] : _actions) {
    menu.Find(button)->Get<YRBaseButton>()->OnClick([this, act = act] {
      _subMenuContainer->Hide();
      act();
    });
  }
}

// ---- Step

void CinemaTimelineEditButton::Initialize() {
  _button->OnClick([this] { OnTapped(); });
  SetActions({{"moveLeftButton", [this] { OnMoveLeft(); }},
              {"moveRightButton", [this] { OnMoveRight(); }},
              {"copyButton", [this] { OnCopy(); }},
              {"deleteButton", [this] { OnDelete(); }}});
}

void CinemaTimelineEditButton::UpdateData(const ScenarioGambitSceneData& step) {
  _inValid = !IsComplete(step);
  Tint();
  _button->SetText(Halvo::Describe(step));
}

void CinemaTimelineEditButton::Select() {
  _button->Select();
  Tint();
}

void CinemaTimelineEditButton::Unselect() {
  _button->Unselect();
  Tint();
}

void CinemaTimelineEditButton::Tint() {
  _button->SetColor(_button->IsSelected() ? CHOSEN : _inValid ? UNFINISHED : COMPLETE);
}

void CinemaTimelineAddButton::Initialize() {
  _button->OnClick([this] { OnAdd(); });
  SetActions({{"pasteButton", [this] { OnPaste(); }}, {"insertFrameButton", [this] { OnInsertFrame(); }}});
}

// ---- Frame

void CinemaTimelineFrame::Initialize() {
  _container->Initialize(std::make_shared<VerticalLayoutStyle>());
  _container->SetPadding({.Paddings = {1}});
  _addButton->Initialize();
  _addButton->OnAdd = [this] { AddStep(); };
  _addButton->OnPaste = [this] { PasteEditButtonTapped(_index); };
  _addButton->OnInsertFrame = [this] { InsertFrameTapped(_index); };
}

void CinemaTimelineFrame::SetFrameIndex(int index) {
  _index = index;
  _frameLabel->SetText(std::to_string(index));
}

void CinemaTimelineFrame::UpdateFrame(const ScenarioGambitScene& steps) {
  _addButton->AddTo(*this);  // taken out before the container is cleared
  _dataList = steps;
  ButtonList.clear();
  _container->ResetAll();
  for (size_t i = 0; i < _dataList.size(); ++i) {
    CinemaTimelineEditButton& button = Make(_dataList[i], int(i));
    _container->Add(button);
    ButtonList.push_back(button);
  }
  _container->Add(*_addButton);
  _container->Refresh();
  SetSize(_container->Width(), _container->Height());
}

CinemaTimelineEditButton& CinemaTimelineFrame::Make(const FilmStep& step, int index) {
  if (auto& targets = CinemaConstants().TargetDictionary; step->Behavior == "join" && !targets.Has(step->Code)) {
    targets[step->Code] = step->Code;
  }
  auto& button = *_editButtonTemplate->Clone().Get<CinemaTimelineEditButton>();
  button.Initialize();
  const auto raise = [&](const StepEvent& event) {
    return [this, &event, step, index] { event(step, _index, index); };
  };
  button.OnTapped = raise(EditButtonTapped);
  button.OnDelete = raise(DeleteButtonTapped);
  button.OnMoveLeft = raise(MoveLeftButtonTapped);
  button.OnMoveRight = raise(MoveRightButtonTapped);
  button.OnCopy = raise(CopyButtonTapped);
  button.UpdateData(*step);
  return button;
}

void CinemaTimelineFrame::AddStep() {
  const auto step = std::make_shared<ScenarioGambitSceneData>();
  auto steps = _dataList;
  steps.push_back(step);
  UpdateFrame(steps);
  UpdateTimelineFrame();
  EditButtonTapped(step, _index, int(steps.size()) - 1);
}

bool CinemaTimelineFrame::CheckValue() const {
  return std::ranges::any_of(ButtonList, [](auto& button) { return button->InValid(); });
}

REGISTER_COMPONENT(CinemaTimelineEditButton);
REGISTER_COMPONENT(CinemaTimelineAddButton);
REGISTER_COMPONENT(CinemaTimelineFrame);

}  // namespace Halvo
