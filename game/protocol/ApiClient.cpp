#include "game/protocol/ApiClient.h"

#include "game/core/services/Logger.h"
#include "game/protocol/PascalCase.h"

namespace Halvo {

std::string ApiClient::PathOf(ApiType type) {
  constexpr std::string_view NAMES[]{"Version", "UserCheck", "UserReset"};
  std::string path;
  for (std::string& word : SplitPascalCase(NAMES[int(type)])) {
    word[0] += 'a' - 'A';
    path += "/" + word;
  }
  return path;
}

Task<ApiClient::Json> ApiClient::Get(ApiType type, std::vector<std::string> parameters, Values queries,
                                     Values headers) {
  std::string path = PathOf(type);
  for (const std::string& parameter : parameters) {
    if (!parameter.empty()) path += "/" + TobuKit::UriEncode::Encode(parameter, true);
  }
  return Read(Client.value().Get(path, std::move(queries), std::move(headers)));
}

Task<ApiClient::Json> ApiClient::Post(ApiType type, Json data, Values headers) {
  return Read(Client.value().Post(PathOf(type), Json::Serialize(data), "application/json", {}, std::move(headers)));
}

Task<ApiClient::Json> ApiClient::Post(ApiType type, const Picture& picture, Values queries, Values headers) {
  return Read(Client.value().Post(PathOf(type), picture.ToPng(), "image/png", std::move(queries), std::move(headers)));
}

Task<ApiClient::Json> ApiClient::Read(Task<Bytes> answer) {
  try {
    co_return Json::Deserialize(co_await answer);
  } catch (const WebApiException& e) {
    Log::Error("[ApiClient] uri:", e.Uri, ", code:", e.Code, ", msg:", e.what());
    throw;
  } catch (const std::exception& e) {
    Log::Error("[ApiClient] uri:, code:", e.what(), ", msg:", e.what());
    throw;
  }
}

}  // namespace Halvo
