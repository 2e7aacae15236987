#include "game/content/Download.h"

#include <set>

#include "engine/base/Files.h"
#include "game/core/services/Logger.h"
#include "game/core/services/URLConfiguration.h"

namespace Halvo {
namespace {

int lost = 0;

/// Every host has a list of its lists. One that refuses it has lost its way, and what else it refuses is lost as well.
std::set<std::string> refusedLists;

bool IsFirstList(std::string_view url) {
  const auto isIn = [&](const std::string& root) {
    return url.starts_with(root) && url.find('/', root.size()) == url.npos;
  };
  return url.ends_with(".yr") && (isIn(URLConfiguration::ContentRoot()) || isIn(URLConfiguration::ContentABRoot()));
}

/// Networks that want a login, and hosts under repair, answer everything with a page and say that all is well.
bool IsPage(const WebReply& reply) {
  const std::string* const type = reply.Header("Content-Type");
  if (type && type->starts_with("text/html")) return true;
  constexpr std::string_view BEGINNINGS[]{"<!DOCTYPE", "<!doctype", "<html", "<HTML"};
  return std::ranges::any_of(BEGINNINGS, [&](auto begin) { return reply.Body.starts_with(begin); });
}

}  // namespace

Task<WebReply> Download(WebRequest request, std::string url, FailureHandler onFailedConnection,
                        Callback<void(const WebRequest&)> progress) {
  const Load<WebReply> load = request.Send();
  while (progress && !load.Ready()) {
    co_await NextFrame();
    progress(request);
  }
  WebReply reply = co_await load;
  if (reply.Error.empty() && !IsPage(reply)) {
    if (IsFirstList(url)) refusedLists.erase(url);
    co_return reply;
  }
  if (IsFirstList(url)) refusedLists.insert(url);
  const bool isLost = reply.Failed || reply.Error.empty() || reply.Status >= 500 || !refusedLists.empty();
  if (reply.Error.empty()) reply.Error = "a web page came instead";
  const std::string text = reply.Error + " : " + url;
  // What a host doesn't have may have been a guess, and whoever asked says so if it was none.
  Engine::Log::Write(isLost ? LogLevel::Error : LogLevel::Warning, "cannot download " + text);
  if (reply.DiskFull) throw FileError(text, true);
  if (isLost) ++lost;
  const auto error = std::make_exception_ptr(std::runtime_error(text));
  onFailedConnection(error);
  std::rethrow_exception(error);
}

int LostDownloads() { return lost; }

}  // namespace Halvo
