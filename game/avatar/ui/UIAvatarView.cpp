#include "game/avatar/ui/UIAvatarView.h"

#include "engine/async/Background.h"
#include "engine/base/Strings.h"
#include "engine/render/Camera.h"
#include "game/avatar/compose/AvatarCreator.h"
#include "game/core/names/Constant.h"
#include "game/core/services/LocalPreferences.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

void UIAvatarView::SetLayer(Node& node) {
  node.Layer = LayerDefine::UIAvatar;
  for (Node* child = node.FirstChild(); child; child = child->NextSibling()) SetLayer(*child);
}

const char* UIAvatarView::LayerOf(std::string_view layerType) {
  using Layer = SortingLayerDefine;
  for (const char* one : {Layer::MiddleUI, Layer::FrontUI, Layer::SystemUI}) {
    if (layerType == one) return one;
  }
  return Layer::BaseUI;
}

Task<AvatarView*> UIAvatarView::Create(Node& avatarObject, std::shared_ptr<AvatarData> data, std::string_view layerType,
                                       Node& container, bool isUpdate, bool isSave) {
  const char* const layer = LayerOf(layerType);
  AvatarCreator creator;
  AvatarView& view = creator.CreateView(avatarObject, std::move(data), &container, true);
  view.UpdateSortingGroup(layer, ORDER);
  SetLayer(view.Host());
  AvatarView* const created = co_await creator.SetAvatarTextures(isUpdate, isSave, false);
  const WeakRef<AvatarView> shown = created;
  co_await NextFrame();
  if (!shown) throw CancelledError();
  co_return shown.Get();
}

// ---- Pictures

/// Returns by how much the head is higher than when standing, for avatars that ride on something.
static float ExtraHeadHeight(const AvatarView& avatar) {
  const auto stand = TimelineActionPlayer::Instance().GetActionInformation("stand");
  const auto& layers = avatar.GetFrontConfigration()->ActionLayer();
  for (const AvatarBaseView* const side : {avatar.FrontLeft(), avatar.FrontRight()}) {
    const Node* const head = side && side->Host().ActiveInTree() ? side->GetRenderer("f_head") : nullptr;
    if (!head || !stand || stand->GetData()->Front.empty()) continue;
    const auto& standing = stand->GetData()->Front[0].Positions;
    const size_t place = size_t(std::ranges::find(layers, head->Parent()->Name) - layers.begin());
    if (place >= standing.size()) continue;
    const Vec3 rise = head->Parent()->Position() - standing[place];
    return (avatar.Host().ToWorld({0, rise.y}) - avatar.Host().ToWorld({})).y;
  }
  return 0;
}

Task<std::string> UIAvatarView::CaptureToBase64(AvatarCaptureType type, AvatarView& avatar, int direction,
                                                Vec3 cameraPos, std::optional<float> avatarSize) {
  constexpr int RESTS = 2, SETTLES = 3;
  constexpr float NEAR = PortraitFrame::HALF_HEIGHT, USUAL = 140;

  /// Restores direction and pose of the avatar.
  struct Guard {
    WeakRef<AvatarView> view;
    int direction;
    float scale;
    ~Guard() {
      if (!view) return;
      view->ChangeDirection(direction);
      view->UpdateScale(scale);
      view->Stand(false, true);
    }
  };
  const WeakRef<AvatarView> view = avatar;
  avatar.StopAction(true);
  co_await NextFrame(RESTS);  // waits until the idle animation has reached its neutral pose
  if (!view) throw CancelledError();
  Picture picture;
  {
    const Guard guard{avatar, avatar.GetDirection(), avatar.Host().Scale().x};
    if (auto* const effect = avatar.AvatarEffectManager(); effect && effect->HasEffect()) {
      effect->SetStopForShare();
      if (LocalPreferences::LowMemoryMode.Get()) co_await NextFrame(SETTLES);
      if (!view) throw CancelledError();
    }
    avatar.ChangeDirection(direction);
    if (avatarSize) avatar.UpdateScale(*avatarSize);
    for (AvatarBaseView* const side : {avatar.FrontLeft(), avatar.FrontRight()}) {
      if (auto* const front = dynamic_cast<AvatarFrontView*>(side)) front->ResetExpression();
    }

    Node& eye = Node::Create("AvatarCamera");
    auto& camera = eye.Add<Camera>();
    camera.SetEnabled(false);  // the camera renders only on request
    camera.HalfHeight = (type == AvatarCaptureType::Start ? NEAR : USUAL) * ViewConfiguration::CanvasScaleX();
    camera.ClearColour = Colour{1, 1, 1, 0};
    eye.SetWorldPosition(cameraPos + Vec3(0, ExtraHeadHeight(avatar)));
    picture = camera.Render(PortraitFrame::WIDTH, PortraitFrame::HEIGHT, &avatar.Host());
    eye.Destroy();
  }
  const auto encode = [picture = std::move(picture)] { return Base64::Encode(picture.ToPng()); };
  co_return co_await Background(encode);
}

