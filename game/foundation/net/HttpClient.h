#pragma once
#include "engine/async/Task.h"
#include "engine/net/WebRequest.h"
#include "game/foundation/cache/PersistentCache.h"
#include "game/foundation/net/HttpMessages.h"

namespace TobuKit {

/// Time to wait before each retry, in milliseconds. Grows exponentially and varies randomly.
class ExponentialBackoff {
 public:
  int Attempts = 0;

  explicit ExponentialBackoff(double initialInterval = 500, double maxInterval = 60000, double multiplier = 1.5,
                              double randomizationFactor = 0.5);

  double Interval() const { return _retryInterval; }
  void Reset();
  double Next();
  /// Like Next(), but doesn't count an attempt.
  double CalculateInterval();

 private:
  double _initialInterval, _retryInterval, _maxInterval, _multiplier, _randomizationFactor;
};

/// Thrown when no complete reply was received.
struct HttpRequestException : std::runtime_error {
  Engine::WebReply Reply;
  explicit HttpRequestException(Engine::WebReply reply) : runtime_error(reply.Error), Reply(std::move(reply)) {}
};

/// Thrown when the server answers "not modified" although nothing is cached.
struct CacheNotFoundException : std::runtime_error {
  CacheNotFoundException() : runtime_error("not modified, but not in the cache") {}
};

/// Sends HTTP requests and retries when the network or a gateway fails. Any complete reply is returned, also one with
/// an error status; only a missing or incomplete one throws. Cancelling the awaiting task aborts the request.
class HttpClient {
 public:
  using ResourceCache = Cache::IResourceCache<HttpResponse>;
  using Progress = Engine::Callback<void(float)>;
  static constexpr int WITHOUT_LIMIT = -1;

  std::shared_ptr<ResourceCache> Responses;  // cache by address; may be null
  int MaxRetry;

  explicit HttpClient(int maxRetry = WITHOUT_LIMIT, std::shared_ptr<ResourceCache> cache = nullptr)
      : Responses(std::move(cache)), MaxRetry(maxRetry) {}
  // Create a cache of this size in bytes, in memory or in a file.
  HttpClient(int maxCacheSize, int maxRetry);
  HttpClient(const std::string& cacheFilename, int maxCacheSize, int maxRetry = WITHOUT_LIMIT);

  /// Sends the request when the task is awaited. `progress` gets values from 0 to 1.
  Engine::Task<HttpResponse> Send(HttpRequest request, Progress progress = {}) const {
    return Run(Responses, MaxRetry, std::move(request), std::move(progress));
  }

  using Headers = HttpRequest::HeaderTable;
  auto Get(std::string uri, Headers headers = {}, Progress progress = {}) const {
    return Send({"GET", std::move(uri), std::move(headers)}, std::move(progress));
  }
  auto Head(std::string uri, Headers headers = {}, Progress progress = {}) const {
    return Send({"HEAD", std::move(uri), std::move(headers)}, std::move(progress));
  }
  auto Delete(std::string uri, Headers headers = {}, Progress progress = {}) const {
    return Send({"DELETE", std::move(uri), std::move(headers)}, std::move(progress));
  }
  auto Post(std::string uri, Engine::Bytes body = {}, Headers headers = {}, Progress progress = {}) const {
    return SendBody("POST", std::move(uri), std::move(body), std::move(headers), std::move(progress));
  }
  auto Put(std::string uri, Engine::Bytes body = {}, Headers headers = {}, Progress progress = {}) const {
    return SendBody("PUT", std::move(uri), std::move(body), std::move(headers), std::move(progress));
  }
  auto Create(std::string uri, Engine::Bytes body = {}, Headers headers = {}, Progress progress = {}) const {
    return SendBody("CREATE", std::move(uri), std::move(body), std::move(headers), std::move(progress));
  }

 private:
  Engine::Task<HttpResponse> SendBody(std::string method, std::string uri, Engine::Bytes body, Headers headers,
                                      Progress progress) const;
  static Engine::Task<HttpResponse> Run(std::shared_ptr<ResourceCache> cache, int retries, HttpRequest request,
                                        Progress progress);
};

}  // namespace TobuKit
