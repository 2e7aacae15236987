#pragma once
#include "game/core/Halvo.h"
#include "game/foundation/net/HttpClient.h"

namespace Halvo {

/// Thrown if the server refuses a request. `Code` is for programs, what() for people.
struct WebApiException : std::runtime_error {
  std::string Uri;
  int64_t StatusCode;
  std::string Code;

  WebApiException(std::string uri, int64_t statusCode, std::string code, const std::string& detail)
      : runtime_error(detail), Uri(std::move(uri)), StatusCode(statusCode), Code(std::move(code)) {}
};

/// Sends web requests to one host, with headers that describe the client. Failed requests are repeated until the
/// network works, so callers set a time limit.
class HttpsClient {
 public:
  using Values = OrderedMap<std::string>;

  std::string ActiveHost;  // host that is used now
  std::string Host, HostStandby, AppVersion;
  bool IsSecure = true;
  // Stored, but not used: addresses have the default port of their scheme.
  int32_t Port = 9090, MaxAuthenticationRetry = 3;

  explicit HttpsClient(const std::string& host);
  std::string_view Scheme() const { return IsSecure ? "https" : "http"; }
  /// Affects later requests.
  void ChangeHost(const std::string& host) { ActiveHost = Host = HostStandby = host; }

  /// Returns the body of a successful answer. A refused request throws a WebApiException.
  Task<Bytes> Get(std::string path, Values queries = {}, Values headers = {}) const;
  Task<Bytes> Post(std::string path, Bytes body, std::string contentType = "application/json", Values queries = {},
                   Values headers = {}) const;

 private:
  TobuKit::HttpRequest Make(std::string_view method, std::string_view path, std::string contentType,
                            const Values& queries, const Values& headers) const;
  static Task<Bytes> Send(TobuKit::HttpClient client, TobuKit::HttpRequest request);

  TobuKit::HttpClient _client{TobuKit::HttpClient::WITHOUT_LIMIT};
};

}  // namespace Halvo
