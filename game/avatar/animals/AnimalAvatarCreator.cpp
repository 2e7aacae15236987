#include "game/avatar/animals/AnimalAvatarCreator.h"

#include "engine/async/Background.h"
#include "engine/scene/World.h"
#include "game/avatar/compose/AvatarConfiguration.h"
#include "game/avatar/compose/AvatarCreator.h"
#include "game/content/FBSFactory.h"
#include "game/core/services/AppLogger.h"
#include "game/core/services/JsonUtility.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/TextureUtility.h"

namespace Halvo {

using Animal = IAvatarLoader::Animal;

static AnimalAvatarView& Living(const WeakRef<AnimalAvatarView>& view) {
  if (!view) throw CancelledError();
  return *view;
}

// ---- Sheets

AnimalSheet AnimalSheet::Read(Bytes file) {
  const auto table = ReadFlat<FbsData::AnimalAvatarMetaTextureFBS>(std::move(file));
  if (!table) throw std::runtime_error("no sheet of an animal");
  AnimalSheet sheet;
  sheet.Metadata.ImportFBS(table->AnimalAvatarTextureMetadata());
  const auto& png = FlatList(table->Texture());
  auto picture = Picture::FromPng({reinterpret_cast<const char*>(png.data()), png.size()});
  if (!picture) throw std::runtime_error("the sheet " + sheet.Metadata.Name + " has no picture");
  sheet.Pixels = std::make_shared<const Picture>(std::move(*picture));
  return sheet;
}

AnimalSheet AnimalSheet::FromPicture(const std::string& code, std::shared_ptr<const Picture> picture) {
  const auto text = TextureUtility::ReadTextureMetaData(*picture);
  const JsonRef json = text ? Json::Parse(*text) : nullptr;
  AnimalSheet sheet;
  sheet.Metadata.Parse(code, json && json->GetKind() == Json::Kind::Map ? *json : Json());
  sheet.Pixels = std::move(picture);
  return sheet;
}

Task<std::vector<AnimalSheet>> AnimalAvatarCreator::LoadSheets(AvatarComposer::Quality quality) const {
  // Loads all sheets in parallel. The body comes first.
  const auto body = [](std::string code, bool isLow) -> Task<AnimalSheet> {
    if (isLow) {
      const auto picture = co_await AvatarCreator::Loader().LoadAnimalSheet(code);
      const auto read = Background([code, picture] { return AnimalSheet::FromPicture(code, picture); });
      co_return co_await read;
    }
    const Bytes file = co_await AvatarCreator::Loader().LoadAnimal(Animal::Sheet, code);
    const auto read = Background([file] { return AnimalSheet::Read(file); });
    co_return co_await read;
  };
  const auto item = [](std::string code, bool isLow) -> Task<AnimalSheet> {
    const auto picture = co_await AvatarCreator::Loader().LoadAvatarItemContent("farmcloth", code, isLow);
    const auto read = Background([code, picture] {
      auto sheet = AnimalSheet::FromPicture(code, picture);
      if (auto& parts = sheet.Metadata.TextureCoords) {
        for (auto& part : *parts) part.Rename(AvatarConfiguration::RenameItemPart(part.Name));
      }
      return sheet;
    });
    co_return co_await read;
  };
  std::vector<Task<AnimalSheet>> loads;
  loads.push_back(body(_data->AnimalCode, quality.isLow));
  for (const std::string& code : _data->Item) loads.push_back(item(code, quality.isLow));
  co_return co_await All(std::move(loads));
}

// ---- Composing

AvatarComposer::Layers AnimalAvatarCreator::AssortTexture(const std::vector<AnimalSheet>& sheets,
                                                          const Colours& colours) {
  using TexLayer = AvatarConfiguration::TexLayer;
  AvatarComposer::Layers layers;
  for (const AnimalSheet& sheet : sheets) {
    if (!sheet.Metadata.TextureCoords) throw std::runtime_error("the sheet " + sheet.Metadata.Name + " names no parts");
    for (const TextureCoordinate& coord : *sheet.Metadata.TextureCoords) {
      const auto name = AvatarComposer::Parse(coord.Name);
      if (!AvatarComposer::ContainsPart(*sheet.Pixels, coord, sheet.Metadata.Name)) continue;
      if (!layers.Has(name.Layer)) layers[name.Layer].First = coord;
      LayerTexture& layer = layers[name.Layer];
      TextureInformation part{.Name = sheet.Metadata.Name, .Sheet = sheet.Pixels, .Coord = coord};
      // Parts in front of or behind a layer are not coloured.
      if (name.Kind != TexLayer::None && name.Kind != TexLayer::Sit) {
        const bool isBack = name.Kind == TexLayer::Back || name.Kind == TexLayer::BackSit;
        isBack ? layer.AddBackLayerList(std::move(part)) : layer.AddFrontLayerList(std::move(part));
        continue;
      }
      if (const SimpleColor* const colour = colours.Find(coord.Skin)) {
        if (colour->A == 0) continue;
        part.Paint = *colour;
      }
      if (coord.Label.empty() || coord.Label == "normal")
        layer.AddBaseLayerList(part);  // the first frame is shown while there is no animation
      if (!coord.Label.empty()) layer.AddTimelineLayerList(coord.Label, coord.FrameNum, std::move(part));
    }
  }
  return layers;
}

std::vector<AvatarComposer::LayerImage> AnimalAvatarCreator::MargeTexture(const AvatarComposer::Layers& layers,
                                                                          char side, AvatarComposer::Quality quality) {
  std::vector<AvatarComposer::LayerImage> looks;
  for (const auto& [name, layer] : layers) {
    if (!name.starts_with(side) && name != "f_shadow") continue;
    for (const bool isSit : {false, true}) {
      if (isSit && !layer.HasSitFlag) continue;
      looks.push_back(AvatarComposer::MargeTextureC(name, layer, isSit, "front", false, false, quality));
    }
    AvatarComposer::MargeTextureFrame(looks, name, layer, quality);
  }
  return looks;
}

// ---- Actions and colours

Task<> AnimalAvatarCreator::LoadActionConfigJson() {
  const Bytes text = co_await AvatarCreator::Loader().LoadAnimal(Animal::Kinds, "farmanimal_config");
  const JsonRef json = Json::Parse(text);
  if (!json) throw std::runtime_error("the list of animals is no JSON");
  FarmAnimalConfigListData list;
  FillRecord(*json, list);
  AvatarConfiguration::FarmAnimalConfigurationList = std::move(list.List);
}

static Task<> LoadActions(std::vector<std::string> codes) {
  std::vector<Task<Bytes>> loads;
  for (const std::string& code : codes) loads.push_back(AvatarCreator::Loader().LoadAnimal(Animal::Action, code));
  const auto files = co_await All(std::move(loads));
  for (size_t i = 0; i < codes.size(); ++i) {
    const auto data = FBSFactory::ReadTimelineActionData(files[i]);
    if (!data) throw std::runtime_error("the action " + codes[i] + " can't be used");
    data->ActionCode = codes[i];
    TimelineActionPlayer::Instance().AddAction(codes[i], std::make_shared<TimelineActionInformation>(codes[i], data));
  }
}

/// Loads the actions that are needed immediately. The others follow later.
Task<> AnimalAvatarCreator::LoadActionJson() {
  const std::string& kind = _data->AnimalCode;
  const bool isChild = kind.ends_with(CHILD_SUFFIX);
  const std::string base = isChild ? kind.substr(0, kind.size() - CHILD_SUFFIX.size()) : kind;
  std::vector<std::string> actions{"stand", "run"};
  const auto& known = AvatarConfiguration::FarmAnimalConfigurationList;
  if (const auto* const config = known ? known->Find(kind) : nullptr; config && *config) actions = (*config)->Actions;

  std::vector<std::string> first, later;
  for (const std::string& action : actions) {
    const std::string code = base + "_" + action + (isChild ? std::string(CHILD_SUFFIX) : "");
    if (TimelineActionPlayer::Instance().GetActionInformation(code))
      continue;  // another animal of the same kind has loaded this action
    (action == "stand" || action == "run" ? first : later).push_back(code);
  }
  co_await LoadActions(std::move(first));
  if (later.empty()) co_return;
  Start(World::GlobalOwner(), [later]() -> Task<> {
    const auto loaded = co_await Try(LoadActions(later));
    if (loaded.Error) AppLogger::Instance().Exception(loaded.Error);
  });
}

Task<AnimalAvatarCreator::Colours> AnimalAvatarCreator::LoadFarmAnimalColor() const {
  Colours colours;
  if (!_data->Color || _data->Color->Code.empty() || _data->Color->Code == "default") {
    // Horses have a blaze only if their colour defines one.
    if (_data->AnimalCode.starts_with("farmanimal_horse")) colours["head4"] = {};
    co_return colours;
  }
  const std::string code = _data->Color->Code;
  std::shared_ptr<FarmAnimalColorData> set;
  const auto file = co_await Try(AvatarCreator::Loader().LoadAnimal(Animal::Colour, code));
  if (file) {
    set = FBSFactory::ReadFarmAnimalColorData(*file.Value);
  } else {
    const Bytes text = co_await AvatarCreator::Loader().LoadAnimal(Animal::ColourText, code);
    if (const JsonRef json = Json::Parse(text)) {
      set = std::make_shared<FarmAnimalColorData>();
      FillRecord(*json, *set);
    }
  }
  if (!set) throw std::runtime_error("the colours " + code + " can't be used");
  for (const auto& [tag, colour] : set->Color) {
    if (colour) colours[tag] = ColorUtility::UintToSimpleColor(colour->Color, float(colour->Alpha));
  }
  co_return colours;
}

Task<AnimalAvatarView*> AnimalAvatarCreator::Create(Node& avatarObject, std::shared_ptr<FarmAnimalData> data) {
  const AvatarComposer::Quality quality{LocalPreferences::LowAvatarQuality.Get()};
  const WeakRef<AnimalAvatarView> view = avatarObject.Get<AnimalAvatarView>();
  view->Create(false);
  view->Hide();
  _data = std::move(data);
  if (!AvatarConfiguration::FarmAnimalConfigurationList) co_await LoadActionConfigJson();
  co_await LoadActionJson();
  const auto colours = co_await LoadFarmAnimalColor();
  const auto sheets = co_await LoadSheets(quality);

  AnimalAvatarFlag flags;
  for (const AnimalSheet& sheet : sheets) flags.Merge(sheet.Metadata.Flag);
  const auto draw = [&](char side) {
    return Background([=] {
      return AvatarComposer::Pack(
          AvatarComposer::DrawAtlas(MargeTexture(AssortTexture(sheets, colours), side, quality)));
    });
  };
  const auto front = draw('f'), back = draw('b');
  const SpriteList frontSprites = (co_await front)();
  const SpriteList backSprites = (co_await back)();

  Living(view).Initialize(SerialKey, _data, frontSprites, backSprites, flags);
  const auto stood = view->StandUp();
  co_await stood;
  Living(view).Show();
  co_return &Living(view);
}

}  // namespace Halvo
