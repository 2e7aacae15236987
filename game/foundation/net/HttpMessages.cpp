#include "game/foundation/net/HttpMessages.h"

#include <curl/curl.h>
#include <fmt/chrono.h>

#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/data/JsonSerialization.h"

namespace TobuKit {

using Engine::DateTime;

std::string HttpDate::Format(DateTime time) {
  const auto seconds = std::chrono::floor<std::chrono::seconds>(time.time_since_epoch()).count();
  return fmt::format("{:%a, %d %b %Y %H:%M:%S} GMT", fmt::gmtime(std::time_t(seconds)));
}

std::optional<DateTime> HttpDate::TryParse(std::string_view text) {
  constexpr time_t END = 253'402'300'800;  // end of the year 9999
  const time_t seconds = curl_getdate(std::string(text).c_str(), nullptr);
  if (seconds == -1 || seconds >= END) return std::nullopt;
  return DateTime(std::chrono::seconds(seconds));
}

DateTime HttpDate::Parse(std::string_view text) {
  if (const auto time = TryParse(text)) return *time;
  throw std::invalid_argument("httpDate: String was not recognized as a valid DateTime.");
}

void HttpRequest::SetHeader(std::string_view name, std::string value, bool replaceInvalidChars) {
  if (replaceInvalidChars) {
    constexpr std::string_view INVALID = "\t\"()\\", VALID = " '[] ";
    for (char& c : value) {
      if (const size_t i = INVALID.find(c); i != INVALID.npos) c = VALID[i];
    }
  }
  _headers[name] = {std::move(value)};
}

bool HttpRequest::ContainsHeaderField(std::string_view name, std::string_view value) const {
  const auto* values = _headers.Find(name);
  return values && std::ranges::count(*values, value) > 0;
}

std::string HttpRequest::GetHeader(std::string_view name) const {
  const auto* values = _headers.Find(name);
  return values && !values->empty() ? values->front() : "";
}

HttpResponse::HttpResponse(Engine::Bytes data, HeaderTable headers, int64_t statusCode)
    : _data(std::move(data)), _headers(std::move(headers)), _statusCode(statusCode) {
  if (statusCode == 200) ReadCaching();
}

HttpResponse::HttpResponse(Engine::Bytes data, std::optional<std::string> eTag, std::optional<DateTime> lastModified,
                           std::optional<DateTime> expires, HeaderTable headers, int64_t statusCode)
    : _data(std::move(data)),
      _headers(std::move(headers)),
      _statusCode(statusCode),
      _eTag(std::move(eTag)),
      _expires(expires),
      _lastModified(lastModified) {}

/// Returns when "max-age" ends, or null if it is missing or out of range.
static std::optional<DateTime> EndOfMaxAge(std::string_view control) {
  constexpr std::string_view NAME = "max-age=";
  const size_t start = control.find(NAME);
  if (start == control.npos) return std::nullopt;
  const std::string_view rest = control.substr(start + NAME.size());
  const std::string_view digits = rest.substr(0, std::min(rest.find_first_not_of("0123456789"), rest.size()));
  if (digits.empty()) return std::nullopt;
  const DateTime now = Engine::Time::UtcNow();
  const auto age = Engine::ParseNumber<int64_t>(digits);
  if (age && std::chrono::seconds(*age) < std::chrono::floor<std::chrono::seconds>(DateTime::max() - now)) {
    return now + std::chrono::seconds(*age);
  }
  Engine::Log::Error("failed parse. (maxAge is " + std::string(digits) + ")");
  return std::nullopt;
}

void HttpResponse::ReadCaching() {
  const auto header = [&](const char* name) {
    const auto place = _headers.find(name);
    return place == _headers.end() ? std::optional<std::string>() : place->second;
  };
  const std::string control = header("cache-control").value_or("");
  if (control.find("no-cache") != control.npos) return;
  _expires = EndOfMaxAge(control);
  if (!_expires) _expires = HttpDate::TryParse(header("expires").value_or(""));
  _eTag = header("etag");
  _lastModified = HttpDate::TryParse(header("last-modified").value_or(""));
}

const Engine::Bytes& HttpResponse::Data() {
  ++_accessCount;
  _lastAccess = Engine::Time::UtcNow();
  return _data;
}

namespace {

/// Header of a response in the cache file; the body follows it.
struct Stored {
  int64_t Status = 0, LastAccess = 0;
  int AccessCount = 0;
  std::optional<int64_t> Expires, LastModified;
  std::optional<std::string> ETag;
  Engine::OrderedMap<std::string> Headers;

  void Describe(auto& field) {
    field("status", Status);
    field("lastAccess", LastAccess);
    field("accessCount", AccessCount);
    field("expires", Expires);
    field("lastModified", LastModified);
    field("eTag", ETag);
    field("headers", Headers);
  }
};

std::optional<int64_t> ToTicks(std::optional<DateTime> time) {
  return time ? std::optional(time->time_since_epoch().count()) : std::nullopt;
}
std::optional<DateTime> FromTicks(std::optional<int64_t> ticks) {
  return ticks ? std::optional(DateTime(Engine::Ticks(*ticks))) : std::nullopt;
}

}  // namespace

Engine::Bytes HttpResponse::Save() const {
  Stored stored{_statusCode,
                _lastAccess.time_since_epoch().count(),
                _accessCount,
                ToTicks(_expires),
                ToTicks(_lastModified),
                _eTag,
                {}};
  for (const auto& [name, value] : _headers) stored.Headers[name] = value;
  return Engine::ToJson(stored) + '\n' + _data;
}

HttpResponse HttpResponse::Load(const Engine::Bytes& saved) {
  const size_t end = std::min(saved.find('\n'), saved.size());
  const Stored stored = Engine::FromJson<Stored>(saved.substr(0, end));
  HttpResponse response(saved.substr(std::min(end + 1, saved.size())), stored.ETag, FromTicks(stored.LastModified),
                        FromTicks(stored.Expires), {stored.Headers.begin(), stored.Headers.end()}, stored.Status);
  response._accessCount = stored.AccessCount;
  response._lastAccess = DateTime(Engine::Ticks(stored.LastAccess));
  return response;
}

}  // namespace TobuKit
