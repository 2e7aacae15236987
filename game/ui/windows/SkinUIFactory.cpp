#include "game/ui/windows/SkinUIFactory.h"

#include "engine/data/Resources.h"
#include "game/content/ContentLoader.h"
#include "game/core/services/Logger.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/effects/YREffectManager.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

static const std::string HUD = ProjectScene::GlobalUI().ToString();

static int HudOrder(int canvas) { return SceneCanvasManager::Instance().GetSortingOrder(HUD, canvas); }

/// Returns whether the id means the default skin, which has several names.
static bool IsDefault(std::string_view skinId) {
  return skinId.empty() || skinId == "default" || skinId == "skin_default";
}

void SkinUIFactory::Initialize(std::string skinId) {
  _skinId = std::move(skinId);
  _masta = nullptr;
  ++_changeCount;
  _gardeningMenuButton = {};
  _userThumbnail = {};
}

void SkinUIFactory::SetContentLoader(WeakRef<ContentLoader> contentLoader) {
  _contentLoader = std::move(contentLoader);
  YRSkel::SetContentLoader(*this);
}

Task<SkeletonRef> SkinUIFactory::LoadSkel(std::string category, std::string key, bool useUpdateAddByte) {
  co_return co_await _contentLoader->LoadSkel(category, key, useUpdateAddByte);
}

/// Returns a packaged skeleton if there is one, otherwise downloads it.
Task<SkeletonRef> SkinUIFactory::GetSkel(std::string code, std::string category) {
  if (SkeletonRef builtIn = Resources::Get<SkeletonData>("skeletons/" + code)) co_return builtIn;
  co_return co_await _contentLoader->LoadSkinSkel(category, code);
}

Task<SkinUIFactory::Masta> SkinUIFactory::GetMasta(std::string skinId) {
  if (!IsDefault(skinId) && _contentLoader) {
    const auto loaded = co_await Try(_contentLoader->LoadSkinUIMasta(skinId));
    if (loaded && *loaded.Value) co_return *loaded.Value;
    if (loaded.Error) Log::Exception(loaded.Error, this);
    else Log::Error("the skin ", skinId, " could not be loaded");
  }
  co_return Resources::Get<SkinUIMasta>("skins/default");
}

Task<SkinUIFactory::Masta> SkinUIFactory::ChangeAllSkin(std::string skinId) {
  if (_isComplete && _masta && (skinId == _skinId || (IsDefault(skinId) && IsDefault(_skinId)))) {
    ShowThumbnail();
    co_return nullptr;
  }
  if (!skinId.empty()) _skinId = skinId;
  const int change = ++_changeCount;
  _isComplete = false;
  const Masta masta = co_await GetMasta(_skinId);
  if (change != _changeCount) co_return nullptr;  // another skin has been chosen in the meantime
  _masta = masta;
  co_await CreateUserThumbnail(false);
  if (change != _changeCount) co_return nullptr;
  ShowThumbnail();
  CreateGardeningMenuButton();
  _isComplete = IsDefault(_skinId) || masta != Resources::Get<SkinUIMasta>("skins/default");
  co_return masta;
}

/// Cancels the last zoom, but no movement: the HUD may be sliding the thumbnail in.
void SkinUIFactory::ShowThumbnail() {
  if (!_userThumbnail) return;
  SelfUserThumbnail& thumbnail = *_userThumbnail;
  Node& node = thumbnail.Host();
  Motion::Cancel(node, Channel::Scale);
  node.SetScale({});
  Motion::Scale(node, {1, 1}, 0.3f).With(MotionParameter::Instance().UIShowZoomEase).OnStart([&thumbnail] {
    thumbnail.ShowAnime();
    Glitter(thumbnail.Host());
  });
}

void SkinUIFactory::Glitter(Node& node) {
  const float scale = ViewConfiguration::EffectCanvasScale * 1.2f;
  YREffectManager::Instance().Play(EffectType::CommonGlittersmall, SortingLayerDefine::FrontUI, HudOrder(5),
                                   node.Parent(), node.Position(), Vec2{scale, scale});
}

