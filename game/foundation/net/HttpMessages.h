#pragma once
#include <optional>

#include "engine/base/Time.h"
#include "engine/base/Values.h"
#include "game/foundation/net/Uri.h"

namespace TobuKit {

namespace HttpDate {
/// Sun, 06 Nov 1994 08:49:37 GMT
std::string Format(Engine::DateTime time);
/// Also takes the older forms of such dates.
std::optional<Engine::DateTime> TryParse(std::string_view text);
/// Throws if it is none.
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
  /// Replaces all values of the name. Cleaned, the value has none of the characters that comments and quotes need.
  void SetHeader(std::string_view name, std::string value, bool replaceInvalidChars = false);
  bool ContainsHeaderField(std::string_view name) const { return _headers.Has(name); }
  bool ContainsHeaderField(std::string_view name, std::string_view value) const;
  void RemoveHeader(std::string_view name) { _headers.Remove(name); }
  /// The first value, or nothing.
  std::string GetHeader(std::string_view name) const;

 private:
  std::string _method, _uri;
  HeaderTable _headers;
  std::optional<Engine::Bytes> _body;
};

/// A reply, with what a cache must know of it. Only a reply with status 200 says anything of caching.
class HttpResponse {
 public:
  using HeaderTable = std::map<std::string, std::string, IgnoreCase>;

  bool IsCache = false;  // the server said that the one in the cache is still right

  HttpResponse() = default;
  HttpResponse(Engine::Bytes data, HeaderTable headers, int64_t statusCode);
  /// One whose parts are known.
  HttpResponse(Engine::Bytes data, std::optional<std::string> eTag, std::optional<Engine::DateTime> lastModified,
               std::optional<Engine::DateTime> expires, HeaderTable headers, int64_t statusCode);

  /// The body. Reading it counts as a use.
  const Engine::Bytes& Data();
  void SetData(Engine::Bytes data) { _data = std::move(data); }
  int Bytes() const { return int(_data.size()); }
  int AccessCount() const { return _accessCount; }
  Engine::DateTime LastAccess() const { return _lastAccess; }

  int64_t StatusCode() const { return _statusCode; }
  /// 2 for all from 200 to 299.
  int64_t StatusClass() const { return _statusCode / 100; }
  const HeaderTable& Headers() const { return _headers; }
  const std::optional<std::string>& ETag() const { return _eTag; }
  const std::optional<Engine::DateTime>& Expires() const { return _expires; }
  const std::optional<Engine::DateTime>& LastModified() const { return _lastModified; }
  bool IsExpired() const { return _expires && *_expires < Engine::Time::UtcNow(); }
  bool IsCacheable() const { return _eTag && !IsExpired(); }

  // For a cache that outlives the program.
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