Task<std::string> UIAvatarView::CapturePortrait(AvatarView& avatar, int direction) {
  const Vec2 feet = avatar.Host().WorldPosition().Flat();
  const Vec3 eye{feet.x, feet.y + PortraitFrame::MIDDLE * ViewConfiguration::CanvasScaleY(), 0};
  return CaptureToBase64(AvatarCaptureType::Start, avatar, direction, eye, PortraitFrame::SIZE);
}

void UIAvatarView::ApplyRectMask(AvatarView& avatar, float width, float height) {
  const auto texture = Texture::From(Picture(int(width), int(height), {255, 255, 255, 255}));
  avatar.Host().Add<SpriteMask>().Image = Sprite::FromTexture(texture, {0.5f, 0});
  for (auto* const renderer : avatar.Host().FindAllInSubtree<SpriteRenderer>()) renderer->InsideMask = true;
}

// ---- Previews

UIAvatarView::Data UIAvatarView::Undress(const AvatarData& avatarData, bool naked) {
  Data data = avatarData.Clone();
  if (!data->Body) data->Body = std::make_shared<BodyData>();
  if (naked) {
    data->Body->Item.clear();
    data->Body->Faceparts = std::make_shared<FacepartsData>();
  }
  return data;
}

UIAvatarView::Data UIAvatarView::GetFittingPreviewAvatarData(const std::string& itemName, const AvatarData& avatarData,
                                                             bool naked) {
  Data data = Undress(avatarData, naked);
  SetFittingItem(itemName, *data);
  return data;
}

AvatarData& UIAvatarView::SetFittingItem(const std::string& itemName, AvatarData& avatarData) {
  const auto has = [](const std::string& code, std::string_view kind) { return code.find(kind) != std::string::npos; };
  BodyData& body = *avatarData.Body;
  if (itemName.starts_with("faceparts")) {
    if (!body.Faceparts) body.Faceparts = std::make_shared<FacepartsData>();
    body.Faceparts->SetValue(itemName);
    return avatarData;
  }
  auto& worn = body.Item;
  const auto slot = std::ranges::find_if(worn, [&](const std::string& item) {
    return std::ranges::any_of(std::array{"cloth_head", "cloth_wig", "cloth_body", "cloth_foot"},
                               [&](const char* kind) { return has(itemName, kind) && has(item, kind); });
  });
  const bool isWig = has(itemName, "cloth_wig");
  if (slot != worn.end() && isWig) {
    *slot = itemName;
    return avatarData;
  }
  if (slot != worn.end()) worn.erase(slot);
  worn.push_back(itemName);
  if (isWig) {
    // Moves the wig below a hat, which is drawn above it.
    const auto over = std::ranges::find_if(
        worn, [&](const std::string& item) { return has(item, "cloth_head") || has(item, "cloth_body"); });
    if (over != worn.end()) std::swap(*over, worn.back());
  }
  return avatarData;
}

}  // namespace Halvo
