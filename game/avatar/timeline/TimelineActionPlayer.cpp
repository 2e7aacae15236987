#include "game/avatar/timeline/TimelineActionPlayer.h"

#include <numbers>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/data/Resources.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/avatar/timeline/AvatarAnimations.h"

namespace Halvo {

static constexpr std::string_view OPTION_START = "option";

uint32_t ITimelineActionListener::NextSerialKey() {
  static uint32_t last = 0;
  return ++last;
}

// ---- TimelineActionInformation

TimelineActionInformation::TimelineActionInformation(std::string actionCode, Data data)
    : Code(std::move(actionCode)), _data(std::move(data)) {}

TimelineActionRef TimelineActionInformation::Clone() const {
  return std::make_shared<TimelineActionInformation>(Code, _data);
}

void TimelineActionInformation::Next() {
  ++_frameCount;
  if (_frameCount >= int(_data->Front.size()) - 1) IsComplete = true;
}

void TimelineActionInformation::ResetFrameCount(int frameCount) {
  _frameCount = frameCount;
  IsComplete = false;
}

// ---- TimelineActionPlayer

TimelineActionPlayer& TimelineActionPlayer::Instance() {
  if (!_instance) _instance = World::FindComponent<TimelineActionPlayer>();
  if (!_instance) _instance = Node::Create("TimelineActionPlayer").Add<TimelineActionPlayer>();
  return *_instance;
}

void TimelineActionPlayer::OnWake() { _animations = AvatarAnimations::BuiltIn(); }

void TimelineActionPlayer::Prune() {
  const auto isOver = [](const auto& entry) { return !entry.second || !entry.second->Listener; };
  if (std::ranges::none_of(_playingDic, isOver)) return;
  Playing left;
  for (const auto& entry : _playingDic) {
    if (!isOver(entry)) left[entry.first] = entry.second;
  }
  _playingDic = std::move(left);
}

AsyncResult<ActionResult> TimelineActionPlayer::Play(ITimelineActionListener& listener, const std::string& actionCode,
                                                     bool isLoop) {
  Prune();
  const uint32_t key = listener.SerialKey();
  const bool isOption = actionCode.starts_with(OPTION_START);
  if (const TimelineActionRef* const entry = isOption ? nullptr : _playingDic.Find(key); entry && *entry) {
    const TimelineActionRef old = *entry;
    if (old->Code == actionCode && !old->IsComplete) {
      old->IsLoop = isLoop;
      return old->Completion.Result();
    }
    CancelAction(old, ActionResult::Replaced);
  }

  auto definition = GetActionInformation(actionCode);
  if (!definition && LoadAction(actionCode)) definition = GetActionInformation(actionCode);
  if (!definition) return ActionCompletion::Completed(ActionResult::Unsupported);
  const auto action = definition->Clone();
  action->Listener = listener;
  action->IsLoop = isLoop;
  (isOption ? _optionDic : _playingDic)[key] = action;
  if (!isOption) listener.BeginAction();
  return action->Completion.Result();
}

void TimelineActionPlayer::Stop(const std::string& code, bool immediate) {
  if (immediate) return CancelAction(code, ActionResult::Replaced);
  for (const auto& [key, action] : _playingDic) {
    if (action && action->Listener && action->Listener->GetCode() == code) action->IsLoop = false;
  }
}

void TimelineActionPlayer::CancelAction(const std::string& code, ActionResult result) {
  for (const auto& [key, action] : _playingDic) {
    if (action && action->Listener && action->Listener->GetCode() == code) CancelAction(action, result);
  }
}

/// Cancels an action. If nothing replaces it, the next frame shows its first pose and ends it.
void TimelineActionPlayer::CancelAction(TimelineActionRef action, ActionResult result) {
  action->ResetFrameCount(-1);
  action->IsComplete = true;
  action->IsLoop = false;
  _cancelledActions.emplace_back(std::move(action), result);
}

/// Plays one step in each frame, but none in the short frames behind a loading screen: characters would move too fast.
void TimelineActionPlayer::OnLateUpdate(float seconds) {
  constexpr float SHORTEST = 0.025f;
  _sinceStep += seconds;
  const bool isReplaced = !_cancelledActions.empty();
  if (_sinceStep < SHORTEST && !isReplaced) return;
  _sinceStep = isReplaced ? SHORTEST : 0;  // whoever stops an action counts on the first two steps of the next one
  ApplyAction();
}

void TimelineActionPlayer::ApplyAction() {
  for (const auto& [action, result] : std::exchange(_cancelledActions, {})) action->Completion.Complete(result);
  Prune();
  _keys.clear();
  for (const auto& entry : _playingDic) _keys.push_back(entry.first);
  for (const uint32_t key : _keys) {
    const TimelineActionRef* const entry = _playingDic.Find(key);
    if (!entry || !*entry) continue;
    const TimelineActionRef action = *entry;
    try {
      Step(key, *action);
    } catch (const std::exception& error) {
      Engine::Log::Error("Failed ApplyAction : " + action->Code + " : " + error.what());
    }
  }
}

void TimelineActionPlayer::Step(uint32_t key, TimelineActionInformation& action) {
  if (!action.Listener) return;
  action.Next();
  action.Listener->UpdatePartsPosition(action);

  const TimelineActionRef* const held = _optionDic.Find(key);
  if (held && *held && (*held)->Listener && (*held)->Code.size() == OPTION_START.size() + 1 + action.Code.size() &&
      (*held)->Code.ends_with(action.Code)) {
    const TimelineActionRef option = *held;
    option->SetIndex(action.GetIndex());
    option->Listener->UpdatePartsPosition(*option);
  }

  if (!action.IsComplete) return;
  if (action.IsLoop) return action.ResetFrameCount(0);
  if (TimelineActionRef* const entry = _playingDic.Find(key); entry && entry->get() == &action) *entry = nullptr;
  if (action.Listener) action.Listener->EndAction(action.Code);
  action.Completion.Complete(ActionResult::Played);
}

// ---- Definitions

TimelineActionRef TimelineActionPlayer::GetActionInformation(const std::string& code) const {
  if (const auto known = _actionDic.find(code); known != _actionDic.end()) return known->second;
  auto data = _animations ? _animations->Find(code) : nullptr;
  if (!data) return nullptr;
  return _actionDic[code] = std::make_shared<TimelineActionInformation>(code, std::move(data));
}

bool TimelineActionPlayer::LoadAction(const std::string& code) {
  if (!Files::IsSafePath(code)) return false;
  const auto text = Resources::Read("Content/TimelineAction/" + code + ".json");
  if (text) AddActionFromJson(code, *text);
  return _actionDic.contains(code);
}

void TimelineActionPlayer::AddActionFromJson(const std::string& code, const std::string& jsonText) {
  const JsonRef json = Json::Parse(jsonText);
  if (!json) return Engine::Log::Error("The action " + code + " is no JSON");
  auto data = std::make_shared<TimelineActionData>();
  FillRecord(*json, *data);
  data->ActionCode = code;
  ConvertToTimelineActionData(data->Front);
  ConvertToTimelineActionData(data->Back);
  AddAction(code, std::make_shared<TimelineActionInformation>(code, std::move(data)));
}

void TimelineActionPlayer::AddAction(const std::string& code, TimelineActionRef data) {
  if (!GetActionInformation(code)) _actionDic[code] = std::move(data);
}

void TimelineActionPlayer::ConvertToTimelineActionData(std::vector<TimelineActionFrame>& frames) {
  for (TimelineActionFrame& frame : frames) {
    const size_t count = frame.Flames.size();
    for (auto* const values : {&frame.Positions, &frame.Scales, &frame.Rotations, &frame.Skew})
      values->assign(count, {});
    for (size_t i = 0; i < count; ++i) {
      CalcMatrix(frame.Flames[i], frame.Positions[i], frame.Scales[i], frame.Rotations[i], frame.Skew[i]);
    }
  }
}

void TimelineActionPlayer::CalcMatrix(const TimelineActionMatrix& matrix, Vec3& position, Vec3& scale, Vec3& rotation,
                                      Vec3& skew) {
  if (matrix.A == TimelineActionMatrix::UNCHANGED) return;
  const float a = float(matrix.A), b = float(matrix.B), c = float(matrix.C), d = float(matrix.D);
  position = {float(matrix.TX), float(matrix.TY)};
  if (a == 0 && b == 0 && c == 0 && d == 0) return;
  const auto length = [](float x, float y) { return float(std::sqrt(double(x) * x + double(y) * y)); };
  rotation = {0, 0, float(double(std::atan2(c, d) * 180) / std::numbers::pi)};
  if (a == 0 && b == 0) {
    scale = {0, length(c, d)};
    skew = {};
    return;
  }
  float r = length(a, b);
  if ((a > 0 && d < 0) || (a < 0 && d > 0)) r = -r;
  scale = {r, (a * d - b * c) / r};
  skew = {float(std::atan(double(a * c + b * d))) / (r * r), 0};
}

REGISTER_COMPONENT(TimelineActionPlayer);

}  // namespace Halvo
