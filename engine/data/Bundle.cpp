#include "engine/data/Bundle.h"

#include "engine/async/Background.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/data/Archive.h"
#include "engine/data/JsonSerialization.h"

namespace Engine {

Task<std::shared_ptr<Bundle>> Bundle::Open(std::string file) {
  const auto read = [file] {
    auto archive = Files::Read(file);
    if (!archive) throw std::runtime_error("there is no such file");
    return Read(std::move(*archive));
  };
  return Wait(Background(read), file);
}

Task<std::shared_ptr<Bundle>> Bundle::From(Bytes archive, std::string name) {
  return Wait(Background([archive = std::move(archive)]() mutable { return Read(std::move(archive)); }),
              std::move(name));
}

Task<std::shared_ptr<Bundle>> Bundle::Wait(AsyncResult<std::shared_ptr<Bundle>> load, std::string name) {
  try {
    co_return co_await load;
  } catch (const std::exception& e) {
    Log::Error("cannot open the bundle " + name + ": " + e.what());
  }
  co_return nullptr;
}

std::shared_ptr<Bundle> Bundle::Read(Bytes archive) {
  const auto bundle = std::make_shared<Bundle>();
  bundle->_files = Archive::Unpack(archive);
  const Bytes* const text = bundle->_files.Find("manifest.json");
  std::string fault = "it is missing";
  const JsonRef manifest = text ? Json::Parse(*text, &fault) : nullptr;
  if (!manifest) throw std::runtime_error("manifest.json: " + fault);
  for (const Json& facts : (*manifest)["assets"].List()) {
    Entry entry;
    ReadJson(facts, entry);
    if (!bundle->_files.Has(entry.File)) throw std::runtime_error(entry.Name + " has no file " + entry.File);
    entry.Facts = JsonRef(manifest, &facts);
    bundle->_entries[entry.Name] = entry;
  }
  return bundle;
}

Task<AssetRef> Bundle::Fetch(std::shared_ptr<Bundle> self, std::string name) {
  const Entry* const entry = self->_entries.Find(name);
  const auto kind = entry ? AssetKind::Get(entry->Type) : nullptr;
  if (!kind || !kind->Load) {
    if (entry) Log::Error("cannot load " + name + ": no loader for the type " + entry->Type);
    co_return AssetRef();
  }
  const AssetCache::Key key(kind->Type, name);
  const auto prepare = [self, entry, kind] {
    return kind->Load({entry->Name, *self->_files.Find(entry->File), entry->Facts});
  };
  const auto load = self->_cache.Fetch(key, prepare);
  const std::shared_ptr<void> asset = co_await load;
  co_return AssetRef(asset, kind->Type);
}

Task<std::vector<AssetRef>> Bundle::All(std::shared_ptr<Bundle> self, std::string name) {
  std::vector<std::string> names{name};
  const Entry* const entry = self->_entries.Find(name);
  if (entry) names.insert(names.end(), entry->Parts.begin(), entry->Parts.end());
  std::vector<AssetRef> assets;
  for (auto& one : names) {
    const AssetRef asset = co_await Fetch(self, one);
    if (asset) assets.push_back(asset);
  }
  co_return assets;
}

}  // namespace Engine
