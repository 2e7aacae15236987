#include "game/avatar/compose/AvatarCreator.h"

#include "engine/async/Background.h"
#include "engine/data/Flat.h"
#include "engine/scene/World.h"
#include "game/avatar/compose/AvatarConfiguration.h"
#include "game/avatar/compose/ContentAvatarLoader.h"
#include "game/avatar/compose/OwnAvatarCache.h"
#include "game/content/ContentLoader.h"
#include "game/content/Download.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/Logger.h"

namespace Halvo {

static ILogger& Logs() { return Logger::GetLogger(LoggerType::AvatarAvatarCreator); }

static std::string ErrorText(const std::exception_ptr& error) {
  try {
    std::rethrow_exception(error);
  } catch (const std::exception& reason) {
    return reason.what();
  } catch (...) {
    return "unknown";
  }
}

/// Tries again once, for example after a network error or after a damaged cached file was deleted.
template <class F> static std::invoke_result_t<F&> TryTwice(F load) {
  auto first = co_await Try(load());
  if (first) co_return std::move(*first.Value);
  co_return co_await load();
}

static Task<> SaveToCache(OwnAvatarCache avatar, std::string image, bool isLow) {
  const auto saved = co_await Try(OwnAvatarCache::Save(std::move(avatar), std::move(image), isLow));
  if (!saved) Logs().Error("The own avatar can't be kept: ", ErrorText(saved.Error));
}

IAvatarLoader& AvatarCreator::Loader() {
  static ContentAvatarLoader content;
  return _loader ? *_loader : content;
}

AvatarView& AvatarCreator::View() const {
  if (!_view) throw CancelledError();
  return *_view;
}

AvatarView& AvatarCreator::CreateView(Node& avatarObject, std::shared_ptr<AvatarData> data, Node* parent,
                                      bool showIndicator) {
  _quality.isLow = LocalPreferences::LowAvatarQuality.Get();
  _data = std::move(data);
  _view = avatarObject.Get<AvatarView>();
  if (parent) _view->AddTo(*parent, false);
  _view->Create(showIndicator);
  _view->SetBalloonName(_data->Name);
  return *_view;
}

Task<AvatarView*> AvatarCreator::SetAvatarTextures(bool isUpdate, bool, bool isImmediateShowAvatar) {
  const auto items = _data->Body ? _data->Body->Item : std::vector<std::string>();
  co_await CreateAvatarTexture(isUpdate, isImmediateShowAvatar || items.empty());
  for (const bool isLast : {false, true}) {
    const auto worn = co_await Try(View().LoadEffectSkel(items));
    if (worn) break;
    if (isLast) Logs().Error("What sparkles around ", _data->Code, " is missing: ", ErrorText(worn.Error));
  }
  co_return &View();
}

Task<AvatarCreator::CreateAvatarStatus> AvatarCreator::CreateAvatarTexture(bool isUpdate, bool isImmediateShowAvatar) {
  if (!_data->Body) _data->Body = std::make_shared<BodyData>();
  const std::shared_ptr<const BodyData> body = _data->Body;           // `_data->Body` may be replaced meanwhile
  if (body->Part && body->Part->Beard == 15) body->Part->Beard = 16;  // both numbers stand for the same beard
  const ColorData color = body->Color ? *body->Color : ColorData();
  const std::string image = ToJson(*body);

  const bool isCached = _data->IsSelf && !_data->HasFishingTempRod;
  std::optional<OwnAvatarCache> cached;
  if (isCached && !isUpdate) cached = co_await OwnAvatarCache::Load(image, _quality.isLow);
  if (!cached) {
    cached.emplace();
    BaseSheets base = co_await LoadBaseAvatarPartsTexture();
    if (_data->IsSelf) OwnAvatarCache::DeleteOldPictures();
    const PartSheets items = co_await CreateItemPartsTexture(cached->Flags);
    // Incomplete avatars are not cached, so that missing parts are loaded next time.
    _hasAllParts = items.size() == body->Item.size() &&
                   std::ranges::none_of(base, [](const auto& sheet) { return !sheet.second; });
    if (!_hasAllParts) co_await AddDefaultBody(base);
    cached->Parts = CreateAvatarPartsTextureList(base, items, cached->Flags);
    // Saves the avatar in the background, so that it appears without delay.
    if (isCached && _hasAllParts) Start(World::GlobalOwner(), SaveToCache(*cached, image, _quality.isLow));
    else if (isCached) OwnAvatarCache::Clear();
  }
  PartSheets& parts = cached->Parts;
  const AvatarFlag& flags = cached->Flags;
  auto faceparts = co_await LoadFaceparts(parts);

  // Both sides are composed in parallel.
  const auto front = Draw(parts, flags, View().GetFrontConfigration(), color, std::move(faceparts), _quality);
  const auto back = Draw(parts, flags, View().GetBackConfigration(), color, {}, _quality);
  auto frontSprites = co_await Try(UploadSprites(front));
  auto backSprites = co_await Try(UploadSprites(back));
  for (const auto& error : {frontSprites.Error, backSprites.Error}) {
    if (!error) continue;
    Logs().Error("Failed Packing : ", ErrorText(error));
    co_return CreateAvatarStatus::Failure;
  }
  AvatarView& view = View();
  view.Initialize(_serialKey, _data, std::move(*frontSprites.Value), std::move(*backSprites.Value), flags);
  view.HasAllParts = _hasAllParts;
  if (!isImmediateShowAvatar) view.HideCurrentView();
  view.Stand(false, true);
  co_return CreateAvatarStatus::Success;
}

AvatarCreator::Pictures AvatarCreator::Draw(PartSheets parts, AvatarFlag flags, AvatarBaseView::Config rig,
                                            ColorData color, std::vector<AvatarComposer::LayerImage> more,
                                            Quality quality) {
  return Background([=, more = std::move(more)] {
    const auto layers = AvatarComposer::AssortTexture(parts, flags, rig->List(), color, quality);
    auto images = AvatarComposer::MargeTexture(layers, rig->Type(), quality);
    images.insert(images.end(), more.begin(), more.end());
    return AvatarComposer::PackAll(std::move(images));
  });
}

Task<SpriteList> AvatarCreator::UploadSprites(Pictures pictures) {
  const auto makers = co_await pictures;
  SpriteList sprites;
  for (const auto& make : makers) {
    const SpriteList some = make();
    sprites.insert(sprites.end(), some.begin(), some.end());
    co_await NextFrame();
  }
  co_return sprites;
}

// ---- Body

Task<PartSheetRef> AvatarCreator::LoadPartsTexture(std::string category, std::string code, int adjustX,
                                                   int adjustY) const {
  const float scale = float(_quality.Scale());
  const auto load = [=, isLow = _quality.isLow] { return Loader().LoadAvatarPartsBin(category, code, isLow); };
  auto file = co_await Try(TryTwice(load));
  if (!file) co_return nullptr;  // the loader has already logged the error
  const auto read = Background([file = std::move(*file.Value)]() mutable { return PartSheet::Read(std::move(file)); });
  auto sheet = co_await Try(read);
  if (!sheet) {
    Logs().Error("Failed Load AvatarMetaTextureFBS : ", ErrorText(sheet.Error));
    co_return nullptr;
  }
  (*sheet.Value)->Adjust(float(adjustX) * scale, float(adjustY) * scale);
  co_return *sheet.Value;
}

Task<> AvatarCreator::AddDefaultBody(BaseSheets& base) const {
  const std::pair<std::string_view, const char*> sheets[]{{"body", _quality.isLow ? "f_body_2" : "f_body"},
                                                          {"body_back", _quality.isLow ? "b_body" : "body_back_3"},
                                                          {"face", "f_face_0"},
                                                          {"face_back", "b_face_0"},
                                                          {"eye", "f_eye_37"},
                                                          {"mouth", "f_mouth_20"}};
  for (const auto& [key, code] : sheets) {
    const auto sheet = base.find(key);
    if (sheet == base.end() || sheet->second) continue;
    auto file = co_await Try(ContentLoader::LoadDefaultAvatarPartsBin("", code, _quality.isLow));
    if (file) sheet->second = PartSheet::Read(std::move(*file.Value));
  }
}

Task<AvatarCreator::BaseSheets> AvatarCreator::LoadBaseAvatarPartsTexture() {
  const BodyData& body = *_data->Body;
  const PartData part = body.Part ? *body.Part : PartData();
  const PositionData at = body.Position ? *body.Position : PositionData();
  const bool isLow = _quality.isLow, hasCheek = body.Color && body.Color->Cheek >= 0;
  const bool hasWig = std::ranges::any_of(body.Item, [](const auto& item) { return item.starts_with("cloth_wig_"); });
  const auto isWorn = [](const std::optional<std::string>& code) { return code && !code->empty(); };
  const bool hasEye = body.Faceparts && isWorn(body.Faceparts->Eye),
             hasMouth = body.Faceparts && isWorn(body.Faceparts->Mouth);

  struct Sheet {
    std::string_view key;
    std::string category, code;
    int x = 0, y = 0;
    bool isNeeded = true;
  };
  const auto numbered = [](std::string_view key, const std::string& category, int number, int x, int y, bool isNeeded) {
    return Sheet{key, category, category + "_" + std::to_string(number), x, y, isNeeded};
  };
  const bool hasFrontHair = part.HairFront >= 1 && !hasWig, hasBackHair = part.HairBack >= 1 && !hasWig;
  const Sheet sheets[]{
      {"body", "body", isLow ? "f_body_2" : "f_body"},
      {"body_back", "body", isLow ? "b_body" : "body_back_3"},
      numbered("face", "f_face", part.Face, 0, 0, true),
      {"face_back", "b_face", "b_face_0"},
      numbered("hairFront", "f_frontHair", part.HairFront, 0, 0, hasFrontHair),
      numbered("hairFront_back", "f_backHair", part.HairBack, 0, 0, hasBackHair),
      numbered("hairBack_front", "b_frontHair", part.HairFront, 0, 0, hasFrontHair),
      numbered("hairBack_back", "b_backHair", part.HairBack, 0, 0, hasBackHair),
      numbered("nose", "f_nose", part.Nose, at.NoseX, at.NoseY, part.Nose != 45),
      numbered("eyebrow", "f_eyebrow", part.Eyebrow, at.EyebrowX, at.EyebrowY, part.Eyebrow >= 0),
      {"cheek", "f_cheek", "f_cheek", at.CheekX, at.CheekY, hasCheek},
      numbered("beard", "f_beard", part.Beard, at.BeardX, at.BeardY, part.Beard >= 0),
      numbered("beardBack_front", "b_beard", part.Beard, at.BeardX, at.BeardY, part.Beard >= 0),
      numbered("eye", "f_eye", part.Eye, at.EyeX, at.EyeY, !hasEye),
      numbered("mouth", "f_mouth", part.Mouth, at.MouthX, at.MouthY, !hasMouth),
      {"shadow", "f_shadow", isLow ? "f_shadow_2" : "f_shadow"},
      {"mole1", "f_mole", "f_mole1", at.Mole1X, at.Mole1Y, part.Mole1 >= 0},
      {"mole2", "f_mole", "f_mole2", at.Mole2X, at.Mole2Y, part.Mole2 >= 0},
      numbered("option", "f_option", part.Option, 0, 0, part.Option >= 0),
      {"defaultItemBottoms", "default_cloth", "cloth_other_pants-_-1908_standard"},
  };

  // Loads all sheets in parallel.
  std::vector<std::string_view> keys;
  std::vector<Task<PartSheetRef>> loads;
  for (const Sheet& sheet : sheets) {
    if (!sheet.isNeeded) continue;
    keys.push_back(sheet.key);
    loads.push_back(LoadPartsTexture(sheet.category, sheet.code, sheet.x, sheet.y));
  }
  const int lost = FailedDownloadCount();
  const auto loaded = co_await All(std::move(loads));
  BaseSheets base;
  for (size_t i = 0; i < keys.size(); ++i) base[keys[i]] = loaded[i];
  // Some beards have no sheet for the back view. Unless a download has failed, a null sheet means that there is none.
  const auto hasNone = [](const auto& sheet) { return sheet.first == "beardBack_front" && !sheet.second; };
  if (lost == FailedDownloadCount()) std::erase_if(base, hasNone);

  // Both moles come from the same category, but need different layers.
  for (const std::string_view mole : {"mole1", "mole2"}) {
    const auto sheet = base.find(mole);
    if (sheet == base.end() || !sheet->second) continue;
    auto& parts = sheet->second->Metadata.TextureCoords;
    if (parts && !parts->empty()) parts->front().Rename("f_" + std::string(mole));
  }
  co_return base;
}

// ---- Clothes

Task<AvatarCreator::PartSheets> AvatarCreator::CreateItemPartsTexture(AvatarFlag& flags) {
  const auto load = [](std::string code, bool isLow) -> Task<PartSheetRef> {
    const auto load = [=] { return Loader().LoadAvatarItemContent("cloth", code, isLow); };
    auto picture = co_await Try(TryTwice(load));
    if (!picture || !*picture.Value) co_return nullptr;
    const auto read = Background([code, picture = *picture.Value] {
      auto sheet = PartSheet::FromPicture(code, picture);
      if (auto& parts = sheet->Metadata.TextureCoords) {
        for (auto& part : *parts) part.Rename(AvatarConfiguration::RenameItemPart(part.Name));
      }
      return sheet;
    });
    auto sheet = co_await Try(read);
    if (!sheet) Logs().Error("The sheet of ", code, " is damaged: ", ErrorText(sheet.Error));
    co_return sheet ? *sheet.Value : nullptr;
  };
  std::vector<Task<PartSheetRef>> loads;
  for (const std::string& code : _data->Body->Item) loads.push_back(load(code, _quality.isLow));
  PartSheets items = co_await All(std::move(loads));
  std::erase(items, nullptr);
  for (const PartSheetRef& item : items) {
    AvatarFlag itemFlags = item->Metadata.Flag;  // a copy, since Merge() changes both
    flags.Merge(itemFlags);
  }
  co_return items;
}

Task<std::vector<AvatarComposer::LayerImage>> AvatarCreator::LoadFaceparts(PartSheets& sheets) {
  std::vector<AvatarComposer::LayerImage> images;
  const std::shared_ptr<const BodyData> body = _data->Body;
  if (!body->Faceparts) co_return images;
  const FacepartsData worn = *body->Faceparts;
  const PartData part = body->Part ? *body->Part : PartData();
  const PositionData at = body->Position ? *body->Position : PositionData();
  struct Feature {
    std::string category;
    std::optional<std::string> code;
    int own, x, y;
  };
  const Feature features[]{{"eye", worn.Eye, part.Eye, at.EyeX, at.EyeY},
                           {"mouth", worn.Mouth, part.Mouth, at.MouthX, at.MouthY}};
  for (const auto& [category, code, own, x, y] : features) {
    if (!code || code->empty()) continue;
    const auto load = [&] { return Loader().LoadFacepartsBin(category, *code, _quality.isLow); };
    auto file = co_await Try(TryTwice(load));
    const auto read = Background([file = file ? std::move(*file.Value) : Bytes()]() mutable {
      std::vector<AvatarComposer::LayerImage> parts;
      const auto table = ReadFlat<FbsData::FacepartsItemFBSData>(std::move(file));
      if (!table) return parts;
      for (const auto* part : FlatList(table->Parts())) {
        const auto& png = FlatList(part->Texture());
        auto picture = Picture::FromPng({reinterpret_cast<const char*>(png.data()), png.size()});
        if (!picture || !part->Position()) continue;
        auto& image = parts.emplace_back();
        image.Data = SpriteData::Of(*part);
        image.Area = {0, 0, picture->Width, picture->Height};
        image.Whole = std::make_shared<const Picture>(std::move(*picture));
      }
      return parts;
    });
    auto parts = co_await read;
    images.insert(images.end(), parts.begin(), parts.end());
    if (!parts.empty()) continue;
    _hasAllParts = false;
    Logs().Error("Failed Load FacepartsItemFBSData : ", *code);
    // Falls back to the natural eyes or mouth.
    const std::string kind = "f_" + category;
    BaseSheets natural;
    natural[category] = co_await LoadPartsTexture(kind, kind + "_" + std::to_string(own), x, y);
    co_await AddDefaultBody(natural);
    if (natural[category]) sheets.push_back(natural[category]);
  }
  co_return images;
}

// ---- Order of the sheets

AvatarCreator::PartSheets AvatarCreator::CreateAvatarPartsTextureList(const BaseSheets& base, const PartSheets& items,
                                                                      const AvatarFlag& flags) const {
  struct Place {
    std::string_view key;
    bool isTaken;
  };
  const Place order[]{{"body", true},
                      {"face", true},
                      {"nose", true},
                      {"eyebrow", true},
                      {"cheek", true},
                      {"beard", true},
                      {"beardBack_front", true},
                      {"eye", true},
                      {"mouth", !flags.Kuwae},
                      {"mole1", true},
                      {"mole2", true},
                      {"option", true},
                      {"body_back", true},
                      {"face_back", true},
                      {"shadow", true},
                      {"defaultItemTops", !flags.RemoveTops},
                      {"defaultItemBottoms", !flags.RemoveBottoms},
                      {"hairFront", !flags.RemoveFrontHairs},
                      {"hairBack_front", !flags.RemoveFrontHairs},
                      {"hairFront_back", !flags.RemoveBackHairs},
                      {"hairBack_back", !flags.RemoveBackHairs}};
  PartSheets list;
  for (const auto& [key, isTaken] : order) {
    const auto sheet = base.find(key);
    // Null sheets would end the list in AssortTexture().
    if (isTaken && sheet != base.end() && sheet->second) list.push_back(sheet->second);
  }

  constexpr std::string_view WIG = "cloth_wig", FRONT = "frontHair", BACK = "backHair";
  const auto is = [](const PartSheetRef& item, std::string_view kind) { return item->Metadata.Name.starts_with(kind); };
  const auto hides = [&](bool AvatarFlag::*hair) {
    return std::ranges::any_of(items, [&](const auto& item) { return !is(item, WIG) && item->Metadata.Flag.*hair; });
  };
  const bool hidesFront = hides(&AvatarFlag::RemoveFrontHairs), hidesBack = hides(&AvatarFlag::RemoveBackHairs);
  for (const PartSheetRef& item : items) {
    if (is(item, WIG) && hidesFront) item->RemoveParts(FRONT);
    if (is(item, WIG) && hidesBack) item->RemoveParts(BACK);
    // The item that was put on last hides the hair of the items below it, except of hats.
    const AvatarFlag& last = items.back()->Metadata.Flag;
    if (item != items.back() && !is(item, "cloth_head") && !is(item, "cloth_other")) {
      if (last.RemoveFrontHairs) item->RemoveParts(FRONT);
      if (last.RemoveBackHairs) item->RemoveParts(BACK);
    }
    list.push_back(item);
  }
  return list;
}

void AvatarCreator::SetDefaultBody(AvatarData& data) {
  BodyData& body = *data.Body;
  const int32_t skin = body.Part ? body.Part->Skin : -1;
  body.Part = std::make_shared<PartData>();
  body.Part->Skin = skin;
  body.Part->Eye = 37;
  body.Part->Eyebrow = 27;
  body.Part->Face = 0;
  body.Part->HairBack = 30;
  body.Part->HairFront = 31;
  body.Part->Mouth = 20;
  body.Part->Nose = 21;
  body.Position = std::make_shared<PositionData>();
  if (!body.Color) return;
  *body.Color = {};
  body.Color->Beard = 2;
  body.Color->Eye = 12;
  body.Color->Eyebrow = body.Color->Hair = 17;
  body.Color->Skin = 0;
}

}  // namespace Halvo
