#pragma once
#include "engine/data/Picture.h"
#include "game/foundation/qnkit/ComponentSingleton.h"
#include "game/foundation/serialization/JsonValue.h"
#include "game/protocol/HttpsClient.h"

namespace Halvo {

enum class ApiType { Version, UserCheck, UserReset };

/// Sends requests that are needed before the connection to the game server: where that server is, and who the player
/// is. Refused requests throw a WebApiException. Failed requests are repeated until the caller stops waiting. Requests
/// and answers can be records:
///
///   co_await api.Post<UserCheckAnswer>(ApiType::UserCheck, question)
class ApiClient final : public QNKit::ComponentSingleton<ApiClient> {
 public:
  using Json = TobuKit::Serialization::Json;
  using Values = HttpsClient::Values;

  /// Created when the program starts. Its host changes with the answers.
  std::optional<HttpsClient> Client;

  /// Returns for example "/user/check" for UserCheck.
  static std::string PathOf(ApiType type);
  /// `parameters` are appended to the path.
  Task<Json> Get(ApiType type, std::vector<std::string> parameters = {}, Values queries = {}, Values headers = {});
  Task<Json> Post(ApiType type, Json data = {}, Values headers = {});
  Task<Json> Post(ApiType type, const Picture& picture, Values queries = {}, Values headers = {});

  template <class T>
  Task<T> Get(ApiType type, std::vector<std::string> parameters = {}, Values queries = {}, Values headers = {}) {
    return As<T>(Get(type, std::move(parameters), std::move(queries), std::move(headers)));
  }
  template <class T> Task<T> Post(ApiType type, Json data = {}, Values headers = {}) {
    return As<T>(Post(type, std::move(data), std::move(headers)));
  }

 private:
  static Task<Json> Read(Task<Bytes> answer);
  template <class T> static Task<T> As(Task<Json> answer) {
    const Json json = co_await answer;
    co_return json.As<T>();
  }
};

}  // namespace Halvo
