#include "game/avatar/timeline/AvatarAnimations.h"

#include <numbers>

#include "engine/base/Log.h"
#include "engine/data/Resources.h"
#include "game/avatar/rig/AvatarBaseView.h"

namespace Halvo {
namespace {

constexpr double UNIT = 180;  // drawing units per unit of the rig
constexpr std::string_view HANDS[]{"back_hand_fix", "front_hand_fix"};

const Json& In(const Json& map, std::string_view key) {
  static const Json NONE{};
  const Json* const found = JsonFields(map).Find(key);
  return found ? *found : NONE;
}

/// Returns the part of the face that a flag changes. Empty for turns and modes.
std::string_view KindOf(std::string_view flag) {
  for (const std::string_view kind : {"eyebrow", "eye", "mouth"}) {
    if (flag.starts_with(kind)) return kind;
  }
  return {};
}

}  // namespace

std::shared_ptr<const AvatarAnimations> AvatarAnimations::BuiltIn() {
  static std::weak_ptr<const AvatarAnimations> cached;
  if (auto moves = cached.lock()) return moves;
  auto file = Resources::Read("avatar/moves.json");
  JsonRef json = file ? Json::Parse(std::move(*file)) : nullptr;
  if (!json) Engine::Log::Error("avatar/moves.json is missing or damaged: nobody moves");
  auto moves = std::make_shared<const AvatarAnimations>(json ? json : std::make_shared<const Json>());
  cached = moves;
  return moves;
}

std::vector<std::string> AvatarAnimations::Codes() const {
  std::vector<std::string> codes;
  for (const char* list : {"moves", "like"}) {
    for (const auto& member : In(*_file, list).Map()) codes.emplace_back(member.Key);
  }
  return codes;
}

// ---- Keyframes

std::vector<AvatarAnimations::Pose> AvatarAnimations::Read(const Json& poses) {
  std::vector<Pose> read;
  for (const Json& values : poses.List()) {
    const auto at = [&](size_t i, double otherwise) {
      return i < values.List().size() ? values.List()[i].Number() : otherwise;
    };
    Pose pose{.frame = at(0, 0), .degrees = at(1, 0), .x = at(2, 0), .y = at(3, 0), .scaleX = at(4, 1)};
    pose.scaleY = at(5, pose.scaleX);
    if (!values.List().empty() && values.List()[0].GetKind() == Json::Kind::Text) {
      pose.even = true;
      pose.frame = std::atoi(std::string(values.List()[0].Text()).c_str() + 1);
    }
    read.push_back(pose);
  }
  return read;
}

AvatarAnimations::Pose AvatarAnimations::At(const std::vector<Pose>& poses, double frame) {
  for (size_t i = 0; i + 1 < poses.size(); ++i) {
    const Pose &from = poses[i], &to = poses[i + 1];
    if (frame < from.frame || frame > to.frame) continue;
    double part = (frame - from.frame) / std::max(1.0, to.frame - from.frame);
    if (!to.even) part = (1 - std::cos(std::numbers::pi * part)) / 2;
    const auto mix = [&](double a, double b) { return a + (b - a) * part; };
    return {frame,
            mix(from.degrees, to.degrees),
            mix(from.x, to.x),
            mix(from.y, to.y),
            mix(from.scaleX, to.scaleX),
            mix(from.scaleY, to.scaleY)};
  }
  return poses.empty() ? Pose{frame} : poses.back();
}

std::optional<AvatarAnimations::Move> AvatarAnimations::Resolve(std::string_view code) const {
  if (const Json& drawn = In(In(*_file, "moves"), code); !drawn.IsNull()) {
    Move move{.frames = int(In(drawn, "frames").Number())};
    for (const auto& [part, poses] : In(drawn, "front").Map()) {
      if (part == "face") move.faces = &poses;
      else if (part == "turn") move.turns = &poses;
      else move.front[std::string(part)] = Read(poses);
    }
    move.back = move.front;
    for (auto& [part, poses] : move.back) {
      for (Pose& pose : poses) pose.degrees = -pose.degrees, pose.x = -pose.x;
    }
    for (const auto& [part, poses] : In(drawn, "back").Map()) move.back[std::string(part)] = Read(poses);
    return move;
  }
  if (const auto like = In(In(*_file, "like"), code).List(); !like.empty()) {
    auto move = Resolve(like[0].Text());
    if (move && like.size() > 1) HoldArms(*move, like[1].Text());
    return move;
  }
  for (const std::string_view hand : {HANDS[1], HANDS[0]}) {
    if (!code.ends_with(hand) || code.size() <= hand.size()) continue;
    const std::string_view rest = code.substr(0, code.size() - hand.size() - 1);
    const auto inUse = In(*_file, "handsInUse").List();
    const bool isPlain = std::ranges::any_of(inUse, [&](const Json& one) { return one.Text() == rest; });
    if (!isPlain && !(hand == HANDS[1] && rest.ends_with(HANDS[0]))) return {};
    auto move = Resolve(rest);
    if (move) HoldArms(*move, hand);
    return move;
  }
  return {};
}

void AvatarAnimations::HoldArms(Move& move, std::string_view how) const {
  const Json& arms = In(In(*_file, "arms"), how);
  const auto hold = [](const Json& side, Tracks& tracks) {
    for (const auto& [part, values] : side.Map()) {
      const auto at = [&, list = values.List()](size_t i) { return i < list.size() ? list[i].Number() : 0; };
      tracks[std::string(part)] = {{.frame = 0, .degrees = at(0), .x = at(1), .y = at(2)}};
    }
  };
  hold(In(arms, "front"), move.front);
  hold(In(arms, "back"), move.back);
}

// ---- Frames

std::vector<int32_t> AvatarAnimations::Flags(const Move& move, int frame) {
  constexpr size_t COUNT = 13;
  std::vector<int32_t> flags(COUNT);
  const auto set = [&](const Json& row) {
    for (const Json& flag : row.List().subspan(1)) {
      const std::string_view kind = KindOf(flag.Text());
      for (size_t i = 0; i < COUNT; ++i) {
        const std::string_view name = AvatarBaseView::GetMienKey(i);
        if (name == flag.Text()) flags[i] = 1;
        else if (!kind.empty() && KindOf(name) == kind) flags[i] = 0;
      }
    }
  };
  for (const Json& row : move.faces ? move.faces->List() : std::span<const Json>()) {
    if (row.List()[0].Number() <= frame) set(row);
  }
  for (const Json& row : move.turns ? move.turns->List() : std::span<const Json>()) {
    if (row.List()[0].Number() == frame) set(row);
  }
  return flags;
}

std::vector<TimelineActionFrame> AvatarAnimations::Frames(const Move& move, const Tracks& tracks,
                                                          std::string_view side) const {
  struct Joint {
    std::string_view on;
    double x, y;
    const std::vector<Pose>* poses;
  };
  struct Placed {
    double x = 0, y = 0, degrees = 0;
  };
  static const std::vector<Pose> REST;
  OrderedMap<Joint> nodes;
  for (const auto& [part, node] : In(*_file, "rig").Map()) {
    const auto at = In(node, side).List();
    const auto poses = tracks.find(part);
    nodes[part] = {In(node, "on").Text(), at[0].Number(), at[1].Number(),
                   poses == tracks.end() ? &REST : &poses->second};
  }

  std::vector<TimelineActionFrame> frames(size_t(std::max(0, move.frames)));
  for (size_t number = 0; number < frames.size(); ++number) {
    TimelineActionFrame& frame = frames[number];
    // Adds up the transforms of all parents, since frames contain absolute values.
    const auto place = [&](auto& self, std::string_view part) -> Placed {
      const Joint* const node = nodes.Find(part);
      if (!node) return {};
      const Placed parent = self(self, node->on);
      const Joint* const on = nodes.Find(node->on);
      const Pose pose = At(*node->poses, double(number));
      const double x = node->x - (on ? on->x : 0) + pose.x / UNIT, y = node->y - (on ? on->y : 0) + pose.y / UNIT;
      const double angle = parent.degrees * std::numbers::pi / 180, c = std::cos(angle), s = std::sin(angle);
      return {parent.x + c * x - s * y, parent.y + s * x + c * y, parent.degrees + pose.degrees};
    };
    for (const auto& [part, node] : nodes) {
      const Placed placed = place(place, part);
      const Pose pose = At(*node.poses, double(number));
      const double angle = placed.degrees * std::numbers::pi / 180, c = std::cos(angle), s = std::sin(angle);
      TimelineActionMatrix& matrix = frame.Flames.emplace_back();
      matrix.A = pose.scaleX * c, matrix.B = -pose.scaleX * s, matrix.C = pose.scaleY * s, matrix.D = pose.scaleY * c;
      matrix.TX = placed.x, matrix.TY = placed.y;
      frame.Positions.emplace_back(float(placed.x), float(placed.y));
      frame.Scales.emplace_back(float(pose.scaleX), float(pose.scaleY));
      frame.Rotations.emplace_back(0.f, 0.f, float(placed.degrees));
      frame.Skew.emplace_back();
    }
    frame.Flags = Flags(move, int(number));
  }
  return frames;
}

std::shared_ptr<const TimelineActionData> AvatarAnimations::Find(std::string_view code) const {
  const auto move = Resolve(code);
  if (!move) return nullptr;
  auto data = std::make_shared<TimelineActionData>();
  data->ActionCode = code;
  data->Front = Frames(*move, move->front, "front");
  data->Back = Frames(*move, move->back, "back");
  return data;
}

}  // namespace Halvo
