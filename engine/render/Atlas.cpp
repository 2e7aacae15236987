#include <atomic>

#include "engine/async/Background.h"
#include "engine/base/Log.h"
#include "engine/data/JsonSerialization.h"
#include "engine/data/Resources.h"
#include "engine/render/Sprite.h"
#include "engine/render/TextureSource.h"
#include "engine/render/Window.h"
#include "engine/render/text/WorldText.h"
#include "engine/scene/World.h"

namespace Engine {
namespace {

/// Atlas with pictures at 1x, for which those at 2x may be loaded later.
struct CoarseAtlas {
  std::weak_ptr<Atlas> Which;
  std::string Path;
  float View;
};
std::vector<CoarseAtlas> coarseAtlases;

std::atomic<bool> isLowMemory = false;

bool IsCoarse(float view) { return !isLowMemory && view > 0 && Screen::Size().y / view > 1.05f; }

}  // namespace

/// Description of an atlas, written by the build or contained in a bundle.
struct AtlasList {
  struct Entry {
    Box Place;  // position on the sheet, if there is one
    Vec2 Size, Pivot{0.5f, 0.5f};
    Margins Border;
    bool Repeat = false;
    void Describe(auto& field) {
      field("1x", Place);
      field("size", Size);
      field("pivot", Pivot);
      field("border", Border);
      field("repeat", Repeat);
    }
  };
  float View = 0;
  bool Late = false;
  OrderedMap<Entry> Sprites;
  void Describe(auto& field) {
    field("view", View);
    field("late", Late);
    field("sprites", Sprites);
  }

  /// Either one picture for each sprite, or a sheet with all of them. Empty for an atlas whose pictures come later.
  struct Pictures {
    std::vector<PicturePackageRef> Own;
    PicturePackageRef Sheet;
  };

  static bool LiesOn(const auto& sheet, const Box& box) {
    return box.x >= 0 && box.y >= 0 && box.x + box.w <= float(sheet.Width) && box.y + box.h <= float(sheet.Height);
  }
  Pictures On(PicturePackageRef sheet) const {
    Pictures pictures{{}, sheet};
    for (auto& [key, entry] : Sprites) pictures.Own.push_back(LiesOn(*sheet, entry.Place) ? sheet : nullptr);
    return pictures;
  }

  /// Prepares the sheet of an old bundle. A large one is divided into its sprites. Thread-safe.
  Pictures Pack(const Picture& sheet) const {
    const bool isLarge = std::max(sheet.Width, sheet.Height) > PicturePackage::MAX_ATLAS;
    if (!isLarge) return On(std::make_shared<const PicturePackage>(sheet));
    Pictures pictures;
    for (auto& [key, entry] : Sprites) {
      const Box& box = entry.Place;
      auto& own = pictures.Own.emplace_back();
      if (!LiesOn(sheet, box)) continue;
      own = std::make_shared<const PicturePackage>(sheet.Crop(int(box.x), int(box.y), int(box.w), int(box.h)));
    }
    return pictures;
  }

  /// Reads the pictures that the build has written, in the order of the list.
  Pictures Read(std::string_view file) const {
    Pictures pictures;
    for (size_t i = 0; i < Sprites.size(); ++i) {
      auto& own = pictures.Own.emplace_back(PicturePackage::Read(file));
      if (!own) throw std::runtime_error("its pictures are damaged");
    }
    return pictures;
  }

  /// Uploads all pictures soon. Only for bundles, which are mostly shown at once; many other sprites are never shown.
  static void QueueUploads(const Atlas& atlas) {
    for (auto& sprite : atlas._sprites) static_cast<CompressedTextureSource&>(*sprite->Source->Source()).QueueUpload();
  }

