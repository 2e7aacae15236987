#pragma once
#include "game/core/Halvo.h"
#include "game/foundation/net/HttpClient.h"

namespace Halvo {

/// The server refuses. The code is for programs, the text for people.
struct WebApiException : std::runtime_error {
  std::string Uri;
  int64_t StatusCode;
  std::string Code;

  WebApiException(std::string uri, int64_t statusCode, std::string code, const std::string& detail)
      : runtime_error(detail), Uri(std::move(uri)), StatusCode(statusCode), Code(std::move(code)) {}
};

/// Web requests to one host, with what it wants to know of the game in their headers. They are tried again until the
/// network works, so whoever waits sets a limit.
class HttpsClient {
 public:
  using Values = OrderedMap<std::string>;

  std::string ActiveHost;  // is asked
  std::string Host, HostStandby, AppVersion;
  bool IsSecure = true;
  int32_t Port = 9090, MaxAuthenticationRetry = 3;  // only kept: addresses use the port of their scheme

  explicit HttpsClient(const std::string& host);
  std::string_view Scheme() const { return IsSecure ? "https" : "http"; }
  /// For what is asked from now on.
  void ChangeHost(const std::string& host) { ActiveHost = Host = HostStandby = host; }

  /// The body of a good answer; a refusal is thrown as a WebApiException.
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
