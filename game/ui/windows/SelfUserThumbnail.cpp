#include "game/ui/windows/SelfUserThumbnail.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/Logger.h"
#include "game/core/services/ResourceLoader.h"
#include "game/core/services/URLConfiguration.h"
#include "game/ui/toolkit/Pictures.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

static constexpr float PICTURE_SCALE = 0.264f;  // scale of the picture's pixels

void SelfUserThumbnail::OnWake() {
  BaseUIComponent::OnWake();
  SetAnchor({0, 1}, {0, 1});
  SetPivot({0, 1});
}

SelfUserThumbnail& SelfUserThumbnail::Initialize(int size) {
  auto& factory = UIComponentFactory::Instance();
  SetSize(float(size), float(size));
  ImageButtonStyle style;
  style.Width = style.Height = float(size);
  _button = factory.CreateRichButton(style);
  _button->SetImageColor(0, 0);
  _button->OnTappedHandler = {*this, [this](const Pointer& pointer) { OnTappedHandler(pointer); }};
  _button->AddTo(*this);

  const auto centred = [](YRImage& image, const BaseUIComponent& parent) -> YRImage& {
    image.SetAnchor({0.5f, 0.5f}, {0.5f, 0.5f});
    image.SetPivot({0.5f, 0.5f});
    image.ImageComponent().Touchable = false;
    image.AddTo(parent);
    image.SetPosition(0, 0);
    return image;
  };
  _mask = centred(factory.CreateImage(50, 50, 0xFFFFFF, 0.01f), *this);
  _mask->SetImage(ResourceLoader::LoadSprite("Circle")).ApplyMask();
  _thumbnail = centred(factory.CreateImage(100, 100, 0xFFFFFF, 1), *_mask);
  ShowEmpty();
  SetPivot({0.5f, 0.5f});
  return *this;
}

void SelfUserThumbnail::ShowEmpty() {
  _isEmpty = true;
  _thumbnail->SetImage(_emptyThumbnailImage).SetSize(_mask->Width(), _mask->Height()).SetPosition(0, 0);
}

void SelfUserThumbnail::LoadUserThumbnail(std::string userCode, WeakRef<ITextureLoader> loader,
                                          Callback<void(bool)> complete) {
  _loading.Cancel();
  userCode == _userCode ? _retry.Cancel() : _retry.Reset();
  _userCode = std::move(userCode);
  if (_userCode.empty() || !loader) return complete(false);
  ShowEmpty();
  const TaskHandle flow =
      Start(*this, Load(URLConfiguration::GetUserThumbnailURL(_userCode, "left"), loader, complete));
  if (flow.Active()) _loading = flow;
}

Task<> SelfUserThumbnail::Load(std::string url, WeakRef<ITextureLoader> loader, Callback<void(bool)> complete) {
  ScopedTextureReference claim(url, loader);
  const auto texture = co_await Try(loader->CreateLoadTask(url));
  if (!texture || !*texture.Value) {
    Log::Error("Failed LoadUserThumbnail : ", url);
    _retry.Schedule(*this, [this, loader] { LoadUserThumbnail(_userCode, loader, {}); });
    complete(false);
    co_return;
  }
  claim.Release();
  _thumbnail->SetImage(*texture.Value, url, loader);
  ShowAt((*texture.Value)->Size());
  complete(true);
}

void SelfUserThumbnail::OnLoadUserThumbnail(SpriteRef sprite) {
  _loading.Cancel();
  _retry.Cancel();
  const Vec2 size = sprite ? sprite->Pixels.Size() : Vec2();
  _thumbnail->SetImage(std::move(sprite));
  ShowAt(size);
}

void SelfUserThumbnail::LoadSharedThumbnail(std::string userCode, WeakRef<ITextureLoader> loader) {
  _loading.Cancel();
  _retry.Cancel();
  _userCode = std::move(userCode);
  ShowEmpty();
  const auto shown = [this] {
    _isEmpty = false;
    AdjustThumbnailPosition();
  };
  Pictures::ShowFace(*_thumbnail, _userCode, std::move(loader),
                     {.EmptySize = _mask->Width(), .Scale = PICTURE_SCALE, .Shown = {*this, shown}});
}

void SelfUserThumbnail::ShowAt(Vec2 pixels) {
  _isEmpty = false;
  _thumbnail->SetSize(pixels.x * PICTURE_SCALE, pixels.y * PICTURE_SCALE);
  AdjustThumbnailPosition();
}

/// The frame's data can contain a mask for the picture.
void SelfUserThumbnail::SetBackSkel(YRSkel* skel) {
  constexpr float FRAME_SCALE = 1 / 3.f, CIRCLE = 57;
  _button->SetBackSkel(skel);
  if (!skel) return;
  const SkeletonRef data = skel->Skeleton().Data();
  const SpriteRef shape = data && data->Images ? data->Images->Get("mask_thumbnail") : nullptr;
  if (shape) {
    const Vec2 size = shape->Size() * FRAME_SCALE;
    _mask->SetImage(shape).SetSize(size.x, size.y);
  } else {
    _mask->SetImage(ResourceLoader::LoadSprite("Circle")).SetSize(CIRCLE, CIRCLE).SetPosition(0, 0);
  }
  AdjustThumbnailPosition();
}

/// Centres the face in the mask. Portraits of townspeople have a different offset than those of players.
void SelfUserThumbnail::AdjustThumbnailPosition() {
  if (_isEmpty) return;
  const float side = _userCode.starts_with("npc_") ? 0.5f : -1;
  _thumbnail->SetPosition(side - _mask->X(), 3.75f - _mask->Y());
}

REGISTER_COMPONENT(SelfUserThumbnail);

}  // namespace Halvo
