#include "game/content/Download.h"

#include <cmath>
#include <set>

#include "engine/base/Files.h"
#include "game/core/services/Logger.h"
#include "game/core/services/URLConfiguration.h"

namespace Halvo {
namespace {

int lost = 0;

/// Addresses of resource lists that a host has refused. Every working host has such a list, so all other files that
/// this host refuses count as failed downloads, too.
std::set<std::string> refusedLists;

/// Decides how long failing downloads are repeated, so that many files together wait only for some seconds.
struct Outage {
  double Begin = -INFINITY, LastFailure = -INFINITY;

  /// Returns whether to repeat a download that has just failed: for 8 seconds after its own first failure, since a
  /// silent connection may take longer than that to fail once. A download that was requested during the outage is only
  /// repeated within 8 seconds from the outage's begin. Times are those of Clock::Real.
  bool MayRetry(double requested, double firstFailure) {
    constexpr double RETRY_SECONDS = 8, OUTAGE_GAP = 30;  // both in seconds
    const double now = Loop::Now(Clock::Real);
    if (requested - std::exchange(LastFailure, now) > OUTAGE_GAP) Begin = now;
    return now - (requested < Begin ? firstFailure : Begin) < RETRY_SECONDS;
  }
} outage;

bool IsFirstList(std::string_view url) {
  const auto isIn = [&](const std::string& root) {
    return url.starts_with(root) && url.find('/', root.size()) == url.npos;
  };
  return url.ends_with(".yr") && (isIn(URLConfiguration::ContentRoot()) || isIn(URLConfiguration::ContentABRoot()));
}

/// Returns whether the reply is a web page. Networks that require a login, and hosts under maintenance, send one with
/// status 200.
bool IsPage(const WebReply& reply) {
  const std::string* const type = reply.Header("Content-Type");
  if (type && type->starts_with("text/html")) return true;
  constexpr std::string_view BEGINNINGS[]{"<!DOCTYPE", "<!doctype", "<html", "<HTML"};
  return std::ranges::any_of(BEGINNINGS, [&](auto begin) { return reply.Body.starts_with(begin); });
}

/// A download, from its first request to its end.
struct Running {
  static inline std::vector<Running*> All;
  /// When a download has last received something, or the first one began.
  static inline double LastHeard = 0;
  static inline int64_t Received = 0;  // by all running downloads, when last counted

  std::optional<WebRequest> Request;
  bool IsRepeated = false;  // aborted to be sent again

  Running() {
    if (All.empty()) LastHeard = Loop::Now(Clock::Real);
    All.push_back(this);
  }
  Running(const Running&) = delete;
  ~Running() { std::erase(All, this); }
};

Task<WebReply> Send(const WebRequest& request, Callback<void(const WebRequest&)> progress) {
  const AsyncResult<WebReply> load = WebRequest(request).Send();
  while (progress && !load.Ready()) {
    co_await NextFrame();
    progress(request);
  }
  co_return co_await load;
}

}  // namespace

Task<WebReply> Download(std::string url, FailureHandler onFailedConnection, Callback<void(const WebRequest&)> progress,
                        Callback<void(WebRequest&)> complete) {
  constexpr double PAUSE = 1;
  const double requested = Loop::Now(Clock::Real);
  std::optional<double> firstFailure;
  Running running;
  for (bool isFirst = true;; isFirst = false) {
    WebRequest& request = running.Request.emplace("GET", url);
    if (!isFirst) request.UseNewConnection();
    complete(request);
    auto sent = co_await Try(Send(request, progress));
    if (!sent && std::exchange(running.IsRepeated, false)) continue;
    WebReply reply = sent.Take();
    const bool isGood = reply.Error.empty() && !IsPage(reply);
    if (IsFirstList(url)) isGood ? void(refusedLists.erase(url)) : void(refusedLists.insert(url));
    if (isGood) {
      outage = {};
      Running::LastHeard = Loop::Now(Clock::Real);
      co_return reply;
    }
    const bool isLost = reply.Failed || reply.Error.empty() || reply.Status >= 500 || !refusedLists.empty();
    if (!firstFailure) firstFailure = Loop::Now(Clock::Real);
    if (isLost && !reply.DiskFull && outage.MayRetry(requested, *firstFailure)) {
      co_await Seconds(PAUSE, Clock::Real);
      continue;
    }
    if (reply.Error.empty()) reply.Error = "a web page came instead";
    const std::string text = reply.Error + " : " + url;
    // A file that the host doesn't have is only a warning: it may be optional, and callers report it if not.
    Engine::Log::Write(isLost ? LogLevel::Error : LogLevel::Warning, "cannot download " + text);
    if (reply.DiskFull) throw FileError(text, true);
    if (isLost) ++lost;
    const auto error = std::make_exception_ptr(std::runtime_error(text));
    onFailedConnection(error);
    if (isLost) DownloadFailed();
    std::rethrow_exception(error);
  }
}

int FailedDownloadCount() { return lost; }

bool IsContentHostSilent() {
  constexpr double SILENCE = 2;  // seconds
  int64_t received = 0;
  for (const Running* const running : Running::All) received += running->Request->Received();
  const double now = Loop::Now(Clock::Real);
  if (received != std::exchange(Running::Received, received)) Running::LastHeard = now;
  return !Running::All.empty() && now - Running::LastHeard > SILENCE;
}

void RepeatDownloads() {
  for (Running* const running : Running::All) {
    running->IsRepeated = true;
    running->Request->Abort();
  }
}

}  // namespace Halvo
