#include "game/protocol/HttpsClient.h"

#include "engine/base/Strings.h"
#include "engine/data/Json.h"
#include "engine/device/Device.h"
#include "game/core/services/AppLogger.h"
#include "game/core/services/JsonUtility.h"
#include "game/core/services/Settings.h"
#include "game/protocol/Frame.h"
#include "game/protocol/PascalCase.h"

namespace Halvo {
namespace {

using TobuKit::HttpRequest;
using TobuKit::HttpResponse;
using TobuKit::UriEncode::Encode;

std::string HeadersOf(const HttpRequest& request) {
  std::string text;
  for (auto& [name, values] : request.Headers()) {
    text += StringUtility::join("{", name, " : ", name == "Authorization" ? "***" : values.front(), "}, ");
  }
  return text;
}

/// Error codes can be numbers or texts.
struct Refusal {
  std::string Code, Detail = "unknown error has occurred";

  void Describe(auto& field) {
    field("code", Code, MixedTypes);
    field("detail", Detail, MixedTypes);
  }
};

WebApiException ToError(const std::string& uri, int64_t status, const Bytes& body, const JsonRef& json) {
  Refusal refusal;
  if (json) JsonUtility::Parse(*json, refusal);
  else Log::Error("_handleErrorResponse.Data:", body.substr(0, 1000));
  return {uri, status, refusal.Code, refusal.Detail};
}

/// Returns the body of a successful answer, or throws the error.
Bytes Read(const std::string& uri, HttpResponse& response) {
  const int64_t status = response.StatusCode();
  if (status == 503) throw WebApiException(uri, status, "server.maintenance", "server.maintenance");
  const Bytes& body = response.Data();
  const JsonRef json = Json::Parse(body);
  if (json) AppLogger::Instance().Debug("[ApiClient] receive : ", status, " : ", RedactForLog(body));
  if (response.StatusClass() != 2) throw ToError(uri, status, body, json);
  // Wi-Fi login pages and hosts under maintenance answer with status 200 and a web page.
  const bool isAnswer = body.empty() || (json && json->GetKind() == Json::Kind::Map);
  if (!isAnswer) throw std::runtime_error("unexpected content instead of a response: " + uri);
  return body;
}

}  // namespace

HttpsClient::HttpsClient(const std::string& host) : AppVersion(Device::Current().GetSystemInfo().AppVersion) {
  ChangeHost(host);
  Log::Debug("AppVersion = ", AppVersion);
}

Task<Bytes> HttpsClient::Get(std::string path, Values queries, Values headers) const {
  return Send(_client, Make("GET", path, "application/json", queries, headers));
}

Task<Bytes> HttpsClient::Post(std::string path, Bytes body, std::string contentType, Values queries,
                              Values headers) const {
  HttpRequest request = Make("POST", path, std::move(contentType), queries, headers);
  request.SetBody(std::move(body));
  return Send(_client, std::move(request));
}

HttpRequest HttpsClient::Make(std::string_view method, std::string_view path, std::string contentType,
                              const Values& queries, const Values& headers) const {
  std::string uri = StringUtility::join(Scheme(), "://", ActiveHost, path);
  char before = '?';
  for (auto& [name, value] : queries) {
    uri += StringUtility::join(std::string(1, std::exchange(before, '&')), Encode(name), "=", Encode(value));
  }
  HttpRequest request(std::string(method), std::move(uri));
  request.SetHeader("Content-Type", std::move(contentType));
  request.SetHeader("X-App-Version", AppVersion, true);
  request.SetHeader("X-Platform", "Android");
  const std::string credential = Settings::Text("apiUser") + ":" + Settings::Text("apiPassword");
  if (IsSecure) request.SetHeader("Authorization", "Basic " + Base64::Encode(credential));
  for (auto& [name, value] : headers) request.SetHeader("X-" + Strings::Join(SplitPascalCase(name), "-"), value);
  return request;
}

Task<Bytes> HttpsClient::Send(TobuKit::HttpClient client, HttpRequest request) {
  const std::string uri = request.Uri();
  AppLogger::Instance().Debug("[ApiClient] Create new request: ", uri, " : ", request.Method());
  Log::Debug("[ApiClient] RequestHeader: ", HeadersOf(request));
  try {
    HttpResponse response = co_await client.Send(std::move(request));
    co_return Read(uri, response);
  } catch (const WebApiException&) {
    throw;
  } catch (const std::exception& e) {
    Log::Error("[ApiClient]Exception:", e.what());
    throw;
  }
}

}  // namespace Halvo
