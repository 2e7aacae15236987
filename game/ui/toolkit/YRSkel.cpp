#include "game/ui/toolkit/YRSkel.h"

#include "engine/data/Resources.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/names/Constant.h"
#include "game/core/services/Logger.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

void YRSkel::OnWake() {
  BaseUIComponent::OnWake();
  _skelSkeleton->Signal.Subscribe(*this, [this](const std::string& name) {
    if (const auto found = _events.find(name); found != _events.end()) found->second();
  });
}

ISkelLoader& YRSkel::Loader() {
  if (ISkelLoader* loader = _loader.Get()) return *loader;
  throw std::runtime_error("no loader for skeletons is set");
}

SkeletonRef YRSkel::BuiltIn(std::string_view key) {
  SkeletonRef data = Resources::Get<SkeletonData>("skeletons/" + std::string(key));
  if (!data) Log::Error("unknown skeleton ", key);
  return data;
}

// ---- initialisation

void YRSkel::Initialize(std::string_view key, float scale, int posX, int posY, bool flipX) {
  Initialize(key, posX, posY, flipX);
  SetScale({scale, scale});
}

void YRSkel::Initialize(std::string_view key, int posX, int posY, bool flipX) {
  if (SkeletonRef data = BuiltIn(key)) SetProperty(std::move(data), posX, posY, flipX);
}

void YRSkel::Initialize() {
  _skelSkeleton->Show(_skelSkeleton->Data());  // restarts the animation
  Pose().Layer = LayerDefine::UI;
  AnimationList = _skelSkeleton->Data() ? _skelSkeleton->Data()->Animations() : std::vector<std::string>();
}

Task<> YRSkel::Initialize(std::string category, std::string key, int posX, int posY, bool flipX,
                          bool useUpdateAddByte) {
  SkeletonRef data = co_await Loader().LoadSkel(category, key, useUpdateAddByte);
  SetProperty(std::move(data), posX, posY, flipX);
}

void YRSkel::SetProperty(SkeletonRef data, int posX, int posY, bool flipX) { Show(std::move(data), posX, posY, flipX); }

void YRSkel::Show(SkeletonRef data, int posX, int posY, bool flipX) {
  _skelSkeleton->Show(std::move(data));
  _skelSkeleton->FlipX = flipX;
  _skelSkeleton->SortingLayer = SortingLayerDefine::BaseUI;
  Pose().SetPosition({float(posX), float(posY), 0});
  SetAnchor({0.5f, 0.5f}, {0.5f, 0.5f});
  SetPivot({0.5f, 0.5f});
  Initialize();
}

// ---- position and look

void YRSkel::SetScale(Vec2 scale) { Pose().SetScale(scale * ViewConfiguration::SkelScale); }

void YRSkel::SetSkin(std::string_view name, bool immediate) {
  _skelSkeleton->SetSkin(name);
  if (immediate) SetSlotsToSetupPose();
}

void YRSkel::SetSortingOrder(const ProjectScene& scene, int canvas) {
  SetForceSortingOrder(SceneCanvasManager::Instance().GetSortingOrder(scene.ToString(), canvas));
}

void YRSkel::SetForceSortingOrder(int order) {
  _skelSkeleton->Order = order;
  for (auto& piece : _pieces) {
    if (piece) piece->Order = order;
  }
}

void YRSkel::SetForceLayerName(std::string_view name) {
  _skelSkeleton->SortingLayer = name;
  for (auto& piece : _pieces) {
    if (piece) piece->SortingLayer = name;
  }
}

void YRSkel::RemoveGuideSlot() {
  _pieces = _skelSkeleton->SplitIntoPieces();
  for (auto& piece : _pieces) {
    piece->Host().Layer = LayerDefine::UI;
    piece->Order = _skelSkeleton->Order;
    piece->SortingLayer = _skelSkeleton->SortingLayer;
    if (piece->RestImage.empty() || piece->RestImage.starts_with("gide_")) piece->Host().SetActive(false);
  }
}

// ---- animations

void YRSkel::SetAnimation(int track, std::string_view name, bool loop, std::string completeAnimationName,
                          std::string endAnimationName, std::string startAnimationName) {
  if (std::ranges::find(AnimationList, name) == AnimationList.end()) return;
  _skelSkeleton->Play(track, name, loop);
  const auto follow = [this, complete = std::move(completeAnimationName), end = std::move(endAnimationName),
                       start = std::move(startAnimationName)] {
    const auto then = [this](const Event<Track>& when, const std::string& next, bool forEver) {
      if (next.empty()) return Subscription();
      return when.Subscribe(*this, [this, next, forEver] { SetAnimation(0, next, forEver); });
    };
    _onComplete = then(_skelSkeleton->Completed, complete, true);
    _onEnd = then(_skelSkeleton->Ended, end, false);
    _onStart = then(_skelSkeleton->Started, start, false);
  };
  AfterFrames(*this, 1, follow);
}