/// Inactive parent of both controls until a screen uses them.
Node& SkinUIFactory::UnusedControls() {
  if (!_unusedControls) {
    _unusedControls = Node::Create("shelf", &Host());
    _unusedControls->SetActive(false);
  }
  return *_unusedControls;
}

// ---- gardening menu button

YRRichButton& SkinUIFactory::CreateGardeningMenuButton() {
  if (!_gardeningMenuButton) {
    _gardeningMenuButton = UIComponentFactory::Instance().CreateRichButton(
        *UIStyleFactory::CreateButtonStyle(48, 48, 4, 1, 0, 0xFFFFFF, 1, 0xC4C4C4, 1, 0xFFFFFF, 1, 0xC4C4C4, 1,
                                           0xFFFFFF, 1, 0xC4C4C4, 1, {}, {}, "", false));
    _gardeningMenuButton->Host().SetParent(&UnusedControls());
  }
  YRRichButton& button = *_gardeningMenuButton;
  // Used until the player's skin has been loaded.
  const Masta masta = _masta ? _masta : Resources::Get<SkinUIMasta>("skins/default");
  const SpriteRef picture = masta && masta->ImageAtlas ? masta->ImageAtlas->Get("GardeningButton") : nullptr;
  button.EnableBaseColor.a = button.DisableBaseColor.a = picture ? 1 : 0;
  if (picture) button.BaseImage->SetImage(picture);
  button.SetEnableColor();
  button.Enable();
  _frontSkel = Start(*this, AttachSkel(true, masta ? masta->GardeningButtonFrontSkelKey : ""));
  _backSkel = Start(*this, AttachSkel(false, masta ? masta->GardeningButtonBackSkelKey : ""));
  return button;
}

/// If there is no skeleton or it can't be loaded, this side of the button stays empty.
Task<> SkinUIFactory::AttachSkel(bool front, std::string key) {
  YRSkinSkel* skel = nullptr;
  if (!key.empty()) {
    const auto created = co_await Try(UIComponentFactory::Instance().CreateSkinSkel(key, 1, 0, 0, false));
    if (created) skel = *created.Value;
  }
  if (!_gardeningMenuButton) co_return;
  if (skel) {
    skel->SetSortingOrder(ProjectScene::AreaUI(), 0);
    skel->ClearTrack(0);
    skel->SetAnimation("show", false);
  }
  front ? _gardeningMenuButton->SetFrontSkel(skel) : _gardeningMenuButton->SetBackSkel(skel);
}

// ---- portrait

Task<SelfUserThumbnail*> SkinUIFactory::CreateUserThumbnail(bool isNotLoadSkel) {
  if (!_userThumbnail) {
    _userThumbnail = UIComponentFactory::Make<SelfUserThumbnail>("ui/SelfUserThumbnail").Initialize(100);
    _userThumbnail->Host().SetParent(&UnusedControls());
  }
  const WeakRef<SelfUserThumbnail> thumbnail = _userThumbnail;
  if (isNotLoadSkel) co_return thumbnail.Get();
  const Masta masta = _masta;
  const std::string key = masta ? masta->UserThumbnailSkelKey : "";
  if (key.empty()) {
    thumbnail->SetBackSkel(nullptr);
    co_return thumbnail.Get();
  }
  YRLayeredSkel::LayerDic layers{{"back", HudOrder(1)}, {"front", HudOrder(3)}};
  YRSkinLayeredSkel* const skel =
      co_await UIComponentFactory::Instance().CreateSkinLayeredSkel(key, 1, std::move(layers), 0, 0, false);
  if (!thumbnail || masta != _masta) {  // the skin has changed in the meantime
    skel->Host().Destroy();
    co_return thumbnail.Get();
  }
  skel->ClearTrack(0);
  skel->SetAnimation("ready", false);
  thumbnail->SetBackSkel(skel);
  co_return thumbnail.Get();
}

}  // namespace Halvo
