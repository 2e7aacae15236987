#include "game/content/ContentPaths.h"

#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/device/Device.h"

namespace Halvo::ContentPaths {

std::string TemporaryCache() { return Device::Current().PathOf(Device::Folder::Cache); }

std::optional<std::string> FileName(std::string_view url, std::string_view root) {
  std::string name(url);
  for (size_t at; !root.empty() && (at = name.find(root)) != name.npos;) name.erase(at, root.size());
  name.erase(std::min(name.find('?'), name.size()));
  if (!Files::IsSafePath(name)) return std::nullopt;
  return name;
}

bool EnableCacheLoad(std::string_view url) {
  const size_t mark = url.find('?');
  if (mark == url.npos) return true;
  std::string_view query = url.substr(mark + 1);
  query = query.substr(0, query.find('?'));
  constexpr std::string_view SPACE = " \t\r\n\v\f";
  query.remove_prefix(std::min(query.find_first_not_of(SPACE), query.size()));
  query = query.substr(0, query.find_last_not_of(SPACE) + 1);
  if (query.starts_with('+')) query.remove_prefix(1);
  return !ParseNumber<int32_t>(query);
}

}  // namespace Halvo::ContentPaths