  std::shared_ptr<Atlas> Make(std::string name, const Pictures& pictures) const {
    const auto atlas = std::make_shared<Atlas>();
    atlas->Name = std::move(name);
    const TextureRef sheet = pictures.Sheet ? CompressedTextureSource::Make(pictures.Sheet) : nullptr;
    if (sheet) sheet->Name = atlas->Name;
    size_t number = 0;
    for (auto& [key, entry] : Sprites) {
      const PicturePackageRef own = Late ? nullptr : pictures.Own[number++];
      const Box box = own && !sheet ? Box{0, 0, float(own->Width), float(own->Height)} : entry.Place;
      if (!(box.w > 0 && box.h > 0 && entry.Size.x > 0 && entry.Size.y > 0 && (own || Late))) {
        Log::Warning("the sprite " + key + " of the atlas " + atlas->Name + " has an invalid area");
        continue;
      }
      TextureRef texture = sheet;
      if (own && !sheet) {
        texture = CompressedTextureSource::Make(own);
        texture->Name = atlas->Name + '/' + key;
      }
      const float perUnit = box.w / entry.Size.x;
      const Margins& b = entry.Border;
      atlas->_sprites.push_back(
          std::make_shared<Sprite>(Sprite{texture,
                                          box,
                                          entry.Pivot,
                                          perUnit,
                                          {b.Top * perUnit, b.Right * perUnit, b.Bottom * perUnit, b.Left * perUnit},
                                          entry.Repeat,
                                          key}));
    }
    if (Late) RequestWhenDrawn(atlas);
    return atlas;
  }

  static void RequestWhenDrawn(const std::shared_ptr<Atlas>& atlas) {
    const auto asked = std::make_shared<bool>(false);
    const auto ask = [atlas = std::weak_ptr(atlas), asked] {
      const auto self = atlas.lock();
      if (!self || std::exchange(*asked, true)) return;
      Atlas::Requested()(self->Name, [atlas](std::shared_ptr<Atlas> given) {
        const auto self = atlas.lock();
        if (self && given) self->TakeOver(*given);
      });
    };
    for (auto& sprite : atlas->_sprites) sprite->OnMissing = ask;
  }
};

SpriteRef Atlas::Get(std::string_view name) const {
  const auto place = std::ranges::find(_sprites, name, [](auto& sprite) -> auto& { return sprite->Name; });
  return place == _sprites.end() ? nullptr : *place;
}

const Event<std::string, Atlas::Supply>& Atlas::Requested() {
  static const Event<std::string, Supply> wanted;
  return wanted;
}

void Atlas::TakeOver(const Atlas& other) {
  for (auto& sprite : _sprites) {
    if (const SpriteRef given = other.Get(sprite->Name)) *sprite = *given;
  }
}

/// Runs on any thread; the returned function must be called on the main thread.
std::function<std::shared_ptr<Atlas>()> Atlas::Load(RawAsset raw) {
  AtlasList list;
  const bool bundled = raw.Metadata != nullptr;
  if (bundled) ReadJson(*raw.Metadata, list);
  else list = FromJson<AtlasList>(std::move(raw.Content));
  const bool twice = !bundled && IsCoarse(list.View), refines = !bundled && !twice && !list.Late;
  AtlasList::Pictures pictures;
  if (bundled && (*raw.Metadata)["file"].Text().ends_with(".pictures")) {
    pictures = list.Read(raw.Content);
  } else if (bundled) {
    std::string_view content = raw.Content;
    if (auto package = PicturePackage::Read(content)) {
      pictures = list.On(std::move(package));
    } else if (const auto sheet = Picture::FromPng(raw.Content)) {
      pictures = list.Pack(*sheet);
    } else {
      throw std::runtime_error("its sheet is damaged");
    }
  } else if (!list.Late) {
    pictures = list.Read(Resources::Read(raw.Name + (twice ? "@2x.pictures" : "@1x.pictures")).value_or(""));
  }
  return
      [list = std::move(list), bundled, refines, pictures = std::move(pictures), path = std::move(raw.Name)]() mutable {
        auto atlas = list.Make(path.substr(path.rfind('/') + 1), pictures);
        if (refines) coarseAtlases.push_back({atlas, std::move(path), list.View});
        if (bundled) AtlasList::QueueUploads(*atlas);
        return atlas;
      };
}

void Atlas::SetLowMemory(bool on) { isLowMemory = on; }

void Atlas::Refine() {
  std::erase_if(coarseAtlases, [](auto& one) {
    if (one.Which.expired()) return true;
    if (!IsCoarse(one.View)) return false;
    const auto load = [path = one.Path] { return Load({path, Resources::Read(path + ".json").value_or(""), nullptr}); };
    const auto finish = [which = one.Which](const auto& make) {
      if (const auto atlas = which.lock()) atlas->TakeOver(*make());
    };
    const auto fail = [path = one.Path](std::exception_ptr error) { Log::Unhandled(error, path); };
    Background(load).Then(World::GlobalOwner(), finish, fail);
    return true;
  });
}

}  // namespace Engine
