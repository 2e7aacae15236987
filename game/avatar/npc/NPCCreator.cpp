#include "game/avatar/npc/NPCCreator.h"

#include "game/avatar/compose/AvatarConfiguration.h"
#include "game/avatar/ui/UIAvatarView.h"
#include "game/core/names/Constant.h"
#include "game/core/services/AppLogger.h"
#include "game/core/services/LocalPreferences.h"

namespace Halvo {

Task<NPCView*> NPCCreator::Create(Node& avatarObject, std::string code, Items items) {
  _quality.isLow = LocalPreferences::LowAvatarQuality.Get();
  _data = std::make_shared<AvatarData>();
  _data->Code = code;
  _data->Body = std::make_shared<BodyData>();
  _data->Body->Item = items;
  const WeakRef<NPCView> view = avatarObject.Get<NPCView>();
  _view = view;
  view->Create(code);

  const auto pictures = co_await Loader().LoadNpc(code, _quality.isLow);
  AvatarFlag flags;
  const PartSheets worn = co_await CreateItemPartsTexture(flags);
  BaseSheets base;
  constexpr std::string_view PLACES[]{"body", "face"};
  for (size_t i = 0; i < std::size(PLACES); ++i) {
    if (i >= pictures.size() || !pictures[i]) throw std::runtime_error("half of " + code + " is missing");
    const PartSheetRef sheet = PartSheet::FromPicture(code, pictures[i]);
    for (auto& part : *sheet->Metadata.TextureCoords) {
      const bool isBehindAll = part.Name.find("bodyOutOut_back") != std::string::npos;  // only clothes have this part
      if (!isBehindAll) part.Rename(AvatarConfiguration::RenameItemPart(part.Name));
    }
    flags.Merge(sheet->Metadata.Flag);
    base[PLACES[i]] = sheet;
  }
  const std::string ground = _quality.isLow ? "f_shadow_2" : "f_shadow";
  const PartSheetRef shadow = co_await LoadPartsTexture("f_shadow", ground, 0, 0);
  base["shadow"] = shadow;

  const PartSheets parts = CreateAvatarPartsTextureList(base, worn, flags);
  const SpriteList sprites =
      co_await CreateAvatarSprite(parts, flags, NPCFrontLayerConfiguration::Shared(), ColorData(), {}, _quality);
  View().Initialize(SerialKey(), _data, sprites, {}, flags);
  View().Host().Name = code;
  if (!items.empty()) {
    const auto effect = co_await Try(View().LoadEffectSkel(items));
    if (effect.Error) AppLogger::Instance().Exception(effect.Error);  // the NPC is shown without its effect
  }
  if (!view) throw CancelledError();
  co_return view.Get();
}

Task<SkelNPCView*> NPCCreator::CreateSkel(Node& avatarObject, std::string code, std::string skin,
                                          bool useUpdateAddByte) {
  const WeakRef<SkelNPCView> view = avatarObject.Get<SkelNPCView>();
  avatarObject.Name = code;
  co_await view->Create(code, skin, useUpdateAddByte);
  if (!view) throw CancelledError();
  view->Initialize(SerialKey());
  view->IsPrepared(true);
  co_return view.Get();
}

Task<NPCView*> UINPCView::Create(Node& avatarObject, std::string code, std::string layerType, NPCCreator::Items items) {
  NPCCreator creator;
  const WeakRef<NPCView> view = co_await creator.Create(avatarObject, code, items);
  view->UpdateSortingGroup(UIAvatarView::LayerOf(layerType), ORDER);
  UIAvatarView::SetLayer(view->Host());
  co_return view.Get();
}

}  // namespace Halvo
