#include "game/content/ResourceListProvider.h"

#include "engine/base/Files.h"
#include "game/core/services/URLConfiguration.h"

namespace Halvo {
namespace {

// Lists of thumbnails and the like. Their cached files are only deleted by age.
constexpr std::string_view IGNORE_CONTENT_LIST[]{"area/icon/1x/1x.yr",
                                                 "area/icon/3x/3x.yr",
                                                 "area/thumb/thumb.yr",
                                                 "cinema/background/background.yr",
                                                 "cinema/film/film.yr",
                                                 "cinema/item/item.yr",
                                                 "faq/faq.yr",
                                                 "item/*skin/img/img.yr",
                                                 "item/animal/img/img.yr",
                                                 "item/main-art-board/img/img.yr",
                                                 "make/make.yr",
                                                 "sp/banner/banner.yr",
                                                 "item/cloth/img/img.yr",
                                                 "item/cooking/img/img.yr",
                                                 "item/crystal/img/img.yr",
                                                 "item/farmanimal/img/img.yr",
                                                 "item/furniture/img/img.yr",
                                                 "item/instant/img/img.yr",
                                                 "item/itemset/img/img.yr",
                                                 "item/material/img/img.yr",
                                                 "item/plant/img/img.yr",
                                                 "item/skin/img/img.yr",
                                                 "item/soil/img/img.yr",
                                                 "item/status/img/img.yr"};

/// Returns the list of a folder: "item/cloth/img/img.yr" for "item/cloth/img".
std::string ListOf(std::string_view folder) {
  return StringUtility::join(folder, "/", folder.substr(folder.rfind('/') + 1), ".yr");
}

}  // namespace

ResourceListProvider::ResourceListProvider(std::string savepath, std::string masterListUrl)
    : _masterFolderPath(std::move(savepath)), _masterBaseUrl(std::move(masterListUrl)), _masterly(Make("")) {}

ResourceListProvider::LoaderRef ResourceListProvider::Make(const std::string& folder) {
  auto loader = std::make_shared<ResourceListLoader>(_masterFolderPath + folder, _masterBaseUrl + folder);
  loader->OnFailedConnection = {*this, [this](std::exception_ptr error) { OnFailedConnection(error); }};
  loader->OnDiskFullError = {*this, [this](std::exception_ptr error) { OnDiskFullError(error); }};
  return loader;
}

Task<> ResourceListProvider::UpdateResource(bool forceCheck) {
  co_await _masterly->UpdateResouceList(ResourceListLoader::Check::None);
  const auto master = _masterly->HashList();
  const bool isContent = _masterBaseUrl == URLConfiguration::ContentRoot();
  std::vector<Task<>> updates;
  for (auto& entry : master->Entries) {
    const bool ignored =
        isContent && std::ranges::find(IGNORE_CONTENT_LIST, entry.Name) != std::end(IGNORE_CONTENT_LIST);
    if (ignored || !Files::IsSafePath(entry.Name) || entry.Name.find('/') == std::string::npos) continue;
    updates.push_back(UpdateOne(entry.Name, entry.Hash, forceCheck));
  }
  co_await All(std::move(updates));
  _log.Debug("MasterResourceList Update Complete.");
}

Task<> ResourceListProvider::UpdateOne(std::string name, int32_t hash, bool forceCheck) {
  const auto known = _resourceListDic.find(name);
  LoaderRef loader;
  if (known != _resourceListDic.end()) loader = known->second;
  else loader = co_await CreateLoader(name);
  _resourceListDic[name] = loader;
  if (loader->ResourceListHASH() != hash || forceCheck) co_await loader->UpdateResouceList(false);
}

Task<ResourceListProvider::LoaderRef> ResourceListProvider::CreateLoader(std::string name) {
  const LoaderRef loader = Make(name.substr(0, name.rfind('/') + 1));
  co_await loader->Init();
  co_return loader;
}

const ResourceListLoader* ResourceListProvider::Find(std::string_view list) const {
  const auto found = _resourceListDic.find(list);
  return found == _resourceListDic.end() ? nullptr : found->second.get();
}

bool ResourceListProvider::HadCheck(std::string_view folder, std::string_view file) const {
  const auto* const loader = Find(ListOf(folder));
  return loader && loader->IsHad(file);
}

int64_t ResourceListProvider::GetResourceSize(std::string_view path) const {
  const size_t slash = path.rfind('/');
  if (slash == path.npos) throw std::invalid_argument("it has no folder: " + std::string(path));
  const auto* const loader = Find(ListOf(path.substr(0, slash)));
  return loader ? loader->GetResourceSize({std::string(path.substr(slash + 1))}) : -1;
}

std::optional<int32_t> ResourceListProvider::GetResourceHash(std::string_view path) const {
  const size_t slash = path.rfind('/');
  const auto* const loader = slash == path.npos ? nullptr : Find(ListOf(path.substr(0, slash)));
  const auto list = loader ? loader->HashList() : nullptr;
  const auto* const entry = list ? list->Find(path.substr(slash + 1)) : nullptr;
  return entry ? std::optional(entry->Hash) : std::nullopt;
}

bool ResourceListProvider::IsCacheable(std::string_view file, int32_t listed, const std::string& name) {
  if (Fnv1::Hash32(file) == listed) return true;
  Engine::Log::Error("does not keep what is not as its list says: " + name);
  return false;
}

std::optional<std::vector<std::string>> ResourceListProvider::GetAllAssetName(std::string_view folder) const {
  const auto* const loader = Find(ListOf(folder));
  if (!loader) return std::nullopt;
  std::vector<std::string> names;
  for (auto& entry : loader->HashList()->Entries) names.push_back(entry.Name);
  return names;
}

}  // namespace Halvo