void YRSkel::SetAnimation(int track, std::string name, bool loop, Callback<void()> complete, Callback<void()> end,
                          Callback<void()> start) {
  AfterFrames(*this, 1, [this, track, name = std::move(name), loop, complete, end, start] {
    if (!_skelSkeleton || !_skelSkeleton->Data()) return;
    const Track entry = _skelSkeleton->Play(track, name, loop);
    if (complete) entry.Completed.Subscribe(*this, complete);
    if (end) entry.Ended.Subscribe(*this, end);
    if (start) entry.Started.Subscribe(*this, start);
  });
}

void YRSkel::AddAnimation(int track, std::string_view name, bool loop, float delay) {
  _skelSkeleton->Queue(track, name, loop, delay);
}

void YRSkel::AddEmptyAnimation(int track, float mixDuration, float delay) {
  _skelSkeleton->QueueFadeOut(track, mixDuration, delay);
}

// ---- skins and layers

Task<YRSkinSkel*> YRSkinSkel::Initialize(std::string key, int posX, int posY, bool flipX) {
  SkeletonRef data = co_await Loader().GetSkel(key, "skinui");
  SetProperty(std::move(data), posX, posY, flipX);
  co_return this;
}

Task<YRSkinSkel*> YRSkinSkel::Initialize(std::string key, float scale, int posX, int posY, bool flipX) {
  co_await Initialize(key, posX, posY, flipX);
  SetScale({scale, scale});
  co_return this;
}

void YRLayeredSkel::Initialize(std::string_view key, LayerDic layerDic, int posX, int posY, bool flipX) {
  if (SkeletonRef data = BuiltIn(key)) ShowLayers(std::move(data), std::move(layerDic), posX, posY, flipX);
}

void YRLayeredSkel::Initialize(std::string_view key, int scale, LayerDic layerDic, int posX, int posY, bool flipX) {
  Initialize(key, std::move(layerDic), posX, posY, flipX);
  SetScale(Vec2{float(scale), float(scale)});
}

void YRLayeredSkel::ShowLayers(SkeletonRef data, LayerDic layerDic, int posX, int posY, bool flipX) {
  constexpr float STEP = 0.0001f;  // each slot lies slightly in front of the one before
  _layerDic = std::move(layerDic);
  Show(std::move(data), posX, posY, flipX);
  _skelSkeleton->SetSkin("default");
  _pieces = _skelSkeleton->SplitIntoPieces();
  float depth = 0;
  for (auto& piece : _pieces) {
    if (piece->RestImage.empty()) {
      piece->Host().SetActive(false);
      continue;
    }
    piece->Host().Layer = LayerDefine::UI;
    piece->SortingLayer = SortingLayerDefine::BaseUI;
    const Vec3 position = piece->Host().Position();
    piece->Host().SetPosition({position.x, position.y, std::exchange(depth, depth - STEP)});
  }
  ApplyLayers();
}

void YRLayeredSkel::ApplyLayers() {
  for (auto& piece : _pieces) {
    if (!piece) continue;
    const auto layer = _layerDic.find(std::string_view(piece->Slot).substr(0, piece->Slot.find('_')));
    if (layer != _layerDic.end()) piece->Order = layer->second;
  }
}

Task<YRSkinLayeredSkel*> YRSkinLayeredSkel::Initialize(std::string key, LayerDic layerDic, int posX, int posY,
                                                       bool flipX) {
  SkeletonRef data = co_await Loader().GetSkel(key, "skinui");
  ShowLayers(std::move(data), std::move(layerDic), posX, posY, flipX);
  co_return this;
}

Task<YRSkinLayeredSkel*> YRSkinLayeredSkel::Initialize(std::string key, int scale, LayerDic layerDic, int posX,
                                                       int posY, bool flipX) {
  co_await Initialize(key, std::move(layerDic), posX, posY, flipX);
  SetScale(Vec2{float(scale), float(scale)});
  co_return this;
}

bool YRSkinLayeredSkel::CheckLayerDiff(int back, int front) const {
  const auto is = [&](std::string_view name, int order) {
    const auto layer = _layerDic.find(name);
    return layer != _layerDic.end() && layer->second == order;
  };
  return is("back", back) && is("front", front);
}

void YRSkinLayeredSkel::UpdateLayer(LayerDic layerDic) {
  _layerDic = std::move(layerDic);
  ApplyLayers();
}

REGISTER_COMPONENT(YRSkel);
REGISTER_COMPONENT(YRSkinSkel);
REGISTER_COMPONENT(YRLayeredSkel);
REGISTER_COMPONENT(YRSkinLayeredSkel);

}  // namespace Halvo
