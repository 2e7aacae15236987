#pragma once
#include <optional>

#include "engine/base/Time.h"
#include "engine/base/Values.h"
#include "game/foundation/net/Uri.h"

namespace TobuKit {

namespace HttpDate {
/// Returns a date such as "Sun, 06 Nov 1994 08:49:37 GMT".
std::string Format(Engine::DateTime time);
/// Parses a date, also in the two obsolete formats of HTTP.
std::optional<Engine::DateTime> TryParse(std::string_view text);
/// Throws if the text isn't a date.
Engine::DateTime Parse(std::string_view text);
}  // namespace HttpDate

class HttpRequest {
 public:
  using HeaderTable = Engine::OrderedMap<std::vector<std::string>>;

  HttpRequest(std::string method, std::string uri, HeaderTable headers = {})
      : _method(std::move(method)), _uri(std::move(uri)), _headers(std::move(headers)) {}

  const std::string& Method() const { return _method; }
  const std::string& Uri() const { return _uri; }
  const std::optional<Engine::Bytes>& Body() const { return _body; }
  const HeaderTable& Headers() const { return _headers; }
  void SetUri(std::string uri) { _uri = std::move(uri); }
  void SetBody(Engine::Bytes body) { _body = std::move(body); }

  void AddHeader(std::string_view name, std::string value) { _headers[name].push_back(std::move(value)); }
  /// Replaces all values of the header. `replaceInvalidChars` replaces characters that have a meaning in comments and
  /// quoted strings.
  void SetHeader(std::string_view name, std::string value, bool replaceInvalidChars = false);
  bool ContainsHeaderField(std::string_view name) const { return _headers.Has(name); }
  bool ContainsHeaderField(std::string_view name, std::string_view value) const;
  void RemoveHeader(std::string_view name) { _headers.Remove(name); }
  /// Returns the first value, or an empty text if there is none.
  std::string GetHeader(std::string_view name) const;

 private:
  std::string _method, _uri;
  HeaderTable _headers;
  std::optional<Engine::Bytes> _body;
};

/// HTTP reply with its caching information, which is read only if the status is 200.
class HttpResponse {
 public:
  using HeaderTable = std::map<std::string, std::string, IgnoreCase>;

  bool IsCache = false;  // whether the server confirmed the cached reply ("not modified")

  HttpResponse() = default;
  HttpResponse(Engine::Bytes data, HeaderTable headers, int64_t statusCode);
  /// Takes the caching information instead of reading it from the headers.
  HttpResponse(Engine::Bytes data, std::optional<std::string> eTag, std::optional<Engine::DateTime> lastModified,
               std::optional<Engine::DateTime> expires, HeaderTable headers, int64_t statusCode);

  /// Returns the body. Counts as an access.
  const Engine::Bytes& Data();
  void SetData(Engine::Bytes data) { _data = std::move(data); }
  int Bytes() const { return int(_data.size()); }
  int AccessCount() const { return _accessCount; }
  Engine::DateTime LastAccess() const { return _lastAccess; }

  int64_t StatusCode() const { return _statusCode; }
  /// Returns the first digit: 2 for 200 to 299.
  int64_t StatusClass() const { return _statusCode / 100; }
  const HeaderTable& Headers() const { return _headers; }
  const std::optional<std::string>& ETag() const { return _eTag; }
  const std::optional<Engine::DateTime>& Expires() const { return _expires; }
  const std::optional<Engine::DateTime>& LastModified() const { return _lastModified; }
  bool IsExpired() const { return _expires && *_expires < Engine::Time::UtcNow(); }
  bool IsCacheable() const { return _eTag && !IsExpired(); }

  // Convert to and from the format of the cache file.
  Engine::Bytes Save() const;
  static HttpResponse Load(const Engine::Bytes& saved);

 private:
  void ReadCaching();

  Engine::Bytes _data;
  HeaderTable _headers;
  int64_t _statusCode = -1;
  int _accessCount = 0;
  Engine::DateTime _lastAccess = Engine::Time::UtcNow();
  std::optional<std::string> _eTag;
  std::optional<Engine::DateTime> _expires, _lastModified;
};

}  // namespace TobuKit
