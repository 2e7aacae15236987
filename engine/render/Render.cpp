#include "engine/render/Render.h"

#include "engine/base/Files.h"
#include "engine/data/JsonSerialization.h"
#include "engine/data/Resources.h"
#include "engine/render/Camera.h"
#include "engine/render/TextureSource.h"
#include "engine/render/text/WorldText.h"
#include "engine/scene/ScenePreload.h"

namespace Engine {
namespace {

std::function<std::shared_ptr<Texture>()> LoadTexture(RawAsset raw) {
  auto package = PicturePackage::From(raw.Content);
  if (!package) throw std::runtime_error("it is damaged");
  return [package = std::move(package), name = std::move(raw.Name)] {
    const TextureRef texture = CompressedTextureSource::Make(package);
    texture->Name = name;
    static_cast<CompressedTextureSource&>(*texture->Source()).QueueUpload();
    return texture;
  };
}

/// Description of a single sprite in a bundle's manifest.
struct SpriteFacts {
  Vec2 Pivot{0.5f, 0.5f};
  float PerUnit = 100;
  Margins Border;
  void Describe(auto& field) {
    field("pivot", Pivot);
    field("perUnit", PerUnit);
    field("border", Border);
  }
};

std::function<std::shared_ptr<Sprite>()> LoadSprite(RawAsset raw) {
  SpriteFacts facts;
  if (raw.Metadata) ReadJson(*raw.Metadata, facts);
  return [facts, name = raw.Name, load = LoadTexture(std::move(raw))] {
    const auto sprite =
        std::make_shared<Sprite>(*Sprite::FromTexture(load(), facts.Pivot, std::max(facts.PerUnit, 1e-3f)));
    sprite->Border = facts.Border;
    sprite->Name = name;
    return sprite;
  };
}

/// Finds a sprite by its path: "ui/coin" is the sprite "coin" of the atlas "atlas/ui". The atlas exists as long as one
/// of its sprites does. If it is damaged, returns a sprite that draws nothing.
std::shared_ptr<Sprite> FindSprite(const std::string& path) {
  const size_t slash = path.rfind('/');
  if (slash == path.npos) return nullptr;
  const std::string name = "atlas/" + path.substr(0, slash);
  const auto atlas = Resources::Get<Atlas>(name);
  if (!atlas && Resources::Damaged<Atlas>(name)) return std::make_shared<Sprite>(Sprite{.Pixels = {0, 0, 1, 1}});
  const SpriteRef sprite = atlas ? atlas->Get(std::string_view(path).substr(slash + 1)) : nullptr;
  return sprite ? std::shared_ptr<Sprite>(atlas, const_cast<Sprite*>(sprite.get())) : nullptr;
}

Task<ScenePreload::Asset> FetchAtlas(std::string name) { co_return co_await Resources::Fetch<Atlas>(std::move(name)); }

/// Starts loading the atlases of all these sprites.
void FindAtlases(const std::set<std::string>& paths, std::vector<Task<ScenePreload::Asset>>& loads) {
  std::set<std::string> folders;
  for (auto& path : paths) folders.insert(path.substr(0, path.rfind('/')));
  for (auto& folder : folders) {
    if (Files::IsSafePath(folder)) loads.push_back(FetchAtlas("atlas/" + folder));
  }
}

}  // namespace

void RegisterRenderTypes(ComponentRegistry& kinds) {
  kinds.Add<Camera>("Camera");
  kinds.Add<SortingGroup>("SortingGroup");
  kinds.Add<SpriteRenderer>("SpriteRenderer");
  kinds.Add<SpriteMask>("SpriteMask");
  kinds.Add<MeshRenderer>("MeshRenderer");
  kinds.Add<LineRenderer>("LineRenderer");
  kinds.Add<WorldText>("WorldText");
  Resources::Register<Texture>("texture", {"png", "picture"}, LoadTexture);  // "picture" files are PicturePackages
  Resources::Register<Atlas>("atlas", {"json"}, Atlas::Load);
  Resources::Register<Sprite>("sprite", {"png"}, LoadSprite);
  Resources::Register<Sprite>("sprite", FindSprite);
  Resources::Register<Material>("material", [](const std::string& name) { return Material::Of(name); });
  ScenePreload::AddFinder(FindAtlases);
}

}  // namespace Engine
