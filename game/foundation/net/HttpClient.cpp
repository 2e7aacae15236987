#include "game/foundation/net/HttpClient.h"

#include "engine/base/Log.h"
#include "game/foundation/values/Numbers.h"

namespace TobuKit {

using Engine::WebReply;
using Engine::WebRequest;

ExponentialBackoff::ExponentialBackoff(double initialInterval, double maxInterval, double multiplier,
                                       double randomizationFactor)
    : _initialInterval(initialInterval),
      _retryInterval(initialInterval),
      _maxInterval(maxInterval),
      _multiplier(multiplier),
      _randomizationFactor(randomizationFactor) {}

void ExponentialBackoff::Reset() {
  Attempts = 0;
  _retryInterval = _initialInterval;
}

double ExponentialBackoff::Next() {
  ++Attempts;
  return CalculateInterval();
}

double ExponentialBackoff::CalculateInterval() {
  const double spread = _retryInterval * _randomizationFactor;
  const double wait = NormalDistribution::Random(_retryInterval - spread, _retryInterval + spread);
  _retryInterval = _retryInterval < _maxInterval / _multiplier ? _retryInterval * _multiplier : _maxInterval;
  return wait;
}

HttpClient::HttpClient(int maxCacheSize, int maxRetry)
    : HttpClient(maxRetry, std::make_shared<Cache::VolatileResourceCache<HttpResponse>>(maxCacheSize)) {}

/// Runs a function of the cache. If it throws, for example because the disk is full, logs a warning and continues
/// without the cache.
template <class F> static auto WithCache(F use) -> decltype(use()) {
  try {
    return use();
  } catch (const std::exception& e) {
    Engine::Log::WriteThrottled(Engine::LogLevel::Warning, std::string("the HTTP cache failed: ") + e.what());
    return decltype(use())();
  }
}

HttpClient::HttpClient(const std::string& cacheFilename, int maxCacheSize, int maxRetry)
    : HttpClient(maxRetry, WithCache([&]() -> std::shared_ptr<ResourceCache> {
                   return std::make_shared<Cache::PersistentResourceCache<HttpResponse>>(cacheFilename, maxCacheSize);
                 })) {}

Engine::Task<HttpResponse> HttpClient::SendBody(std::string method, std::string uri, Engine::Bytes body,
                                                Headers headers, Progress progress) const {
  HttpRequest request(std::move(method), std::move(uri), std::move(headers));
  if (!body.empty()) request.SetBody(std::move(body));
  return Send(std::move(request), std::move(progress));
}

/// Returns the cached response unless it has expired.
static std::optional<HttpResponse> FindCached(HttpClient::ResourceCache* cache, const HttpRequest& request) {
  if (!cache) return std::nullopt;
  auto response = cache->TryGetValue(request.Uri());
  if (!response || !response->IsExpired()) return response;
  cache->Remove(request.Uri());
  return std::nullopt;
}

/// Builds a request that asks whether the cached response is still valid. Headers set by the caller take precedence.
static WebRequest Prepare(const HttpRequest& request, const std::optional<HttpResponse>& cached) {
  WebRequest web(request.Method(), request.Uri());
  const auto addHeader = [&](const char* name, const std::string& value) {
    if (!request.ContainsHeaderField(name)) web.Header(name, value);
  };
  if (cached && cached->LastModified()) addHeader("If-Modified-Since", HttpDate::Format(*cached->LastModified()));
  if (cached && cached->ETag()) addHeader("If-None-Match", *cached->ETag());
  for (const auto& [name, values] : request.Headers()) {
    for (const std::string& value : values) web.Header(name, value);
  }
  if (request.Body()) web.Body(*request.Body());
  return web;
}

Engine::Task<HttpResponse> HttpClient::Run(std::shared_ptr<ResourceCache> cache, int retries, HttpRequest request,
                                           Progress progress) {
  if (request.Method() != "GET") cache = nullptr;  // only GET responses can be cached
  ExponentialBackoff backoff;
  for (;;) {
    auto cached = WithCache([&] { return FindCached(cache.get(), request); });
    WebRequest web = Prepare(request, cached);
    const auto load = web.Send();
    while (progress && !load.Ready()) {
      progress(web.Progress());
      co_await Engine::NextFrame();
    }
    const WebReply reply = co_await load;

    const bool canRetry = (reply.Failed && reply.Status < 1 && !reply.HasCertificateDateError) || reply.Status == 502;
    if (canRetry && retries != 0) {
      if (!backoff.Attempts) Engine::Log::Warning("trying again: " + reply.Error);
      if (retries != WITHOUT_LIMIT) --retries;
      co_await Engine::Seconds(backoff.Next() / 1000);
      continue;
    }
    if (progress) progress(web.Progress());
    if (reply.Failed) throw HttpRequestException(reply);

    if (reply.Status == 304) {
      if (!cached) throw CacheNotFoundException();
      WithCache([&] {
        if (cache->Contains(request.Uri())) cache->Touch(request.Uri());  // the response may already have been removed
      });
      cached->IsCache = true;
      co_return *cached;
    }
    HttpResponse response(reply.Body, {reply.Headers.begin(), reply.Headers.end()}, reply.Status);
    WithCache([&] {
      if (cache && response.IsCacheable()) cache->Add(request.Uri(), response);
      else if (cache) cache->Remove(request.Uri());
    });
    co_return response;
  }
}

}  // namespace TobuKit
