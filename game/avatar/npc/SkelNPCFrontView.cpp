#include "game/avatar/npc/SkelNPCFrontView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/avatar/compose/AvatarCreator.h"
#include "game/core/names/Constant.h"
#include "game/foundation/qnkit/Utility.h"

namespace Halvo {

Task<> SkelNPCFrontView::Initialize(std::string key, bool useUpdateAddByte) {
  constexpr double BLINK = 4;  // seconds between two blinks
  const SkeletonRef data = co_await AvatarCreator::Loader().LoadSkel("npc", key, useUpdateAddByte);
  if (!data) throw std::runtime_error(key + " has no skeleton");
  _skelSkeleton->Show(data);
  _skelSkeleton->SortingLayer = SortingLayerDefine::Object;
  AnimationList = data->Animations();
  _blinking = Every(*this, BLINK, [this] { Blink(); });
}

SkelNPCFrontView::Track SkelNPCFrontView::GetAnimationTrack(std::string_view animationName) const {
  if (animationName == "face_blink") return Eyes;
  if (!animationName.starts_with("face_")) return Body;
  // This NPC talks with animations of the whole body.
  const Node* const person = Host().Parent();
  return person && person->Name == "spine_npc_grandpa" ? Body : Face;
}

// ---- Animation

void SkelNPCFrontView::SetAnimation(std::string_view animationName, bool loop) {
  if (HasAnimation(animationName)) _skelSkeleton->Play(GetAnimationTrack(animationName), animationName, loop, 0);
}

AsyncResult<ActionResult> SkelNPCFrontView::PlayAnimation(std::string animationName, bool loop) {
  if (!HasAnimation(animationName)) return ActionCompletion::Completed(ActionResult::Unsupported);
  const Track number = GetAnimationTrack(animationName);
  const AsyncResult<ActionResult> end = _ends[number].Begin();
  Engine::Start(*this, [=, this, name = std::move(animationName)]() -> Task<> {
    co_await NextFrame();
    if (end.Ready()) co_return;  // another animation replaced this one before it could start
    const auto track = _skelSkeleton->Play(number, name, loop, 0);
    const auto played = co_await Try(track);
    end.TrySet(played ? ActionResult::Played : ActionResult::Replaced);
  });
  return end;
}

void SkelNPCFrontView::Leave() {
  for (const ActionCompletion& end : _ends) end.Complete(ActionResult::Removed);
}

void SkelNPCFrontView::SetRandomAnimation(std::string key) {
  _isPlayRandomLoop = true;
  _waiting = Engine::Start(*this, PlayWaitingAnimation(std::move(key)));
}

Task<> SkelNPCFrontView::PlayWaitingAnimation(std::string key) {
  std::vector<std::string> names;
  for (const std::string& name : AnimationList) {
    if (name.find(key) != std::string::npos) names.push_back(name);
  }
  QNKit::Utility::Shuffle(names);
  for (size_t i = 0; _isPlayRandomLoop && !names.empty(); ++i) {
    const std::string& name = names[i % names.size()];
    const auto track = _skelSkeleton->Play(GetAnimationTrack(name), name, false, 0);
    // If talking has interrupted the body's animation, waits until it has ended.
    const auto isDone = [this, number = track.Number] { return _skelSkeleton->Current(number).Done(); };
    co_await NextFrame();
    co_await Until(isDone);
  }
}

// ---- Appearance

void SkelNPCFrontView::SetSkin(std::string_view skinName, bool immediate) {
  if (_skelSkeleton->SetSkin(skinName) && immediate) _skelSkeleton->ToSetupPose();
}

void SkelNPCFrontView::SetSortingOrder(int order) {
  _skelSkeleton->Order = order;
  for (const auto& piece : _pieces) piece->Order = order;
}

void SkelNPCFrontView::SetLayerName(std::string_view sortingLayerName) {
  _skelSkeleton->SortingLayer = sortingLayerName;
  for (const auto& piece : _pieces) piece->SortingLayer = sortingLayerName;
}

void SkelNPCFrontView::RemoveGuideSlot() {
  _pieces = _skelSkeleton->SplitIntoPieces();
  for (const auto& piece : _pieces) {
    piece->SetEnabled(!piece->RestImage.empty() && !piece->RestImage.starts_with("gide_"));
  }
}

REGISTER_COMPONENT(SkelNPCFrontView);

}  // namespace Halvo
