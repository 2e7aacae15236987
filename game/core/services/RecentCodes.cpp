#include "game/core/services/RecentCodes.h"

#include "engine/data/Json.h"

namespace Halvo {

std::vector<std::string> RecentCodes::Read(const PreferenceKey<std::string>& key, size_t most) {
  std::vector<std::string> codes;
  const JsonRef list = Json::Parse(key.Get());
  if (!list) return codes;
  for (const Json& code : list->List().first(std::min(list->List().size(), most))) {
    if (code.GetKind() == Json::Kind::Text) codes.emplace_back(code.Text());
  }
  return codes;
}

void RecentCodes::Add(const PreferenceKey<std::string>& key, const std::string& code, size_t most) {
  std::vector<std::string> codes = Read(key, most);
  std::erase(codes, code);
  if (codes.size() >= most) codes.resize(most - 1);
  codes.insert(codes.begin(), code);
  JsonWriter list;
  list.BeginList();
  for (auto& one : codes) list.Text(one);
  list.EndList();
  key.Set(list.Take());
}

}  // namespace Halvo
