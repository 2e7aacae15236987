#pragma once
#include "engine/async/Event.h"
#include "engine/net/WebRequest.h"
#include "game/core/Halvo.h"

namespace Halvo {

using FailureHandler = Callback<void(std::exception_ptr)>;

/// Brings what lies at an address. The progress is told once a frame, and whoever needs more than a plain question
/// completes it. What is not there, cut short or a web page in place of a file throws, after the handler has heard of
/// it; but a network or a host that ails for some seconds is asked again first. A full disk throws a FileError: the
/// connection is good.
Task<WebReply> Download(std::string url, FailureHandler onFailedConnection,
                        Callback<void(const WebRequest&)> progress = {}, Callback<void(WebRequest&)> complete = {});

/// One didn't come although it may be there.
inline const Event<> DownloadFailed;
/// How many downloads the network or an ailing host has cost since the game began. What a host doesn't have is none,
/// unless it refuses even its list of all.
int FailedDownloadCount();

}  // namespace Halvo
