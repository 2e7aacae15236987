#include "game/area/objects/SceneryBehaviour.h"

#include "game/area/model/FrameBudget.h"
#include "game/content/ContentLoader.h"
#include "game/core/services/LocalPreferences.h"

namespace Halvo {

Task<> SceneryBehaviour::Update(std::string code, bool useUpdateAddByte) {
  const unsigned update = ++_updates;
  _code = code;
  _useUpdateAddByte = useUpdateAddByte;
  Reset();
  if (!code.empty()) {
    try {
      if (!_loader) throw std::runtime_error("there is nobody who loads");
      const JsonRef description = co_await _loader->LoadItemJson(code, true);
      if (update != _updates) co_return;
      if (!description) throw std::runtime_error("its description is no JSON object");
      Show(*description);
      co_return _nextTry.Reset();
    } catch (const std::exception& e) {
      Log::Error(code, " : ", e.what());
    }
  }
  if (update != _updates) co_return;
  if (!code.empty()) _nextTry.Schedule(*this, [this] { Start(*this, Update(_code, false)); });
  Complete();
}

void SceneryBehaviour::Load(Picture& picture, std::string id, ReplaceFurnitureImageMetadata place, bool isAgain) {
  picture.NextTry.Cancel();
  picture.Load = Start(*this, ShowPicture(picture, std::move(id), place, isAgain));
}

void SceneryBehaviour::Clear(Picture& picture) {
  picture.Load.Cancel();
  picture.NextTry.Cancel();
  if (picture.Renderer) picture.Renderer->Host().Destroy();
}

Task<> SceneryBehaviour::ShowPicture(Picture& picture, std::string id, ReplaceFurnitureImageMetadata place,
                                     bool isAgain) {
  const SpriteRef sprite = co_await LoadSprite(picture.What, id);
  if (sprite) {
    co_await FrameBudget::WaitForUpload(sprite->Source);
    if (picture.Renderer) picture.Renderer->Host().Destroy();
    Node& node = Node::Create(picture.Name, &Host());
    node.SetPosition(Vec3(float(place.X), float(place.Y) + picture.Top) * AreaConstant::PixelRatio);
    picture.Renderer = node.Add<SpriteRenderer>();
    picture.Renderer->Image = sprite;
    picture.Renderer->SortingLayer = picture.SortingLayer;
    picture.Renderer->Order = picture.Order;
    picture.NextTry.Reset();
  } else {
    picture.NextTry.Schedule(*this, [this, &picture, id, place] { Load(picture, id, place, true); });
  }
  if (!isAgain) picture.OnSetupComplete();
}

/// Loads a picture from its bundle, or as a PNG file if there is no bundle. Logs an error for each failure and returns
/// null if both fail.
Task<SpriteRef> SceneryBehaviour::LoadSprite(std::string_view what, std::string id) {
  for (const bool isPng : {false, true}) {
    if (!_loader || (!isPng && LocalDebugPreferences::PngFurnitureMode.Get())) continue;
    Task<SpriteRef> load = isPng ? LoadPng(id) : _loader->LoadBundleFurniture(id, _useUpdateAddByte);
    const auto sprite = co_await Try(std::move(load));
    if (sprite && *sprite.Value) co_return *sprite.Value;
    Log::Error(what, isPng ? "Pngが見つかりません:" : "Atlasが見つかりません:", id);
  }
  co_return nullptr;
}

Task<SpriteRef> SceneryBehaviour::LoadPng(std::string id) {
  const TextureRef texture = co_await _loader->LoadFurnitureImage(std::move(id), _useUpdateAddByte);
  co_return Sprite::FromTexture(texture, {0.5f, 0.5f}, Constant::PixelsPerUnitBundleFurniture);
}

}  // namespace Halvo
