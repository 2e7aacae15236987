#pragma once
#include "engine/async/Event.h"
#include "engine/net/WebRequest.h"
#include "game/core/Halvo.h"

namespace Halvo {

using FailureHandler = Callback<void(std::exception_ptr)>;

/// Downloads a file. `progress` is called once a frame, `complete` before each try, to add headers and the like.
///
/// Repeats a download that fails because of the network or the host for some seconds. Then it calls
/// `onFailedConnection` and throws; so it does at once if the host has no such file. A web page in place of a file
/// counts as a failure. A full disk throws a FileError without calling `onFailedConnection`.
Task<WebReply> Download(std::string url, FailureHandler onFailedConnection,
                        Callback<void(const WebRequest&)> progress = {}, Callback<void(WebRequest&)> complete = {});

/// Notified when a download has failed because of the network or the host, so that the file may exist.
inline const Event<> DownloadFailed;
/// Returns how many downloads have failed since the program was started. Files that the host doesn't have don't count,
/// unless it refuses even its list of resources.
int FailedDownloadCount();

/// Returns whether downloads are running, and none has received anything for two seconds. While the player waits, ask
/// several times a second.
bool IsContentHostSilent();
/// Sends all running downloads again, over new connections. Their callers just go on waiting.
void RepeatDownloads();

}  // namespace Halvo
