#include "engine/async/Background.h"
#include "engine/base/Log.h"
#include "engine/data/Described.h"
#include "engine/data/Resources.h"
#include "engine/render/Sprite.h"
#include "engine/render/Window.h"
#include "engine/render/text/WorldText.h"
#include "engine/scene/World.h"

namespace Engine {
namespace {

/// Those drawn from their sheet at 1x.
struct CoarseAtlas {
  std::weak_ptr<Atlas> Which;
  std::string Path;
  float View;
};
std::vector<CoarseAtlas> coarse;

bool IsCoarse(float view) { return view > 0 && Screen::Size().y / view > 1.05f; }

}  // namespace

/// The list that the build makes.
struct AtlasList {
  struct Entry {
    Box Once, Twice;
    Vec2 Size, Pivot{0.5f, 0.5f};
    Margins Border;
    bool Repeat = false;
    void Describe(auto& field) {
      field("1x", Once);
      field("2x", Twice);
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

  /// The sheet is empty if the atlas comes late.
  std::shared_ptr<Atlas> Make(std::string name, bool twice, Picture sheet) const {
    const auto atlas = std::make_shared<Atlas>();
    atlas->Name = std::move(name);
    const Vec2 room{float(sheet.Width), float(sheet.Height)};
    // A sheet that is too large to share a page would be drawn apart from all others. Its sprites are not.
    const bool together = room.x <= Texture::LARGEST_SHARED && room.y <= Texture::LARGEST_SHARED;
    const TextureRef whole = Late || !together ? nullptr : Texture::From(std::move(sheet));
    if (whole) whole->Name = atlas->Name;
    for (auto& [key, entry] : Sprites) {
      Box box = twice ? entry.Twice : entry.Once;
      const bool inside = box.x >= 0 && box.y >= 0 && box.x + box.w <= room.x && box.y + box.h <= room.y;
      if (!(box.w > 0 && box.h > 0 && entry.Size.x > 0 && entry.Size.y > 0 && (inside || Late))) {
        Log::Warning("the sprite " + key + " of the atlas " + atlas->Name + " has no good place");
        continue;
      }
      const float perUnit = box.w / entry.Size.x;
      TextureRef texture = whole;
      if (!together) {
        texture = Texture::From(sheet.Block(int(box.x), int(box.y), int(box.w), int(box.h)));
        texture->Name = atlas->Name + '/' + key;
        box = {0, 0, box.w, box.h};
      }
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
    if (Late) AskLater(atlas);
    return atlas;
  }

  static void AskLater(const std::shared_ptr<Atlas>& atlas) {
    const auto asked = std::make_shared<bool>(false);
    const auto ask = [atlas = std::weak_ptr(atlas), asked] {
      const auto self = atlas.lock();
      if (!self || std::exchange(*asked, true)) return;
      Atlas::Wanted()(self->Name, [atlas](std::shared_ptr<Atlas> given) {
        const auto self = atlas.lock();
        if (self && given) self->TakeOver(*given);
      });
    };
    for (auto& sprite : atlas->_sprites) sprite->Missing = ask;
  }
};

SpriteRef Atlas::Get(std::string_view name) const {
  const auto place = std::ranges::find(
      _sprites, name, [](auto& sprite) -> auto& { return sprite->Name; });
  return place == _sprites.end() ? nullptr : *place;
}

const Event<std::string, Atlas::Give>& Atlas::Wanted() {
  static const Event<std::string, Give> wanted;
  return wanted;
}

void Atlas::TakeOver(const Atlas& other) {
  for (auto& sprite : _sprites) {
    if (const SpriteRef given = other.Get(sprite->Name)) *sprite = *given;
  }
}

/// On any thread, but for what it returns.
std::function<std::shared_ptr<Atlas>()> Atlas::Load(RawAsset raw) {
  AtlasList list;
  const bool bundled = raw.Facts != nullptr;
  if (bundled) ReadJson(*raw.Facts, list);
  else list = FromJson<AtlasList>(std::move(raw.Content));
  const bool twice = !bundled && IsCoarse(list.View), refines = !bundled && !twice && !list.Late;
  Picture sheet;
  if (bundled || !list.Late) {
    const auto file = bundled ? std::move(raw.Content) : Resources::Read(raw.Name + (twice ? "@2x.png" : "@1x.png"));
    auto read = file ? Picture::FromPng(*file) : std::nullopt;
    if (!read) throw std::runtime_error("its sheet is missing or damaged");
    sheet = std::move(*read);
  }
  return [list = std::move(list), twice, refines, sheet = std::move(sheet), path = std::move(raw.Name)]() mutable {
    auto atlas = list.Make(path.substr(path.rfind('/') + 1), twice, std::move(sheet));
    if (refines) coarse.push_back({atlas, std::move(path), list.View});
    return atlas;
  };
}

void Atlas::Refine() {
  std::erase_if(coarse, [](auto& one) {
    if (one.Which.expired()) return true;
    if (!IsCoarse(one.View)) return false;
    const auto load = [path = one.Path] { return Load({path, Resources::Read(path + ".json").value_or(""), nullptr}); };
    const auto finish = [which = one.Which](const auto& make) {
      if (const auto atlas = which.lock()) atlas->TakeOver(*make());
    };
    const auto fail = [path = one.Path](std::exception_ptr error) { Log::Unhandled(error, path); };
    Background(load).Then(World::Root(), finish, fail);
    return true;
  });
}

}  // namespace Engine
